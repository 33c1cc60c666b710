package kivo.qor.components.flex;

/** The size that the content needs. */
public interface MeasureResult {
    /** {@return the width in pixels} */
    int getMeasuredWidth();
    /** {@return the height in pixels} */
    int getMeasuredHeight();
}
