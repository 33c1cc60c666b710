package kivo.qor.utils;

/** A rectangle. The engine reads and writes its fields. */
public final class RectFloat {
    public float left;
    public float top;
    public float right;
    public float bottom;

    public RectFloat(float left, float top, float right, float bottom) {
        this.left = left;
        this.top = top;
        this.right = right;
        this.bottom = bottom;
    }

    @Override
    public String toString() {
        return "RectFloat(" + left + ", " + top + ", " + right + ", " + bottom + ")";
    }
}
