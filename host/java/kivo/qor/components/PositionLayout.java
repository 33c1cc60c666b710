package kivo.qor.components;

/** A layout that does not move its children: place them with `setPosition`. */
public class PositionLayout extends ComponentContainer {
    /** Creates a layout without children. */
    public PositionLayout() {
        super(self -> nativeGetHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
}
