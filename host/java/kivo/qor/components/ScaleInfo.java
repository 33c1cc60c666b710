package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * One event of a pinch, for a {@link Component.ScaledListener}.
 *
 * <ul>
 * <li>`onScaleStart` gets the points of the two fingers, in pixels of the window.
 * <li>`onScaleUpdate` gets the points, and the change since the second finger touched the screen: the factor
 * `scale`, the factors `scaleX` and `scaleY` along each axis, and the angle `rotation` in degrees. Apply
 * these to the size and the angle that the component had in `onScaleStart`.
 * <li>`onScaleEnd` gets the velocities of the fingers, in pixels per second.
 * </ul>
 *
 * The values that a method does not get mean nothing.
 */
public record ScaleInfo(Point firstPoint, Point secondPoint, double scale, double scaleX,
        double scaleY, double rotation, double firstVelocityX, double firstVelocityY,
        double secondVelocityX, double secondVelocityY) {}
