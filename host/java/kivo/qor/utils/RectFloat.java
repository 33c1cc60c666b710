package kivo.qor.utils;

/** A rectangle to draw on a canvas. Its edges can lie between two pixels. */
public final class RectFloat {
    /** The left edge. */
    public float left;
    /** The top edge. */
    public float top;
    /** The right edge. */
    public float right;
    /** The bottom edge. */
    public float bottom;

    /** Creates a rectangle with these edges. */
    public RectFloat(float left, float top, float right, float bottom) {
        this.left = left;
        this.top = top;
        this.right = right;
        this.bottom = bottom;
    }

    /** Returns whether the width or the height is 0, as that of a bar in a chart can be. */
    public boolean isEmpty() {
        return left == right || top == bottom;
    }

    @Override
    public String toString() {
        return "RectFloat(" + left + ", " + top + ", " + right + ", " + bottom + ")";
    }
}
