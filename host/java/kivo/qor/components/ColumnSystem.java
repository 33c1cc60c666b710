package kivo.qor.components;

import kivo.qor.utils.NativeObject;

/**
 * The columns by which a window arranges its content: 4, 8 or 12, depending on its width, with gutters between them
 * and margins at the sides. Lengths are pixels; widths are 0 before the first update.
 */
public class ColumnSystem extends NativeObject {
    /** Creates a grid. It has no columns until `nativeUpdateConfiguration`. */
    public ColumnSystem() {
        super(nativeGetColumnSystemHandle(), ColumnSystemCleaner::nativeColumnSystemRelease);
    }

    public static native long nativeGetColumnSystemHandle();

    /**
     * Sets the size of the window in pixels and its density. Returns the suggested width. A width of 0 or
     * less, or a negative density, changes nothing.
     */
    public native int nativeUpdateConfiguration(long handle, int width, int height, float density);
    /** Sets the pixels per inch. A negative number stands for the density times 160. */
    public native void nativeSetWindowDisplayAttributes(long handle, float xDpi, float yDpi);
    /**
     * Sets what kind of content is laid out, from the next update on: 0 to 19, for example 12 for a dialog. It
     * decides how wide gutters and margins are, and how many columns the content takes.
     */
    public native void nativeSetColumnType(long handle, int type);
    public native int nativeGetColumnType(long handle);
    public native int nativeGetSuggestedWidth(long handle);
    public native int nativeGetMinWidth(long handle);
    public native int nativeGetMaxWidth(long handle);
    public native float nativeGetColumnWidth(long handle, int columns);
    public native int nativeGetTotalColumnCount(long handle);
    public native int nativeGetMargin(long handle);
    public native int nativeGetGutter(long handle);

    static final class ColumnSystemCleaner {
        static native void nativeColumnSystemRelease(long handle);
    }
}
