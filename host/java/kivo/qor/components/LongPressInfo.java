package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * One event of a long press. `globalPoint` is in pixels of the window. `localPoint` and the start are measured from
 * the component's corner, or from that of the upright rectangle around a rotated one. The start is 0 in the first
 * event. `offset`, which only moves have, is the finger's last position minus the present one. The velocities are
 * always 0.
 */
public record LongPressInfo(Point globalPoint, Point localPoint, float startX, float startY,
        double velocityX, double velocityY, Point offset, Component component) {}
