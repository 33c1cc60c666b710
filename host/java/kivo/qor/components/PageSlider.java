package kivo.qor.components;

/**
 * Shows the pages of a provider one at a time, and turns them by drag and on command. It asks for its
 * pages anew when the layout direction turns. Tab leads from the last control of a page to the next page.
 */
public class PageSlider extends StackLayout {
    public static final int HORIZONTAL = 0;
    public static final int VERTICAL = 1;

    public static final int IDLE = 0;
    public static final int DRAGGING = 1;
    public static final int SETTLING = 2;

    public interface PageChangedListener {
        /** How far the slider has come from that page, as a share of a page and in pixels. */
        default void onPageScrolled(int position, float offset, int pixels) {}
        default void onPageScrollStateChanged(int state) {}
        void onPageSelected(int position);
    }

    /** The engine writes it, once it has given the old provider its pages back. */
    private PageSliderProvider mPageSliderProvider;

    private final DirectionalLayout holder = new DirectionalLayout();
    private int containerCount;
    private PageChangedListener listener;

    public PageSlider() {
        super(self -> ((PageSlider) self).nativeGetHandle());
        addComponent(holder);
        addContainers(nativeGetOffscreenPageLimit(handle));
    }

    /** Null removes it. */
    public void setProvider(PageSliderProvider provider) {
        nativeSetProvider(handle, provider);
        mPageSliderProvider = provider;
    }

    /** How many pages are kept on each side of the current one. */
    public void setPageCacheSize(int size) {
        addContainers(size);
        nativeSetPageCacheSize(handle, size);
    }

    /** Sets whether the pages follow each other to the side, as by default, or downwards: HORIZONTAL or VERTICAL. */
    public void setOrientation(int orientation) {
        nativeSetOrientation(handle, orientation);
    }

    /** Sets whether a finger can turn the pages. By default it can. `setCurrentPage` always turns them. */
    public void setSlidingEnabled(boolean enabled) {
        nativeSetSlidingEnabled(handle, enabled);
    }

    public void setCurrentPage(int position, boolean smooth) {
        nativeSetCurrentItem(handle, position, smooth);
    }

    public int getCurrentPage() {
        return nativeGetCurrentItem(handle);
    }

    /** Null removes it. */
    public void setPageChangedListener(PageChangedListener listener) {
        this.listener = listener;
    }

    /** The engine makes none itself. */
    private void addContainers(int limit) {
        for (; containerCount < 2L * limit + 1; ++containerCount) {
            holder.addComponent(new StackLayout());
        }
    }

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

    public native long nativeGetHandle();

    public native void nativeSetProvider(long handle, PageSliderProvider provider);
    public native void nativeSetPageCacheSize(long handle, int size);
    public native void nativeSetOrientation(long handle, int orientation);
    public native int nativeGetOrientation(long handle);
    public native void nativeSetPageMargin(long handle, int margin);
    public native int nativeGetPageMargin(long handle);
    public native void nativeSetCurrentItem(long handle, int position, boolean smooth);
    public native int nativeGetCurrentItem(long handle);
    public native int nativeGetCurrentScrollState(long handle);
    public native int nativeGetOffscreenPageLimit(long handle);
    public native void nativeSetSlidingEnabled(long handle, boolean enabled);
    public native boolean nativeGetSlidingEnabled(long handle);
    public native void nativeSetPageSwitchTime(long handle, int milliseconds);
    public native int nativeGetPageSwitchTime(long handle);
    public native void nativeSetCircularModeEnabled(long handle, boolean enabled);
    public native boolean nativeIsCircularModeEnabled(long handle);
    public native void nativeSetReboundEffect(long handle, boolean enabled);
    public native boolean nativeGetReboundEffect(long handle);
    public native void nativeSetReboundEffectParams(
            long handle, int overscrollPercent, int remainVisiblePercent, float overscrollRate);
    public native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);
}
