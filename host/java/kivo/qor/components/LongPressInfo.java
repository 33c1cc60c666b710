package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * One event of a long press. `globalPoint` is where the finger is, in pixels of the window.
 * `localPoint` is the same place, measured from the component's corner, or from that of the upright
 * rectangle around a rotated component. `startX` and `startY` are where the press began, measured
 * like `localPoint`; in the first event they are 0. `offset`, which only moves have, is the
 * finger's previous position minus the present one. The velocities are always 0.
 */
public record LongPressInfo(Point globalPoint, Point localPoint, float startX, float startY,
        double velocityX, double velocityY, Point offset, Component component) {}
