package kivo.qor.components;

/** Makes a column, or a row, of any container. */
public class DirectionalLayoutManager extends LayoutManager {
    public DirectionalLayoutManager() {
        super(nativeGetHandle());
    }

    public static native long nativeGetHandle();
}
