package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * One event of a pinch. In `onScaleUpdate`, `scale` is the factor and `rotation` the angle in degrees since
 * the pinch began: apply them to the size and the angle that the component had in `onScaleStart`. In the
 * other two methods both are 0 and mean nothing. Points are pixels of the window; `onScaleEnd` gets none, but
 * the velocities in pixels per second.
 */
public record ScaleInfo(Point firstPoint, Point secondPoint, double scale, double scaleX,
        double scaleY, double rotation, double firstVelocityX, double firstVelocityY,
        double secondVelocityX, double secondVelocityY) {}
