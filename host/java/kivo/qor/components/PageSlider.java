package kivo.qor.components;

import kivo.qor.styles.Style;

/**
 * Shows one page at a time, which the user turns by dragging. The pages come from a {@link
 * PageSliderProvider}. Tab leads from the last component of a page to the next page. If the layout direction
 * changes, the slider asks for its pages again.
 *
 * <p>Tab turns all pages before it reaches a button that lies over the slider. From a clickable component that fills
 * its page, the arrow keys do not lead there either: call its `setNextFocus(FOCUS_UP, id)`, with the button's id.
 */
public class PageSlider extends StackLayout {
    /** The pages follow each other to the side, as by default. */
    public static final int HORIZONTAL = 0;
    /** The pages follow each other downwards. */
    public static final int VERTICAL = 1;

    /** The slider stands still. */
    public static final int IDLE = 0;
    /** A finger moves a page. */
    public static final int DRAGGING = 1;
    /** A page moves to its place. */
    public static final int SETTLING = 2;

    /** The engine keeps at most this many pages on each side of the current one. */
    private static final int MOST_CACHED_PAGES = 1_000;

    /**
     * The provider, which the engine reads from here at every call. `nativeSetProvider` stores a new
     * one here as soon as the old one has got its pages back.
     */
    private PageSliderProvider mPageSliderProvider;

    /** The engine moves it when a page turns. Each of its children is a container for one page. */
    private final DirectionalLayout holder = new DirectionalLayout();
    private int containerCount;
    private PageChangedListener listener;

    /** Creates a slider without pages. */
    public PageSlider() {
        super(self -> ((PageSlider) self).nativeGetHandle());
        addComponent(holder);
        addContainers(nativeGetOffscreenPageLimit(handle));
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeInt("page_cache_size", this::addContainers);  // the engine sets the size itself
    }

    /**
     * Sets where the pages come from. The slider begins at the first page. Null removes the provider and the
     * pages.
     */
    public void setProvider(PageSliderProvider provider) {
        nativeSetProvider(handle, provider);
        mPageSliderProvider = provider;  // the native does not store null
    }

    /** {@return the provider, or null} */
    public PageSliderProvider getProvider() {
        return mPageSliderProvider;
    }

    /** Sets how many pages are kept on each side of the current one: 1 by default, at most 1000; 0 is not allowed. */
    public void setPageCacheSize(int size) {
        addContainers(size);
        nativeSetPageCacheSize(handle, size);
    }

    /** {@return what `setPageCacheSize` sets} */
    public int getPageCacheSize() {
        return nativeGetOffscreenPageLimit(handle);
    }

    /** Sets whether the pages follow each other to the side, as by default, or downwards: HORIZONTAL or VERTICAL. */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** {@return HORIZONTAL or VERTICAL} */
    public int getOrientation() {
        return nativeGetOrientation(handle);
    }

    /** Sets the free space between two pages, in pixels. By default there is none. */
    public void setPageMargin(int margin) {
        nativeSetPageMargin(handle, margin);
    }

    /** {@return what `setPageMargin` sets} */
    public int getPageMargin() {
        return nativeGetPageMargin(handle);
    }

    /**
     * Sets whether the first page follows the last. By default it does not. With fewer than
     * `2 * getPageCacheSize() + 1` pages, the slider holds a page several times: return a new component from each call
     * of `PageSliderProvider.createPage`.
     */
    public void setCircularModeEnabled(boolean enabled) {
        nativeSetCircularModeEnabled(handle, enabled);
    }

    /** {@return whether the first page follows the last} */
    public boolean isCircularModeEnabled() {
        return nativeIsCircularModeEnabled(handle);
    }

    /**
     * Sets whether the user can pull the first and the last page outwards, from where they spring back. True ends
     * circular mode.
     */
    public void setReboundEffect(boolean enabled) {
        nativeSetReboundEffect(handle, enabled);
    }

    /** {@return what `setReboundEffect` sets} */
    public boolean isReboundEffect() {
        return nativeGetReboundEffect(handle);
    }

    /** Sets how these pages resist such a pull. A value that is not valid brings all defaults back. */
    public void setReboundEffectParams(ReboundEffectParams params) {
        nativeSetReboundEffectParams(
                handle, params.overscrollPercent, params.remainVisiblePercent, params.overscrollRate);
    }

