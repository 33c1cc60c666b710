package kivo.qor.components;

import java.util.ArrayDeque;
import java.util.Deque;
import java.util.HashMap;
import java.util.Map;
import kivo.qor.components.element.Element;

/**
 * A list of any number of items, in a column or a row, which come from a {@link BaseItemProvider}. Only those
 * in view exist as components. It has a selected item, lines between items and central scroll mode; {@link
 * ListComponent} has grids, item animations and swiping. Tab and the arrow keys lead from item to item.
 *
 * <p>In a page that scrolls, give it a fixed height. With MATCH_CONTENT it ends at the bottom of the first
 * screenful, but is at least half a screen high. The user reaches the other items by scrolling in it.
 *
 * <p>A long press lifts an item, and the user can drag it elsewhere. To prevent that, call
 * `setLongClickable(false)` before `setItemProvider`. The item-long-clicked listener is then not called either.
 *
 * <p><b>A row with buttons or with a list</b> needs `setFocusable(false)`. Otherwise the row itself takes the focus:
 * the arrow keys then lead from row to row, but not to the buttons. Taps still reach the row. In a ListComponent, the
 * rows do not need this.
 *
 * <p><b>A row that is a list itself</b> keeps its provider. When `getComponent` fills it again, change the data of
 * that provider and call its `notifyDataChanged`. With a new one, all its items are gone until the next frame:
 * the focus then moves to another row, and a tap is lost.
 */
public class ListContainer extends ComponentContainer {
    /** The items are in a row. */
    public static final int HORIZONTAL = 0;
    /** The items are in a column, as by default. */
    public static final int VERTICAL = 1;

    // The engine reads each listener from its field at every call.
    ItemClickedListener mItemClickedListener;
    ItemLongClickedListener mItemLongClickedListener;
    ItemSelectedListener mItemSelectedListener;
    ScrollListener mScrollListener;
    ItemLongPressAnimationListener mItemLongPressAnimationListener;

    // Kept alive here: the engine holds only their addresses.
    private final LayoutManager manager = new DirectionalLayoutManager();
    private BaseItemProvider provider;
    private Element boundary;
    /** The components of the items, by their handles. */
    private final Map<Long, Component> items = new HashMap<>();

    /** Released components, at most `maxItemCount`. The provider is offered them for other items. */
    private final Deque<Component> spares = new ArrayDeque<>();
    /** The most items that had a component at the same time. */
    private int maxItemCount;

    /** Creates a column without items. */
    public ListContainer() {
        super(self -> ((ListContainer) self).nativeGetHandle());
        nativeSetLayoutManager(handle, manager.getHandle());
    }

    /** Sets where the items come from. Null removes the provider and the items. */
    public void setItemProvider(BaseItemProvider provider) {
        nativeSetProvider(handle, provider);
        this.provider = provider;
        items.clear();
        spares.clear();
    }

    /** {@return the provider, or null} */
    public BaseItemProvider getItemProvider() {
        return provider;
    }

    /** Sets the text by which the provider filters its items, see {@link BaseItemProvider#filter}. */
    public void setFilterText(String text) {
        nativeSetFilterText(handle, text);
    }

    /** {@return what `setFilterText` sets} */
    public String getFilterText() {
        return nativeGetFilterText(handle);
    }

    /** Sets how many items have a component beyond those in view, on each side. By default it is 0. */
    public void setExtraItemCount(int count) {
        nativeSetExtraItemsNumber(handle, count);
    }

    /** {@return what `setExtraItemCount` sets} */
    public int getExtraItemCount() {
        return nativeGetExtraItemsNumber(handle);
    }

    /**
     * Sets whether the items are in a column or a row: VERTICAL or HORIZONTAL. A change loads all items again
     * and begins at the first.
     */
    public void setOrientation(int orientation) {
        if (orientation != nativeGetOrientation(handle)) {
            nativeSetOrientation(handle, orientation);
        }
    }

    /** {@return VERTICAL for a column, or HORIZONTAL for a row} */
    public int getOrientation() {
        return nativeGetOrientation(handle);
    }

    /** Sets whether the items take long presses, as by default. Call it before `setItemProvider`. */
    public void setLongClickable(boolean clickable) {
        nativeSetLongClickable(handle, clickable);
    }

    /** Sets whether the user can pull the list beyond its ends, from where it springs back. Off by default. */
    public void setReboundEffect(boolean enabled) {
        nativeSetReboundEffect(handle, enabled);
    }

