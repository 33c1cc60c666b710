package kivo.qor.components.element;

import java.lang.ref.WeakReference;
import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Something to paint inside a rectangle: a background, a foreground, a part of another element. It
 * belongs to the UI thread, and ends there, so never during a call. Colours are ARGB.
 */
public abstract class Element extends NativeObject {
    // The engine reads a listener from its field at every call, once its native has installed it.
    public OnChangeListener mOnChangeListener;
    public OnBoundsChangeListener mOnBoundsChangeListener;
    public OnRankChangeListener mOnRankChangeListener;

    /** The handle, under the name by which the engine reads it. */
    public final long mNativeElementPtr = handle;

    /** The shared properties, kept alive here; null while the element uses its own. */
    SharedProps mProps;

    private int[] mBounds;
    private WeakReference<Component> mUser;
    /** What this is a copy of; null for none. */
    private Element mOriginal;

    /** Takes over a native element. */
    protected Element(long handle) {
        super(handle, ElementCleaner::nativeElementRelease);
        CallbackHelper.add(handle, this);
    }

    public void setBounds(int left, int top, int right, int bottom) {
        mBounds = new int[] {left, top, right, bottom};
        nativeSetBounds(handle, mBounds);
    }

    /**
     * Returns the element that `component` is to use in place of this one. An element that shows states can show
     * those of one component only, so each further component gets a copy. The copy does not follow later changes.
     */
    public final Element forComponent(Component component) {
        Component user = mUser == null ? null : mUser.get();
        if (user == component) {
            return this;
        }
        if (mOriginal != null) {
            return mOriginal.forComponent(component);
        }
        Element own = user == null ? this : copyIfStateful();
        if (own != this) {
            own.mOriginal = this;
            if (mBounds != null) {
                own.setBounds(mBounds[0], mBounds[1], mBounds[2], mBounds[3]);
            }
        }
        own.mUser = new WeakReference<>(component);
        return own;
    }

    /** Returns a copy with the same parts if the element shows states, and otherwise the element itself. */
    Element copyIfStateful() {
        return this;
    }

    /**
     * Called when the layout direction changes, if `nativeEnableLayoutDirectionCallback` has enabled that. Return true
     * to have the element drawn again.
     */
    protected boolean onLayoutDirectionChangeInternal(Element element, int direction) {
        return false;
    }

    public interface OnChangeListener {
        void onChange(Element element);
    }

    public interface OnBoundsChangeListener {
        void onBoundsChanged(Element element, Rect bounds);
    }

    public interface OnRankChangeListener {
        boolean onRankChange(int rank);
    }

    // Geometry. -----------------------------------------------------------------------------------

    /** Rectangles are arrays of left, top, right and bottom. */
    public static native void nativeSetBounds(long handle, int[] bounds);
    /** {@return what {@link #setBounds} sets} */
    public static native int[] nativeGetBounds(long handle);
    /** -1 without bounds. */
    public static native int nativeGetWidth(long handle);
    public static native int nativeGetHeight(long handle);
    /** 0 without a size of its own, where the optimal size is -1. */
    public static native int nativeGetMinWidth(long handle);
    public static native int nativeGetMinHeight(long handle);
    public static native int nativeGetOptimalWidth(long handle);
    public static native int nativeGetOptimalHeight(long handle);
    public static native int[] nativeGetPadding(long handle);
    /** 0 left to right, 1 right to left. Returns whether the element was invalidated. */
    public static native boolean nativeSetLayoutDirection(long handle, int direction);
    /** {@return what {@link #nativeSetLayoutDirection} sets} */
    public static native int nativeGetLayoutDirection(long handle);
    /** Whether it is mirrored in right-to-left layout. */
    public static native void nativeSetInheritDirection(long handle, boolean inherit);
    /** {@return what {@link #nativeSetInheritDirection} sets} */
    public static native boolean nativeIsInheritDirection(long handle);

    // Appearance. ---------------------------------------------------------------------------------

    public static native void nativeInvalidate(long handle);
    public static native void nativeSetAlpha(long handle, int alpha);
    /** {@return what {@link #nativeSetAlpha} sets} */
    public static native int nativeGetAlpha(long handle);
    /** Pauses and resumes animations. Returns whether that is a change. */
    public static native boolean nativeSetVisible(long handle, boolean visible, boolean restart);
    /** {@return what {@link #nativeSetVisible} sets} */
    public static native boolean nativeIsVisible(long handle);
    /** From 0 to 10000. Returns false for the present rank, or else what the rank listener returns. */
    public static native boolean nativeSetRank(long handle, int rank);
    /** {@return what {@link #nativeSetRank} sets} */
    public static native int nativeGetRank(long handle);
    public static native boolean nativeIsStateful(long handle);
    /** 4 rows of 5; null removes it. */
    public static native void nativeSetColorMatrix(long handle, float[] matrix);
    /** The tint, which is copied. It and its blend mode show from the next change of state on. */
    public static native void nativeSetStateColor(long handle, long stateColor);
    public static native void nativeSetBlendMode(long handle, int mode);

    // Listeners. ----------------------------------------------------------------------------------

    public native void nativeSetCallback(long handle, OnChangeListener listener);
    public native void nativeSetBoundsCallback(long handle, OnBoundsChangeListener listener);
    public native void nativeRegisterOnRankChange(long handle, OnRankChangeListener listener);
    public native void nativeEnableLayoutDirectionCallback(long handle, boolean enable);

    static final class ElementCleaner {
        static native void nativeElementRelease(long handle);
    }

    /** The part of an element's state that several elements may share. Each kind has its own. */
    public static class SharedProps extends NativeObject {
        protected SharedProps(long handle) {
            super(handle, SharedPropsCleaner::nativeRelease);
        }

        static final class SharedPropsCleaner {
            static native void nativeRelease(long handle);
        }
    }
}
