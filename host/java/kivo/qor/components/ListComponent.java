package kivo.qor.components;

import java.lang.ref.Reference;
import java.lang.ref.WeakReference;
import java.util.ArrayList;
import java.util.List;
import kivo.qor.animation.Animator.TimelineCurve;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ItemAnimation;
import kivo.qor.components.listcomponent.ItemTouchExpand;
import kivo.qor.components.listcomponent.ListAdornment;
import kivo.qor.components.listcomponent.ListComponentPool;
import kivo.qor.components.listcomponent.ListLayoutManager;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.components.listcomponent.StickHelper;
import kivo.qor.render.Canvas;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * A list of any number of items. Give it a layout manager, which places the items, and a provider, which makes them
 * and fills them with data. Only the items in view exist as components. Take a {@link ListContainer} instead if you
 * need a selected item or ready-made lines between the items.
 *
 * <pre>
 * ListComponent list = new ListComponent();
 * list.setListLayoutManager(new ListLinearLayoutManager());
 * list.setProvider(new Provider&lt;ComponentOwner&gt;() {
 *     public int getItemNumber() {
 *         return names.size();
 *     }
 *     protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
 *         Text item = new Text();
 *         item.setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, MATCH_CONTENT));
 *         return new ComponentOwner(item);
 *     }
 *     protected void onBindComponentOwner(ComponentOwner owner, int position) {
 *         ((Text) owner.getComponent()).setText(names.get(position));
 *     }
 * });
 * </pre>
 *
 * <p>Without a layout manager, the list stays empty. Without the ListLayoutConfig, an item is only as wide as its text,
 * and taps beside the text do nothing. Tab and the arrow keys lead from item to item if the items have a clicked
 * listener. If an item contains a button, they lead only to the button, unless the item also has
 * `setFocusedBeforeChildren(true)`.
 *
 * <p>The scrolled listener reports the sum of all scrolls in pixels. Jumps and changes of the data are reported too,
 * with an unchanged sum. To learn which items are in view, ask the layout manager: `findFirstVisiblePosition`.
 *
 * <p><b>A table whose first column stays.</b> Put one wide list into a ScrollView that scrolls sideways, and move the
 * first cells along. Each item is a StackLayout with its first cell on top of the others, and `firstCells` contains
 * those of all items that the provider has made. Give a new one the present translation, too:
 *
 * <pre>
 * Set&lt;Component&gt; firstCells = Collections.newSetFromMap(new WeakHashMap&lt;&gt;());  // forgets unused cells
 * list.setMinWidth(3000);  // a width in the LayoutConfig counts only up to that of the ScrollView
 * sideways.addComponent(list, new StackLayout.LayoutConfig(MATCH_CONTENT, MATCH_PARENT));
 * sideways.setScrolledListener((self, x, y, oldX, oldY) -&gt;
 *         firstCells.forEach(cell -&gt; cell.setTranslation(x, 0)));
 * </pre>
 *
 * <p><b>Two lists in step.</b> Let one list lead, and the other follow the place of its first visible item. Following
 * only the distance is not enough: the lists would drift apart when an item is inserted or a key jumps. If the user
 * scrolls the follower, the leader scrolls by the same distance. The items need the same heights in both lists.
 * Leave the rebound effect of the follower off: the leader would take its way back for a scroll.
 *
 * <pre>
 * leader.setScrolledListener((self, x, y, oldX, oldY) -&gt; follow());
 * leader.setLayoutRefreshedListener(self -&gt; follow());
 * follower.setScrolledListener((self, x, y, oldX, oldY) -&gt; leader.scrollBy(0, y - oldY));
 *
 * void follow() {
 *     int[] place = placeOf(leader);
 *     if (!Arrays.equals(place, placeOf(follower))) {
 *         ((ListLinearLayoutManager) follower.getListLayoutManager())
 *                 .scrollToPositionWithOffset(place[0], place[1]);
 *     }
 * }
 *
 * int[] placeOf(ListComponent list) {
 *     int first = ((ListLinearLayoutManager) list.getListLayoutManager()).findFirstVisiblePosition();
 *     ComponentOwner item = list.findComponentOwnerForProviderPosition(first);
 *     return new int[] {first, item == null ? 0 : list.getAdornedBoundsWithMargins(item.getComponent()).top};
 * }
 * </pre>
 *
 * <p><b>Pull to refresh.</b> Call `setReboundEffect(true)`, and note in `onBounceBackChange` how far the list
 * is pulled while a finger is on it; the forward touch listener tells when that is. If it was far enough,
 * load the data in `onBounceBackEnd`:
 *
 * <pre>
 * setForwardTouchListener((self, event, visibleLeft, visibleTop, action, mask) -&gt; {
 *     isTouched = action != TouchEvent.UP &amp;&amp; action != TouchEvent.CANCEL;
 *     return true;
 * });
 *
 * protected void onBounceBackChange(int x, int y) {
 *     pulled = isTouched ? y : pulled;
 * }
 *
 * protected void onBounceBackEnd(int x, int y) {
 *     if (pulled &lt; -100) {
 *         refresh();
 *     }
 *     pulled = 0;
 * }
 * </pre>
 *
 * <p><b>A list in an item</b>, such as a strip of cards, begins anew when the item is filled again. To bring it back
 * to its place, note for each item the first visible card and its `getAdornedBoundsWithMargins(card).left`, in the
 * scrolled listener of the strip. When the item is filled, call `scrollToPositionWithOffset` of the strip's layout
 * manager with both, after `setProvider`.
 *
 * <p><b>Free space below the last item</b>, for example for a floating button: see {@link
 * kivo.qor.components.listcomponent.ListAdornment#getItemDeltas}. A padding would leave an empty strip.
 *
 * <p><b>A heading that stays</b> above the items: put the heading and the list into a DirectionalLayout, the list with
 * the height 0 and the weight 1. A wheel or a finger on the heading does not scroll the list then. If it has to, give
 * the list a top padding instead, and draw the heading there with `setDrawTask`. But a tap on that heading clicks the
 * item that has been scrolled behind it.
 *
 * <p><b>A list in a page that scrolls</b> needs a fixed height. With MATCH_CONTENT it fills what is left of
 * the first screenful, and scrolls through the rest itself.
 */
public class ListComponent extends ComponentContainer {
    // The engine reads these fields each time it has something to tell a listener. They are public because applications
    // store their listeners here that were written before there were setters.
    /** Use {@link #setComponentBoundStatusChangeListener}. */
    public OnComponentBoundStatusChangeListener mOnComponentBoundStatusChangeListener;
    /** Use {@link #setCachePolicyListener}. */
    public CachePolicyListener mCachePolicyListener;
    /** Use {@link #setFlingListener}. */
    public OnFlingListener mOnFlingListener;

    /** The index for an adornment that is to lie on top of the others. */
    private static final int ON_TOP = -1;

    // Kept alive here: the engine holds only their addresses.
    /** The adornments draw into it below the items. */
    private final Canvas underCanvas = new Canvas();
    /** The adornments draw into it on top of the items. */
    private final Canvas overCanvas = new Canvas();
    /** The adornments, in the order in which they are drawn. */
    private final List<NativeObject> adornments = new ArrayList<>();
    private ListLayoutManager manager;
    private Provider<?> provider;
    private ListComponentPool pool = new ListComponentPool();
    private ItemAnimation itemAnimation;
    private StickHelper stickHelper;
    private ItemTouchExpand touchExpand;
    private TimelineCurve curve;

    /** Creates a list without a layout manager and a provider. It shows nothing until it has both. */
    public ListComponent() {
        super(self -> ((ListComponent) self).nativeGetHandle());
        nativeSetListCachedPool(handle, pool.getHandle());
        nativeSetCanvas(handle, overCanvas.getHandle(), underCanvas.getHandle());
    }

    // Layout manager, provider and pool. ----------------------------------------------------------

    /**
     * Sets how the items are placed: in a column, a row or a grid. Null removes the manager. A manager belongs to one
     * list: another list loses it.
     */
    public void setListLayoutManager(ListLayoutManager manager) {
        nativeSetListLayoutManager(handle, handleOf(manager));
        this.manager = manager;
        if (manager != null) {
            manager.restoreSettings();  // the native list has reset some of them
        }
    }

    /** {@return the layout manager, or null} */
    public ListLayoutManager getListLayoutManager() {
        return manager;
    }

    /** Sets where the items come from. The list begins again with the items of this provider. Null is ignored. */
    public void setProvider(Provider<?> provider) {
        changeProvider(provider, () -> nativeSetProvider(handle, provider.getHandle()));
    }

    /**
     * Like `setProvider`, but keeps the item components: the new provider has to be able to fill them. With
     * `removeAndRecycleItems` false, the items in view also stay where they are. Null is ignored.
     */
    public void swapProvider(Provider<?> provider, boolean removeAndRecycleItems) {
        changeProvider(provider,
                () -> nativeSwapProvider(handle, provider.getHandle(), removeAndRecycleItems));
    }

    /**
     * Sets where the list keeps the components of items that have scrolled away. By default it has a pool of its own;
     * lists with the same view types can share one. Null is ignored.
     */
    public void setListCachedPool(ListComponentPool pool) {
        if (pool != null) {
            nativeSetListCachedPool(handle, pool.getHandle());
            this.pool = pool;
        }
    }

    /** {@return the provider, or null} */
    public Provider<?> getProvider() {
        return provider;
    }

    /** {@return the pool of components, never null} */
    public ListComponentPool getListCachedPool() {
        return pool;
    }

    /**
     * Runs `change`, which gives `next` to the engine. The owners of items that stay in the list go over to `next`.
     * Does nothing if `next` is null.
     */
    private void changeProvider(Provider<?> next, Runnable change) {
        if (next == null) {
            return;
        }
        Provider<?> previous = provider;
        releaseOwnersIfUnused(next);  // it may still have owners of a list that no longer exists
        provider = next;
        if (previous != null && previous != next) {
            next.takeOverComponentOwners(previous, this, change);
        } else {
            change.run();
        }
        releaseOwnersIfUnused(previous);
    }

    private static void releaseOwnersIfUnused(Provider<?> provider) {
        if (provider != null && !provider.hasObservers()) {
            provider.releaseAllComponentOwner();
        }
    }

    /** Returns whether the items do not show all changes of the data yet. Also true before the first layout. */
    public boolean hasPendingProviderUpdates() {
        return nativeHasPendingProviderUpdates(handle);
    }

    /** Sets how many items that have scrolled away keep their data. By default 2 do. */
    public void setChildCacheSize(int size) {
        nativeSetChildCacheSize(handle, size);
    }

    /**
     * Sets a listener that is called before the component of an item is kept for another item. Null removes the
     * listener.
     */
    public void setCachePolicyListener(CachePolicyListener listener) {
        mCachePolicyListener = listener;
    }

    // Layout. -------------------------------------------------------------------------------------

    /** Promises that the items do not change the size of the list, which saves layouts. Off by default. */
    public void setFixedSize(boolean fixed) {
        nativeSetIsFixedSize(handle, fixed);
    }

    /** {@return what `setFixedSize` sets} */
    public boolean isFixedSize() {
        return nativeIsFixedSize(handle);
    }

    /**
     * Sets whether the list stands still. Then it does not lay out its items or scroll, and consumes no touches.
     * Another provider ends this.
     */
    public void setLayoutSuppressed(boolean suppressed) {
        nativeSetSuppressLayout(handle, suppressed);
    }

    /** {@return what `setLayoutSuppressed` sets} */
    public boolean isLayoutSuppressed() {
        return nativeIsLayoutSuppressed(handle);
    }

    /** {@return whether the list is laying out its items at this moment} */
    public boolean isCalculatingLayout() {
        return nativeIsCalculatingLayout(handle);
    }

    /**
     * Sets whether the focus stays on its item if a layout gives the item another component, and goes to a neighbour if
     * the item has gone. On by default.
     */
    public void setFocusKeptAfterLayout(boolean kept) {
        nativeSetSaveFocusAfterListLayout(handle, kept);
    }

    /** {@return what `setFocusKeptAfterLayout` sets} */
    public boolean isFocusKeptAfterLayout() {
        return nativeGetSaveFocusAfterListLayout(handle);
    }

    // Effects. ------------------------------------------------------------------------------------

    /**
     * Animates items that are added, removed, moved or changed. By default there is no animation: pass a
     * `DefaultItemAnimation`. Null removes it. An animation belongs to one list: another list loses it.
     */
    public void setItemAnimation(ItemAnimation animation) {
        nativeSetItemAnimation(handle, handleOf(animation), animation == null ? 0 : animation.getKind());
        itemAnimation = animation;
    }

    /** {@return the item animation, or null} */
    public ItemAnimation getItemAnimation() {
        boolean isLost = nativeGetItemAnimation(handle) == 0;  // another list may have taken it
        return isLost ? null : itemAnimation;
    }

    /** {@return whether items are being animated} */
    public boolean isListAnimating() {
        return nativeIsListAnimating(handle);
    }

    /**
     * Aligns an item when scrolling ends, for example a {@link kivo.qor.components.listcomponent.LinearStickHelper}.
     * Null removes it. A helper belongs to one list: another list loses it.
     */
    public void setStickHelper(StickHelper helper) {
        if (helper == stickHelper) {
            return;
        }
        if (stickHelper != null) {
            stickHelper.bindTo(null);
        }
        stickHelper = helper;
        if (helper != null) {
            if (helper.getList() != null) {
                helper.getList().setStickHelper(null);
            }
            helper.bindTo(this);
        }
    }

    /** {@return the stick helper, or null} */
    public StickHelper getStickHelper() {
        return stickHelper;
    }

    /**
     * Lets the user swipe and drag items. Set the layout manager first. Null removes it. An ItemTouchExpand belongs
     * to one list: another list loses it.
     */
    public void setItemTouchExpand(ItemTouchExpand expand) {
        if (expand == touchExpand) {
            return;
        }
        if (touchExpand != null) {
            touchExpand.bindTo(null);
            dropAdornment(touchExpand);
        }
        touchExpand = handleOf(expand) != 0 ? expand : null;  // without a callback, it has no handle
        if (touchExpand != null) {
            if (expand.getList() != null) {
                expand.getList().setItemTouchExpand(null);
            }
            expand.bindTo(this);
            insertAdornment(expand, ON_TOP);  // its native object is an adornment, too
        }
    }

    /** {@return what lets the user swipe and drag items, or null} */
    public ItemTouchExpand getItemTouchExpand() {
        return touchExpand;
    }

    // Adornments. ---------------------------------------------------------------------------------

    /**
     * Adds something that is drawn around the items, such as a line between them. It lies on top of the adornments that
     * were added before. Null is ignored.
     */
    public void addListAdornment(ListAdornment adornment) {
        addListAdornment(adornment, ON_TOP);
    }

    /** Adds an adornment before the one at `index`, or at the end if there is none. Null is ignored. */
    public void addListAdornment(ListAdornment adornment, int index) {
        insertAdornment(adornment, index);
    }

    /** Removes an adornment. Does nothing if it was not added. */
    public void removeListAdornment(ListAdornment adornment) {
        dropAdornment(adornment);
    }

    /**
     * Asks the adornments again how much space they need. Call it when that has changed, for example because another
     * item is the last one now.
     */
    public void invalidateListAdornments() {
        nativeInvalidateListAdornments(handle);
    }

    private void insertAdornment(NativeObject adornment, int index) {
        if (adornment != null) {
            boolean inside = index >= 0 && index < adornments.size();
            adornments.add(inside ? index : adornments.size(), adornment);
            nativeAddListAdornment(handle, adornment.getHandle(), index);
        }
    }

    private void dropAdornment(NativeObject adornment) {
        nativeRemoveListAdornment(handle, handleOf(adornment));
        adornments.remove(adornment);
    }

    // Items. --------------------------------------------------------------------------------------

    /** Returns how many items have a component now, including those that are animating out. */
    public int getChildCount() {
        return nativeGetChildCount(handle);
    }

    /** Always throws UnsupportedOperationException: the provider brings the items. */
    @Override
    public final void addComponent(Component child, int index) {
        throw new UnsupportedOperationException("a list gets its items from its provider");
    }

    /** Always throws UnsupportedOperationException: the provider removes the items. */
    @Override
    public final void removeComponent(Component child) {
        throw new UnsupportedOperationException("a list loses its items through its provider");
    }

    /** Returns the item at this point, in pixels from the upper left corner of the list, or null. */
    public Component findChildViewUnder(float x, float y) {
        return (Component) CallbackHelper.find(nativeFindChildViewUnder(handle, x, y));
    }

    /** Returns the position of this item in the present data, or -1 if it is no item of the list. */
    public int getChildProviderPosition(Component item) {
        int position = nativeGetChildProviderPosition(handle, handleOf(item));
        Reference.reachabilityFence(item);
        return position;
    }

    /**
     * Returns the position that this item had in the data of the last layout, or -1. It differs from that in the
     * present data after a change, until the next layout.
     */
    public int getChildLayoutPosition(Component item) {
        int position = nativeGetChildLayoutPosition(handle, handleOf(item));
        Reference.reachabilityFence(item);
        return position;
    }

    /** Returns the id that the provider gives this item, or -1 if it has no stable ids. */
    public long getChildId(Component item) {
        long id = nativeGetChildViewId(handle, handleOf(item));
        Reference.reachabilityFence(item);
        return id;
    }

    /** Returns the owner of the item that is this component or contains it, or null. */
    public ComponentOwner findContainingComponentOwner(Component component) {
        long owner = nativeFindContainingComponentOwner(handle, handleOf(component));
        Reference.reachabilityFence(component);
        return (ComponentOwner) CallbackHelper.find(owner);
    }

    /** Returns the owner of the item at this position of the data, or null if it has no component now. */
    public ComponentOwner findComponentOwnerForProviderPosition(int position) {
        long owner = nativeFindComponentOwnerForProviderPosition(handle, position);
        return (ComponentOwner) CallbackHelper.find(owner);
    }

    /** Like `findComponentOwnerForProviderPosition`, with a position in the data of the last layout. */
    public ComponentOwner findComponentOwnerForLayoutPosition(int position) {
        return (ComponentOwner) CallbackHelper.find(nativeFindComponentOwnerForLayoutPosition(handle, position));
    }

    /** Returns the owner of the item with this stable id, or null if it has no component now. */
    public ComponentOwner findComponentOwnerForItemId(long id) {
        return (ComponentOwner) CallbackHelper.find(nativeFindComponentOwnerForItemId(handle, id));
    }

    /**
     * Returns where the item is, in pixels from the upper left corner of the list, with its margins and the space of
     * the adornments.
     */
    public Rect getAdornedBoundsWithMargins(Component item) {
        Rect bounds = new Rect();
        nativeGetAdornedBoundsWithMargins(handle, handleOf(item), bounds);
        Reference.reachabilityFence(item);
        return bounds;
    }

    /**
     * Like `setLayoutConfig` of the item, but `fullLane` has an effect too. Call it in `onComponentBoundToWindow` for
     * each item, since a component that is used again keeps its last config.
     */
    public void setItemLayoutConfig(Component item, ListLayoutConfig config) {
        ListLayoutConfig.nativeSetListComponentListLayoutConfig(
                item.getHandle(), config.values, config.relative, config.fullLane);
        item.mLayoutConfig = config.clone();
        Reference.reachabilityFence(item);
    }

    /**
     * Sets a listener that is called for items that come and go, after `onComponentBoundToWindow` of the list and the
     * provider. Null removes the listener.
     */
    public void setComponentBoundStatusChangeListener(OnComponentBoundStatusChangeListener listener) {
        mOnComponentBoundStatusChangeListener = listener;
    }

    // Scrolling. ----------------------------------------------------------------------------------

    /**
     * Scrolls at once by this distance in pixels, positive towards the end. A stick helper does not align the items
     * afterwards.
     */
    public void scrollBy(int dx, int dy) {
        nativeScrollBy(handle, dx, dy);
    }

    /**
     * Jumps to this item. If you change the data in the same task, before or after this call, give the position that
     * the item has afterwards.
     */
    public void scrollToPosition(int position) {
        nativeScrollToPosition(handle, position);
    }

    /**
     * Scrolls until the item is in view, always at the same speed: 1,000 items may take more than ten seconds. If the
     * item is far away, first jump near it with `scrollToPosition`. The data may change meanwhile.
     */
    public void smoothScrollToPosition(int position) {
        nativeSmoothScrollToPosition(handle, position);
    }

    /** Scrolls smoothly by this distance in pixels, positive towards the end. */
    public void smoothScrollBy(int dx, int dy) {
        nativeSmoothScrollBy(handle, dx, dy);
    }

    /** Like `smoothScrollBy(dx, dy)`, with a curve that says how the speed changes. Null takes the usual one. */
    public void smoothScrollBy(int dx, int dy, TimelineCurve curve) {
        // The engine holds the curve until the next scroll. If the curve refers to this list, the list would never be
        // released. So the engine gets only a weak link to the curve.
        this.curve = curve;
        WeakReference<TimelineCurve> link = new WeakReference<>(curve);
        nativeSmoothScrollBy(handle, dx, dy, curve == null ? null : fraction -> {
            TimelineCurve kept = link.get();
            return kept != null ? kept.getCurvedTime(fraction) : fraction;
        });
    }

    /**
     * Lets the list glide as after a finger. Velocities are pixels per second, positive towards the end.
     * Returns false if it is too slow, or the list cannot scroll there.
     */
    public boolean fling(int velocityX, int velocityY) {
        return nativeFling(handle, velocityX, velocityY);
    }

    /** {@return the speed in pixels per second that a fling needs at least} */
    public int getMinFlingSpeed() {
        return nativeGetMinFlingSpeed(handle);
    }

    /** {@return the speed in pixels per second that a fling has at most} */
    public int getMaxFlingSpeed() {
        return nativeGetMaxFlingSpeed(handle);
    }

    /** Sets a listener that is called when a finger leaves the moving list. Null removes the listener. */
    public void setFlingListener(OnFlingListener listener) {
        mOnFlingListener = listener;
    }

    /** Stops all scrolling at once. */
    public void stopScroll() {
        nativeStopScroll(handle);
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

    // Called by the engine. -----------------------------------------------------------------------

    /** Returns the address of the list in the engine, which calls this method. */
    public final long getNativeViewPtr() {
        return handle;
    }

    /** Called when an item has come into the list. */
    protected void onComponentBoundToWindow(Component item) {}

    /** Called when an item has left the list. */
    protected void onComponentUnboundFromWindow(Component item) {}

    /**
     * Called when the list begins to be pulled beyond its end: x and y are how far, in pixels. They are
     * negative at the start of the list.
     */
    protected void onBounceBackStart(int x, int y) {}

    /** Called for each change of how far the list is pulled beyond its end, also while it springs back. */
    protected void onBounceBackChange(int x, int y) {}

    /** Called when the list has sprung back. */
    protected void onBounceBackEnd(int x, int y) {}

    /** See {@link #setComponentBoundStatusChangeListener}. */
    public interface OnComponentBoundStatusChangeListener {
        /** Called when an item has come into the list. */
        void onChildComponentBoundToWindow(Component item);
        /** Called when an item has left the list. */
        void onChildComponentUnboundFromWindow(Component item);
    }

    /** See {@link #setCachePolicyListener}. */
    public interface CachePolicyListener {
        /** Called before the component of an item that has scrolled away is put into the pool. */
        void onCachePolicy(ComponentOwner owner);
    }

    /** See {@link #setFlingListener}. */
    public interface OnFlingListener {
        /**
         * Called when a finger leaves the moving list. Velocities are pixels per second. Return true to keep
         * the list from gliding on.
         */
        boolean onFlingDetected(int velocityX, int velocityY);
    }

    /**
     * The size and the margins of an item. Call `item.setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, 150))` where
     * the provider makes or fills the item.
     */
    public static final class ListLayoutConfig extends ChildConfig<ListLayoutConfig> {
        private boolean fullLane;

        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public ListLayoutConfig(int width, int height) {
            super(width, height);
        }

        /**
         * Lets the item take all lanes of a staggered grid. For that, call `setItemLayoutConfig` of the list with this
         * config in `onComponentBoundToWindow`; `setLayoutConfig` ignores it. Returns this config.
         */
        public ListLayoutConfig fullLane() {
            fullLane = true;
            return this;
        }

        @Override
        void applyTo(long component) {
            ComponentContainer.LayoutConfig.nativeSetMarginLayoutConfig(component, values, relative);
        }

        static native boolean nativeSetListComponentListLayoutConfig(long component, int[] values,
                boolean relative, boolean fullLane);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();
    native void nativeSetListLayoutManager(long handle, long manager);
    native void nativeSetProvider(long handle, long provider);
    native void nativeSwapProvider(long handle, long provider, boolean removeAndRecycleItems);
    native void nativeSetListCachedPool(long handle, long pool);
    native boolean nativeHasPendingProviderUpdates(long handle);
    native void nativeSetChildCacheSize(long handle, int size);
    native void nativeSetIsFixedSize(long handle, boolean fixed);
    native boolean nativeIsFixedSize(long handle);
    native void nativeSetClipToPadding(long handle, boolean clip);
    native boolean nativeGetClipToPadding(long handle);
    native void nativeSetSuppressLayout(long handle, boolean suppress);
    native boolean nativeIsLayoutSuppressed(long handle);
    native boolean nativeIsCalculatingLayout(long handle);
    native void nativeSetSaveFocusAfterListLayout(long handle, boolean save);
    native boolean nativeGetSaveFocusAfterListLayout(long handle);
    @Override native void nativeRequestLayout(long handle);
    native void nativeOffsetChildrenVertical(long handle, int dy);
    native void nativeOffsetChildrenHorizontal(long handle, int dx);
    native int nativeGetChildCount(long handle);
    @Override native long nativeGetComponentAt(long handle, int index);
    native int nativeGetChildProviderPosition(long handle, long child);
    native int nativeGetChildLayoutPosition(long handle, long child);
    native long nativeGetChildViewId(long handle, long child);
    native long nativeFindComponentOwnerForPosition(long handle, int position);
    native long nativeFindComponentOwnerForLayoutPosition(long handle, int position);
    native long nativeFindComponentOwnerForProviderPosition(long handle, int position);
    native long nativeFindComponentOwnerForItemId(long handle, long id);
    native long nativeFindChildViewUnder(long handle, float x, float y);
    native long nativeGetChildComponentOwner(long handle, long child);
    native long nativeFindContainingChildView(long handle, long component);
    native long nativeFindContainingComponentOwner(long handle, long component);
    native void nativeGetAdornedBoundsWithMargins(long handle, long child, Rect bounds);
    @Override native void nativeScrollTo(long handle, int x, int y);
    @Override native void nativeScrollBy(long handle, int dx, int dy);
    native void nativeScrollToPosition(long handle, int position);
    native void nativeSmoothScrollToPosition(long handle, int position);
    native void nativeSmoothScrollBy(long handle, int dx, int dy);
    native void nativeSmoothScrollBy(long handle, int dx, int dy, TimelineCurve curve);
    native boolean nativeFling(long handle, int velocityX, int velocityY);
    native int nativeGetMinFlingSpeed(long handle);
    native int nativeGetMaxFlingSpeed(long handle);
    native void nativeStopScroll(long handle);
    native void nativeSetReboundEffect(long handle, boolean enabled);
    native boolean nativeGetReboundEffect(long handle);
    native void nativeSetReboundEffectParams(long handle, int overscrollPercent, int remainVisiblePercent,
            float overscrollRate);
    native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);
    native void nativeAddListAdornment(long handle, long adornment, int index);
    native void nativeRemoveListAdornment(long handle, long adornment);
    native void nativeRemoveListAdornmentAt(long handle, int index);
    native void nativeInvalidateListAdornments(long handle);
    native void nativeSetCanvas(long handle, long overCanvas, long underCanvas);
    @Override native void nativeSetComponentTransition(long handle, long transition);
    native void nativeSetItemAnimation(long handle, long animation, int kind);
    native long nativeGetItemAnimation(long handle);
    native boolean nativeIsListAnimating(long handle);
}
