package kivo.qor.components.listcomponent;

import java.util.Iterator;
import java.util.LinkedHashMap;
import java.util.Map;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Keeps the components of items that have left a list, until a new item of the same kind needs one. Each list has its
 * own pool by default; lists with the same kinds of items can share one with `ListComponent.setListCachedPool`.
 */
public class ListComponentPool extends NativeObject {
    /** The owners in the pool by their handles, the oldest first, as in the engine's pool. */
    private final Map<Long, ComponentOwner> owners = new LinkedHashMap<>();

    /** Creates an empty pool. */
    public ListComponentPool() {
        super(self -> ((ListComponentPool) self).nativeGetHandle(),
                ListComponentPoolCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /**
     * Sets how many components of this kind the pool keeps, by default five. If it has more already, it drops the
     * newest. A greater number helps if many items are replaced at once: when the list jumps, or all data changes.
     */
    public void setMaxCachedSize(int viewType, int max) {
        nativeSetMaxCachedSize(handle, viewType, max);
        // The engine has kept the oldest `max` of this kind. It does not call
        // `releaseComponentOwner` for those that it has dropped, so drop the same ones here.
        int seen = 0;
        for (Iterator<ComponentOwner> each = owners.values().iterator(); each.hasNext();) {
            if (each.next().getItemViewType() == viewType && ++seen > max) {
                each.remove();
            }
        }
    }

    /** {@return how many components of this kind are in the pool} */
    public int getCachedViewCount(int viewType) {
        return nativeGetCachedViewCount(handle, viewType);
    }

    /** Adds a component to the pool. Returns false if the pool has enough of its kind. */
    public boolean putCachedView(ComponentOwner owner) {
        boolean taken = nativePutCachedView(handle, owner);
        if (taken) {
            addOwner(owner);  // the engine calls `holdComponentOwner` only for what a list puts into the pool
        }
        return taken;
    }

    /** Takes the newest component of this kind out of the pool; null if there is none. */
    public ComponentOwner getCachedView(int viewType) {
        return owners.remove(nativeGetCachedView(handle, viewType));
    }

    /** Drops all components. */
    public void clear() {
        nativeClear(handle);  // calls releaseAllComponentOwner
    }

    // Called by the engine. -----------------------------------------------------------------------

    /** Called when the list has put this component into the pool. An override has to call this method too. */
    protected void holdComponentOwner(ComponentOwner owner) {
        addOwner(owner);
    }

    /** Called when this component has left the pool. An override has to call this method too. */
    protected void releaseComponentOwner(ComponentOwner owner) {
        owners.remove(owner.getHandle());
    }

    /** Called when the pool has dropped all components. An override has to call this method too. */
    protected void releaseAllComponentOwner() {
        owners.clear();
    }

    private void addOwner(ComponentOwner owner) {
        // The engine forgets calls of `setIsRecyclable(false)` when an owner enters its pool.
        owner.clearLocks();
        owners.put(owner.getHandle(), owner);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();
    native void nativeClear(long handle);
    native int nativeGetCachedViewCount(long handle, int viewType);
    native void nativeSetMaxCachedSize(long handle, int viewType, int max);
    native long nativeGetCachedView(long handle, int viewType);
    native boolean nativePutCachedView(long handle, ComponentOwner owner);

    static final class ListComponentPoolCleaner {
        /** Can be called from any thread. The pool is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
