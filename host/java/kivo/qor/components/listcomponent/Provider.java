package kivo.qor.components.listcomponent;

import java.util.HashMap;
import java.util.List;
import java.util.Map;
import kivo.qor.components.ListComponent;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Gives a list its items. It tells how many there are, makes their components, and fills them with your data. After
 * each change of the data, call the notify method that describes it. A {@link ComponentOwner} is an item's component
 * with what the list knows about it. Positions count from 0.
 */
public abstract class Provider<Owner extends ComponentOwner> extends NativeObject {
    /**
     * For `notifyItemChanged`: fill the whole item again. Any other number is passed to `callOnBindComponentOwner`,
     * to say which part has changed.
     */
    public static final long NO_PAYLOAD = -1;

    /** The native handle, under the name by which the engine reads it. */
    private final long mNativePtr;

    /** The owners that the engine uses, by their handles. Kept alive here: the engine holds only their addresses. */
    private final Map<Long, ComponentOwner> owners = new HashMap<>();

    /** Creates a provider. */
    protected Provider() {
        super(self -> ((Provider<?>) self).nativeGetHandle(), ProviderCleaner::nativeRelease);
        mNativePtr = handle;
        CallbackHelper.add(handle, this);
    }

    // Items. --------------------------------------------------------------------------------------

    /** {@return the number of items} */
    public abstract int getItemNumber();

    /**
     * Returns the kind of this item, any number you like: for example 0 for a photo and 1 for a heading.
     * `onCreateComponentOwner` gets it as `viewType`. A component is used again only for items of the same kind. By
     * default all items are of kind 0.
     */
    public int getItemComponentType(int position) {
        return 0;
    }

    /**
     * Returns a number that this item keeps wherever it moves. It is called only after `setHasUniqueIdentifier(true)`.
     */
    public long getComponentId(int position) {
        return ComponentOwner.NO_ID;
    }

    /**
     * Call this with true, before a list gets the provider, if `getComponentId` returns a fixed number for each item.
     * The list then recognizes its items after `notifyDataChanged`: it animates them and keeps the focus. But it no
     * longer fills an item again when it comes back into view: call `notifyItemChanged` also for items that are out
     * of view. After `notifyDataChanged`, it fills all items again.
     */
    public final void setHasUniqueIdentifier(boolean unique) {
        nativeSetHasUniqueIdentifier(handle, unique);
    }

    /** {@return whether a list has this provider} */
    public final boolean hasObservers() {
        return nativeHasObservers(handle);
    }

    /**
     * Makes the component of an item; `viewType` is its kind. The component has no parent yet, neither here nor in
     * `onBindComponentOwner`.
     */
    protected abstract Owner onCreateComponentOwner(ListComponent list, int viewType);

    /**
     * Fills the component with the data of this item. It may have shown another item before, so set everything in
     * which items can differ, also a colour or an alpha that few of them change. Items are filled before they come
     * into view: for what arrives later, such as a picture, call `notifyItemChanged`.
     */
    protected abstract void onBindComponentOwner(Owner owner, int position);

    /**
     * Called by lists to fill an item. `payloads` are the numbers that `notifyItemChanged` got: override this method
     * to change only those parts. The list is empty if the whole item has to be filled. By default this calls
     * `onBindComponentOwner`.
     */
    protected void callOnBindComponentOwner(Owner owner, int position, List<Long> payloads) {
        onBindComponentOwner(owner, position);
    }

    // Reports. ------------------------------------------------------------------------------------

    /**
     * Tells the lists that the data has changed in a way that no other notify method describes. Call
     * `setHasUniqueIdentifier(true)` before the list gets the provider: then items are animated and a text field
     * keeps the focus. Otherwise the focus is lost, and a finger that is down may click another item.
     *
     * <p>The lists stay where they are. To show the first results of a search or a filter, also call
     * `scrollToPosition(0)` of the list.
     */
    public final void notifyDataChanged() {
        nativeNotifyDataChanged(handle);
    }

    /**
     * Tells the lists that the data of this item has changed. They fill the item again, and with a
     * DefaultItemAnimation they may do so in another component. A text that the user is typing there is lost unless
     * you have stored it in your data.
     */
    public final void notifyItemChanged(int position) {
        notifyItemChanged(position, NO_PAYLOAD);
    }

    /**
     * Tells the lists that one part of this item has changed. `payload` is a number of your own for that part, see
     * `callOnBindComponentOwner`. With a DefaultItemAnimation the item keeps its component.
     */
    public final void notifyItemChanged(int position, long payload) {
        nativeNotifyItemChanged(handle, position, payload);
    }

    /**
     * Tells the lists that the data of `count` items from `start` on has changed. `payload` is NO_PAYLOAD, or a
     * number for the part that has changed.
     */
    public final void notifyItemRangeChanged(int start, int count, long payload) {
        nativeNotifyItemRangeChanged(handle, start, count, payload);
    }

