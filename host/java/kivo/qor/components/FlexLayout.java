package kivo.qor.components;

import kivo.qor.components.flex.FlexContainer;

/** A container whose children a {@link FlexContainer} measures and places. */
public class FlexLayout extends ComponentContainer {
    /** The engine does not keep it alive. */
    private final FlexContainer mFlexContainer;

    public FlexLayout(FlexContainer flexContainer) {
        super(self -> nativeGetHandle(), FlexLayoutCleaner::nativeFlexLayoutRelease);
        mFlexContainer = flexContainer;
        nativeSetFlexContainer(handle, this, mFlexContainer);
    }

    public static native long nativeGetHandle();

    /** The first has `getComponentAt`, the second the methods of a FlexContainer. */
    public native void nativeSetFlexContainer(
            long handle, Object componentContainer, Object flexContainer);

    static final class FlexLayoutCleaner {
        /** From any thread: the layout ends on the UI thread. */
        static native void nativeFlexLayoutRelease(long handle);
    }
}
