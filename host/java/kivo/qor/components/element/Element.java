package kivo.qor.components.element;

import java.lang.ref.WeakReference;
import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Something to paint into a rectangle: a background, an icon, a part of another element. Use it on the UI thread. One
 * element can serve several components. Colours are ARGB.
 */
public abstract class Element extends NativeObject {
    // A native such as `nativeSetCallback` tells the engine that there is a listener. From then on, the engine reads
    // the listener from its field at every call.
    /** The change listener, which the engine reads from here. Use `setChangeListener`. */
    public OnChangeListener mOnChangeListener;
    /** The bounds listener, which the engine reads from here. Use `setBoundsChangeListener`. */
    public OnBoundsChangeListener mOnBoundsChangeListener;
    /** The rank listener, which the engine reads from here. Use `setRankChangeListener`. */
    public OnRankChangeListener mOnRankChangeListener;

    /** The native handle, under the name by which the engine reads it. */
    public final long mNativeElementPtr = handle;

    /** The shared properties, kept alive here; null while the element uses its own. */
    SharedProps mProps;

    /** What `setBounds` has set; null if it was not called. */
    private int[] bounds;
    /**
     * The component that uses this element; null if `forComponent` has not been called. Many components can use an
     * element without states: then it is the latest.
     */
    private WeakReference<Component> latestUser;
    /** The element of which this one is a copy; null if it is no copy. */
    private Element original;

    /** Takes over a native element. */
    protected Element(long handle) {
        super(handle, ElementCleaner::nativeElementRelease);
        CallbackHelper.add(handle, this);
    }

    /**
     * Sets the size at which the element is drawn as an icon, a thumb or a star: `setBounds(0, 0, 48, 48)` is 48 pixels
     * square. A background ignores it, as it fills its component.
     */
    public void setBounds(int left, int top, int right, int bottom) {
        bounds = new int[] {left, top, right, bottom};
        nativeSetBounds(handle, bounds);
    }

    /** Sets a listener that is called when the element has to be drawn again. Null removes the listener. */
    public void setChangeListener(OnChangeListener listener) {
        mOnChangeListener = listener;
        nativeSetCallback(handle, listener);
    }

    /** Sets a listener that is called when the element has got other bounds. Null removes the listener. */
    public void setBoundsChangeListener(OnBoundsChangeListener listener) {
        mOnBoundsChangeListener = listener;
        nativeSetBoundsCallback(handle, listener);
    }

    /** Sets a listener that is called when the element has got another rank. Null removes the listener. */
    public void setRankChangeListener(OnRankChangeListener listener) {
        mOnRankChangeListener = listener;
        nativeRegisterOnRankChange(handle, listener);
    }

    /**
     * Returns the element that `component` is to use in place of this one. An element shows the
     * state of only one component, so this is a copy if the element shows states and another
     * component uses it already. Components call this method themselves. Later changes of this
     * element don't reach the copy.
     */
    public final Element forComponent(Component component) {
        Component user = latestUser == null ? null : latestUser.get();
        if (user == component) {
            return this;
        }
        if (original != null) {
            // This is a copy for another component. The original can make one for this component too.
            return original.forComponent(component);
        }
        Element chosen = user == null ? this : copyWithBoundsIfStateful();
        chosen.latestUser = new WeakReference<>(component);
        return chosen;
    }

    private Element copyWithBoundsIfStateful() {
        Element copy = copyIfStateful();
        if (copy == this) {
            return this;
        }
        copy.original = this;
        if (bounds != null) {
            copy.setBounds(bounds[0], bounds[1], bounds[2], bounds[3]);
        }
        return copy;
    }

    /** Returns a copy with the same parts if the element shows states, and otherwise the element itself. */
    Element copyIfStateful() {
        return this;
    }

    /**
     * Called when the layout direction changes, but only if a tool has enabled that with
     * `nativeEnableLayoutDirectionCallback`. Return true to have the element drawn again.
     */
    protected boolean onLayoutDirectionChangeInternal(Element element, int direction) {
        return false;
    }

    /** A listener for changes of an element. */
    public interface OnChangeListener {
        /** Called when the element has to be drawn again. */
        void onChange(Element element);
    }

    /** A listener for the bounds of an element. */
    public interface OnBoundsChangeListener {
        /** Called when the element has got other bounds. */
        void onBoundsChanged(Element element, Rect bounds);
    }

    /** A listener for the rank of an element. */
    public interface OnRankChangeListener {
        /** Called when the element has got another rank. `nativeSetRank` returns what this method returns. */
        boolean onRankChange(int rank);
    }

    // Geometry. -----------------------------------------------------------------------------------