    /** {@return what `setReboundEffect` sets} */
    public boolean isReboundEffect() {
        return nativeGetReboundEffect(handle);
    }

    /** Sets how the list resists such a pull. A value that is not valid brings all defaults back. */
    public void setReboundEffectParams(ReboundEffectParams params) {
        nativeSetReboundEffectParams(
                handle, params.overscrollPercent, params.remainVisiblePercent, params.overscrollRate);
    }

    /** {@return how the list resists such a pull} */
    public ReboundEffectParams getReboundEffectParams() {
        ReboundEffectParams params = new ReboundEffectParams();
        nativeGetReboundEffectParams(handle, params);
        return params;
    }

    /**
     * Sets the free space before the first item and after the last, in pixels, which scrolls with them. By
     * default it is 0. The size MATCH_CONTENT does not include it: such a list scrolls. The scroll position 0 is
     * that of the first item, so at its top the list reports `-start`.
     */
    public void setContentOffset(int start, int end) {
        if (start != nativeGetContentStartOffSet(handle) || end != nativeGetContentEndOffSet(handle)) {
            nativeSetContentOffSet(handle, start, end);
            nativeRequestLayout(handle);
        }
    }

    /** {@return the free space before the first item} */
    public int getContentStartOffset() {
        return nativeGetContentStartOffSet(handle);
    }

    /** {@return the free space after the last item} */
    public int getContentEndOffset() {
        return nativeGetContentEndOffSet(handle);
    }

    /**
     * Switches on central scroll mode: scrolling ends with an item in the middle, which is `zoom` times as
     * large as the others. 1 leaves all as large as they are.
     */
    public void setCentralScrollMode(float zoom) {
        nativeSetCentralScrollMode(handle, true);
        nativeSetCenterZoomFactor(handle, zoom, zoom);
    }

    /**
     * Sets the colour that covers both ends of the list and fades towards the middle. By default it is
     * transparent.
     */
    public void setShaderColor(int color) {
        nativeSetShaderColor(handle, color);
    }

    /** {@return what `setShaderColor` sets} */
    public int getShaderColor() {
        return nativeGetShaderColor(handle);
    }

    /** Draws lines between the items, not before the first or after the last. `thickness` is in pixels. */
    public void setBoundaryLines(int thickness, int color) {
        nativeSetBoundaryThickness(handle, thickness);
        nativeSetBoundaryColor(handle, color);
        nativeSetHeaderBoundarySwitch(handle, false);
        nativeSetFooterBoundarySwitch(handle, false);
        nativeSetBoundarySwitch(handle, true);
    }

    /** {@return the thickness of the lines in pixels} */
    public int getBoundaryThickness() {
        return nativeGetBoundaryThickness(handle);
    }

    /** {@return the colour of the lines} */
    public int getBoundaryColor() {
        return nativeGetBoundaryColor(handle);
    }

    /**
     * Sets whether there are lines between the items, before the first and after the last. By default they are black
     * and 2 pixels thick. `setBoundaryLines` sets their look.
     */
    public void setBoundaryEnabled(boolean enabled) {
        nativeSetBoundarySwitch(handle, enabled);
    }

    /** {@return what `setBoundaryEnabled` sets} */
    public boolean isBoundaryEnabled() {
        return nativeGetBoundarySwitch(handle);
    }

    /**
     * Sets whether there is also a line before the first item. Call it after `setBoundaryLines`. If the list is shown
     * already, its items stay in their places: the user scrolls back to see the line.
     */
    public void setHeaderBoundaryEnabled(boolean enabled) {
        nativeSetHeaderBoundarySwitch(handle, enabled);
    }

    /** {@return what `setHeaderBoundaryEnabled` sets} */
    public boolean isHeaderBoundaryEnabled() {
        return nativeGetHeaderBoundarySwitch(handle);
    }

    /** Sets whether there is also a line after the last item. Call it after `setBoundaryLines`. */
    public void setFooterBoundaryEnabled(boolean enabled) {
        nativeSetFooterBoundarySwitch(handle, enabled);
    }

    /** {@return what `setFooterBoundaryEnabled` sets} */
    public boolean isFooterBoundaryEnabled() {
        return nativeGetFooterBoundarySwitch(handle);
    }

    /**
     * Draws this element between the items in place of a plain line. Its bounds set how thick it is, see
     * `Element.setBounds`: without bounds it fills the whole list. Also call `setBoundaryLines`, which
     * switches the lines on. Null brings the plain line back.
     */
    public void setBoundary(Element element) {
        nativeSetBoundary(handle, handleOf(element));
        boundary = element;
    }

