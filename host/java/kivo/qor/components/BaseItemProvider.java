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
     * A component without a parent, or `convert` filled anew. That is null, one that the list no
     * longer needs, or the one that showed the item before it changed. What was scrolled in it is still
     * where it was.
     */
    public abstract Component getComponent(int position, Component convert, ListContainer list);

    /**
     * Stays with the item wherever it moves. After notifyDataChanged it tells where the item is that is
     * selected, focused or under a finger; an id that is only the position keeps those in their places.
     */
    public long getItemId(int position) {
        return position;
    }

    /** Comes after the list was given the text, which is never empty. Ends with a notification. */
    public void filter(CharSequence text) {}

    /** An item was dragged. The list asks for its items again once they have settled. */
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
