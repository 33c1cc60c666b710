package kivo.qor.components;

import kivo.qor.database.DataSetPublisher;
import kivo.qor.database.DataSetSubscriber;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Gives a {@link ListContainer} its items. It tells how many there are, and makes a component for each. After
 * each change of the data, call the notify method that describes it. Use it on the UI thread.
 */
public abstract class BaseItemProvider extends NativeObject {
    /** The handle, under the name by which the engine reads it. */
    private final long mNativeInstancePtr;
    private final DataSetPublisher publisher = new DataSetPublisher();

    /** For a subclass. Create it on the UI thread. */
    protected BaseItemProvider() {
        super(self -> ((BaseItemProvider) self).nativeGetHandle(), Cleaner::nativeRelease);
        mNativeInstancePtr = handle;
        CallbackHelper.add(handle, this);
    }

    /** Returns how many items there are now. */
    public abstract int getCount();

    /**
     * Returns a component that shows the item. If `recycled` is null, make a new component.
     * Otherwise fill `recycled` with the item's data and return it. It has shown another item
     * before, and keeps what you do not set, such as the scroll position of a list in it.
     */
    public abstract Component getComponent(int position, Component recycled, ListContainer list);

    /**
     * Returns an id that the item keeps when it moves. After `notifyDataChanged`, the list uses the ids to find these
     * items again: the selected one, the one under a finger, and the one with the focus if it is still in view. By
     * default the position is the id: the selection and the focus then stay at their positions.
     */
    public long getItemId(int position) {
        return position;
    }

    /** Called with the list's new filter text, unless it is empty. Filter the items, then notify the list. */
    public void filter(CharSequence text) {}

    /**
     * Called when the user has dragged an item to another position. Move it in your data too. The list then
     * asks for its items again, without a notification.
     */
    public void onItemMoved(int from, int to) {}

    /** Returns whether scrolling may end with this item in the middle. True by default. */
    public boolean isSnapInCentralScrollMode(int position) {
        return true;
    }

    /** Returns whether this item gets smaller with its distance from the middle, on a round screen. By default true. */
    public boolean isScaleInCentralScrollMode(int position) {
        return true;
    }

    /** Returns whether this item fades with its distance from the middle, on a round screen. By default true. */
    public boolean isAlphaVariesInCentralScrollMode(int position) {
        return true;
    }

    /**
     * Call it when anything may have changed. Each component in view is filled again for its position: before the
     * next frame, or earlier if somebody asks the list for one of its components.
     */
    public void notifyDataChanged() {
        publisher.publish(DataSetSubscriber::onChanged);
    }

    /** Call it when the item at this position has other data. */
    public void notifyItemChanged(int position) {
        publisher.publish(subscriber -> subscriber.onItemChanged(position));
    }

    /** Call it when an item was inserted at this position. */
    public void notifyItemInserted(int position) {
        publisher.publish(subscriber -> subscriber.onItemInserted(position));
    }

    /** Call it when the item at this position was removed. */
    public void notifyItemRemoved(int position) {
        publisher.publish(subscriber -> subscriber.onItemRemoved(position));
    }

    /** Called by the list, to hear of changes. */
    public void addDataSubscriber(DataSetSubscriber subscriber) {
        publisher.add(subscriber);
    }

    /**
     * Called by the list, when it no longer shows these items. `handle` is that of the subscriber
     * which the list has added.
     */
    public void removeDataSubscriber(long handle) {
        publisher.remove(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();

    static final class Cleaner {
        /** Can be called from any thread. The provider is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
