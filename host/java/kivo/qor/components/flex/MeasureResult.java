package kivo.qor.components.flex;

/** The size that the content would like. */
public interface MeasureResult {
    int getMeasuredWidth();
    int getMeasuredHeight();
}
