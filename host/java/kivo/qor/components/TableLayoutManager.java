package kivo.qor.components;

/** Lets any container place its children in a table, as a {@link TableLayout} does. */
public class TableLayoutManager extends LayoutManager {
    /** Creates a manager for a table with one column. */
    public TableLayoutManager() {
        super(nativeGetHandle());
    }

    /** Sets how many columns the children fill, up to 100,000. More are added if a child needs them. */
    public void setColumnCount(int count) {
        nativeSetColumnCount(handle, count);
    }

    /** {@return how many columns there are, with those that the children need} */
    public int getColumnCount() {
        return nativeGetColumnCount(handle);
    }

    /** Sets how many rows the children fill, up to 100,000. More are added if a child needs them. */
    public void setRowCount(int count) {
        nativeSetRowCount(handle, count);
    }

    /** {@return how many rows there are, with those that the children need} */
    public int getRowCount() {
        return nativeGetRowCount(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetColumnCount(long handle, int count);
    native int nativeGetColumnCount(long handle);
    native void nativeSetRowCount(long handle, int count);
    native int nativeGetRowCount(long handle);
}
