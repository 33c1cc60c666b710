package kivo.qor.database;

/**
 * Called when a provider of a {@link kivo.qor.components.ListContainer} or a {@link kivo.qor.components.PageSlider}
 * is notified that its data have changed. Override the methods that you need, and pass the subscriber to
 * `addDataSubscriber` of the provider. Positions count from 0.
 */
public abstract class DataSetSubscriber {
    /** Called by `notifyDataChanged`: anything may have changed. */
    public void onChanged() {}
    /** The data are no longer valid. No provider of this toolkit reports that. */
    public void onInvalidated() {}
    /** Called by `notifyItemChanged`. */
    public void onItemChanged(int position) {}
    /** Called by `notifyItemInserted`. */
    public void onItemInserted(int position) {}
    /** Called by `notifyItemRemoved`. */
    public void onItemRemoved(int position) {}
    /** `count` items from `start` on have changed. No provider of this toolkit reports that. */
    public void onItemRangeChanged(int start, int count) {}
    /** `count` items have been inserted at `start`. No provider of this toolkit reports that. */
    public void onItemRangeInserted(int start, int count) {}
    /** `count` items from `start` on have been removed. No provider of this toolkit reports that. */
    public void onItemRangeRemoved(int start, int count) {}
}
