package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * A pinch. Points are those of the root; scales and degrees count from its beginning. Apply those of
 * updates only: at the start and the end they are 0.
 */
public record ScaleInfo(Point firstPoint, Point secondPoint, double scale, double scaleX,
        double scaleY, double rotation, double firstVelocityX, double firstVelocityY,
        double secondVelocityX, double secondVelocityY) {}
