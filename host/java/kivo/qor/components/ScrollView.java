package kivo.qor.components;

import java.util.function.ToLongFunction;
import kivo.qor.utils.NativeObject;

/**
 * Moves its first child, which may be larger than the view. A layout is as large as its children; a
 * plain component, which draws by itself, has to be given its length with `setMinHeight`. Keys scroll only
 * to what takes the focus: for a long text, a key listener calls `smoothScrollBy`.
 */
public class ScrollView extends StackLayout {
    public ScrollView() {
        this(self -> nativeGetScrollViewHandle());
    }

    /** For a subclass, with its creation native. */
    protected ScrollView(ToLongFunction<NativeObject> create) {
        super(create);
    }

    /** Whether the content can be pulled beyond its ends, from where it springs back. */
    public void setReboundEffect(boolean enabled) {
        nativeSetReboundEffect(handle, enabled);
    }

    /** At once. */
    public void scrollTo(int x, int y) {
        nativeScrollTo(handle, x, y);
    }

    /** Pixels, positive towards the end. */
    public void smoothScrollBy(int dx, int dy) {
        nativeScrollViewSmoothScrollBy(handle, dx, dy);
    }

    public void smoothScrollTo(int x, int y) {
        nativeScrollViewSmoothScrollTo(handle, x, y);
    }

    /** Returns how far the content is scrolled to the right, in pixels. Negative while it is pulled beyond its start. */
    public int getScrollX() {
        return nativeGetScrollX(handle);
    }

    /** Returns how far the content is scrolled down, in pixels. Negative while it is pulled beyond its start. */
    public int getScrollY() {
        return nativeGetScrollY(handle);
    }

    public static native long nativeGetScrollViewHandle();

    /** Pixels of the scroll position per second. */
    public native void nativeScrollViewFling(long handle, int velocityX, int velocityY);
    public native void nativeScrollViewSmoothScrollBy(long handle, int dx, int dy);
    public native void nativeScrollViewSmoothScrollTo(long handle, int x, int y);
    public native void nativeScrollViewSmoothScrollByX(long handle, int dx);
    public native void nativeScrollViewSmoothScrollByY(long handle, int dy);
    public native void nativeScrollViewSmoothScrollXTo(long handle, int x);
    public native void nativeScrollViewSmoothScrollYTo(long handle, int y);
    /** Scrolling forwards stops there, and only a new drag goes on. */
    public native void nativeAddScrollPausePositionX(long handle, int position);
    public native void nativeAddScrollPausePositionY(long handle, int position);
    /** Whether a smaller content is stretched to the view. */
    public native void nativeScrollViewSetFillViewport(long handle, boolean fill);
    public native boolean nativeScrollViewGetFillViewport(long handle);
    public native void nativeSetReboundEffect(long handle, boolean enabled);
    public native boolean nativeGetReboundEffect(long handle);
    /** One value out of its range brings back all three defaults. */
    public native void nativeSetReboundEffectParams(
            long handle, int overscrollPercent, float overscrollRate, int remainVisiblePercent);
    public native void nativeGetReboundEffectParams(long handle, ReboundEffectParams params);
}
