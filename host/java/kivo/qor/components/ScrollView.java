package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.utils.NativeObject;

/**
 * Scrolls one child, the content. For several components, put them into a layout. To make the content higher than the
 * view, call the content's `setMinHeight`: a height in the content's LayoutConfig counts only up to that of the view.
 * In the same way, `setMinWidth` makes it wider. If the content is a plain Component, which draws by itself, always
 * call its `setMinHeight`. Add a text of several lines with the width MATCH_PARENT, or it becomes one long line.
 *
 * <p>Keys scroll only to components that can have the focus: for a long text, set a key listener that calls
 * `smoothScrollBy`.
 */
public class ScrollView extends StackLayout {
    /** Creates a view without content. */
    public ScrollView() {
        this(self -> nativeGetScrollViewHandle());
    }

    /** For a subclass: `create` calls the native that creates the engine's object, and returns its handle. */
    protected ScrollView(ToLongFunction<NativeObject> create) {
        super(create);
    }

    /** Sets whether the user can pull the content beyond its ends, from where it springs back. Off by default. */
    public void setReboundEffect(boolean enabled) {
        nativeSetReboundEffect(handle, enabled);
    }

    /** {@return what `setReboundEffect` sets} */
    public boolean isReboundEffect() {
        return nativeGetReboundEffect(handle);
    }

    /** Sets how the content resists such a pull. A value that is not valid brings all defaults back. */
    public void setReboundEffectParams(ReboundEffectParams params) {
        nativeSetReboundEffectParams(
                handle, params.overscrollPercent, params.overscrollRate, params.remainVisiblePercent);
    }

    /** {@return how the content resists such a pull} */
    public ReboundEffectParams getReboundEffectParams() {
        ReboundEffectParams params = new ReboundEffectParams();
        nativeGetReboundEffectParams(handle, params);
        return params;
    }

    /**
     * Sets whether content that is smaller than this view is stretched to its size. Off by default. If the view has a
     * given height, it then also limits content with MATCH_CONTENT to that height, so the content does not scroll. To
     * only stretch the content, leave this off, and call the content's `setMinHeight` with the height of the view.
     */
    public void setFillViewport(boolean fill) {
        nativeScrollViewSetFillViewport(handle, fill);
    }

    /** {@return what `setFillViewport` sets} */
    public boolean isFillViewport() {
        return nativeScrollViewGetFillViewport(handle);
    }

    /**
     * Jumps to this scroll position in pixels, as far as the content goes. After a change of the content, it
     * waits for the next layout.
     */
    public void scrollTo(int x, int y) {
        nativeScrollTo(handle, x, y);
    }

    /** Scrolls smoothly by this distance in pixels, positive towards the end, as far as the content goes. */
    public void smoothScrollBy(int dx, int dy) {
        nativeScrollViewSmoothScrollBy(handle, dx, dy);
    }

    /** Scrolls smoothly to this scroll position in pixels, as far as the content goes. */
    public void smoothScrollTo(int x, int y) {
        nativeScrollViewSmoothScrollTo(handle, x, y);
    }

    /**
     * Lets the content glide as after a finger. Velocities are pixels of the scroll position per second, positive
     * towards the end.
     */
    public void fling(int velocityX, int velocityY) {
        nativeScrollViewFling(handle, velocityX, velocityY);
    }

    /** Adds a scroll position in pixels at which scrolling to the right stops. Only a new drag scrolls further. */
    public void addScrollPausePositionX(int position) {
        nativeAddScrollPausePositionX(handle, position);
    }

    /** Adds a scroll position in pixels at which scrolling down stops. Only a new drag scrolls further. */
    public void addScrollPausePositionY(int position) {
        nativeAddScrollPausePositionY(handle, position);
    }

    /** Returns how far the content is scrolled to the right, in pixels. Negative while pulled beyond the start. */
    public int getScrollX() {
        return nativeGetScrollX(handle);
    }

    /** Returns how far the content is scrolled down, in pixels. Negative while pulled beyond the start. */
    public int getScrollY() {
        return nativeGetScrollY(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetScrollViewHandle();
    native void nativeScrollViewFling(long handle, int velocityX, int velocityY);
    native void nativeScrollViewSmoothScrollBy(long handle, int dx, int dy);
    native void nativeScrollViewSmoothScrollTo(long handle, int x, int y);
    native void nativeScrollViewSmoothScrollByX(long handle, int dx);
    native void nativeScrollViewSmoothScrollByY(long handle, int dy);
    native void nativeScrollViewSmoothScrollXTo(long handle, int x);
    native void nativeScrollViewSmoothScrollYTo(long handle, int y);
    native void nativeAddScrollPausePositionX(long handle, int position);
    native void nativeAddScrollPausePositionY(long handle, int position);
    native void nativeScrollViewSetFillViewport(long handle, boolean fill);
    native boolean nativeScrollViewGetFillViewport(long handle);
    native void nativeSetReboundEffect(long handle, boolean enabled);
    native boolean nativeGetReboundEffect(long handle);
    native void nativeSetReboundEffectParams(long handle, int overscrollPercent, float overscrollRate,
            int remainVisiblePercent);
    native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);
}
