package kivo.qor.components.flex;

/** The size of the content, as {@link FlexContainer#measure} returns it. */
public interface MeasureResult {
    /** {@return the width in pixels} */
    int getMeasuredWidth();
    /** {@return the height in pixels} */
    int getMeasuredHeight();
}
