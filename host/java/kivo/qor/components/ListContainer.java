package kivo.qor.components;

import java.util.ArrayDeque;
import java.util.Deque;
import java.util.HashMap;
import java.util.Map;
import kivo.qor.components.element.Element;

/**
 * Scrolls through the items of a provider, of which only those in view exist as components. It has a selected
 * item, lines between items and central scroll mode; {@link ListComponent} has grids, item animations and
 * swiping.
 *
 * <p>In a page that scrolls, a fixed height suits it best: with MATCH_CONTENT it fills what is left of the
 * first screenful, but at least half of one, and scrolls through the rest itself. A long press lifts a row, to
 * be dragged elsewhere, unless `nativeSetLongClickable(handle, false)` has ended all long clicks.
 */
public class ListContainer extends ComponentContainer {
    public static final int HORIZONTAL = 0;
    public static final int VERTICAL = 1;

    public interface ItemClickedListener {
        /** The id is that of `item`. */
        void onItemClicked(ListContainer list, Component item, int position, long id);
    }

    public interface ItemLongClickedListener {
        /** The id is that of `item`. */
        boolean onItemLongClicked(ListContainer list, Component item, int position, long id);
    }

    public interface ItemSelectedListener {
        /** The id is that of `item`. */
        void onItemSelected(ListContainer list, Component item, int position, long id);
    }

    public interface ScrollListener {
        void onScrollFinished();
    }

    /** Replaces the list's own dragging and reordering. */
    public interface ItemLongPressAnimationListener {
        void onItemLongPressStartAnimation(LongPressInfo info, ComponentContainer list);
        void onItemLongPressMoveAnimation(LongPressInfo info, ComponentContainer list);
        void onItemLongPressEndAnimation(LongPressInfo info, ComponentContainer list);
    }

    public ItemClickedListener mItemClickedListener;
    public ItemLongClickedListener mItemLongClickedListener;
    public ItemSelectedListener mItemSelectedListener;
    public ScrollListener mScrollListener;
    public ItemLongPressAnimationListener mItemLongPressAnimationListener;

    // Kept alive here: the engine holds only their addresses.
    private final LayoutManager manager = new DirectionalLayoutManager();
    private BaseItemProvider provider;
    private Element boundary;
    private final Map<Long, Component> items = new HashMap<>();

    /** Released components, which the provider is offered again. `maxItemCount` limits them. */
    private final Deque<Component> spares = new ArrayDeque<>();
    /** The most items that had a component at the same time. */
    private int maxItemCount;

    /** A column. */
    public ListContainer() {
        super(self -> ((ListContainer) self).nativeGetHandle());
        nativeSetLayoutManager(handle, manager.getHandle());
        setOrientation(VERTICAL);
    }

    /** Null removes it. */
    public void setItemProvider(BaseItemProvider provider) {
        nativeSetProvider(handle, provider);
        this.provider = provider;
        items.clear();
        spares.clear();
    }

    /** HORIZONTAL or VERTICAL. A change loads all items again and begins at the first. */
    public void setOrientation(int orientation) {
        if (orientation != nativeGetOrientation(handle)) {
            nativeSetOrientation(handle, orientation);
        }
    }

    /** Whether items can be pulled beyond the ends and spring back. */
    public void setReboundEffect(boolean enabled) {
        nativeSetReboundEffect(handle, enabled);
    }

    /** The space before the first item and after the last, which scrolls with them. */
    public void setContentOffset(int start, int end) {
        nativeSetContentOffSet(handle, start, end);
    }

    /** Scrolling ends with an item in the middle, and the others are smaller by `zoom`. */
    public void setCentralScrollMode(float zoom) {
        nativeSetCentralScrollMode(handle, true);
        nativeSetCenterZoomFactor(handle, zoom, zoom);
    }

    /** The colour that covers both ends of the list and fades towards the middle. */
    public void setShaderColor(int color) {
        nativeSetShaderColor(handle, color);
    }

    /** Draws lines between the items, not before the first or after the last. */
    public void setBoundaryLines(int thickness, int color) {
        nativeSetBoundaryThickness(handle, thickness);
        nativeSetBoundaryColor(handle, color);
        nativeSetHeaderBoundarySwitch(handle, false);
        nativeSetFooterBoundarySwitch(handle, false);
        nativeSetBoundarySwitch(handle, true);
    }

    /** Draws the element instead of the plain line. Null removes it. */
    public void setBoundary(Element element) {
        nativeSetBoundary(handle, handleOf(element));
        boundary = element;
    }

    /** Glides to the item; -1 is the last one. */
    public void scrollTo(int position) {
        nativeScrollTo(handle, position);
    }

    /** -1 for none. */
    public int getFirstVisiblePosition() {
        return nativeGetFirstVisiblePosition(handle);
    }

    /** The position of the item in the middle of the list; -1 for none. */
    public int getCenterFocusablePosition() {
        return nativeGetCenterFocusablePosition(handle);
    }

    /** -1 for none. */
    public int getSelectedItemIndex() {
        return nativeGetSelectedItemIndex(handle);
    }

    public void setSelectedItemIndex(int position) {
        nativeSetSelectedItemIndex(handle, position);
    }

