package kivo.qor.components;

/** A container for a whole screen: it fills its parent, and can report when a finger begins to drag on it. */
public class RootContainerView extends ComponentContainer {
    OnSlideListener mOnSlideListener;  // read by the engine at every call

    /** Creates a container that fills its parent. */
    public RootContainerView() {
        super(self -> nativeGetRootContainerViewHandle());
        mLayoutConfig = new LayoutConfig(MATCH_PARENT, MATCH_PARENT);  // the engine's object has this size already
    }

    /**
     * Sets a listener that is called when a finger begins to drag on the container in the direction of `mode`, one of
     * the DRAG constants. Null removes the listener.
     */
    public void setSlideListener(int mode, OnSlideListener listener) {
        mOnSlideListener = listener;
        nativeSetSlideRecognizerMode(handle, listener == null ? 0 : mode);
        if (listener != null) {  // the native logs null as an error
            nativeSetOnSlideCallback(handle, listener);
        }
    }

    /** See {@link #setSlideListener}. */
    public interface OnSlideListener {
        /** Called when a finger begins to drag in the direction that `setSlideListener` got. */
        void onSlideStart(RootContainerView view);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetRootContainerViewHandle();
    native void nativeSetOnSlideCallback(long handle, OnSlideListener listener);
    native void nativeSetSlideRecognizerMode(long handle, int mode);
    native int nativeGetSlideRecognizerMode(long handle);
}
