package kivo.qor.components;

/** A box beside a text, which each tap checks or unchecks. */
public class Checkbox extends AbsButton {
    public Checkbox() {
        super(self -> nativeGetCheckboxHandle());
    }

    public static native long nativeGetCheckboxHandle();
    public native void nativeSetButtonElement(long handle, long element);
}
