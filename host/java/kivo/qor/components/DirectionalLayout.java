package kivo.qor.components;

import java.util.Objects;
import java.util.function.ToLongFunction;
import kivo.qor.utils.NativeObject;

/**
 * A column or a row.
 *
 * <pre>
 * DirectionalLayout row = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
 * row.addComponent(icon, new DirectionalLayout.LayoutConfig(48, 48).margins(8));
 * row.addComponent(name, new DirectionalLayout.LayoutConfig(0, MATCH_CONTENT).weight(1));
 * </pre>
 */
public class DirectionalLayout extends ComponentContainer {
    public static final int HORIZONTAL = 0;
    public static final int VERTICAL = 1;

    /** A column. */
    public DirectionalLayout() {
        this(self -> nativeGetHandle());
    }

    public DirectionalLayout(int orientation) {
        this();
        nativeSetOrientation(handle, orientation);
    }

    /** For a subclass, with its creation native. */
    protected DirectionalLayout(ToLongFunction<NativeObject> create) {
        super(create);
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);
    }

    /**
     * Sets where the children stand together, and where each child stands that has no alignment of its own. Takes
     * the {@link Alignment} constants. In a row that is aligned to the top or the bottom, texts share a baseline,
     * so only the largest touches the edge; `setBaselined(false)` changes that.
     */
    public void setAlignment(int alignment) {
        nativeSetAlignment(handle, alignment);
    }

    /** Sets whether the children form a row or a column: HORIZONTAL or VERTICAL. Takes effect with the next frame. */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** Sets whether the texts of a row share a baseline. By default they do. */
    public void setBaselined(boolean baselined) {
        nativeSetLayoutBaselined(handle, baselined);
    }

    public static native long nativeGetHandle();

    public native void nativeSetAlignment(long handle, int alignment);
    public native int nativeGetAlignment(long handle);
    public native void nativeSetOrientation(long handle, int orientation);
    public native int nativeGetOrientation(long handle);
    /** 0 for the sum of the children's weights. */
    public native void nativeSetTotalWeight(long handle, float weight);
    public native float nativeGetTotalWeight(long handle);
    public native void nativeSetMeasureWithLargestChildEnabled(long handle, boolean enabled);
    public native boolean nativeGetMeasureWithLargestChildEnabled(long handle);
    /** On at first. */
    public native void nativeSetLayoutBaselined(long handle, boolean baselined);
    public native boolean nativeIsLayoutBaselined(long handle);

    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int alignment = Alignment.UNSET;
        private float weight;

        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /** One of the {@link Alignment} constants. */
        public LayoutConfig align(int alignment) {
            this.alignment = alignment;
            return this;
        }

        /** The child's share of the free space. */
        public LayoutConfig weight(float weight) {
            this.weight = weight;
            return this;
        }

        @Override
        void applyPlace(StyledPlace place) {
            alignment = Objects.requireNonNullElse(place.alignment, alignment);
            weight = Objects.requireNonNullElse(place.weight, weight);
        }

        @Override
        void applyTo(long component) {
            nativeSetLayoutConfig(component, valuesWith(alignment), relative, weight);
        }

        /** Width, height, four margins and the alignment. */
        public static native void nativeSetLayoutConfig(
                long component, int[] values, boolean relative, float weight);
    }
}
