package kivo.qor.components;

/**
 * A column or a row that adapts its children to the space that it gets. Of the modes that are on,
 * the first of these is kept: fold, scale, hide, equalize, weight, extend, stretch.
 *
 * <pre>
 * TreskLayout bar = new TreskLayout(DirectionalLayout.HORIZONTAL);
 * bar.setHideEnabled(true);
 * bar.addComponent(share, new TreskLayout.LayoutConfig(48, 48).hidePriority(2));
 * </pre>
 */
public class TreskLayout extends ComponentContainer {
    /** A column. */
    public TreskLayout() {
        super(self -> nativeGetHandle());
    }

    public TreskLayout(int orientation) {
        this();
        nativeSetOrientation(handle, orientation);
    }

    @Override
    ChildConfig<?> newLayoutConfig() {
        return new LayoutConfig(0, 0);
    }

    /** One of the {@link Alignment} constants. */
    public void setAlignment(int alignment) {
        nativeSetAlignment(handle, alignment);
    }

    /** A row of a given width goes on in a new line where the next child would not fit. */
    public void setFoldEnabled(boolean enabled) {
        nativeSetFoldEnabled(handle, enabled);
    }

    /** All children grow or shrink by one factor until they fill the layout, or each by its own `scale`. */
    public void setScaleEnabled(boolean enabled) {
        nativeSetScaleEnabled(handle, enabled);
    }

    /**
     * Hides the children of the greatest `hidePriority` until the others fit; none if all have the same.
     * The layout then shows all children that fit, also one that was hidden by its visibility:
     * remove that one instead.
     */
    public void setHideEnabled(boolean enabled) {
        nativeSetHideEnabled(handle, enabled);
    }

    /** The free length becomes equal gaps, between the children and at both ends. */
    public void setEqualizeEnabled(boolean enabled) {
        nativeSetEqualizeEnabled(handle, enabled);
    }

    /** The children share the length by their `proportion`. */
    public void setWeightEnabled(boolean enabled) {
        nativeSetWeightEnabled(handle, enabled);
    }

    /** Whole children, about `margin` apart, fill the length but for `reveal` of the next. */
    public void extendWithReveal(int margin, int reveal) {
        nativeSetExtendEnabled(handle, true);
        nativeSetExtendRevealEnabled(handle, true);
        nativeSetDefaultExtendMargin(handle, margin);
        nativeSetExtendRevealLength(handle, reveal);
    }

    public static native long nativeGetHandle();

    public native void nativeSetAlignment(long handle, int alignment);
    public native int nativeGetAlignment(long handle);
    public native void nativeSetOrientation(long handle, int orientation);
    public native int nativeGetOrientation(long handle);
    public native void nativeSetMaxWidth(long handle, int width);
    public native int nativeGetMaxWidth(long handle);
    public native void nativeSetMaxHeight(long handle, int height);
    public native int nativeGetMaxHeight(long handle);
    public native void nativeSetHorizontalFilteredMin(long handle, int size);
    public native void nativeSetVerticalFilteredMin(long handle, int size);

    public native void nativeSetFoldEnabled(long handle, boolean enabled);
    public native boolean nativeGetFoldEnabled(long handle);
    /** With 0 a new line goes below the others, else above them. */
    public native void nativeSetFoldDirection(long handle, int direction);
    public native int nativeGetFoldDirection(long handle);
    public native void nativeSetFoldAlignment(long handle, int alignment);
    public native int nativeGetFoldAlignment(long handle);

    public native void nativeSetScaleEnabled(long handle, boolean enabled);
    public native boolean nativeGetScaleEnabled(long handle);
    public native void nativeSetSpecifiedScaleEnabled(long handle, boolean enabled);
    public native boolean nativeGetSpecifiedChildScaleEnabled(long handle);

    public native void nativeSetHideEnabled(long handle, boolean enabled);
    public native boolean nativeGetHideEnabled(long handle);

    public native void nativeSetEqualizeEnabled(long handle, boolean enabled);
    public native boolean nativeGetEqualizeEnabled(long handle);
    /** 1 for gaps only between the children; else both ends have one too. */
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

    /** The layout takes its parent's width for good; vertical stretch its height. */
    public native void nativeSetHorizontalStretchEnabled(long handle, boolean enabled);
    public native boolean nativeGetHorizontalStretchEnabled(long handle);
    public native void nativeSetVerticalStretchEnabled(long handle, boolean enabled);
    public native boolean nativeGetVerticalStretchEnabled(long handle);

    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int referenceSize = -1;
        private int minWidth;
        private int maxWidth = Integer.MAX_VALUE;
        private int minHeight;
        private int maxHeight = Integer.MAX_VALUE;
        private int hidePriority;
        private float widthRatio = -1;
        private float heightRatio = -1;
        private float proportion = -1;

        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /** Folding: the width that the child counts for. */
        public LayoutConfig referenceSize(int size) {
            referenceSize = size;
            return this;
        }

        /** Scaling: the part of the layout that this child may take. */
        public LayoutConfig scale(float widthRatio, float heightRatio) {
            this.widthRatio = widthRatio;
            this.heightRatio = heightRatio;
            return this;
        }

        public LayoutConfig scaleWidthWithin(int min, int max) {
            minWidth = min;
            maxWidth = max;
            return this;
        }

        public LayoutConfig scaleHeightWithin(int min, int max) {
            minHeight = min;
            maxHeight = max;
            return this;
        }

        /** Hiding: the greatest goes first. */
        public LayoutConfig hidePriority(int priority) {
            hidePriority = priority;
            return this;
        }

        /** Weights: the child's part of the length. Those without one share the rest equally. */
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

        /** The arrays as applyTo fills them. */
        public static native void nativeSetTreskLayoutConfig(
                long component, int[] values, boolean relative, float[] ratios);
    }
}
