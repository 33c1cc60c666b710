package kivo.qor.components;

import kivo.qor.utils.NativeObject;

/**
 * The columns by which a window arranges its content: 4, 8 or 12, depending on its width, with gutters between them
 * and margins at the sides. Lengths are pixels.
 */
public class ColumnSystem extends NativeObject {
    /** For `setColumnType`: a dialog. The next update replaces it by the type for such a window, from 13 to 16. */
    public static final int DIALOG = 12;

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

    /**
     * Sets what kind of content is laid out, from the next `updateConfiguration` on: 0 to 19, for example DIALOG. It
     * decides how wide gutters and margins are, and how many columns the content takes.
     */
    public void setColumnType(int type) {
        nativeSetColumnType(handle, type);
    }

    /** {@return the kind of content that is laid out} */
    public int getColumnType() {
        return nativeGetColumnType(handle);
    }

    /**
     * Sets how many pixels the screen has per inch, from the next `updateConfiguration` on. It decides whether a window
     * counts as a large one for a dialog. By default, and for negative numbers, it is the density times 160.
     */
    public void setPixelsPerInch(float x, float y) {
        nativeSetWindowDisplayAttributes(handle, x, y);
    }

    /** {@return the suggested width of the content} */
    public int getSuggestedWidth() {
        return nativeGetSuggestedWidth(handle);
    }

    /** {@return the smallest width of the content} */
    public int getMinWidth() {
        return nativeGetMinWidth(handle);
    }

    /** {@return the greatest width of the content} */
    public int getMaxWidth() {
        return nativeGetMaxWidth(handle);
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

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetColumnSystemHandle();
    native int nativeUpdateConfiguration(long handle, int width, int height, float density);
    native void nativeSetWindowDisplayAttributes(long handle, float xDpi, float yDpi);
    native void nativeSetColumnType(long handle, int type);
    native int nativeGetColumnType(long handle);
    native int nativeGetSuggestedWidth(long handle);
    native int nativeGetMinWidth(long handle);
    native int nativeGetMaxWidth(long handle);
    native float nativeGetColumnWidth(long handle, int columns);
    native int nativeGetTotalColumnCount(long handle);
    native int nativeGetMargin(long handle);
    native int nativeGetGutter(long handle);

    static final class ColumnSystemCleaner {
        static native void nativeColumnSystemRelease(long handle);
    }
}
