package kivo.qor.components;

import kivo.qor.components.flex.FlexContainer;
import kivo.qor.components.flex.MeasureRequest;

/** A layout of your own: a {@link FlexContainer} measures and places the children. */
public class FlexLayout extends ComponentContainer {
    /** The engine does not keep it alive. */
    private final FlexContainer mFlexContainer;

    /** Creates a layout without children. */
    public FlexLayout(FlexContainer flexContainer) {
        super(self -> nativeGetHandle(), FlexLayoutCleaner::nativeFlexLayoutRelease);
        mFlexContainer = flexContainer;
        nativeSetFlexContainer(handle, this, mFlexContainer);
    }

    /** Measures a child for a flex container: with the size of its LayoutConfig, within `width` and `height`. */
    public static void measureItem(Component item, MeasureRequest width, MeasureRequest height) {
        int[] wanted = item.mLayoutConfig.values;
        item.nativeEstimateSize(item.getHandle(),
                nativeGetChildMeasureSpec(width.spec(), 0, wanted[ChildConfig.WIDTH]),
                nativeGetChildMeasureSpec(height.spec(), 0, wanted[ChildConfig.HEIGHT]));
    }

    public static native long nativeGetHandle();

    /** The first object has `getComponentAt`, the second the methods of a FlexContainer. */
    public native void nativeSetFlexContainer(
            long handle, Object componentContainer, Object flexContainer);

    static final class FlexLayoutCleaner {
        /** Can be called from any thread. The layout is destroyed on the UI thread. */
        static native void nativeFlexLayoutRelease(long handle);
    }
}
