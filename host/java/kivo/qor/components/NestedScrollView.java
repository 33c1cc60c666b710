package kivo.qor.components;

/**
 * A ScrollView inside another one. When the user scrolls forwards, the outer one moves first; what goes
 * beyond the end of the inner one moves the outer one again.
 */
public class NestedScrollView extends ScrollView {
    /** Creates a view without content. */
    public NestedScrollView() {
        super(self -> nativeGetNestedScrollViewHandle());
    }

    public static native long nativeGetNestedScrollViewHandle();
}
