package kivo.qor.components.listcomponent;

/** A linear stick helper whose flings slow down evenly until the item is in place. */
public class DecelerateStickHelper extends LinearStickHelper {
    public DecelerateStickHelper() {
        super(nativeGetHandle());
    }

    public static native long nativeGetHandle();
}
