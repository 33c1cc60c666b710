package kivo.qor.components.element;

import java.lang.ref.WeakReference;
import java.util.List;
import kivo.qor.colors.StateColor;
import kivo.qor.components.Component;
import kivo.qor.render.Paint;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Something to paint into a rectangle: a background, an icon, a part of another element. Use it on the UI thread. One
 * element can serve several components. Colours are ARGB.
 *
 * <p>An element can be a part of several others, but not of itself: the method that would add it throws an
 * IllegalArgumentException.
 */
public abstract class Element extends NativeObject {
    // A native such as `nativeSetCallback` tells the engine that there is a listener. From then on, the engine reads
    // the listener from its field at every call.
    OnChangeListener mOnChangeListener;
    OnBoundsChangeListener mOnBoundsChangeListener;
    OnRankChangeListener mOnRankChangeListener;

    /** The native handle, under the name by which the engine reads it. */
    final long mNativeElementPtr = handle;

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
    Element(long handle) {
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
        keepAlive();
    }

    /** Returns the bounds in pixels, or null if there are none yet. Those of a background are its component's size. */
    public Rect getBounds() {
        int[] edges = nativeGetBounds(handle);
        return kept(nativeGetWidth(handle)) < 0 ? null : new Rect(edges[0], edges[1], edges[2], edges[3]);
    }

    /** {@return the element's own width in pixels, such as that of a picture; -1 if it has none} */
    public int getOptimalWidth() {
        return kept(nativeGetOptimalWidth(handle));
    }

    /** {@return the element's own height in pixels, such as that of a picture; -1 if it has none} */
    public int getOptimalHeight() {
        return kept(nativeGetOptimalHeight(handle));
    }

    /** {@return the left, top, right and bottom padding in pixels} */
    public int[] getPadding() {
        return kept(nativeGetPadding(handle));
    }

    /**
     * Sets how opaque the element, with all elements inside it, is: from 0, invisible, to 255, the default. In a
     * {@link ShapeElement}, this replaces the alpha of a single colour, and fades a gradient twice: 128 leaves a
     * quarter.
     */
    public void setAlpha(int alpha) {
        nativeSetAlpha(handle, alpha);
        keepAlive();
    }

    /** {@return what `setAlpha` sets; always 255 for a LayerElement} */
    public int getAlpha() {
        return kept(nativeGetAlpha(handle));
    }

    /**
     * Sets a matrix that changes all colours: 4 rows of 5 values, the last of each from 0 to 255. Null removes it. A
     * {@link LayerElement} and a {@link StateElement} ignore the matrix: set it for the elements inside.
     */
    public void setColorMatrix(float[] matrix) {
        nativeSetColorMatrix(handle, matrix);
        keepAlive();
    }

    /**
     * Gives everything that the element draws the colour for the state of its component. If there is none for a state,
     * the element keeps its own colours. One that is shown already changes with the next state. A {@link LayerElement}
     * and a {@link StateElement} ignore the tint: set it for the elements inside.
     */
    public void setTint(StateColor colors) {
        setTint(colors, Paint.BLEND_SOURCE_IN);
    }

    /** Like the other `setTint`, but blends the colours in this way: one of the BLEND constants of {@link Paint}. */
    public void setTint(StateColor colors, int blendMode) {
        nativeSetStateColor(handle, colors.getHandle());
        nativeSetBlendMode(handle, blendMode);
        keepAlive(colors);
    }

    /** Sets whether the element is mirrored in a right-to-left layout. Off by default. */
    public void setAutoMirrored(boolean enabled) {
        nativeSetInheritDirection(handle, enabled);
        keepAlive();
    }

    /** {@return whether the element is mirrored in a right-to-left layout} */
    public boolean isAutoMirrored() {
        return kept(nativeIsInheritDirection(handle));
    }

    /** {@return whether the element looks different in different states of its component} */
    public boolean isStateful() {
        return kept(nativeIsStateful(handle));
    }

    /** Has the element drawn again, for example because you have drawn into its picture. */
    public void invalidate() {
        nativeInvalidate(handle);
        keepAlive();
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

    /** Returns the elements that this one draws. Those that are null count as none. */
    List<Element> getParts() {
        return List.of();
    }

    /** Returns whether this is the element, or draws it. */
    boolean contains(Element element) {
        return this == element || getParts().stream().anyMatch(part -> part != null && part.contains(element));
    }

    /**
     * Called before this element gets a part. Throws an IllegalArgumentException if the part draws this element, as
     * that would never end.
     */
    final void checkPart(Element part) {
        if (part != null && part.contains(this)) {
            throw new IllegalArgumentException("An element cannot contain itself");
        }
    }

    /**
     * Called when the layout direction changes, but only after `nativeEnableLayoutDirectionCallback`. Return true to
     * have the element drawn again.
     */
    boolean onLayoutDirectionChangeInternal(Element element, int direction) {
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
        /** Called when a {@link CropElement} has got another rank. The result has no effect. */
        boolean onRankChange(int rank);
    }

    /** The settings of an element that several elements may share. Each kind of element has its own. */
    public static class SharedProps extends NativeObject {
        /** Takes over native properties. */
        SharedProps(long handle) {
            super(handle, SharedPropsCleaner::nativeRelease);
        }

        static final class SharedPropsCleaner {
            static native void nativeRelease(long handle);
        }
    }

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeSetBounds(long handle, int[] bounds);
    static native int[] nativeGetBounds(long handle);
    static native int nativeGetWidth(long handle);
    static native int nativeGetHeight(long handle);
    static native int nativeGetMinWidth(long handle);
    static native int nativeGetMinHeight(long handle);
    static native int nativeGetOptimalWidth(long handle);
    static native int nativeGetOptimalHeight(long handle);
    static native int[] nativeGetPadding(long handle);
    static native boolean nativeSetLayoutDirection(long handle, int direction);
    static native int nativeGetLayoutDirection(long handle);
    static native void nativeSetInheritDirection(long handle, boolean inherit);
    static native boolean nativeIsInheritDirection(long handle);
    static native void nativeInvalidate(long handle);
    static native void nativeSetAlpha(long handle, int alpha);
    static native int nativeGetAlpha(long handle);
    /**
     * Despite its name, does not hide the element: sets whether an animation in it goes on. `restart` begins the
     * animation anew. Returns whether the setting has changed.
     */
    static native boolean nativeSetVisible(long handle, boolean visible, boolean restart);
    static native boolean nativeIsVisible(long handle);
    static native boolean nativeSetRank(long handle, int rank);
    static native int nativeGetRank(long handle);
    static native boolean nativeIsStateful(long handle);
    static native void nativeSetColorMatrix(long handle, float[] matrix);
    static native void nativeSetStateColor(long handle, long stateColor);
    static native void nativeSetBlendMode(long handle, int mode);
    native void nativeSetCallback(long handle, OnChangeListener listener);
    native void nativeSetBoundsCallback(long handle, OnBoundsChangeListener listener);
    native void nativeRegisterOnRankChange(long handle, OnRankChangeListener listener);
    native void nativeEnableLayoutDirectionCallback(long handle, boolean enable);

    static final class ElementCleaner {
        static native void nativeElementRelease(long handle);
    }
}
