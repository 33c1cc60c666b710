package kivo.qor.database;

/**
 * The engine's subscriber at a provider. Passes each call on to a native subscriber, which serves the component that
 * shows the provider's items.
 */
final class DataSetSubscriberProxy extends DataSetSubscriber {
    private final long handle;

    /** Called by the engine, with the handle of the native subscriber. */
    private DataSetSubscriberProxy(long handle) {
        this.handle = handle;
    }

    /** Returns the native handle, by which the engine removes the subscriber. */
    long getHandle() {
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

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeOnChangedNotify(long handle);
    static native void nativeOnInvalidatedNotify(long handle);
    static native void nativeOnItemChangedNotify(long handle, int position);
    static native void nativeOnItemInsertedNotify(long handle, int position);
    static native void nativeOnItemRemovedNotify(long handle, int position);
    static native void nativeOnItemRangeChangedNotify(long handle, int start, int count);
    static native void nativeOnItemRangeInsertedNotify(long handle, int start, int count);
    static native void nativeOnItemRangeRemovedNotify(long handle, int start, int count);
}
