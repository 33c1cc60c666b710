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
 * Shows any number of a provider's items with only as many components as can be seen. It needs a
 * layout manager and a provider. It has grids, item animations and swiping; {@link ListContainer} has a
 * selected item, lines between items and central scroll mode.
 *
 * <pre>
 * ListComponent list = new ListComponent();
 * list.setListLayoutManager(new ListLinearLayoutManager());
 * list.setProvider(new Provider&lt;ComponentOwner&gt;() {
 *     public int getItemNumber() {
 *         return names.size();
 *     }
 *     protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
 *         Text row = new Text();
 *         row.setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, MATCH_CONTENT));
 *         return new ComponentOwner(row);
 *     }
 *     protected void onBindComponentOwner(ComponentOwner owner, int position) {
 *         ((Text) owner.getComponent()).setText(names.get(position));
 *     }
 * });
 * </pre>
 *
 * Its scrolled listener hears of each scroll, and of each jump or change that brings other items into view.
 * The x and y count the pixels that were scrolled through since the list was made, and stay in a jump: which
 * items show, its layout manager tells.
 *
 * <p>To keep two lists with rows of the same heights in step, each scrolls the other as far as it has been
 * scrolled itself. `following` keeps the other's report from coming back:
 *
 * <pre>
 * left.setScrolledListener((self, x, y, oldX, oldY) -&gt; follow(right, y - oldY));
 * right.setScrolledListener((self, x, y, oldX, oldY) -&gt; follow(left, y - oldY));
 *
 * void follow(ListComponent other, int distance) {
 *     if (!following) {
 *         following = true;
 *         other.scrollBy(0, distance);
 *         following = false;
 *     }
 * }
 * </pre>
 *
 * <p>A list in a row, such as a strip of cards, begins anew when the row is bound again. To bring it back to
 * its place, have the strip's scrolled listener note for each item its first card, which its layout manager's
 * `findFirstVisiblePosition` tells, and that card's `getAdornedBoundsWithMargins(card).left`. When the row is
 * bound, call `scrollToPositionWithOffset` of the manager with both, after `setProvider`.
 *
 * <p>In a page that scrolls, a fixed height suits it best: with MATCH_CONTENT it fills what is left of the
 * first screenful, and scrolls through the rest itself.
 */
public class ListComponent extends ComponentContainer {
    /** Called after `onComponentBoundToWindow` of the list and the provider. */
    public interface OnComponentBoundStatusChangeListener {
        void onChildComponentBoundToWindow(Component item);
        void onChildComponentUnboundFromWindow(Component item);
    }

    public interface CachePolicyListener {
        /** Called before the owner of an item that has scrolled away is put into the pool. */
        void onCachePolicy(ComponentOwner owner);
    }

    public interface OnFlingListener {
        /** Velocities are pixels per second. Return true to keep the list from flinging. */
        boolean onFlingDetected(int velocityX, int velocityY);
    }

    // The engine reads these at every call.
    public OnComponentBoundStatusChangeListener mOnComponentBoundStatusChangeListener;
    public CachePolicyListener mCachePolicyListener;
    public OnFlingListener mOnFlingListener;

    // Kept alive here: the engine holds only their addresses.
    private final Canvas underCanvas = new Canvas();
    private final Canvas overCanvas = new Canvas();
    /** In the engine's order. */
    private final List<NativeObject> adornments = new ArrayList<>();
    private ListLayoutManager manager;
    private Provider<?> provider;
    private ListComponentPool pool = new ListComponentPool();
    private ItemAnimation itemAnimation;
    private StickHelper stickHelper;
    private ItemTouchExpand touchExpand;
    private TimelineCurve curve;

    public ListComponent() {
        super(self -> ((ListComponent) self).nativeGetHandle());
        nativeSetListCachedPool(handle, pool.getHandle());
        nativeSetCanvas(handle, overCanvas.getHandle(), underCanvas.getHandle());
    }

    // What the list is given. ---------------------------------------------------------------------

    /** Null removes it. A manager that another list has is taken from there. */
    public void setListLayoutManager(ListLayoutManager manager) {
        nativeSetListLayoutManager(handle, handleOf(manager));
        this.manager = manager;
        if (manager != null) {
            manager.restoreSettings();
        }
    }

    public ListLayoutManager getListLayoutManager() {
        return manager;
    }

