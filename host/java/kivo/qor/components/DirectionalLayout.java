package kivo.qor.components;

import java.util.Objects;
import java.util.function.ToLongFunction;
import kivo.qor.utils.NativeObject;

/**
 * A column or a row: places its children one below the other, or side by side. To share the free space, give
 * a child a `weight`. This row has an icon, and a text that fills the rest:
 *
 * <pre>
 * DirectionalLayout row = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
 * row.addComponent(icon, new DirectionalLayout.LayoutConfig(48, 48).margins(8));
 * row.addComponent(name, new DirectionalLayout.LayoutConfig(0, MATCH_CONTENT).weight(1));
 * </pre>
 */
public class DirectionalLayout extends ComponentContainer {
    /** A row. Its first child is on the right if the layout direction is right to left. */
    public static final int HORIZONTAL = 0;
    /** A column, as by default. */
    public static final int VERTICAL = 1;

    /** Creates a column. */
    public DirectionalLayout() {
        this(self -> nativeGetHandle());
    }

    /** Creates a row for HORIZONTAL, or a column for VERTICAL. */
    public DirectionalLayout(int orientation) {
        this();
        nativeSetOrientation(handle, orientation);
    }

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    protected DirectionalLayout(ToLongFunction<NativeObject> create) {
        super(create);
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);  // the caller sets the size
    }

    /**
     * Sets where the children stand if there is free space, for example `Alignment.CENTER`. The default is
     * the start and the top. Across the direction of the layout, a child can choose for itself with
     * `LayoutConfig.align`.
     *
     * <p>In a row that is aligned to the top or the bottom, texts share a baseline, so only the largest
     * touches the edge; `setBaselined(false)` changes that. The row does not become higher for the baseline: it can
     * cut off the bottom of a switch or a button beside a text. With `Alignment.VERTICAL_CENTER` it does not.
     */
    public void setAlignment(int alignment) {
        nativeSetAlignment(handle, alignment);
    }

    /** {@return what `setAlignment` sets} */
    public int getAlignment() {
        return nativeGetAlignment(handle);
    }

    /** Sets whether the children form a row or a column: HORIZONTAL or VERTICAL. Takes effect with the next frame. */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** {@return HORIZONTAL for a row, or VERTICAL for a column} */
    public int getOrientation() {
        return nativeGetOrientation(handle);
    }

    /** Sets whether the texts of a row share a baseline. By default they do. */
    public void setBaselined(boolean baselined) {
        nativeSetLayoutBaselined(handle, baselined);
    }

    /** {@return whether the texts of a row share a baseline} */
    public boolean isBaselined() {
        return nativeIsLayoutBaselined(handle);
    }

    /**
     * Sets the weight that stands for all the free space. With 4, a child with the weight 1 gets a quarter of it. By
     * default it is 0, which means the sum of the children's weights.
     */
    public void setTotalWeight(float weight) {
        nativeSetTotalWeight(handle, weight);
    }

    /** {@return what `setTotalWeight` sets} */
    public float getTotalWeight() {
        return nativeGetTotalWeight(handle);
    }

    /**
     * Sets whether each child with a weight becomes as long as the longest child, while the layout itself has no exact
     * length. By default it does not.
     */
    public void setMeasureWithLargestChildEnabled(boolean enabled) {
        nativeSetMeasureWithLargestChildEnabled(handle, enabled);
    }

    /** {@return what `setMeasureWithLargestChildEnabled` sets} */
    public boolean isMeasureWithLargestChildEnabled() {
        return nativeGetMeasureWithLargestChildEnabled(handle);
    }

    /** What a column or a row has to know of a child. */
    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int alignment = Alignment.UNSET;
        private float weight;

        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /**
         * Sets where the child stands in the width of a column, or in the height of a row: one of the {@link
         * Alignment} constants. By default the alignment of the layout counts. Returns this config.
         */
        public LayoutConfig align(int alignment) {
            this.alignment = alignment;
            return this;
        }

        /**
         * Gives the child a share of the space that the other children leave: with 2 twice as much as with 1.
         * Set its length to 0 for exact shares. By default it is 0, which means no share. Returns this
         * config.
         */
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

        static native void nativeSetLayoutConfig(long component, int[] values, boolean relative,
                float weight);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetAlignment(long handle, int alignment);
    native int nativeGetAlignment(long handle);
    native void nativeSetOrientation(long handle, int orientation);
    native int nativeGetOrientation(long handle);
    native void nativeSetTotalWeight(long handle, float weight);
    native float nativeGetTotalWeight(long handle);
    native void nativeSetMeasureWithLargestChildEnabled(long handle, boolean enabled);
    native boolean nativeGetMeasureWithLargestChildEnabled(long handle);
    native void nativeSetLayoutBaselined(long handle, boolean baselined);
    native boolean nativeIsLayoutBaselined(long handle);
}
