package kivo.qor.components;

/**
 * Places children in a table, for a tool that changes the layout of a container. Applications take a {@link
 * TableLayout}.
 */
public class TableLayoutManager extends LayoutManager {
    /** Creates a manager for a table with one column. */
    public TableLayoutManager() {
        super(nativeGetHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetColumnCount(long handle, int count);
    native int nativeGetColumnCount(long handle);
    native void nativeSetRowCount(long handle, int count);
    native int nativeGetRowCount(long handle);
}
