package kivo.qor.components;

/** Makes a table of any container. */
public class TableLayoutManager extends LayoutManager {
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
