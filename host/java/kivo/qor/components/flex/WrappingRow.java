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
        if (component.getVisibility() != Component.HIDDEN) {
            items.add(component);
        }
    }

    @Override
    public MeasureResult measure(MeasureRequest width, MeasureRequest height) {
        items.forEach(item -> FlexLayout.measureItem(item, width, height));
        Lines lines = new Lines(width.limit());
        for (Component item : items) {
            lines.makeRoomFor(item);
            lines.add(item);
        }
        return new Size(lines.width, lines.height);
    }

    @Override
    public void layout(LayoutRequest request) {
        boolean rightToLeft = request.direction() == 1;
        Lines lines = new Lines(request.right() - request.left());
        for (Component item : items) {
            lines.makeRoomFor(item);
            int width = item.getEstimatedWidth();
            int x = rightToLeft ? request.right() - lines.start - width : request.left() + lines.start;
            item.arrange(x, request.top() + lines.top, width, item.getEstimatedHeight());
            // `arrange` may run code of the application that measures the item anew. The next item begins behind
            // this new size.
            lines.add(item);
        }
    }

    /** The lines, while they are filled with one item after the other. All values are in pixels. */
    private final class Lines {
        private final int availableWidth;
        /** The place of the next item: its distances from the start and the top of the first line. */
        int start;
        int top;
        /** The size of all lines together. */
        int width;
        int height;

        Lines(int availableWidth) {
            this.availableWidth = availableWidth;
        }

        /** Begins a new line if the item does not fit into the present one. */
        void makeRoomFor(Component item) {
            if (start > 0 && item.getEstimatedWidth() > availableWidth - start) {
                start = 0;
                top = height + gap;
            }
        }

        void add(Component item) {
            width = Math.max(width, start + item.getEstimatedWidth());
            height = Math.max(height, top + item.getEstimatedHeight());
            start += item.getEstimatedWidth() + gap;
        }
    }
}
