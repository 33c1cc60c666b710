package kivo.qor.components;

/**
 * A ScrollView that scrolls together with the scroller around it: if a drag goes beyond the end of this view, the outer
 * scroller moves on. In a {@link NestedScrollCoordinator}, scrolling down first shrinks the header.
 */
public class NestedScrollView extends ScrollView {
    /** Creates a view without content. */
    public NestedScrollView() {
        super(self -> nativeGetNestedScrollViewHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetNestedScrollViewHandle();
}
