package kivo.qor.components;

/**
 * A column or a row that adapts its children to the space it gets. How it does that is its mode.
 * Switch on only one. If several are on, the layout uses the first of them in this order: fold,
 * scale, hide, equalize, weight, extend.
 *
 * <pre>
 * TreskLayout bar = new TreskLayout(DirectionalLayout.HORIZONTAL);
 * bar.setHideEnabled(true);
 * bar.addComponent(share, new TreskLayout.LayoutConfig(48, 48).hidePriority(2));
 * </pre>
 */
public class TreskLayout extends ComponentContainer {
    /** Creates a column. */
    public TreskLayout() {
        super(self -> nativeGetHandle());
    }

    /** Creates a row for `DirectionalLayout.HORIZONTAL`, or a column for `DirectionalLayout.VERTICAL`. */
    public TreskLayout(int orientation) {
        this();
        nativeSetOrientation(handle, orientation);
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);  // the caller sets the size
    }

    /** Sets whether the children form a row or a column: `DirectionalLayout.HORIZONTAL` or `VERTICAL`. */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** {@return what `setOrientation` sets} */
    public int getOrientation() {
        return nativeGetOrientation(handle);
    }

    /**
     * Sets where the children stand if there is free space: {@link Alignment} constants. The default is the
     * start and the top.
     */
    public void setAlignment(int alignment) {
        nativeSetAlignment(handle, alignment);
    }

    /** {@return what `setAlignment` sets} */
    public int getAlignment() {
        return nativeGetAlignment(handle);
    }

    /** Sets the greatest width of the layout, in pixels. */
    public void setMaxWidth(int width) {
        nativeSetMaxWidth(handle, width);
    }

    /** {@return what `setMaxWidth` sets} */
    public int getMaxWidth() {
        return nativeGetMaxWidth(handle);
    }

    /** Sets the greatest height of the layout, in pixels. */
    public void setMaxHeight(int height) {
        nativeSetMaxHeight(handle, height);
    }

    /** {@return what `setMaxHeight` sets} */
    public int getMaxHeight() {
        return nativeGetMaxHeight(handle);
    }

    /**
     * Sets whether a row goes on in a new line where the next child would not fit. Its width must not be
     * MATCH_CONTENT.
     */
    public void setFoldEnabled(boolean enabled) {
        nativeSetFoldEnabled(handle, enabled);
    }

    /** {@return whether a row goes on in a new line} */
    public boolean isFoldEnabled() {
        return nativeGetFoldEnabled(handle);
    }

    /** Sets whether a new line goes above the others. By default it goes below them. */
    public void setFoldedUpwards(boolean upwards) {
        nativeSetFoldDirection(handle, upwards ? 1 : 0);
    }

    /** {@return whether a new line goes above the others} */
    public boolean isFoldedUpwards() {
        return nativeGetFoldDirection(handle) != 0;
    }

    /**
     * Sets where a short line stands among the longer ones, and a low child in its line: {@link Alignment} constants.
     * The default is the start and the top.
     */
    public void setFoldAlignment(int alignment) {
        nativeSetFoldAlignment(handle, alignment);
    }

    /** {@return what `setFoldAlignment` sets} */
    public int getFoldAlignment() {
        return nativeGetFoldAlignment(handle);
    }

    /**
     * Sets whether children are scaled. Each child whose config has a `scale` is scaled to fit into
     * that share of the layout's width and height. If no child has one, all children grow or shrink
     * by one factor until they fill the layout.
     */
    public void setScaleEnabled(boolean enabled) {
        nativeSetScaleEnabled(handle, enabled);
    }

    /** {@return whether children are scaled} */
    public boolean isScaleEnabled() {
        return nativeGetScaleEnabled(handle);
    }

    /**
     * Sets whether children are hidden until the others fit, those with the greatest `hidePriority`
     * first. If all have the same priority, none is hidden. In this mode, the layout also shows
     * children that you have hidden with `setVisibility`, if they fit: remove them instead.
     */
    public void setHideEnabled(boolean enabled) {
        nativeSetHideEnabled(handle, enabled);
    }

    /** {@return whether children are hidden until the others fit} */
    public boolean isHideEnabled() {
        return nativeGetHideEnabled(handle);
    }

    /** Sets whether the free length becomes equal gaps, between the children and at both ends. */
    public void setEqualizeEnabled(boolean enabled) {
        nativeSetEqualizeEnabled(handle, enabled);
    }

    /** {@return whether the free length becomes equal gaps} */
    public boolean isEqualizeEnabled() {
        return nativeGetEqualizeEnabled(handle);
    }

    /** Sets whether `setEqualizeEnabled` also makes gaps at both ends, as by default, or only between the children. */
    public void setEqualizedAtEnds(boolean atEnds) {
        nativeSetEqualizeType(handle, atEnds ? 0 : 1);
    }

    /** {@return what `setEqualizedAtEnds` sets} */
    public boolean isEqualizedAtEnds() {
        return nativeGetEqualizeType(handle) != 1;
    }

    /** Sets the smallest gap that `setEqualizeEnabled` makes, in pixels. It has to be less than the greatest one. */
    public void setMinEqualizeMargin(int margin) {
        nativeSetMinEqualizeMargin(handle, margin);
    }

    /** {@return what `setMinEqualizeMargin` sets} */
    public int getMinEqualizeMargin() {
        return nativeGetMinEqualizeMargin(handle);
    }

    /** Sets the greatest gap that `setEqualizeEnabled` makes, in pixels. It has to be more than the smallest one. */
    public void setMaxEqualizeMargin(int margin) {
        nativeSetMaxEqualizeMargin(handle, margin);
    }

    /** {@return what `setMaxEqualizeMargin` sets} */
    public int getMaxEqualizeMargin() {
        return nativeGetMaxEqualizeMargin(handle);
    }

    /** Sets whether the children share the length by their `proportion`. */
    public void setWeightEnabled(boolean enabled) {
        nativeSetWeightEnabled(handle, enabled);
    }

    /** {@return whether the children share the length by their `proportion`} */
    public boolean isWeightEnabled() {
        return nativeGetWeightEnabled(handle);
    }

    /**
     * Adapts the gaps so that whole children fill the length, but for `reveal` pixels of the next one, which
     * show that there is more. The gaps are about `margin` pixels long. The children need equal lengths.
     */
    public void extendWithReveal(int margin, int reveal) {
        nativeSetExtendEnabled(handle, true);
        nativeSetExtendRevealEnabled(handle, true);
        nativeSetDefaultExtendMargin(handle, margin);
        nativeSetExtendRevealLength(handle, reveal);
    }

    /** Switches the mode of `extendWithReveal` on or off. */
    public void setExtendEnabled(boolean enabled) {
        nativeSetExtendEnabled(handle, enabled);
    }

    /** {@return whether the gaps are adapted, as `extendWithReveal` says} */
    public boolean isExtendEnabled() {
        return nativeGetExtendEnabled(handle);
    }

    /** Sets the smallest gap of `extendWithReveal`, in pixels. By default it is 0. */
    public void setMinExtendMargin(int margin) {
        nativeSetMinExtendMargin(handle, margin);
    }

    /** {@return what `setMinExtendMargin` sets} */
    public int getMinExtendMargin() {
        return nativeGetMinExtendMargin(handle);
    }

    /** What the layout has to know of a child. Each setting counts in one mode, which its comment names. */
    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        // -1 stands for no reference size, no ratio and no proportion.
        private int referenceSize = -1;
        private int minWidth;
        private int maxWidth = Integer.MAX_VALUE;
        private int minHeight;
        private int maxHeight = Integer.MAX_VALUE;
        private int hidePriority;
        private float widthRatio = -1;
        private float heightRatio = -1;
        private float proportion = -1;

        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /**
         * Sets the width in pixels that the child counts for when a line is filled. Used with
         * `setFoldEnabled`. Returns this config.
         */
        public LayoutConfig referenceSize(int size) {
            referenceSize = size;
            return this;
        }

        /**
         * Sets the part of the layout's width and height that the child may take, from 0 to 1, margins
         * included. Used with `setScaleEnabled`. Returns this config.
         */
        public LayoutConfig scale(float widthRatio, float heightRatio) {
            this.widthRatio = widthRatio;
            this.heightRatio = heightRatio;
            return this;
        }

        /** Sets the smallest and the largest width for `setScaleEnabled`, in pixels. Returns this config. */
        public LayoutConfig scaleWidthWithin(int min, int max) {
            minWidth = min;
            maxWidth = max;
            return this;
        }

        /** Sets the smallest and the largest height for `setScaleEnabled`, in pixels. Returns this config. */
        public LayoutConfig scaleHeightWithin(int min, int max) {
            minHeight = min;
            maxHeight = max;
            return this;
        }

        /** Sets when `setHideEnabled` hides the child: the greatest number comes first. Returns this config. */
        public LayoutConfig hidePriority(int priority) {
            hidePriority = priority;
            return this;
        }

        /**
         * Sets the child's part of the length for `setWeightEnabled`, from 0 to 1. Children without one
         * share the rest equally. Returns this config.
         */
        public LayoutConfig proportion(float proportion) {
            this.proportion = proportion;
            return this;
        }

        @Override
        void applyTo(long component) {
            int[] all = valuesWith(
                    referenceSize, maxWidth, minWidth, maxHeight, minHeight, hidePriority);
            nativeSetTreskLayoutConfig(
                    component, all, relative, new float[] {widthRatio, heightRatio, proportion});
        }

        static native void nativeSetTreskLayoutConfig(long component, int[] values, boolean relative,
                float[] ratios);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetAlignment(long handle, int alignment);
    native int nativeGetAlignment(long handle);
    native void nativeSetOrientation(long handle, int orientation);
    native int nativeGetOrientation(long handle);
    native void nativeSetMaxWidth(long handle, int width);
    native int nativeGetMaxWidth(long handle);
    native void nativeSetMaxHeight(long handle, int height);
    native int nativeGetMaxHeight(long handle);
    native void nativeSetHorizontalFilteredMin(long handle, int size);
    native void nativeSetVerticalFilteredMin(long handle, int size);
    native void nativeSetFoldEnabled(long handle, boolean enabled);
    native boolean nativeGetFoldEnabled(long handle);
    native void nativeSetFoldDirection(long handle, int direction);
    native int nativeGetFoldDirection(long handle);
    native void nativeSetFoldAlignment(long handle, int alignment);
    native int nativeGetFoldAlignment(long handle);
    native void nativeSetScaleEnabled(long handle, boolean enabled);
    native boolean nativeGetScaleEnabled(long handle);
    native void nativeSetSpecifiedScaleEnabled(long handle, boolean enabled);
    native boolean nativeGetSpecifiedChildScaleEnabled(long handle);
    native void nativeSetHideEnabled(long handle, boolean enabled);
    native boolean nativeGetHideEnabled(long handle);
    native void nativeSetEqualizeEnabled(long handle, boolean enabled);
    native boolean nativeGetEqualizeEnabled(long handle);
    native void nativeSetEqualizeType(long handle, int type);
    native int nativeGetEqualizeType(long handle);
    native void nativeSetMaxEqualizeMargin(long handle, int margin);
    native int nativeGetMaxEqualizeMargin(long handle);
    native void nativeSetMinEqualizeMargin(long handle, int margin);
    native int nativeGetMinEqualizeMargin(long handle);
    native void nativeSetWeightEnabled(long handle, boolean enabled);
    native boolean nativeGetWeightEnabled(long handle);
    native void nativeSetExtendEnabled(long handle, boolean enabled);
    native boolean nativeGetExtendEnabled(long handle);
    native void nativeSetExtendRevealEnabled(long handle, boolean enabled);
    native boolean nativeGetExtendRevealEnabled(long handle);
    native void nativeSetExtendRevealLength(long handle, int length);
    native int nativeGetExtendRevealLength(long handle);
    native void nativeSetDefaultExtendMargin(long handle, int margin);
    native int nativeGetDefaultExtendMargin(long handle);
    native void nativeSetMinExtendMargin(long handle, int margin);
    native int nativeGetMinExtendMargin(long handle);
    native void nativeSetHorizontalStretchEnabled(long handle, boolean enabled);
    native boolean nativeGetHorizontalStretchEnabled(long handle);
    native void nativeSetVerticalStretchEnabled(long handle, boolean enabled);
    native boolean nativeGetVerticalStretchEnabled(long handle);
}
