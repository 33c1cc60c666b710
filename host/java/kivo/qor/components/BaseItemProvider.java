package kivo.qor.components;

import kivo.qor.database.DataSetPublisher;
import kivo.qor.database.DataSetSubscriber;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/** Where lists get their items. It is made on the UI thread, and notifies there. */
public abstract class BaseItemProvider extends NativeObject {
    /** The handle, under the name by which the engine reads it. */
    private final long mNativeInstancePtr;
    private final DataSetPublisher publisher = new DataSetPublisher();

    protected BaseItemProvider() {
        super(self -> ((BaseItemProvider) self).nativeGetHandle(), Cleaner::nativeRelease);
        mNativeInstancePtr = handle;
        CallbackHelper.add(handle, this);
    }

    public abstract int getCount();

    /**
     * Return a component that shows the item: a new one without a parent, or `convert` with the item's data.
     * `convert` is null, a component that the list no longer needs, or the one that showed the item before it
     * changed. What the user has scrolled in `convert` is still scrolled.
     */
    public abstract Component getComponent(int position, Component convert, ListContainer list);

    /**
     * Return an id that the item keeps when it moves. By these ids the list finds the selected item again after
     * notifyDataChanged, the one under a finger, and the focused one while it stays in view. With the position as
     * the id, which is the default, the selection and the focus stay at their positions.
     */
    public long getItemId(int position) {
        return position;
    }

    /** Called with the list's new filter text, unless it is empty. Filter the items, then notify the list. */
    public void filter(CharSequence text) {}

    /**
     * Called when the user has dragged an item to another position. Move it in the data too: the list asks for its
     * items again, without a notification.
     */
    public void onItemMoved(int from, int to) {}

    public boolean isSnapInCentralScrollMode(int position) {
        return true;
    }

    public boolean isScaleInCentralScrollMode(int position) {
        return true;
    }

    public boolean isAlphaVariesInCentralScrollMode(int position) {
        return true;
    }

    /**
     * Anything may have changed. Each component on show is filled anew for its position: before the next
     * frame, or as soon as the list is asked for one.
     */
    public void notifyDataChanged() {
        publisher.publish(DataSetSubscriber::onChanged);
    }

    public void notifyItemChanged(int position) {
        publisher.publish(subscriber -> subscriber.onItemChanged(position));
    }

    public void notifyItemInserted(int position) {
        publisher.publish(subscriber -> subscriber.onItemInserted(position));
    }

    public void notifyItemRemoved(int position) {
        publisher.publish(subscriber -> subscriber.onItemRemoved(position));
    }

    public void addDataSubscriber(DataSetSubscriber subscriber) {
        publisher.add(subscriber);
    }

    public void removeDataSubscriber(long handle) {
        publisher.remove(handle);
    }

    public native long nativeGetHandle();

    static final class Cleaner {
        /** From any thread: the provider ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
