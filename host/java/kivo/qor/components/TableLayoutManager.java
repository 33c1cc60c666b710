package kivo.qor.components;

/** Places children in a table. An application uses a {@link TableLayout}, which has one of its own. */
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