    /** {@return how these pages resist such a pull} */
    public ReboundEffectParams getReboundEffectParams() {
        ReboundEffectParams params = new ReboundEffectParams();
        nativeGetReboundEffectParams(handle, params);
        return params;
    }

    /** Sets whether a finger can turn the pages. By default it can. `setCurrentPage` always turns them. */
    public void setSlidingEnabled(boolean enabled) {
        nativeSetSlidingEnabled(handle, enabled);
    }

    /** {@return whether a finger can turn the pages} */
    public boolean isSlidingEnabled() {
        return nativeGetSlidingEnabled(handle);
    }

    /** Turns to this page, at once or with an animation. A position without a page is refused. */
    public void setCurrentPage(int position, boolean smooth) {
        nativeSetCurrentItem(handle, position, smooth);
    }

    /** {@return the position of the current page, or -1 without pages} */
    public int getCurrentPage() {
        return nativeGetCurrentItem(handle);
    }

    /** {@return IDLE, DRAGGING or SETTLING} */
    public int getScrollState() {
        return nativeGetCurrentScrollState(handle);
    }

    /**
     * Sets a listener that is called when the slider moves, and when it turns to another page. Null removes the
     * listener.
     */
    public void setPageChangedListener(PageChangedListener listener) {
        this.listener = listener;
    }

    /**
     * Adds the missing containers for the current page and `cacheSize` pages on each side of it. The engine makes none
     * itself.
     */
    private void addContainers(int cacheSize) {
        long neededCount = 2L * Math.min(cacheSize, MOST_CACHED_PAGES) + 1;  // an int could overflow for a negative size
        while (containerCount < neededCount) {
            StackLayout container = new StackLayout();
            container.setFocusable(true);  // so that keys can turn pages on which nothing takes the focus
            holder.addComponent(container);
            ++containerCount;
        }
    }

    // Called by the engine. -----------------------------------------------------------------------

    private void notifyPageScrolled(int position, float offset, int pixels) {
        if (listener != null) {
            listener.onPageScrolled(position, offset, pixels);
        }
    }

    private void notifyPageScrollStateChanged(int state) {
        if (listener != null) {
            listener.onPageScrollStateChanged(state);
        }
    }

    private void notifyPageSelected(int position) {
        if (listener != null) {
            listener.onPageSelected(position);
        }
    }

    /** See {@link #setPageChangedListener}. */
    public interface PageChangedListener {
        /**
         * Called while pages move. The slider has come this far from the page at `position`:
         * `offset` as a share of a page, `pixels` in pixels.
         */
        default void onPageScrolled(int position, float offset, int pixels) {}
        /** Called with the new state: IDLE, DRAGGING or SETTLING. */
        default void onPageScrollStateChanged(int state) {}
        /** Called when the user or `setCurrentPage` turns to another page, before it has come to rest. */
        void onPageSelected(int position);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();
    native void nativeSetProvider(long handle, PageSliderProvider provider);
    native void nativeSetPageCacheSize(long handle, int size);
    native void nativeSetOrientation(long handle, int orientation);
    native int nativeGetOrientation(long handle);
    native void nativeSetPageMargin(long handle, int margin);
    native int nativeGetPageMargin(long handle);
    native void nativeSetCurrentItem(long handle, int position, boolean smooth);
    native int nativeGetCurrentItem(long handle);
    native int nativeGetCurrentScrollState(long handle);
    native int nativeGetOffscreenPageLimit(long handle);
    native void nativeSetSlidingEnabled(long handle, boolean enabled);
    native boolean nativeGetSlidingEnabled(long handle);
    /** Despite its name, only stores the time. How long a turn takes depends on its spring. */
    native void nativeSetPageSwitchTime(long handle, int milliseconds);
    native int nativeGetPageSwitchTime(long handle);
    native void nativeSetCircularModeEnabled(long handle, boolean enabled);
    native boolean nativeIsCircularModeEnabled(long handle);
    native void nativeSetReboundEffect(long handle, boolean enabled);
    native boolean nativeGetReboundEffect(long handle);
    native void nativeSetReboundEffectParams(long handle, int overscrollPercent, int remainVisiblePercent,
            float overscrollRate);
    native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);
}
