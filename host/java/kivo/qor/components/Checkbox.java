package kivo.qor.components;

import kivo.qor.styles.Style;

/**
 * A box beside a text, which each tap switches on or off. By default the box is a black dot while it is on,
 * and a white one while it is off, which cannot be seen on white: call `setButtonElement`.
 *
 * <p>The text stands in the middle of what is left beside the box. For a list of choices, call
 * `setTextAlignment(ALIGN_START | ALIGN_VERTICAL_CENTER)`.
 */
public class Checkbox extends AbsButton {
    /** Creates an unchecked box without a text. */
    public Checkbox() {
        super(self -> nativeGetCheckboxHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("check_element", this::setButtonElement);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetCheckboxHandle();
    native void nativeSetButtonElement(long handle, long element);
}