    /** Recycles all items. Null is ignored. */
    public void setProvider(Provider<?> provider) {
        changeProvider(provider, () -> nativeSetProvider(handle, provider.getHandle()));
    }

    /** Keeps the items' owners: the new provider must be able to bind those of the old one. Null is ignored. */
    public void swapProvider(Provider<?> provider, boolean removeAndRecycleItems) {
        changeProvider(provider,
                () -> nativeSwapProvider(handle, provider.getHandle(), removeAndRecycleItems));
    }

    /** Lists with the same view types can share a pool. Null is ignored. */
    public void setListCachedPool(ListComponentPool pool) {
        if (pool != null) {
            nativeSetListCachedPool(handle, pool.getHandle());
            this.pool = pool;
        }
    }

    public Provider<?> getProvider() {
        return provider;
    }

    public ListComponentPool getListCachedPool() {
        return pool;
    }

    private void changeProvider(Provider<?> next, Runnable change) {
        if (next == null) {
            return;
        }
        Provider<?> previous = provider;
        releaseOwnersIfUnused(next);  // those of a list that was dropped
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

    // Effects. Null removes each. -----------------------------------------------------------------

    /** Animates items that come, go, move or change. One that another list has is taken from there. */
    public void setItemAnimation(ItemAnimation animation) {
        nativeSetItemAnimation(handle, handleOf(animation), animation == null ? 0 : animation.getKind());
        itemAnimation = animation;
    }

    /** Aligns items when scrolling ends. Null removes it. A helper that another list has is taken from there. */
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

    /**
     * Lets the user swipe and drag items. Set the layout manager first. Null removes it. One that another list
     * has is taken from there.
     */
    public void setItemTouchExpand(ItemTouchExpand expand) {
        if (expand == touchExpand) {
            return;
        }
        if (touchExpand != null) {
            touchExpand.bindTo(null);
            dropAdornment(touchExpand);
        }
        touchExpand = handleOf(expand) != 0 ? expand : null;
        if (touchExpand != null) {
            if (expand.getList() != null) {
                expand.getList().setItemTouchExpand(null);
            }
            expand.bindTo(this);
            insertAdornment(expand, -1);
        }
    }

    // Adornments, in the order of drawing. --------------------------------------------------------

    public void addListAdornment(ListAdornment adornment) {
        addListAdornment(adornment, -1);
    }

    /** Adds it before the adornment at `index`; any other index appends. */
    public void addListAdornment(ListAdornment adornment, int index) {
        insertAdornment(adornment, index);
    }

    public void removeListAdornment(ListAdornment adornment) {
        dropAdornment(adornment);
    }

    /** Call it after an adornment's offsets have changed. */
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

    // Items. Null or -1 when there is none. -------------------------------------------------------

    /** How many items have a component now, including those that are animating out. */
    public int getChildCount() {
        return nativeGetChildCount(handle);
    }

    /** Items come and go through the provider alone. */
    @Override
    public final void addComponent(Component child, int index) {
        throw new UnsupportedOperationException("a list gets its items from its provider");
    }

    @Override
    public final void removeComponent(Component child) {
        throw new UnsupportedOperationException("a list loses its items through its provider");
    }

    public Component findChildViewUnder(float x, float y) {
        return (Component) CallbackHelper.find(nativeFindChildViewUnder(handle, x, y));
    }

    /** The item's position in the present data. */
    public int getChildProviderPosition(Component item) {
        int position = nativeGetChildProviderPosition(handle, handleOf(item));
        Reference.reachabilityFence(item);
        return position;
    }

    /** Returns the owner of the item that is this component or contains it. */
    public ComponentOwner findContainingComponentOwner(Component component) {
        long owner = nativeFindContainingComponentOwner(handle, handleOf(component));
        Reference.reachabilityFence(component);
        return (ComponentOwner) CallbackHelper.find(owner);
    }

    public ComponentOwner findComponentOwnerForProviderPosition(int position) {
        long owner = nativeFindComponentOwnerForProviderPosition(handle, position);
        return (ComponentOwner) CallbackHelper.find(owner);
    }

    /** Returns the item's place in the list, with its margins and the room of the adornments. */
    public Rect getAdornedBoundsWithMargins(Component item) {
        Rect bounds = new Rect();
        nativeGetAdornedBoundsWithMargins(handle, handleOf(item), bounds);
        Reference.reachabilityFence(item);
        return bounds;
    }

    /**
     * Like the item's own setLayoutConfig, and can also make it full-lane. Call it in onComponentBoundToWindow
     * for each item, since a component that is used again keeps its last config.
     */
    public void setItemLayoutConfig(Component item, ListLayoutConfig config) {
        ListLayoutConfig.nativeSetListComponentListLayoutConfig(
                item.getHandle(), config.values, config.relative, config.fullLane);
        item.mLayoutConfig = config.clone();
        Reference.reachabilityFence(item);
    }

    // Scrolling. Distances are positive towards the end. ------------------------------------------

    /** Scrolls at once. A stick helper does not align the items afterwards. */
    public void scrollBy(int dx, int dy) {
        nativeScrollBy(handle, dx, dy);
    }

    /**
     * Jumps to the item. The position counts after all changes that the current task makes, including those
     * reported after this call.
     */
    public void scrollToPosition(int position) {
        nativeScrollToPosition(handle, position);
    }

    /**
     * Scrolls at a constant speed until the item shows: 1,000 rows may take more than ten seconds. To an item
     * that is far away, jump near it first with scrollToPosition. The data may change meanwhile.
     */
    public void smoothScrollToPosition(int position) {
        nativeSmoothScrollToPosition(handle, position);
    }

    public void smoothScrollBy(int dx, int dy) {
        nativeSmoothScrollBy(handle, dx, dy);
    }

    /** Null is the plain curve. */
    public void smoothScrollBy(int dx, int dy, TimelineCurve curve) {
        // The engine holds what it gets, and a curve that knows this list would keep it for good.
        this.curve = curve;
        WeakReference<TimelineCurve> link = new WeakReference<>(curve);
        nativeSmoothScrollBy(handle, dx, dy, curve == null ? null : fraction -> {
            TimelineCurve kept = link.get();
            return kept != null ? kept.getCurvedTime(fraction) : fraction;
        });
    }

    /** Velocities are pixels per second. Returns false if it is too slow, or the list cannot scroll there. */
    public boolean fling(int velocityX, int velocityY) {
        return nativeFling(handle, velocityX, velocityY);
    }

    public void stopScroll() {
        nativeStopScroll(handle);
    }

    /**
     * Whether items can be pulled beyond the ends and spring back. For pull to refresh: remember the last y of
     * onBounceBackChange while a finger is down (setForwardTouchListener tells); if it is below 0 in
     * onBounceBackEnd, refresh.
     */
    public void setReboundEffect(boolean enabled) {
        nativeSetReboundEffect(handle, enabled);
    }

    // What the engine tells. ----------------------------------------------------------------------

    /** The handle, under the name by which the engine asks for it. */
    public final long getNativeViewPtr() {
        return handle;
    }

    protected void onComponentBoundToWindow(Component item) {}

    protected void onComponentUnboundFromWindow(Component item) {}

    /** x and y are how far the list is pulled beyond its end. */
    protected void onBounceBackStart(int x, int y) {}

    /** x and y are how far the list is pulled beyond its end. */
    protected void onBounceBackChange(int x, int y) {}

    protected void onBounceBackEnd(int x, int y) {}

    // Natives. The engine holds only the addresses of what it is given. ---------------------------

    public native long nativeGetHandle();
    public native void nativeSetListLayoutManager(long handle, long manager);
    // nativeSetProvider, nativeSwapProvider and nativeSetListCachedPool ignore 0.
    public native void nativeSetProvider(long handle, long provider);
    public native void nativeSwapProvider(long handle, long provider, boolean removeAndRecycleItems);
    public native void nativeSetListCachedPool(long handle, long pool);
    public native boolean nativeHasPendingProviderUpdates(long handle);
    /** How many items that have scrolled away stay bound; 2 at first. */
    public native void nativeSetChildCacheSize(long handle, int size);

    /** A promise that the items do not change the size of the list. */
    public native void nativeSetIsFixedSize(long handle, boolean fixed);
    public native boolean nativeIsFixedSize(long handle);
    /** Changes nothing: the items are always cut at the paddings. */
    public native void nativeSetClipToPadding(long handle, boolean clip);
    public native boolean nativeGetClipToPadding(long handle);
    public native void nativeSetSuppressLayout(long handle, boolean suppress);
    public native boolean nativeIsLayoutSuppressed(long handle);
    public native boolean nativeIsCalculatingLayout(long handle);
    public native void nativeSetSaveFocusAfterListLayout(long handle, boolean save);
    public native boolean nativeGetSaveFocusAfterListLayout(long handle);
    @Override
    public native void nativeRequestLayout(long handle);
    public native void nativeOffsetChildrenVertical(long handle, int dy);
    public native void nativeOffsetChildrenHorizontal(long handle, int dx);

    public native int nativeGetChildCount(long handle);
    @Override
    public native long nativeGetComponentAt(long handle, int index);
    public native int nativeGetChildProviderPosition(long handle, long child);
    public native int nativeGetChildLayoutPosition(long handle, long child);
    public native long nativeGetChildViewId(long handle, long child);
    public native long nativeFindComponentOwnerForPosition(long handle, int position);
    public native long nativeFindComponentOwnerForLayoutPosition(long handle, int position);
    public native long nativeFindComponentOwnerForProviderPosition(long handle, int position);
    public native long nativeFindComponentOwnerForItemId(long handle, long id);
    public native long nativeFindChildViewUnder(long handle, float x, float y);
    public native long nativeGetChildComponentOwner(long handle, long child);
    public native long nativeFindContainingChildView(long handle, long component);
    public native long nativeFindContainingComponentOwner(long handle, long component);
    public native void nativeGetAdornedBoundsWithMargins(long handle, long child, Rect bounds);

    /** Only stores and tells the scroll position: no item moves. */
    @Override
    public native void nativeScrollTo(long handle, int x, int y);
    @Override
    public native void nativeScrollBy(long handle, int dx, int dy);
    public native void nativeScrollToPosition(long handle, int position);
    public native void nativeSmoothScrollToPosition(long handle, int position);
    public native void nativeSmoothScrollBy(long handle, int dx, int dy);
    /** The engine keeps the curve until the list next scrolls by itself, or ends. */
    public native void nativeSmoothScrollBy(long handle, int dx, int dy, TimelineCurve curve);
    /** True for handle 0. */
    public native boolean nativeFling(long handle, int velocityX, int velocityY);
    public native int nativeGetMinFlingSpeed(long handle);
    public native int nativeGetMaxFlingSpeed(long handle);
    public native void nativeStopScroll(long handle);
    public native void nativeSetReboundEffect(long handle, boolean enabled);
    public native boolean nativeGetReboundEffect(long handle);
    /** Values that are not valid bring back the defaults. */
    public native void nativeSetReboundEffectParams(
            long handle, int overscrollPercent, int remainVisiblePercent, float overscrollRate);
    public native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);

