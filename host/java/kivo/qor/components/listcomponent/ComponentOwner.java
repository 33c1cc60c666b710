package kivo.qor.components.listcomponent;

import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * An item of a list: its component, and what the list knows about it. A subclass keeps the parts of
 * the component that a bind fills. Positions, ids and view types are -1 when there is none.
 */
public class ComponentOwner extends NativeObject {
    public static final int NO_POSITION = -1;
    public static final long NO_ID = -1;

    /** The handle, under the name by which the engine reads it. */
    protected final long mNativePtr;

    private final Component component;
    /** The application's own; the engine adds those of animations. */
    private int locks;

    public ComponentOwner(Component component) {
        super(nativeGetHandle(component), ComponentOwnerCleaner::nativeRelease);
        this.component = component;
        mNativePtr = handle;
        CallbackHelper.add(handle, this);
    }

    public final Component getComponent() {
        return component;
    }

    /** Returns the position as of the last layout. In a listener, use `getBindingProviderPosition`. */
    public final int getLayoutPosition() {
        return nativeGetLayoutPosition(handle);
    }

    /** Returns the position in the present data. */
    public final int getBindingProviderPosition() {
        return nativeGetBindingProviderPosition(handle);
    }

    public final long getItemId() {
        return nativeGetItemId(handle);
    }

    public final int getItemViewType() {
        return nativeGetItemViewType(handle);
    }

    /**
     * False locks the owner, so that the list does not use it for another item. Each call with false needs one with
     * true. If a locked owner leaves the list, it is not used again; if it leaves with an animation, it stays in the
     * list until it is unlocked.
     */
    public final void setIsRecyclable(boolean recyclable) {
        if (recyclable && locks == 0) {
            return;  // it would undo the lock of an animation
        }
        nativeSetIsRecyclable(handle, recyclable); // first: it may leave now, under its last lock
        locks = Math.max(0, locks + (recyclable ? -1 : 1)); // a hook may have unlocked it meanwhile
    }

    /** False also while it is animated. */
    public final boolean isRecyclable() {
        return nativeIsRecyclable(handle);
    }

    final boolean isLocked() {
        return locks > 0;
    }

    /** As the engine does when the owner enters a pool. */
    final void clearLocks() {
        locks = 0;
    }

    /** For the engine. */
    public final long getNativePtr() {
        return mNativePtr;
    }

    /** Returns 0 for null. Keep the item alive: the engine holds only its address. */
    public static native long nativeGetHandle(Component item);

    public native int nativeGetLayoutPosition(long handle);
    public native int nativeGetBindingProviderPosition(long handle);
    public native int nativeGetAbsoluteProviderPosition(long handle);
    public native long nativeGetBindingProvider(long handle);
    /** Before the pass that is under way. */
    public native int nativeGetOldPosition(long handle);
    public native long nativeGetItemId(long handle);
    public native int nativeGetItemViewType(long handle);
    public native String nativeToString(long handle);
    public native void nativeSetIsRecyclable(long handle, boolean recyclable);
    public native boolean nativeIsRecyclable(long handle);

    static final class ComponentOwnerCleaner {
        /** From any thread: the owner ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
