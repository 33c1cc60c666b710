package kivo.qor.components;

/** Places children in a column or a row. An application uses a {@link DirectionalLayout}, which has one of its own. */
public class DirectionalLayoutManager extends LayoutManager {
    /** Creates a manager for a column. */
    public DirectionalLayoutManager() {
        super(nativeGetHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
}
