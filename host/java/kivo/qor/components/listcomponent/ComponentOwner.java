package kivo.qor.components.listcomponent;

import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * An item's component, with what the list knows about the item. Extend this class to keep the parts of the component
 * that your provider fills, such as a title. Methods that return a position, an id or a type return -1 if there is
 * none.
 */
public class ComponentOwner extends NativeObject {
    /** Stands for a position if the item is not in the list. */
    public static final int NO_POSITION = -1;
    /** Stands for an id if the provider has no unique ids. */
    public static final long NO_ID = -1;

    /** The native handle, under the name by which the engine reads it. */
    private final long mNativePtr;

    private final Component component;
    /** How many locks the application has set, see `setIsRecyclable`. The engine also counts those of animations. */
    private int locks;

    /** Makes the owner of this component, which must not have a parent. */
    public ComponentOwner(Component component) {
        super(nativeGetHandle(component), ComponentOwnerCleaner::nativeRelease);
        this.component = component;
        mNativePtr = handle;
        CallbackHelper.add(handle, this);
    }

    /** {@return the component of the item} */
    public final Component getComponent() {
        return component;
    }

    /**
     * Returns the position that the item had in the last layout. In a listener, use `getBindingProviderPosition`
     * instead.
     */
    public final int getLayoutPosition() {
        return nativeGetLayoutPosition(handle);
    }

    /**
     * Returns the position of the item in the present data. Use this in a clicked listener: the position that
     * `onBindComponentOwner` got may have changed since. Returns -1 for an item that has been removed, and for all
     * items between `notifyDataChanged` and the next frame. A click can come just then if your data change by
     * themselves. So in such a list, let `onBindComponentOwner` store the entry in a field of the owner, and let the
     * listener use that.
     */
    public final int getBindingProviderPosition() {
        return nativeGetBindingProviderPosition(handle);
    }

    /** {@return the id that the provider's `getComponentId` gave for the item} */
    public final long getItemId() {
        return nativeGetItemId(handle);
    }

    /** {@return the kind of the item, as the provider's `getItemComponentType` gave it} */
    public final int getItemViewType() {
        return nativeGetItemViewType(handle);
    }

    /**
     * With false, locks the component, for example while you animate it: the list then does not use
     * it for another item. With true, removes one lock, so call it with true as often as with
     * false. A component that is locked when it leaves the list is never used again.
     */
    public final void setIsRecyclable(boolean recyclable) {
        if (recyclable) {
            removeLock();
        } else {
            addLock();
        }
    }

    private void addLock() {
        nativeSetIsRecyclable(handle, /*recyclable=*/false);
        ++locks;
    }

    private void removeLock() {
        if (locks == 0) {
            return;  // the engine would remove the lock of an animation instead
        }
        // An item that was removed while it was locked leaves the list during this call. `locks` changes only after
        // it, because `Provider.onComponentUnboundFromWindow` has to find the owner locked.
        nativeSetIsRecyclable(handle, /*recyclable=*/true);
        // The call above may have led to a method of the application that has removed the lock already.
        locks = Math.max(0, locks - 1);
    }

    /**
     * Returns whether the list may use this component for another item. This is also false while an item animation
     * runs on it.
     */
    public final boolean isRecyclable() {
        return nativeIsRecyclable(handle);
    }

    /** {@return whether the application has locked the component} */
    final boolean isLocked() {
        return locks > 0;
    }

    /** Forgets the locks. Called when the owner has entered a pool, where the engine forgets them too. */
    final void clearLocks() {
        locks = 0;
    }

    /** Returns the address of the owner in the engine, which calls this method. */
    public final long getNativePtr() {
        return mNativePtr;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle(Component item);
    native int nativeGetLayoutPosition(long handle);
    native int nativeGetBindingProviderPosition(long handle);
    native int nativeGetAbsoluteProviderPosition(long handle);
    native long nativeGetBindingProvider(long handle);
    native int nativeGetOldPosition(long handle);
    native long nativeGetItemId(long handle);
    native int nativeGetItemViewType(long handle);
    /** Despite its name, always returns the text "null". */
    native String nativeToString(long handle);
    native void nativeSetIsRecyclable(long handle, boolean recyclable);
    native boolean nativeIsRecyclable(long handle);

    static final class ComponentOwnerCleaner {
        /** Can be called from any thread. The owner is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