    /** {@return the element that `setBoundary` sets, or null} */
    public Element getBoundary() {
        return boundary;
    }

    /**
     * Scrolls smoothly until the item stands at the start of the list, as far as the items go. -1 is the last
     * one.
     */
    public void scrollTo(int position) {
        nativeScrollTo(handle, position);
    }

    /** {@return the position of the first item in view, or -1} */
    public int getFirstVisiblePosition() {
        return nativeGetFirstVisiblePosition(handle);
    }

    /** {@return the position of the last item in view, or -1} */
    public int getLastVisiblePosition() {
        return nativeGetLastVisiblePosition(handle);
    }

    /** Returns the position of the item that is this component or contains it, or -1. */
    public int getPositionForComponent(Component component) {
        return nativeGetPositionForComponent(handle, component);
    }

    /** {@return the position of the item in the middle of the list; -1 if there is none, or if it is not focusable} */
    public int getCenterFocusablePosition() {
        return nativeGetCenterFocusablePosition(handle);
    }

    /** {@return the position of the selected item, or -1, as by default} */
    public int getSelectedItemIndex() {
        return nativeGetSelectedItemIndex(handle);
    }

    /**
     * Selects the item at this position. The item-selected listener is not called. An item before those in view
     * is refused: to select it, first call `scrollTo(position)`. A position after the last item is not refused.
     */
    public void setSelectedItemIndex(int position) {
        nativeSetSelectedItemIndex(handle, position);
    }

    /** Returns the component that shows the item at this position, or null if it has none now. */
    @Override
    public Component getComponentAt(int position) {
        return items.get(nativeGetCachedComponentAt(handle, position));
    }

    /** Sets a listener that is called when an item is clicked. Null removes the listener. */
    public void setItemClickedListener(ItemClickedListener listener) {
        mItemClickedListener = listener;
        nativeSetItemClickCallback(handle, listener);
    }

    /**
     * Sets a listener that is called when a tap selects another item, not for `setSelectedItemIndex`. Null removes
     * the listener.
     */
    public void setItemSelectedListener(ItemSelectedListener listener) {
        mItemSelectedListener = listener;
        nativeSetItemSelectedCallback(handle, listener);
    }

    /** Sets a listener that is called when the list has stopped scrolling. Null removes the listener. */
    public void setScrollListener(ScrollListener listener) {
        mScrollListener = listener;
        nativeSetScrollListener(handle, listener);
    }

    /**
     * Sets a listener that replaces the list's own dragging and reordering after a long press. Null removes the
     * listener.
     */
    public void setItemLongPressAnimationListener(ItemLongPressAnimationListener listener) {
        mItemLongPressAnimationListener = listener;
        nativeSetItemLongPressAnimationCallback(handle, listener);
    }

    /** Sets a listener that is called after a long press on an item. Null removes the listener. */
    public void setItemLongClickedListener(ItemLongClickedListener listener) {
        mItemLongClickedListener = listener;
        nativeSetItemLongClickCallback(handle, listener);
    }

    // Called by the engine. -----------------------------------------------------------------------

    /** Called by the engine for the component of an item that comes into view. */
    protected Component takeComponent(int position) {
        return requestFromProvider(position, spares.poll());
    }

    /**
     * Called by the engine when an item has changed. If this returns another component, the engine
     * gives the old one back to `releaseComponent`.
     */
    protected Component takeChangedComponent(int position, long oldHandle) {
        return requestFromProvider(position, items.get(oldHandle));
    }

    /** Called by the engine when it no longer needs the component of an item. */
    protected void releaseComponent(int position, long itemHandle) {
        Component item = items.remove(itemHandle);
        if (item != null) {
            spares.push(item);
        }
        while (spares.size() > maxItemCount) {
            spares.removeLast();
        }
    }

    /** Asks the provider for an item's component. It may fill `reusable`, which can be null, or return another one. */
    private Component requestFromProvider(int position, Component reusable) {
        BaseItemProvider askedProvider = provider;
        Component item = askedProvider.getComponent(position, reusable, this);
        if (provider != askedProvider) {
            return null;  // the provider was replaced meanwhile, and the new one must not be offered this component
        }
        if (item != null) {
            spares.remove(item);  // the provider may have returned one of the spares by itself
            items.put(item.getHandle(), item);
            maxItemCount = Math.max(maxItemCount, items.size());
        }
        return item;
    }

