package kivo.qor.components.flex;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.FlexLayout;

/**
 * Places children side by side, like words in a text: where the next one does not fit, a new line begins. Use it with
 * `new FlexLayout(new WrappingRow(24))`.
 */
public class WrappingRow implements FlexContainer {
    private record Size(int getMeasuredWidth, int getMeasuredHeight) implements MeasureResult {}

    /** Receives the place of an item: its distances from the start and the top of the first line. */
    private interface Placer {
        void place(Component item, int start, int top);
    }

    private final List<Component> items = new ArrayList<>();
    private final int gap;

    /** `gap` is the free space between the children and between the lines, in pixels. */
    public WrappingRow(int gap) {
        this.gap = gap;
    }

    @Override
    public void clearFlexItems() {
        items.clear();
    }

    @Override
    public void addFlexItem(FlexItem item) {
        Component component = item.component();
        if (component.nativeGetVisibility(component.getHandle()) != Component.HIDDEN) {
            items.add(component);
        }
    }

    @Override
    public MeasureResult measure(MeasureRequest width, MeasureRequest height) {
        items.forEach(item -> FlexLayout.measureItem(item, width, height));
        return placeItems(width.limit(), (item, start, top) -> {});  // only finds the size
    }

    @Override
    public void layout(LayoutRequest request) {
        boolean rightToLeft = request.direction() == 1;
        placeItems(request.right() - request.left(), (item, start, top) -> {
            int width = widthOf(item);
            int x = rightToLeft ? request.right() - start - width : request.left() + start;
            item.nativeArrange(item.getHandle(), x, request.top() + top, width, heightOf(item));
        });
    }

    /** Gives the place of each item to `placer`, and returns the size of all lines together. */
    private Size placeItems(int availableWidth, Placer placer) {
        int start = 0;
        int top = 0;
        int width = 0;
        int height = 0;
        for (Component item : items) {
            if (start > 0 && widthOf(item) > availableWidth - start) {
                start = 0;
                top = height + gap;
            }
            placer.place(item, start, top);
            width = Math.max(width, start + widthOf(item));
            height = Math.max(height, top + heightOf(item));
            start += widthOf(item) + gap;
        }
        return new Size(width, height);
    }

    private static int widthOf(Component item) {
        return item.nativeGetEstimatedWidth(item.getHandle());
    }

    private static int heightOf(Component item) {
        return item.nativeGetEstimatedHeight(item.getHandle());
    }
}
