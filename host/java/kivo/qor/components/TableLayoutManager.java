package kivo.qor.components;

/** Lets any container place its children in a table, as a {@link TableLayout} does. */
public class TableLayoutManager extends LayoutManager {
    /** Creates a manager for a table with one column. */
    public TableLayoutManager() {
        super(nativeGetHandle());
    }

    /** Creates the native manager. */
    public static native long nativeGetHandle();

    /**
     * Sets the number of columns, up to 100,000. A negative number means that none is set. The getters return
     * more if the children need more.
     */
    public native void nativeSetColumnCount(long handle, int count);
    public native int nativeGetColumnCount(long handle);
    public native void nativeSetRowCount(long handle, int count);
    public native int nativeGetRowCount(long handle);
}
