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

    /**
     * Sets where the children stand if there is free space: {@link Alignment} constants. The default is the
     * start and the top.
     */
    public void setAlignment(int alignment) {
        nativeSetAlignment(handle, alignment);
    }

    /**
     * Sets whether a row goes on in a new line where the next child would not fit. Its width must not be
     * MATCH_CONTENT.
     */
    public void setFoldEnabled(boolean enabled) {
        nativeSetFoldEnabled(handle, enabled);
    }

    /**
     * Sets whether children are scaled. Each child whose config has a `scale` is scaled to fit into
     * that share of the layout's width and height. If no child has one, all children grow or shrink
     * by one factor until they fill the layout.
     */
    public void setScaleEnabled(boolean enabled) {
        nativeSetScaleEnabled(handle, enabled);
    }

    /**
     * Sets whether children are hidden until the others fit, those with the greatest `hidePriority`
     * first. If all have the same priority, none is hidden. In this mode, the layout also shows
     * children that you have hidden with `setVisibility`, if they fit: remove them instead.
     */
    public void setHideEnabled(boolean enabled) {
        nativeSetHideEnabled(handle, enabled);
    }

    /** Sets whether the free length becomes equal gaps, between the children and at both ends. */
    public void setEqualizeEnabled(boolean enabled) {
        nativeSetEqualizeEnabled(handle, enabled);
    }

    /** Sets whether the children share the length by their `proportion`. */
    public void setWeightEnabled(boolean enabled) {
        nativeSetWeightEnabled(handle, enabled);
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

    /** Creates the native layout. */
    public static native long nativeGetHandle();

    public native void nativeSetAlignment(long handle, int alignment);
    public native int nativeGetAlignment(long handle);
    public native void nativeSetOrientation(long handle, int orientation);
    public native int nativeGetOrientation(long handle);
    public native void nativeSetMaxWidth(long handle, int width);
    public native int nativeGetMaxWidth(long handle);
    public native void nativeSetMaxHeight(long handle, int height);
    public native int nativeGetMaxHeight(long handle);
    /** Sets the smallest width of the layout. Ignored if it is negative, or greater than the maximum. */
    public native void nativeSetHorizontalFilteredMin(long handle, int size);
    /** Sets the smallest height of the layout. Ignored if it is negative, or greater than the maximum. */
    public native void nativeSetVerticalFilteredMin(long handle, int size);

    public native void nativeSetFoldEnabled(long handle, boolean enabled);
    public native boolean nativeGetFoldEnabled(long handle);
    /** Sets where a new line goes: 0 below the others, any other number above them. */
    public native void nativeSetFoldDirection(long handle, int direction);
    public native int nativeGetFoldDirection(long handle);
    public native void nativeSetFoldAlignment(long handle, int alignment);
    public native int nativeGetFoldAlignment(long handle);

    public native void nativeSetScaleEnabled(long handle, boolean enabled);
    public native boolean nativeGetScaleEnabled(long handle);
    /** Has no effect: a child is scaled by itself if its config has a `scale`. */
    public native void nativeSetSpecifiedScaleEnabled(long handle, boolean enabled);
    public native boolean nativeGetSpecifiedChildScaleEnabled(long handle);

    public native void nativeSetHideEnabled(long handle, boolean enabled);
    public native boolean nativeGetHideEnabled(long handle);

    public native void nativeSetEqualizeEnabled(long handle, boolean enabled);
    public native boolean nativeGetEqualizeEnabled(long handle);
    /** Sets where the gaps are: 1 only between the children, any other number also at both ends. */
    public native void nativeSetEqualizeType(long handle, int type);
    public native int nativeGetEqualizeType(long handle);
    public native void nativeSetMaxEqualizeMargin(long handle, int margin);
    public native int nativeGetMaxEqualizeMargin(long handle);
    public native void nativeSetMinEqualizeMargin(long handle, int margin);
    public native int nativeGetMinEqualizeMargin(long handle);

    public native void nativeSetWeightEnabled(long handle, boolean enabled);
    public native boolean nativeGetWeightEnabled(long handle);

    public native void nativeSetExtendEnabled(long handle, boolean enabled);
    public native boolean nativeGetExtendEnabled(long handle);
    public native void nativeSetExtendRevealEnabled(long handle, boolean enabled);
    public native boolean nativeGetExtendRevealEnabled(long handle);
    public native void nativeSetExtendRevealLength(long handle, int length);
    public native int nativeGetExtendRevealLength(long handle);
    public native void nativeSetDefaultExtendMargin(long handle, int margin);
    public native int nativeGetDefaultExtendMargin(long handle);
    public native void nativeSetMinExtendMargin(long handle, int margin);
    public native int nativeGetMinExtendMargin(long handle);

    /**
     * Makes the width of the layout MATCH_PARENT, whatever width is set. The width stays MATCH_PARENT when this is
     * switched off again. This is a mode too, and the last one in their order.
     */
    public native void nativeSetHorizontalStretchEnabled(long handle, boolean enabled);
    public native boolean nativeGetHorizontalStretchEnabled(long handle);
    /** Like {@link #nativeSetHorizontalStretchEnabled}, but for the height. */
    public native void nativeSetVerticalStretchEnabled(long handle, boolean enabled);
    public native boolean nativeGetVerticalStretchEnabled(long handle);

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

        /** `applyTo` shows which settings the arrays hold, and in which order. */
        public static native void nativeSetTreskLayoutConfig(
                long component, int[] values, boolean relative, float[] ratios);
    }
}
