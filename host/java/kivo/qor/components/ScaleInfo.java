package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * One event of a pinch. In `onScaleUpdate`, `scale` is the factor and `rotation` the angle in
 * degrees since the pinch began: apply them to the size and the angle that the component had in
 * `onScaleStart`. `scaleX` and `scaleY` are the factors along each axis. In the other two methods
 * all of these are 0 and mean nothing. The points, in pixels of the window, come with
 * `onScaleStart` and `onScaleUpdate`, and the velocities, in pixels per second, with `onScaleEnd`.
 */
public record ScaleInfo(Point firstPoint, Point secondPoint, double scale, double scaleX,
        double scaleY, double rotation, double firstVelocityX, double firstVelocityY,
        double secondVelocityX, double secondVelocityY) {}
