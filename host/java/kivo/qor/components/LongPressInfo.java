package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * One event of a long press, for a {@link ListContainer.ItemLongPressAnimationListener}.
 *
 * @param globalPoint where the finger is, in pixels of the window
 * @param localPoint the same place, measured from the upper left corner of the component, or from that of the
 *     upright rectangle around a rotated component
 * @param startX the x at which the press began, measured like `localPoint`; 0 in the first event
 * @param startY the y at which the press began, measured like `localPoint`; 0 in the first event
 * @param velocityX always 0
 * @param velocityY always 0
 * @param offset the finger's previous position minus the present one; only set when the finger has moved
 * @param component the component that is pressed
 */
public record LongPressInfo(Point globalPoint, Point localPoint, float startX, float startY,
        double velocityX, double velocityY, Point offset, Component component) {}
