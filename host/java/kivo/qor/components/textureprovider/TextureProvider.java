package kivo.qor.components.textureprovider;

import kivo.qor.components.Component;

/**
 * A transparent hole in the picture, behind which the program that shows the window draws a texture itself. The windows
 * of `kivo.qor.desktop` draw nothing there.
 */
public class TextureProvider extends Component {
    /** The listener, which the engine reads from here. */
    private static OnLayoutChangeListener ON_LAYOUT_CHANGE_LISTENER;

    /** Creates a hole. */
    public TextureProvider() {
        super(self -> nativeGetQorTextureProviderHandle());
        nativeSetOnLayoutChangeCallback(handle);
    }

    /** Sets the listener of all holes of this class. Call it before they are shown. Null removes it. */
    public static void setLayoutChangeListener(OnLayoutChangeListener listener) {
        ON_LAYOUT_CHANGE_LISTENER = listener;
    }

    /** Learns where the hole is. All sizes and places are in pixels. */
    public interface OnLayoutChangeListener {
        /** Called when the width has changed, but not for the first layout. */
        void onSetWidth(TextureProvider provider, int width);

        /** Called when the height has changed, but not for the first layout. */
        void onSetHeight(TextureProvider provider, int height);

        /** Called when the place on the screen has changed, with the upper left corner of the hole's bounds. */
        void onSetPosition(TextureProvider provider, float x, float y);

        /**
         * Called after `onSetPosition`, with the upper left corner of the hole itself. If the hole is rotated, its
         * bounds have another corner.
         */
        void onSetAbsPosition(TextureProvider provider, int x, int y);

        /** Called after the first layout: ask the component for its size here. */
        void onFirstLayout(TextureProvider provider);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetQorTextureProviderHandle();
    native void nativeSetOnLayoutChangeCallback(long handle);
    /** Despite its name, only has `onFirstLayout` called again after the next layout. */
    native void nativeRemoveFromWindow(long handle);
}
