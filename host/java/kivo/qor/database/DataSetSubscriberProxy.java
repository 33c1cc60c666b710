package kivo.qor.database;

/**
 * The engine's subscriber at a provider. Passes each call on to a native subscriber, which serves the component that
 * shows the provider's items.
 */
public final class DataSetSubscriberProxy extends DataSetSubscriber {
    private final long handle;

    /** Passes the calls on to the native subscriber with this handle. */
    public DataSetSubscriberProxy(long handle) {
        this.handle = handle;
    }

    /** Returns the native handle, by which the engine removes the subscriber. */
    public long getHandle() {
        return handle;
    }

    @Override
    public void onChanged() {
        nativeOnChangedNotify(handle);
    }

    @Override
    public void onInvalidated() {
        nativeOnInvalidatedNotify(handle);
    }

    @Override
    public void onItemChanged(int position) {
        nativeOnItemChangedNotify(handle, position);
    }

    @Override
    public void onItemInserted(int position) {
        nativeOnItemInsertedNotify(handle, position);
    }

    @Override
    public void onItemRemoved(int position) {
        nativeOnItemRemovedNotify(handle, position);
    }

    @Override
    public void onItemRangeChanged(int start, int count) {
        nativeOnItemRangeChangedNotify(handle, start, count);
    }

    @Override
    public void onItemRangeInserted(int start, int count) {
        nativeOnItemRangeInsertedNotify(handle, start, count);
    }

    @Override
    public void onItemRangeRemoved(int start, int count) {
        nativeOnItemRangeRemovedNotify(handle, start, count);
    }

    /** Passes `onChanged` on to the native subscriber. */
    public static native void nativeOnChangedNotify(long handle);
    /** Passes `onInvalidated` on to the native subscriber. */
    public static native void nativeOnInvalidatedNotify(long handle);
    /** Passes `onItemChanged` on to the native subscriber. */
    public static native void nativeOnItemChangedNotify(long handle, int position);
    /** Passes `onItemInserted` on to the native subscriber. */
    public static native void nativeOnItemInsertedNotify(long handle, int position);
    /** Passes `onItemRemoved` on to the native subscriber. */
    public static native void nativeOnItemRemovedNotify(long handle, int position);
    /** Passes `onItemRangeChanged` on to the native subscriber. */
    public static native void nativeOnItemRangeChangedNotify(long handle, int start, int count);
    /** Passes `onItemRangeInserted` on to the native subscriber. */
    public static native void nativeOnItemRangeInsertedNotify(long handle, int start, int count);
    /** Passes `onItemRangeRemoved` on to the native subscriber. */
    public static native void nativeOnItemRangeRemovedNotify(long handle, int start, int count);
}
