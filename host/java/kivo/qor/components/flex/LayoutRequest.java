package kivo.qor.components.flex;

/** The rectangle in which the children have to be placed, in pixels. */
public interface LayoutRequest {
    /** {@return the left edge} */
    int left();
    /** {@return the top edge} */
    int top();
    /** {@return the right edge} */
    int right();
    /** {@return the bottom edge} */
    int bottom();
    /** {@return the layout direction: 0 left to right, 1 right to left} */
    int direction();
}