    /** Returns null for a position that has no component now. */
    @Override
    public Component getComponentAt(int position) {
        return items.get(nativeGetCachedComponentAt(handle, position));
    }

    public void setItemClickedListener(ItemClickedListener listener) {
        mItemClickedListener = listener;
        nativeSetItemClickCallback(handle, listener);
    }

    public void setItemSelectedListener(ItemSelectedListener listener) {
        mItemSelectedListener = listener;
        nativeSetItemSelectedCallback(handle, listener);
    }

    public void setItemLongClickedListener(ItemLongClickedListener listener) {
        mItemLongClickedListener = listener;
        nativeSetItemLongClickCallback(handle, listener);
    }

    // What the engine asks. -----------------------------------------------------------------------

    protected Component takeComponent(int position) {
        return requestFromProvider(position, spares.poll());
    }

    /** The engine gives the old component back, unless this returns it again. */
    protected Component takeChangedComponent(int position, long oldHandle) {
        return requestFromProvider(position, items.get(oldHandle));
    }

    protected void releaseComponent(int position, long itemHandle) {
        Component item = items.remove(itemHandle);
        if (item != null) {
            spares.push(item);
        }
        while (spares.size() > maxItemCount) {
            spares.removeLast();
        }
    }

    private Component requestFromProvider(int position, Component convert) {
        BaseItemProvider asked = provider;
        Component item = asked.getComponent(position, convert, this);
        if (provider != asked) {
            return null;  // or it would become a spare, and be offered to the new provider
        }
        if (item != null) {
            spares.remove(item);  // a provider may keep components of its own
            items.put(item.getHandle(), item);
            maxItemCount = Math.max(maxItemCount, items.size());
        }
        return item;
    }

    public native long nativeGetHandle();

    // Items. Natives that return a position return -1 when there is none. --------------------------

    /** Returns the provider's handle. */
    public native long nativeSetProvider(long handle, BaseItemProvider provider);
    public native void nativeSetFilterText(long handle, String text);
    public native String nativeGetFilterText(long handle);
    /** How many are built beyond the view, on each side. */
    public native void nativeSetExtraItemsNumber(long handle, int number);
    public native int nativeGetExtraItemsNumber(long handle);
    public native long nativeGetCachedComponentAt(long handle, int position);
    @Override
    public native void nativeBringToFront(long handle, long item);
    public native void nativeBringToRear(long handle, long item);
    public native void nativeSetSelectedItemIndex(long handle, int position);
    public native int nativeGetSelectedItemIndex(long handle);
    /** The position of the item that is the component or contains it. */
    public native int nativeGetPositionForComponent(long handle, Component component);
    public native int nativeGetFirstVisiblePosition(long handle);
    public native int nativeGetLastVisiblePosition(long handle);
    public native int nativeGetCenterFocusablePosition(long handle);

    // Scrolling. ----------------------------------------------------------------------------------

    public native void nativeScrollTo(long handle, int position);
    /** As nativeScrollTo: only central scroll mode centres the item. */
    public native void nativeScrollToCenter(long handle, int position);
    public native void nativeSetOrientation(long handle, int orientation);
    public native int nativeGetOrientation(long handle);
    /** The space before the first item and after the last. */
    public native void nativeSetContentOffSet(long handle, int start, int end);
    public native void nativeSetContentStartOffSet(long handle, int offset);
    public native int nativeGetContentStartOffSet(long handle);
    public native void nativeSetContentEndOffSet(long handle, int offset);
    public native int nativeGetContentEndOffSet(long handle);
    public native void nativeSetReboundEffect(long handle, boolean enabled);
    public native boolean nativeGetReboundEffect(long handle);
    public native void nativeSetReboundEffectParams(
            long handle, int overscrollPercent, int remainVisiblePercent, float overscrollRate);
    public native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);

    // The edge fade and the lines. ----------------------------------------------------------------

    public native void nativeSetShaderColor(long handle, int color);
    public native int nativeGetShaderColor(long handle);
    public native void nativeSetBoundary(long handle, long element);
    public native void nativeSetBoundarySwitch(long handle, boolean on);
    public native boolean nativeGetBoundarySwitch(long handle);
    public native void nativeSetHeaderBoundarySwitch(long handle, boolean on);
    public native boolean nativeGetHeaderBoundarySwitch(long handle);
    public native void nativeSetFooterBoundarySwitch(long handle, boolean on);
    public native boolean nativeGetFooterBoundarySwitch(long handle);
    public native void nativeSetBoundaryColor(long handle, int color);
    public native int nativeGetBoundaryColor(long handle);
    public native void nativeSetBoundaryThickness(long handle, int thickness);
    public native int nativeGetBoundaryThickness(long handle);

    // Each installs what is in the listener's field, or removes it for null. ----------------------

    public native void nativeSetItemClickCallback(long handle, ItemClickedListener listener);
    public native void nativeSetItemLongClickCallback(long handle, ItemLongClickedListener listener);
    public native void nativeSetItemSelectedCallback(long handle, ItemSelectedListener listener);
    public native void nativeSetScrollListener(long handle, ScrollListener listener);
    public native void nativeSetItemLongPressAnimationCallback(
            long handle, ItemLongPressAnimationListener listener);
}
