package kivo.qor.components.flex;

/**
 * Places the children of a {@link kivo.qor.components.FlexLayout} in a way of your own. For each layout the engine
 * calls `clearFlexItems`, `addFlexItem` for each child, `measure`, and then `layout`. {@link WrappingRow} is an
 * example.
 */
public interface FlexContainer {
    /** Called to forget the children of the last layout. */
    void clearFlexItems();
    /** Called for each child, in their order. */
    void addFlexItem(FlexItem item);
    /** Called to find the size of the content. Measure each child with `FlexLayout.measureItem` here. */
    MeasureResult measure(MeasureRequest width, MeasureRequest height);
    /** Called to place the children: call `arrange` of each child. */
    void layout(LayoutRequest request);
}