    /** See {@link #setItemClickedListener}. */
    public interface ItemClickedListener {
        /** Called when an item was clicked. `id` is the number that `item.setId` has set, or -1. */
        void onItemClicked(ListContainer list, Component item, int position, long id);
    }

    /** See {@link #setItemLongClickedListener}. */
    public interface ItemLongClickedListener {
        /**
         * Called after a long press on an item. `id` is the number that `item.setId` has set, or -1. The
         * result is ignored.
         */
        boolean onItemLongClicked(ListContainer list, Component item, int position, long id);
    }

    /** See {@link #setItemSelectedListener}. */
    public interface ItemSelectedListener {
        /** Called when a tap has selected another item. `id` is the number that `item.setId` has set, or -1. */
        void onItemSelected(ListContainer list, Component item, int position, long id);
    }

    /** See {@link #setScrollListener}. */
    public interface ScrollListener {
        /** Called when the list has stopped scrolling. */
        void onScrollFinished();
    }

    /** See {@link #setItemLongPressAnimationListener}. */
    public interface ItemLongPressAnimationListener {
        /** Called when a long press on an item begins. */
        void onItemLongPressStartAnimation(LongPressInfo info, ComponentContainer list);
        /** Called when the finger has moved. */
        void onItemLongPressMoveAnimation(LongPressInfo info, ComponentContainer list);
        /** Called when the finger was lifted. */
        void onItemLongPressEndAnimation(LongPressInfo info, ComponentContainer list);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();
    native long nativeSetProvider(long handle, BaseItemProvider provider);
    native void nativeSetFilterText(long handle, String text);
    native String nativeGetFilterText(long handle);
    native void nativeSetExtraItemsNumber(long handle, int number);
    native int nativeGetExtraItemsNumber(long handle);
    native long nativeGetCachedComponentAt(long handle, int position);
    @Override native void nativeBringToFront(long handle, long item);
    native void nativeBringToRear(long handle, long item);
    native void nativeSetSelectedItemIndex(long handle, int position);
    native int nativeGetSelectedItemIndex(long handle);
    native int nativeGetPositionForComponent(long handle, Component component);
    native int nativeGetFirstVisiblePosition(long handle);
    native int nativeGetLastVisiblePosition(long handle);
    native int nativeGetCenterFocusablePosition(long handle);
    native void nativeScrollTo(long handle, int position);
    native void nativeScrollToCenter(long handle, int position);
    native void nativeSetOrientation(long handle, int orientation);
    native int nativeGetOrientation(long handle);
    native void nativeSetContentOffSet(long handle, int start, int end);
    native void nativeSetContentStartOffSet(long handle, int offset);
    native int nativeGetContentStartOffSet(long handle);
    native void nativeSetContentEndOffSet(long handle, int offset);
    native int nativeGetContentEndOffSet(long handle);
    native void nativeSetReboundEffect(long handle, boolean enabled);
    native boolean nativeGetReboundEffect(long handle);
    native void nativeSetReboundEffectParams(long handle, int overscrollPercent, int remainVisiblePercent,
            float overscrollRate);
    native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);
    native void nativeSetShaderColor(long handle, int color);
    native int nativeGetShaderColor(long handle);
    native void nativeSetBoundary(long handle, long element);
    native void nativeSetBoundarySwitch(long handle, boolean on);
    native boolean nativeGetBoundarySwitch(long handle);
    native void nativeSetHeaderBoundarySwitch(long handle, boolean on);
    native boolean nativeGetHeaderBoundarySwitch(long handle);
    native void nativeSetFooterBoundarySwitch(long handle, boolean on);
    native boolean nativeGetFooterBoundarySwitch(long handle);
    native void nativeSetBoundaryColor(long handle, int color);
    native int nativeGetBoundaryColor(long handle);
    native void nativeSetBoundaryThickness(long handle, int thickness);
    native int nativeGetBoundaryThickness(long handle);
    native void nativeSetItemClickCallback(long handle, ItemClickedListener listener);
    native void nativeSetItemLongClickCallback(long handle, ItemLongClickedListener listener);
    native void nativeSetItemSelectedCallback(long handle, ItemSelectedListener listener);
    native void nativeSetScrollListener(long handle, ScrollListener listener);
    native void nativeSetItemLongPressAnimationCallback(long handle, ItemLongPressAnimationListener listener);
}
