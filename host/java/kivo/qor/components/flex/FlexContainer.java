package kivo.qor.components.flex;

/** The algorithm of a flex layout. Before each measuring the engine hands over all items anew. */
public interface FlexContainer {
    void clearFlexItems();
    void addFlexItem(FlexItem item);
    MeasureResult measure(MeasureRequest width, MeasureRequest height);
    void layout(LayoutRequest request);
}
