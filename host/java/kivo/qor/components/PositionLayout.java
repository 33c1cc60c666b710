package kivo.qor.components;

/** Leaves its children where they are put. */
public class PositionLayout extends ComponentContainer {
    public PositionLayout() {
        super(self -> nativeGetHandle());
    }

    public static native long nativeGetHandle();
}
