package kivo.qor.database;

/** Made by the engine for a component that shows a provider's items. It passes all news on. */
public final class DataSetSubscriberProxy extends DataSetSubscriber {
    private final long handle;

    public DataSetSubscriberProxy(long handle) {
        this.handle = handle;
    }

    /** What the engine names when it unsubscribes. */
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

    public static native void nativeOnChangedNotify(long handle);
    public static native void nativeOnInvalidatedNotify(long handle);
    public static native void nativeOnItemChangedNotify(long handle, int position);
    public static native void nativeOnItemInsertedNotify(long handle, int position);
    public static native void nativeOnItemRemovedNotify(long handle, int position);
    public static native void nativeOnItemRangeChangedNotify(long handle, int start, int count);
    public static native void nativeOnItemRangeInsertedNotify(long handle, int start, int count);
    public static native void nativeOnItemRangeRemovedNotify(long handle, int start, int count);
}
