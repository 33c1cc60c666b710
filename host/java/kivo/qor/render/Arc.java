package kivo.qor.render;

/** A part of an oval's outline. The engine reads its fields. */
public final class Arc {
    /** Degrees, clockwise from three o'clock. */
    public float startAngle;
    public float sweepAngle;
    /** Draws a slice, with lines from and to the centre. */
    public boolean useCenter;

    public Arc(float startAngle, float sweepAngle, boolean useCenter) {
        this.startAngle = startAngle;
        this.sweepAngle = sweepAngle;
        this.useCenter = useCenter;
    }
}
