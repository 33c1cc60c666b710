package kivo.qor.components;

/** Lets the scroller around it go first, and hands it what a drag brings beyond its own range. */
public class NestedScrollView extends ScrollView {
    public NestedScrollView() {
        super(self -> nativeGetNestedScrollViewHandle());
    }

    public static native long nativeGetNestedScrollViewHandle();
}
