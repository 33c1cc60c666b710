package kivo.qor.components;

import java.lang.ref.Reference;
import kivo.qor.styles.Style;
import kivo.qor.text.Font;

/**
 * A small mark for news. By default it is a dot: call `setMode(MODE_COUNT)` to show the count. Above the
 * maximum, 99 by default, it shows `99+`. Set its background, and the size of the dot with `setMinWidth` and
 * `setMinHeight`; the digits get more space by padding.
 */
public class EventBadge extends StackLayout {
    /** The badge is a dot without a number, as by default. */
    public static final int MODE_DOT = 0;
    /** The badge shows the count. */
    public static final int MODE_COUNT = 1;

    /** Creates a dot. */
    public EventBadge() {
        super(self -> nativeGetEventBadgeHandle());
        nativeInitEventBadge(handle);
        // The engine has default numbers, but only the host writes their texts.
        setCount(getCount());
        setMaxCount(nativeGetMaxCount(handle));
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeInt("count", this::setCount);
        style.takeInt("max_count", this::setMaxCount);
        style.takeString("count_font",
                name -> setCountFont(new Font(name, Font.REGULAR, /*italic=*/false)));
    }

    /** Sets whether the badge shows the count: MODE_COUNT or MODE_DOT. */
    public void setMode(int mode) {
        nativeSetMode(handle, mode);
    }

    /** {@return MODE_COUNT or MODE_DOT} */
    public int getMode() {
        return nativeGetMode(handle);
    }

    /** Sets the number that MODE_COUNT shows, which can be 0. A negative one is refused. */
    public void setCount(int count) {
        if (count >= 0) {
            nativeSetCountFormat(handle, String.valueOf(count));
        }
        nativeSetCount(handle, count);
    }

    /** {@return the count, by default 0} */
    public int getCount() {
        return nativeGetCount(handle);
    }

    /**
     * Sets the largest number that is shown, by default 99. For a count above it, the badge shows this number
     * and `+`. A negative one is refused.
     */
    public void setMaxCount(int max) {
        if (max >= 0) {
            nativeSetMaxCountFormat(handle, String.valueOf(max));
        }
        nativeSetMaxCount(handle, max);
    }

    /** {@return the largest number that is shown} */
    public int getMaxCount() {
        return nativeGetMaxCount(handle);
    }

    /** Sets the colour of the digits, by default black, and their height in pixels, by default 24. */
    public void setCountStyle(int color, int size) {
        nativeSetCountColor(handle, color);
        nativeSetCountSize(handle, size);
    }

    /** {@return the colour of the digits} */
    public int getCountColor() {
        return nativeGetCountColor(handle);
    }

    /** {@return the height of the digits in pixels} */
    public int getCountSize() {
        return nativeGetCountSize(handle);
    }

    /** Sets the font of the digits. The badge keeps a copy. Null brings the default font back. */
    public void setCountFont(Font font) {
        nativeSetCountFont(handle, handleOf(font));
        Reference.reachabilityFence(font);
    }

    /** Sets the free space on both sides of a number with several digits, in pixels. By default it is 0. */
    public void setLeftRightPadding(int padding) {
        nativeSetLeftRightPadding(handle, padding);
    }

    /** {@return what `setLeftRightPadding` sets} */
    public int getLeftRightPadding() {
        return nativeGetLeftRightPadding(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetEventBadgeHandle();
    native void nativeInitEventBadge(long handle);
    native void nativeSetCount(long handle, int count);
    native int nativeGetCount(long handle);
    native void nativeSetMaxCount(long handle, int max);
    native int nativeGetMaxCount(long handle);
    native void nativeSetMode(long handle, int mode);
    native int nativeGetMode(long handle);
    native void nativeSetCountFormat(long handle, String text);
    native void nativeSetMaxCountFormat(long handle, String text);
    native void nativeSetElementColor(long handle, int argb);
    native int nativeGetElementColor(long handle);
    native void nativeSetCountColor(long handle, int argb);
    native int nativeGetCountColor(long handle);
    native void nativeSetCountFont(long handle, long font);
    native void nativeSetCountSize(long handle, int size);
    native int nativeGetCountSize(long handle);
    native void nativeSetLeftRightPadding(long handle, int padding);
    native int nativeGetLeftRightPadding(long handle);
}
