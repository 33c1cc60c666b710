package kivo.qor.components;

/**
 * Places children in a column, for a tool that changes the layout of a container.
 * Applications take a {@link DirectionalLayout}.
 */
public class DirectionalLayoutManager extends LayoutManager {
    /** Creates a manager for a column. */
    public DirectionalLayoutManager() {
        super(nativeGetHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
}
