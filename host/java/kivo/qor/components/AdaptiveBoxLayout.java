package kivo.qor.components;

import java.util.Objects;
import kivo.qor.utils.CallbackHelper;

/**
 * A grid with columns of equal width, one child in each cell. The cells are filled row by row,
 * always from left to right. Rows that begin below the end of the layout are not shown: use the
 * height MATCH_CONTENT to show all.
 *
 * <p>`addAdaptiveRule` sets how many columns there are at which width. Without a matching rule
 * there is 1 column below a width of 1500 pixels, there are 2 below 4000 pixels, and else 3.
 */
public class AdaptiveBoxLayout extends ComponentContainer {
    /** Creates a grid without children. */
    public AdaptiveBoxLayout() {
        super(self -> nativeGetAdaptiveBoxLayoutHandle());
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);  // the caller sets the size
    }

    /**
     * Sets the number of columns for widths from `minWidth` up to, but without, `maxWidth`, in pixels. If
     * several rules match, the first one counts.
     */
    public void addAdaptiveRule(int minWidth, int maxWidth, int columns) {
        nativeAddAdaptiveRule(handle, minWidth, maxWidth, columns);
    }

    /** Removes the rule that was added with these numbers. */
    public void removeAdaptiveRule(int minWidth, int maxWidth, int columns) {
        nativeRemoveAdaptiveRule(handle, minWidth, maxWidth, columns);
    }

    /** Removes all rules. */
    public void clearAdaptiveRules() {
        nativeClearAdaptiveRules(handle);
    }

    @Override
    public Component getComponentAt(int index) {
        // The engine puts each child into a box of its own, which has no host object.
        long box = nativeGetComponentAt(handle, index);
        return (Component) CallbackHelper.find(nativeGetComponentAt(box, /*index=*/0));
    }

    /** What the grid has to know of a child. */
    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int alignment = Alignment.CENTER;

        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /**
         * Sets where the child stands in its cell: {@link Alignment} constants. By default it stands in the
         * middle. Returns this config.
         */
        public LayoutConfig align(int alignment) {
            this.alignment = alignment;
            return this;
        }

        @Override
        void applyPlace(StyledPlace place) {
            alignment = Objects.requireNonNullElse(place.alignment, alignment);
        }

        @Override
        void applyTo(long component) {
            nativeSetAdaptiveBoxLayoutConfig(component, valuesWith(alignment), relative);
        }

        static native void nativeSetAdaptiveBoxLayoutConfig(long component, int[] values, boolean relative);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetAdaptiveBoxLayoutHandle();
    native void nativeAddAdaptiveRule(long handle, int minWidth, int maxWidth, int columns);
    native void nativeRemoveAdaptiveRule(long handle, int minWidth, int maxWidth, int columns);
    native void nativeClearAdaptiveRules(long handle);
}
