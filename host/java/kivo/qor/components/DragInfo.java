package kivo.qor.components;

import kivo.qor.utils.Point;

/** Points are local to the component, velocities in pixels per second. What is not known is 0. */
public record DragInfo(Point downPoint, Point startPoint, Point updatePoint, double deltaX,
        double deltaY, double velocityX, double velocityY) {}
