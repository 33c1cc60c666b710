package kivo.qor.components.listcomponent;

/**
 * After scrolling, moves the nearest item to the centre of the list. Each fling moves the list by one item, however
 * fast it is. Set it with `ListComponent.setStickHelper`.
 */
public class PagerStickHelper extends StickHelper {
    /** Creates a helper. */
    public PagerStickHelper() {
        super(nativeGetHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
}
