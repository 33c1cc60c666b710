package kivo.qor.components;

import kivo.qor.utils.Point;

/**
 * A step of a long press. The local point and the start count from the component's corner, or from
 * that of the upright rectangle around a turned one; the offset is the finger's previous position minus
 * the present one. What is not known is 0.
 */
public record LongPressInfo(Point globalPoint, Point localPoint, float startX, float startY,
        double velocityX, double velocityY, Point offset, Component component) {}
