package kivo.qor.components.flex;

/** The rectangle of the content. */
public interface LayoutRequest {
    int left();
    int top();
    int right();
    int bottom();
    /** 0 left to right, 1 right to left. */
    int direction();
}
