package kivo.qor.components;

import kivo.qor.components.flex.FlexContainer;
import kivo.qor.components.flex.MeasureRequest;

/** A layout of your own: a {@link FlexContainer} measures and places the children. */
public class FlexLayout extends ComponentContainer {
    /** Kept alive here: the engine has only a weak reference to it. */
    private final FlexContainer flexContainer;

    /** Creates a layout without children. */
    public FlexLayout(FlexContainer flexContainer) {
        super(self -> nativeGetHandle(), FlexLayoutCleaner::nativeFlexLayoutRelease);
        this.flexContainer = flexContainer;
        nativeSetFlexContainer(handle, this, flexContainer);
    }

    /** Measures a child for a flex container: with the size of its LayoutConfig, within `width` and `height`. */
    public static void measureItem(Component item, MeasureRequest width, MeasureRequest height) {
        int[] size = item.mLayoutConfig.values;
        item.nativeEstimateSize(item.getHandle(),
                nativeGetChildMeasureSpec(width.spec(), /*padding=*/0, size[ChildConfig.WIDTH]),
                nativeGetChildMeasureSpec(height.spec(), /*padding=*/0, size[ChildConfig.HEIGHT]));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetFlexContainer(long handle, Object componentContainer, Object flexContainer);

    static final class FlexLayoutCleaner {
        /** Can be called from any thread. The layout is destroyed on the UI thread. */
        static native void nativeFlexLayoutRelease(long handle);
    }
}
