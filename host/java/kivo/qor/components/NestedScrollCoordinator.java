package kivo.qor.components;

/**
 * A column with a header that becomes smaller when the user scrolls. Its first child is the header: scrolling
 * shrinks it to its minimum height, see `setMinHeight`. Put a {@link NestedScrollView} below it.
 */
public class NestedScrollCoordinator extends DirectionalLayout {
    /** Creates a column without children. */
    public NestedScrollCoordinator() {
        super(self -> nativeGetHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
}
