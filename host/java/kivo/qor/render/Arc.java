package kivo.qor.render;

/** A part of the outline of an oval. */
public final class Arc {
    /** Where the arc begins, in degrees, clockwise from three o'clock. */
    public float startAngle;
    /** How far the arc goes on from there, in degrees. A positive angle is clockwise. */
    public float sweepAngle;
    /** Set for a slice, with lines from the ends to the centre. */
    public boolean useCenter;

    /** Creates an arc; see the fields. */
    public Arc(float startAngle, float sweepAngle, boolean useCenter) {
        this.startAngle = startAngle;
        this.sweepAngle = sweepAngle;
        this.useCenter = useCenter;
    }
}
