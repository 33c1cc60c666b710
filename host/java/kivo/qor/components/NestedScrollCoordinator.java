package kivo.qor.components;

/** A column whose first child is a header, which scrolling shrinks to its minimum height. */
public class NestedScrollCoordinator extends DirectionalLayout {
    public NestedScrollCoordinator() {
        super(self -> nativeGetHandle());
    }

    public static native long nativeGetHandle();
}
