package kivo.qor.components.listcomponent;

import java.util.Iterator;
import java.util.LinkedHashMap;
import java.util.Map;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/** Owners that wait to be bound again, five of each view type at first, for any number of lists. */
public class ListComponentPool extends NativeObject {
    /** By handle, the oldest first, as the engine has them. */
    private final Map<Long, ComponentOwner> owners = new LinkedHashMap<>();

    public ListComponentPool() {
        super(self -> ((ListComponentPool) self).nativeGetHandle(),
                ListComponentPoolCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /**
     * Sets how many owners of this view type the pool keeps, at first five. If it has more already, it drops the
     * newest. A greater number helps if many rows are replaced at once: when the list jumps, or all data changes.
     */
    public void setMaxCachedSize(int viewType, int max) {
        nativeSetMaxCachedSize(handle, viewType, max);
        int seen = 0;
        for (Iterator<ComponentOwner> each = owners.values().iterator(); each.hasNext();) {
            if (each.next().getItemViewType() == viewType && ++seen > max) {
                each.remove();
            }
        }
    }

    public int getCachedViewCount(int viewType) {
        return nativeGetCachedViewCount(handle, viewType);
    }

    /** False when its type is full. */
    public boolean putCachedView(ComponentOwner owner) {
        boolean taken = nativePutCachedView(handle, owner);
        if (taken) {
            addOwner(owner);
        }
        return taken;
    }

    /** Takes the newest out; null without one. */
    public ComponentOwner getCachedView(int viewType) {
        return owners.remove(nativeGetCachedView(handle, viewType));
    }

    public void clear() {
        nativeClear(handle);
    }

    // What the engine tells. An override calls these too. -----------------------------------------

    protected void holdComponentOwner(ComponentOwner owner) {
        addOwner(owner);
    }

    protected void releaseComponentOwner(ComponentOwner owner) {
        owners.remove(owner.getHandle());
    }

    protected void releaseAllComponentOwner() {
        owners.clear();
    }

    private void addOwner(ComponentOwner owner) {
        owner.clearLocks();
        owners.put(owner.getHandle(), owner);
    }

    public native long nativeGetHandle();
    public native void nativeClear(long handle);
    public native int nativeGetCachedViewCount(long handle, int viewType);
    // The next three natives neither hold nor release owners.
    public native void nativeSetMaxCachedSize(long handle, int viewType, int max);
    public native long nativeGetCachedView(long handle, int viewType);
    public native boolean nativePutCachedView(long handle, ComponentOwner owner);

    static final class ListComponentPoolCleaner {
        /** From any thread: the pool ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
