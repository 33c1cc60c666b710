package kivo.qor.components.textureprovider;

import kivo.qor.components.Component;

/** A transparent hole for a texture that the host draws itself. */
public class TextureProvider extends Component {
    /** The first layout reports no width or height. */
    public interface OnLayoutChangeListener {
        void onSetWidth(TextureProvider provider, int width);

        void onSetHeight(TextureProvider provider, int height);

        /** The location on screen. */
        void onSetPosition(TextureProvider provider, float x, float y);

        /** The first corner, as the transforms leave it. */
        void onSetAbsPosition(TextureProvider provider, int x, int y);

        void onFirstLayout(TextureProvider provider);
    }

    /** Called for all providers; the engine reads the field at every call. */
    public static OnLayoutChangeListener ON_LAYOUT_CHANGE_LISTENER;

    public TextureProvider() {
        super(self -> nativeGetQorTextureProviderHandle());
    }

    public static native long nativeGetQorTextureProviderHandle();

    public native void nativeSetOnLayoutChangeCallback(long handle);
    /** The next layout counts as the first again. */
    public native void nativeRemoveFromWindow(long handle);
}
