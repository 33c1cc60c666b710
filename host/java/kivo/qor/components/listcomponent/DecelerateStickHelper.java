package kivo.qor.components.listcomponent;

/** A LinearStickHelper whose flings slow down gradually until an item is in place, as on a watch. */
public class DecelerateStickHelper extends LinearStickHelper {
    /** Creates a helper that brings items to the centre. */
    public DecelerateStickHelper() {
        super(nativeGetHandle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
}
