package kivo.qor.components;

/** Makes a column or a row of any container, as {@link DirectionalLayout} is one. */
public class DirectionalLayoutManager extends LayoutManager {
    /** Creates a manager for a column. */
    public DirectionalLayoutManager() {
        super(nativeGetHandle());
    }

    public static native long nativeGetHandle();
}