    public native void nativeAddListAdornment(long handle, long adornment, int index);
    public native void nativeRemoveListAdornment(long handle, long adornment);
    public native void nativeRemoveListAdornmentAt(long handle, int index);
    public native void nativeInvalidateListAdornments(long handle);
    public native void nativeSetCanvas(long handle, long overCanvas, long underCanvas);

    /** Changes nothing: items are animated by the item animation alone. */
    @Override
    public native void nativeSetComponentTransition(long handle, long transition);
    /** Kinds: 0 plain, 1 base, 2 default; any other changes nothing. */
    public native void nativeSetItemAnimation(long handle, long animation, int kind);
    public native long nativeGetItemAnimation(long handle);
    public native boolean nativeIsListAnimating(long handle);

    /** The size and margins of an item: for its setLayoutConfig while it is made or bound. */
    public static final class ListLayoutConfig extends ChildConfig<ListLayoutConfig> {
        private boolean fullLane;

        public ListLayoutConfig(int width, int height) {
            super(width, height);
        }

        /** Across all lanes of a staggered grid; see setItemLayoutConfig. */
        public ListLayoutConfig fullLane() {
            fullLane = true;
            return this;
        }

        @Override
        void applyTo(long component) {
            ComponentContainer.LayoutConfig.nativeSetMarginLayoutConfig(component, values, relative);
        }

        /**
         * For a component with a parent; asks for no layout. True when the item is one of a
         * staggered grid, and so has taken `fullLane`.
         */
        public static native boolean nativeSetListComponentListLayoutConfig(
                long component, int[] values, boolean relative, boolean fullLane);
    }
}
