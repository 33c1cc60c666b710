package kivo.qor.utils;

/** A rectangle of whole pixels. `right` and `bottom` are the first pixels outside it. */
public final class Rect {
    /** The left edge. */
    public int left;
    /** The top edge. */
    public int top;
    /** The right edge. */
    public int right;
    /** The bottom edge. */
    public int bottom;

    /** Creates a rectangle whose edges are all 0. */
    public Rect() {}

    /** Creates a rectangle with these edges. */
    public Rect(int left, int top, int right, int bottom) {
        set(left, top, right, bottom);
    }

    /** Sets all four edges. */
    public void set(int left, int top, int right, int bottom) {
        this.left = left;
        this.top = top;
        this.right = right;
        this.bottom = bottom;
    }

    @Override
    public String toString() {
        return "Rect(" + left + ", " + top + ", " + right + ", " + bottom + ")";
    }
}