    /** Tells the lists that an item has been added, which has this position now. */
    public final void notifyItemInserted(int position) {
        nativeNotifyItemInserted(handle, position);
    }

    /** Tells the lists that `count` items have been added; the first has the position `start` now. */
    public final void notifyItemRangeInserted(int start, int count) {
        nativeNotifyItemRangeInserted(handle, start, count);
    }

    /** Tells the lists that the item that had this position has been removed. */
    public final void notifyItemRemoved(int position) {
        nativeNotifyItemRemoved(handle, position);
    }

    /** Tells the lists that `count` items have been removed; the first had the position `start`. */
    public final void notifyItemRangeRemoved(int start, int count) {
        nativeNotifyItemRangeRemoved(handle, start, count);
    }

    /**
     * Tells the lists that the item at `from` has moved to `to`. Name the item that the user sees moving, not one
     * that only gives way to it. The other items in view keep their places. So an item that moves to the top of the
     * list may end up above what is visible: call `scrollToPosition(0)` to show it. But an item that has the
     * focus stays in view: the list follows it.
     */
    public final void notifyItemMoved(int from, int to) {
        nativeNotifyItemMoved(handle, from, to);
    }

    // Called by the engine. -----------------------------------------------------------------------

    /** Called when a list has got this provider. */
    protected void onBoundToListComponent(ListComponent list) {}

    /** Called when a list has got another provider. */
    protected void onUnboundFromListComponent(ListComponent list) {}

    /**
     * Called when an item has left the list and its component waits for another item. Stop here what the item was
     * doing, such as loading a picture.
     */
    protected void onComponentOwnerToCachePool(Owner owner) {}

    // Keeping the owners alive. -------------------------------------------------------------------

    /**
     * Despite its name, called when an item has come into the list, after it was filled. An override has to call this
     * method too.
     */
    protected void onComponentBoundToWindow(Owner owner) {
        // Usually the provider has this owner already. But `onComponentUnboundFromWindow` forgets a locked owner. If
        // the application unlocks it right after that, the list can use it again.
        keepAlive(owner);
    }

    /** Despite its name, called when an item has left the list. An override has to call this method too. */
    protected void onComponentUnboundFromWindow(Owner owner) {
        if (owner.isLocked()) {  // the engine will neither recycle nor release it
            owners.remove(owner.getHandle());
        }
    }

    /** Called when the engine begins to use this owner. An override has to call this method too. */
    protected void holdComponentOwner(ComponentOwner owner) {
        keepAlive(owner);
    }

    /** Called when the engine no longer needs this owner. An override has to call this method too. */
    protected void releaseComponentOwner(ComponentOwner owner) {
        owners.remove(owner.getHandle());
    }

    /** Forgets all owners. Called when no list has this provider. */
    public void releaseAllComponentOwner() {
        owners.clear();
    }

    /**
     * Called by a list that gets this provider in place of `previous`; `change` passes it to the engine. Takes over
     * the owners that are still in the list.
     */
    public final void takeOverComponentOwners(Provider<?> previous, ListComponent list, Runnable change) {
        List<ComponentOwner> previousOwners = List.copyOf(previous.owners.values());
        // During the change, both providers keep all owners alive: the engine may release an owner through either.
        owners.putAll(previous.owners);
        change.run();
        if (list.isCalculatingLayout() && !previous.hasObservers()) {
            // The layout has taken the items off the list, so the search below would not find them. Take over all:
            // `previous` has no other list, and the caller makes it forget them.
            return;
        }
        for (ComponentOwner owner : previousOwners) {
            boolean isInList = list.findContainingComponentOwner(owner.getComponent()) == owner;
            boolean isReleased = !owners.containsKey(owner.getHandle());
            boolean isInOtherList = !isInList && !isReleased;
            (isInOtherList ? this : previous).owners.remove(owner.getHandle());
        }
    }

    /** Called by the engine. Makes the component of an item with `onCreateComponentOwner`. */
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

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();
    native boolean nativeHasUniqueIdentifier(long handle);
    native void nativeSetHasUniqueIdentifier(long handle, boolean unique);
    native boolean nativeHasObservers(long handle);
    native int nativeFindRelativeProviderPositionIn(long handle, Provider<?> provider, ComponentOwner owner,
            int position);
    native void nativeNotifyDataChanged(long handle);
    native void nativeNotifyItemChanged(long handle, int position, long payload);
    native void nativeNotifyItemRangeChanged(long handle, int start, int count, long payload);
    native void nativeNotifyItemInserted(long handle, int position);
    native void nativeNotifyItemRangeInserted(long handle, int start, int count);
    native void nativeNotifyItemRemoved(long handle, int position);
    native void nativeNotifyItemRangeRemoved(long handle, int start, int count);
    native void nativeNotifyItemMoved(long handle, int from, int to);

    static final class ProviderCleaner {
        /** Can be called from any thread. The provider is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
