package kivo.qor.components;

import java.lang.ref.Reference;
import kivo.qor.styles.Style;
import kivo.qor.text.Font;

/**
 * A small count on a background: a dot of the minimum size, or a circle or a pill, which fit the digits
 * closely and get more room by padding alone.
 */
public class EventBadge extends StackLayout {
    public static final int MODE_DOT = 0;
    public static final int MODE_COUNT = 1;

    public EventBadge() {
        super(self -> nativeGetEventBadgeHandle());
        nativeInitEventBadge(handle);
        setCount(getCount());
        setMaxCount(nativeGetMaxCount(handle));
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeInt("count", this::setCount);
        style.takeInt("max_count", this::setMaxCount);
        style.takeString("count_font", name -> setCountFont(new Font(name, Font.REGULAR, false)));
    }

    public void setMode(int mode) {
        nativeSetMode(handle, mode);
    }

    /** Sets the number that MODE_COUNT shows, which can be 0. A negative count is refused. */
    public void setCount(int count) {
        if (count >= 0) {
            nativeSetCountFormat(handle, String.valueOf(count));
        }
        nativeSetCount(handle, count);
    }

    public int getCount() {
        return nativeGetCount(handle);
    }

    /** A count above it shows as the maximum and "+". */
    public void setMaxCount(int max) {
        if (max >= 0) {
            nativeSetMaxCountFormat(handle, String.valueOf(max));
        }
        nativeSetMaxCount(handle, max);
    }

    public void setCountStyle(int color, int size) {
        nativeSetCountColor(handle, color);
        nativeSetCountSize(handle, size);
    }

    /** The badge keeps a copy. */
    public void setCountFont(Font font) {
        nativeSetCountFont(handle, handleOf(font));
        Reference.reachabilityFence(font);
    }

    /** Added on both sides while the badge is a pill. */
    public void setLeftRightPadding(int padding) {
        nativeSetLeftRightPadding(handle, padding);
    }

    public static native long nativeGetEventBadgeHandle();

    /** Once, and first. */
    public native void nativeInitEventBadge(long handle);
    public native void nativeSetCount(long handle, int count);
    public native int nativeGetCount(long handle);
    public native void nativeSetMaxCount(long handle, int max);
    public native int nativeGetMaxCount(long handle);
    public native void nativeSetMode(long handle, int mode);
    public native int nativeGetMode(long handle);
    // The next two texts show with the next change of count, maximum or mode.
    public native void nativeSetCountFormat(long handle, String text);
    public native void nativeSetMaxCountFormat(long handle, String text);
    /** Has an effect if the background is a shape. */
    public native void nativeSetElementColor(long handle, int argb);
    public native int nativeGetElementColor(long handle);
    public native void nativeSetCountColor(long handle, int argb);
    public native int nativeGetCountColor(long handle);
    public native void nativeSetCountFont(long handle, long font);
    public native void nativeSetCountSize(long handle, int size);
    public native int nativeGetCountSize(long handle);
    public native void nativeSetLeftRightPadding(long handle, int padding);
    public native int nativeGetLeftRightPadding(long handle);
}
