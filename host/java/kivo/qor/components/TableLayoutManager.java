package kivo.qor.components;

/** Makes a table of any container, as {@link TableLayout} is one. */
public class TableLayoutManager extends LayoutManager {
    /** Creates a manager for a table with one column. */
    public TableLayoutManager() {
        super(nativeGetHandle());
    }

    public static native long nativeGetHandle();

    /** At most 100000; negative for none. The getters return more when the children need more. */
    public native void nativeSetColumnCount(long handle, int count);
    public native int nativeGetColumnCount(long handle);
    public native void nativeSetRowCount(long handle, int count);
    public native int nativeGetRowCount(long handle);
}
