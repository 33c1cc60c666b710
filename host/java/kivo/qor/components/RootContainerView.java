package kivo.qor.components;

/** The root of a screen's content. It fills its parent, and tells when a slide starts on it. */
public class RootContainerView extends ComponentContainer {
    public interface OnSlideListener {
        void onSlideStart(RootContainerView view);
    }

    public OnSlideListener mOnSlideListener;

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
