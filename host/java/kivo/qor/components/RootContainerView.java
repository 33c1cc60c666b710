package kivo.qor.components;

/**
 * The container at the top of a window. It fills the window. An application rarely needs it: `Desktop.show`
 * makes one.
 */
public class RootContainerView extends ComponentContainer {
    /** See `nativeSetOnSlideCallback`. */
    public interface OnSlideListener {
        /** Called when a finger begins to drag in the direction of `nativeSetSlideRecognizerMode`. */
        void onSlideStart(RootContainerView view);
    }

    public OnSlideListener mOnSlideListener;

    /** Creates a container that fills its parent. */
    public RootContainerView() {
        super(self -> nativeGetRootContainerViewHandle());
        mLayoutConfig = new LayoutConfig(MATCH_PARENT, MATCH_PARENT);
    }

    public static native long nativeGetRootContainerViewHandle();

    /** Null removes the listener, and is logged as an error. */
    public native void nativeSetOnSlideCallback(long handle, OnSlideListener listener);
    /** One of the DRAG modes, or 0 for none, as at first. */
    public native void nativeSetSlideRecognizerMode(long handle, int mode);
    public native int nativeGetSlideRecognizerMode(long handle);
}
