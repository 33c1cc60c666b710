package kivo.qor.components;

import java.util.Objects;
import kivo.qor.utils.CallbackHelper;

/**
 * Rows of equally wide boxes, one for each child, from left to right in every layout direction. Rules choose
 * the number of columns by the width. Rows that begin below the layout's height do not show; with the height
 * MATCH_CONTENT all do.
 */
public class AdaptiveBoxLayout extends ComponentContainer {
    public AdaptiveBoxLayout() {
        super(self -> nativeGetAdaptiveBoxLayoutHandle());
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);
    }

    /** Sets the number of columns for a layout that is at least `minWidth` and less than `maxWidth` wide. */
    public void addAdaptiveRule(int minWidth, int maxWidth, int columns) {
        nativeAddAdaptiveRule(handle, minWidth, maxWidth, columns);
    }

    @Override
    public Component getComponentAt(int index) {
        long box = nativeGetComponentAt(handle, index);
        return (Component) CallbackHelper.find(nativeGetComponentAt(box, 0));
    }

    public static native long nativeGetAdaptiveBoxLayoutHandle();

    /** The numbers count as unsigned. */
    public native void nativeAddAdaptiveRule(long handle, int minWidth, int maxWidth, int columns);
    public native void nativeRemoveAdaptiveRule(
            long handle, int minWidth, int maxWidth, int columns);
    public native void nativeClearAdaptiveRules(long handle);

    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int alignment = Alignment.CENTER;

        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /** One of the {@link Alignment} constants. */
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

        /** Width, height, four margins and the alignment. */
        public static native void nativeSetAdaptiveBoxLayoutConfig(
                long component, int[] values, boolean relative);
    }
}
