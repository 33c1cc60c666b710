package kivo.qor.components.surfaceprovider;

import kivo.qor.components.Component;

/**
 * A transparent hole in the picture, behind which the program that shows the window draws something itself, such as a
 * video. The windows of `kivo.qor.desktop` draw nothing there.
 */
public class SurfaceProvider extends Component {
    /** The listener, which the engine reads from here. */
    private static OnLayoutChangeListener ON_LAYOUT_CHANGE_LISTENER;

    /** Creates a hole. */
    public SurfaceProvider() {
        super(self -> nativeGetQORSurfaceProviderHandle());
        nativeSetOnLayoutChangeCallback(handle);
    }

    /** Sets the listener of all holes of this class. Call it before they are shown. Null removes it. */
    public static void setLayoutChangeListener(OnLayoutChangeListener listener) {
        ON_LAYOUT_CHANGE_LISTENER = listener;
    }

    /** Learns where the hole is. All sizes and places are in pixels. */
    public interface OnLayoutChangeListener {
        /** Called when the width has changed, but not for the first layout. */
        void onSetWidth(SurfaceProvider provider, int width);

        /** Called when the height has changed, but not for the first layout. */
        void onSetHeight(SurfaceProvider provider, int height);

        /** Called when the place on the screen has changed. */
        void onSetPosition(SurfaceProvider provider, float x, float y);

        /** Called after the first layout: ask the component for its size here. */
        void onFirstLayout(SurfaceProvider provider);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetQORSurfaceProviderHandle();
    native void nativeSetOnLayoutChangeCallback(long handle);
    /** Despite its name, only has `onFirstLayout` called again after the next layout. */
    native void nativeRemoveFromWindow(long handle);
}
