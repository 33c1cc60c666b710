package kivo.qor.components;

import kivo.qor.utils.NativeObject;

/**
 * The columns by which a window arranges its content: 4, 8 or 12, depending on its width, with gutters between them
 * and margins at the sides. Lengths are pixels.
 */
public class ColumnSystem extends NativeObject {
    /** Creates a column system whose widths are 0 until the first `updateConfiguration`. */
    public ColumnSystem() {
        super(nativeGetColumnSystemHandle(), ColumnSystemCleaner::nativeColumnSystemRelease);
    }

    /**
     * Computes the columns for a window with this size and density. Returns the suggested width of
     * the content. A width of 0 or less, or a negative density, changes nothing.
     */
    public int updateConfiguration(int width, int height, float density) {
        return nativeUpdateConfiguration(handle, width, height, density);
    }

    /** {@return the number of columns} */
    public int getTotalColumnCount() {
        return nativeGetTotalColumnCount(handle);
    }

    /** {@return the width of this many columns, including the gutters between them} */
    public float getColumnWidth(int columns) {
        return nativeGetColumnWidth(handle, columns);
    }

    /** {@return the free space at each side of the window} */
    public int getMargin() {
        return nativeGetMargin(handle);
    }

    /** {@return the free space between two columns} */
    public int getGutter() {
        return nativeGetGutter(handle);
    }

    /** Creates the native column system. */
    public static native long nativeGetColumnSystemHandle();

    public native int nativeUpdateConfiguration(long handle, int width, int height, float density);
    /** Sets the pixels per inch. A negative number stands for the density times 160. */
    public native void nativeSetWindowDisplayAttributes(long handle, float xDpi, float yDpi);
    /**
     * Sets what kind of content is laid out, from the next update on: 0 to 19, for example 12 for a dialog. It
     * decides how wide gutters and margins are, and how many columns the content takes.
     */
    public native void nativeSetColumnType(long handle, int type);
    public native int nativeGetColumnType(long handle);
    /** Returns the suggested width of the content. */
    public native int nativeGetSuggestedWidth(long handle);
    /** Returns the minimum width of the content. */
    public native int nativeGetMinWidth(long handle);
    /** Returns the maximum width of the content. */
    public native int nativeGetMaxWidth(long handle);
    public native float nativeGetColumnWidth(long handle, int columns);
    public native int nativeGetTotalColumnCount(long handle);
    public native int nativeGetMargin(long handle);
    public native int nativeGetGutter(long handle);

    static final class ColumnSystemCleaner {
        static native void nativeColumnSystemRelease(long handle);
    }
}
