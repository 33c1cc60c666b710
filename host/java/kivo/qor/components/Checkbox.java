package kivo.qor.components;

import kivo.qor.styles.Style;

/** A box beside a text, which each tap checks or unchecks. */
public class Checkbox extends AbsButton {
    public Checkbox() {
        super(self -> nativeGetCheckboxHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("check_element", this::setButtonElement);
    }

    public static native long nativeGetCheckboxHandle();
    public native void nativeSetButtonElement(long handle, long element);
}
