package kivo.qor.components;

/**
 * Lets any container place its children in a column or a row, as a {@link DirectionalLayout} does.
 */
public class DirectionalLayoutManager extends LayoutManager {
    /** Creates a manager for a column. */
    public DirectionalLayoutManager() {
        super(nativeGetHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
}
