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

    /** Sets how the content resists such a pull. A value that is not valid brings all defaults back. */
    public void setReboundEffectParams(ReboundEffectParams params) {
        nativeSetReboundEffectParams(
                handle, params.overscrollPercent, params.overscrollRate, params.remainVisiblePercent);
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

    /** Returns how far the content is scrolled to the right, in pixels. Negative while pulled beyond the start. */
    public int getScrollX() {
        return nativeGetScrollX(handle);
    }

    /** Returns how far the content is scrolled down, in pixels. Negative while pulled beyond the start. */
    public int getScrollY() {
        return nativeGetScrollY(handle);
    }

    /** Creates the native view. */
    public static native long nativeGetScrollViewHandle();

    /** Lets the content glide. Velocities are pixels of the scroll position per second. */
    public native void nativeScrollViewFling(long handle, int velocityX, int velocityY);
    public native void nativeScrollViewSmoothScrollBy(long handle, int dx, int dy);
    public native void nativeScrollViewSmoothScrollTo(long handle, int x, int y);
    public native void nativeScrollViewSmoothScrollByX(long handle, int dx);
    public native void nativeScrollViewSmoothScrollByY(long handle, int dy);
    public native void nativeScrollViewSmoothScrollXTo(long handle, int x);
    public native void nativeScrollViewSmoothScrollYTo(long handle, int y);
    /** Adds a scroll position at which scrolling forwards stops. Only a new drag scrolls further. */
    public native void nativeAddScrollPausePositionX(long handle, int position);
    public native void nativeAddScrollPausePositionY(long handle, int position);
    /**
     * Sets whether content that is smaller than the ScrollView is stretched to its size. If the view has a given
     * height, it then also limits content with MATCH_CONTENT to that height, so the content does not scroll. To only
     * stretch the content, leave this off, and call the content's `setMinHeight` with the height of the view.
     */
    public native void nativeScrollViewSetFillViewport(long handle, boolean fill);
    public native boolean nativeScrollViewGetFillViewport(long handle);
    public native void nativeSetReboundEffect(long handle, boolean enabled);
    public native boolean nativeGetReboundEffect(long handle);
    /**
     * Sets how the content resists, see {@link ReboundEffectParams}. A value that is not valid brings all defaults
     * back. The last two parameters have another order than those of the lists and the page slider.
     */
    public native void nativeSetReboundEffectParams(
            long handle, int overscrollPercent, float overscrollRate, int remainVisiblePercent);
    public native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);
}