    /** Sets the bounds: left, top, right and bottom in pixels. */
    public static native void nativeSetBounds(long handle, int[] bounds);
    /** {@return left, top, right and bottom in pixels} */
    public static native int[] nativeGetBounds(long handle);
    /** {@return the width of the bounds in pixels; -1 if none are set} */
    public static native int nativeGetWidth(long handle);
    /** {@return the height of the bounds in pixels; -1 if none are set} */
    public static native int nativeGetHeight(long handle);
    /** {@return the element's own width in pixels, such as that of a picture; 0 if it has none} */
    public static native int nativeGetMinWidth(long handle);
    /** {@return the element's own height in pixels, such as that of a picture; 0 if it has none} */
    public static native int nativeGetMinHeight(long handle);
    /** {@return the element's own width in pixels, such as that of a picture; -1 if it has none} */
    public static native int nativeGetOptimalWidth(long handle);
    /** {@return the element's own height in pixels, such as that of a picture; -1 if it has none} */
    public static native int nativeGetOptimalHeight(long handle);
    /** {@return the left, top, right and bottom padding in pixels} */
    public static native int[] nativeGetPadding(long handle);
    /**
     * Sets the layout direction: 0 left to right, 1 right to left. Returns whether the element has to be drawn again.
     */
    public static native boolean nativeSetLayoutDirection(long handle, int direction);
    /** {@return what {@link #nativeSetLayoutDirection} sets} */
    public static native int nativeGetLayoutDirection(long handle);
    /** Sets whether the element is mirrored in a right-to-left layout. Off by default. */
    public static native void nativeSetInheritDirection(long handle, boolean inherit);
    /** {@return what {@link #nativeSetInheritDirection} sets} */
    public static native boolean nativeIsInheritDirection(long handle);

    // Appearance. ---------------------------------------------------------------------------------

    /** Has the element drawn again. */
    public static native void nativeInvalidate(long handle);
    /** Sets how opaque the element is: from 0, invisible, to 255, the default. */
    public static native void nativeSetAlpha(long handle, int alpha);
    /** {@return what {@link #nativeSetAlpha} sets} */
    public static native int nativeGetAlpha(long handle);
    /**
     * Despite its name, does not hide the element: sets whether an animation in it goes on. `restart` begins the
     * animation anew. Returns whether the setting has changed.
     */
    public static native boolean nativeSetVisible(long handle, boolean visible, boolean restart);
    /** {@return what {@link #nativeSetVisible} sets} */
    public static native boolean nativeIsVisible(long handle);
    /**
     * Sets a number from 0 to 10000, for example how much of a CropElement is shown; 0 by default. Returns false if it
     * has this rank already, and otherwise what the rank listener returns.
     */
    public static native boolean nativeSetRank(long handle, int rank);
    /** {@return what {@link #nativeSetRank} sets} */
    public static native int nativeGetRank(long handle);
    /** {@return whether the element looks different in different states of its component} */
    public static native boolean nativeIsStateful(long handle);
    /** Sets a matrix that changes the colours: 4 rows of 5 values. Null removes it. */
    public static native void nativeSetColorMatrix(long handle, float[] matrix);
    /**
     * Tints the element with these colours, which are copied. The tint appears with the next change of the component's
     * state.
     */
    public static native void nativeSetStateColor(long handle, long stateColor);
    /**
     * Sets how the tint is blended with the element: one of the BLEND constants of {@link kivo.qor.render.Paint}, by
     * default `BLEND_SOURCE_IN`. It takes effect with the next change of the component's state.
     */
    public static native void nativeSetBlendMode(long handle, int mode);

    // Listeners. ----------------------------------------------------------------------------------

    /** Sets the change listener, which has to be in `mOnChangeListener`. Null removes it. */
    public native void nativeSetCallback(long handle, OnChangeListener listener);
    /** Sets the bounds listener, which has to be in `mOnBoundsChangeListener`. Null removes it. */
    public native void nativeSetBoundsCallback(long handle, OnBoundsChangeListener listener);
    /** Sets the rank listener, which has to be in `mOnRankChangeListener`. Null removes it. */
    public native void nativeRegisterOnRankChange(long handle, OnRankChangeListener listener);
    /** Sets whether `onLayoutDirectionChangeInternal` is called. By default it is not. */
    public native void nativeEnableLayoutDirectionCallback(long handle, boolean enable);

    static final class ElementCleaner {
        static native void nativeElementRelease(long handle);
    }

    /** The settings of an element that several elements may share. Each kind of element has its own. */
    public static class SharedProps extends NativeObject {
        /** Takes over native properties. */
        protected SharedProps(long handle) {
            super(handle, SharedPropsCleaner::nativeRelease);
        }

        static final class SharedPropsCleaner {
            static native void nativeRelease(long handle);
        }
    }
}
