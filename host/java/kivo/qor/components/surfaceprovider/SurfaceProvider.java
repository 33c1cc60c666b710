package kivo.qor.components.surfaceprovider;

import kivo.qor.components.Component;

/** A transparent hole for a surface that the host draws itself. */
public class SurfaceProvider extends Component {
    /** The first layout reports no width or height. */
    public interface OnLayoutChangeListener {
        void onSetWidth(SurfaceProvider provider, int width);

        void onSetHeight(SurfaceProvider provider, int height);

        /** The location on screen. */
        void onSetPosition(SurfaceProvider provider, float x, float y);

        void onFirstLayout(SurfaceProvider provider);
    }

    /** Called for all providers; the engine reads the field at every call. */
    public static OnLayoutChangeListener ON_LAYOUT_CHANGE_LISTENER;

    public SurfaceProvider() {
        super(self -> nativeGetQORSurfaceProviderHandle());
    }

    public static native long nativeGetQORSurfaceProviderHandle();

    public native void nativeSetOnLayoutChangeCallback(long handle);
    /** The next layout counts as the first again. */
    public native void nativeRemoveFromWindow(long handle);
}
