package kivo.qor.database;

/** Hears what has happened to the items of a provider. */
public abstract class DataSetSubscriber {
    public void onChanged() {}
    public void onInvalidated() {}
    public void onItemChanged(int position) {}
    public void onItemInserted(int position) {}
    public void onItemRemoved(int position) {}
    public void onItemRangeChanged(int start, int count) {}
    public void onItemRangeInserted(int start, int count) {}
    public void onItemRangeRemoved(int start, int count) {}
}
