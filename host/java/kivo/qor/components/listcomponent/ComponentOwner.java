package kivo.qor.components.listcomponent;

import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * A row's component, with what the list knows about the row. Extend this class to keep the parts of the component that
 * your provider fills, such as a title. Methods that return a position, an id or a type return -1 if there is none.
 */
public class ComponentOwner extends NativeObject {
    /** In place of a position: the row is not in the list. */
    public static final int NO_POSITION = -1;
    /** In place of an id: the provider has no unique ids. */
    public static final long NO_ID = -1;

    /** The native handle, under the name by which the engine reads it. */
    protected final long mNativePtr;

    private final Component component;
    /** The application's own; the engine adds those of animations. */
    private int locks;

    /** Makes the owner of this component, which must not have a parent. */
    public ComponentOwner(Component component) {
        super(nativeGetHandle(component), ComponentOwnerCleaner::nativeRelease);
        this.component = component;
        mNativePtr = handle;
        CallbackHelper.add(handle, this);
    }

    /** {@return the component of the row} */
    public final Component getComponent() {
        return component;
    }

    /**
     * Returns the position that the row had in the last layout. In a listener, use `getBindingProviderPosition`
     * instead.
     */
    public final int getLayoutPosition() {
        return nativeGetLayoutPosition(handle);
    }

    /**
     * Returns the position of the row in the present data. Use this in a clicked listener: the position that
     * `onBindComponentOwner` got may have changed since. Returns -1 for a row that has been removed.
     */
    public final int getBindingProviderPosition() {
        return nativeGetBindingProviderPosition(handle);
    }

    /** {@return the id that the provider's `getComponentId` gave for the row} */
    public final long getItemId() {
        return nativeGetItemId(handle);
    }

    /** {@return the kind of the row, as the provider's `getItemComponentType` gave it} */
    public final int getItemViewType() {
        return nativeGetItemViewType(handle);
    }

    /**
     * With false, the list does not use this component for another row, for example while you animate it. Call it with
     * true as often as with false. A locked component that leaves the list is never used again.
     */
    public final void setIsRecyclable(boolean recyclable) {
        if (recyclable && locks == 0) {
            return;  // it would undo the lock of an animation
        }
        nativeSetIsRecyclable(handle, recyclable); // first: it may leave now, under its last lock
        locks = Math.max(0, locks + (recyclable ? -1 : 1)); // a hook may have unlocked it meanwhile
    }

    /**
     * Returns whether the list may use this component for another row. This is also false while an item animation runs
     * on it.
     */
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

    /** {@return the native handle, for the engine} */
    public final long getNativePtr() {
        return mNativePtr;
    }

    /** Creates the native owner of this component; 0 for null. The engine does not keep the component alive. */
    public static native long nativeGetHandle(Component item);

    /** Implements {@link #getLayoutPosition}. */
    public native int nativeGetLayoutPosition(long handle);
    /** Implements {@link #getBindingProviderPosition}. */
    public native int nativeGetBindingProviderPosition(long handle);
    /** {@return the position of the row in the present data} */
    public native int nativeGetAbsoluteProviderPosition(long handle);
    /** {@return the handle of the provider that has filled the row, or 0} */
    public native long nativeGetBindingProvider(long handle);
    /** {@return the position before the layout that is going on, or -1} */
    public native int nativeGetOldPosition(long handle);
    /** Implements {@link #getItemId}. */
    public native long nativeGetItemId(long handle);
    /** Implements {@link #getItemViewType}. */
    public native int nativeGetItemViewType(long handle);
    /** Despite its name, always returns the text "null". */
    public native String nativeToString(long handle);
    /** Implements {@link #setIsRecyclable}. */
    public native void nativeSetIsRecyclable(long handle, boolean recyclable);
    /** Implements {@link #isRecyclable}. */
    public native boolean nativeIsRecyclable(long handle);

    static final class ComponentOwnerCleaner {
        /** From any thread: the owner ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
