package kivo.qor.components.listcomponent;

import java.util.HashMap;
import java.util.List;
import java.util.Map;
import kivo.qor.components.ListComponent;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * The data of a list: counts the items, makes their owners, binds the data into them, and reports
 * changes after it has made them. It keeps the owners that its lists show or have in their caches.
 */
public abstract class Provider<Owner extends ComponentOwner> extends NativeObject {
    /** Asks for a bind in full. Any other number is a payload, 0 too. */
    public static final long NO_PAYLOAD = -1;

    /** The handle, under the name by which the engine reads it. */
    protected final long mNativePtr;

    private final Map<Long, ComponentOwner> owners = new HashMap<>();

    protected Provider() {
        super(self -> ((Provider<?>) self).nativeGetHandle(), ProviderCleaner::nativeRelease);
        mNativePtr = handle;
        CallbackHelper.add(handle, this);
    }

    // Items. --------------------------------------------------------------------------------------

    public abstract int getItemNumber();

    /** Owners are reused only among items of one type. */
    public int getItemComponentType(int position) {
        return 0;
    }

    /** Asked only of a provider with unique identifiers. */
    public long getComponentId(int position) {
        return ComponentOwner.NO_ID;
    }

    /**
     * Whether an item keeps its id wherever it goes. Call it before a list gets the provider. An item that comes
     * back into view then shows what it was last bound with: call notifyItemChanged also for changes of items that
     * are out of view. Without ids it is always bound again, and a list in it starts anew when that sets its
     * provider.
     */
    public final void setHasUniqueIdentifier(boolean unique) {
        nativeSetHasUniqueIdentifier(handle, unique);
    }

    public final boolean hasObservers() {
        return nativeHasObservers(handle);
    }

    /** Make the component of an item. It has no parent yet, here and while it is bound. */
    protected abstract Owner onCreateComponentOwner(ListComponent list, int viewType);

    /**
     * Fill the component with the item's data. It may have shown another item before, so set everything in which
     * items can differ, also a colour or an alpha that few of them change. Items are bound before they come into
     * view: for what arrives later, such as a picture, call notifyItemChanged.
     */
    protected abstract void onBindComponentOwner(Owner owner, int position);

    /** Called by lists. With payloads, only what they name has changed. */
    protected void callOnBindComponentOwner(Owner owner, int position, List<Long> payloads) {
        onBindComponentOwner(owner, position);
    }

    // Reports. ------------------------------------------------------------------------------------

    /**
     * For changes that no other notify method describes, and for a list that is sorted anew all the time. Call
     * setHasUniqueIdentifier(true) before the list gets the provider: then items are animated and a text field
     * keeps the focus. Otherwise the focus is lost, and a finger that is down may click another item.
     */
    public final void notifyDataChanged() {
        nativeNotifyDataChanged(handle);
    }

    public final void notifyItemChanged(int position) {
        notifyItemChanged(position, NO_PAYLOAD);
    }

    public final void notifyItemChanged(int position, long payload) {
        nativeNotifyItemChanged(handle, position, payload);
    }

    public final void notifyItemRangeChanged(int start, int count, long payload) {
        nativeNotifyItemRangeChanged(handle, start, count, payload);
    }

    public final void notifyItemInserted(int position) {
        nativeNotifyItemInserted(handle, position);
    }

    public final void notifyItemRangeInserted(int start, int count) {
        nativeNotifyItemRangeInserted(handle, start, count);
    }

    public final void notifyItemRemoved(int position) {
        nativeNotifyItemRemoved(handle, position);
    }

    public final void notifyItemRangeRemoved(int start, int count) {
        nativeNotifyItemRangeRemoved(handle, start, count);
    }

    /**
     * The items in view stay where they are. So an item that moves from further down to the top is above the view
     * afterwards, even if the list is at its top: call the list's scrollToPosition(0) to show it.
     */
    public final void notifyItemMoved(int from, int to) {
        nativeNotifyItemMoved(handle, from, to);
    }

    // What the engine tells. ----------------------------------------------------------------------

    protected void onBoundToListComponent(ListComponent list) {}

    protected void onUnboundFromListComponent(ListComponent list) {}

    protected void onComponentOwnerToCachePool(Owner owner) {}

    // Keeping the owners. An override of one of these ends with a call of it. ---------------------

    protected void onComponentBoundToWindow(Owner owner) {
        keepAlive(owner);  // it may have been unlocked, and so cached, just after it was let go
    }

    protected void onComponentUnboundFromWindow(Owner owner) {
        if (owner.isLocked()) {  // the engine will neither recycle nor release it
            owners.remove(owner.getHandle());
        }
    }

    protected void holdComponentOwner(ComponentOwner owner) {
        keepAlive(owner);
    }

    protected void releaseComponentOwner(ComponentOwner owner) {
        owners.remove(owner.getHandle());
    }

    /** For the list, which calls it when no list has the provider. */
    public void releaseAllComponentOwner() {
        owners.clear();
    }

    /**
     * For a list that changes to this provider; `change` tells the engine. Afterwards this one keeps
     * the owners that are still in the list, and the previous one those of its other lists.
     */
    public final void takeOverComponentOwners(Provider<?> previous, ListComponent list, Runnable change) {
        List<ComponentOwner> offered = List.copyOf(previous.owners.values());
        owners.putAll(previous.owners); // the engine may release them to either
        change.run();
        if (list.nativeIsCalculatingLayout(list.getHandle()) && !previous.hasObservers()) {
            return; // a pass has its items in hand, where they are not found
        }
        for (ComponentOwner owner : offered) {
            boolean stays = list.findContainingComponentOwner(owner.getComponent()) == owner;
            if (stays || !owners.containsKey(owner.getHandle())) {
                previous.owners.remove(owner.getHandle());
            } else {
                owners.remove(owner.getHandle());
            }
        }
    }

    protected final ComponentOwner onCreateComponentOwnerIn(ListComponent list, int viewType) {
        Owner owner = onCreateComponentOwner(list, viewType);
        keepAlive(owner);
        return owner;
    }

    private void keepAlive(ComponentOwner owner) {
        if (handleOf(owner) != 0) {
            owners.put(owner.getHandle(), owner);
        }
    }

    public native long nativeGetHandle();
    public native boolean nativeHasUniqueIdentifier(long handle);
    public native void nativeSetHasUniqueIdentifier(long handle, boolean unique);
    public native boolean nativeHasObservers(long handle);
    /** `position` when `provider` is this one, else -1; 0 without either object. */
    public native int nativeFindRelativeProviderPositionIn(
            long handle, Provider<?> provider, ComponentOwner owner, int position);

    public native void nativeNotifyDataChanged(long handle);
    public native void nativeNotifyItemChanged(long handle, int position, long payload);
    public native void nativeNotifyItemRangeChanged(long handle, int start, int count, long payload);
    public native void nativeNotifyItemInserted(long handle, int position);
    public native void nativeNotifyItemRangeInserted(long handle, int start, int count);
    public native void nativeNotifyItemRemoved(long handle, int position);
    public native void nativeNotifyItemRangeRemoved(long handle, int start, int count);
    public native void nativeNotifyItemMoved(long handle, int from, int to);

    static final class ProviderCleaner {
        /** From any thread: the provider ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
