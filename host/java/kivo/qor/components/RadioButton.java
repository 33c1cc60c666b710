package kivo.qor.components;

import kivo.qor.styles.Style;

/**
 * One choice of a {@link RadioContainer}. A tap switches it on, and only another choice switches it off. By
 * default it shows a black dot while it is on, and a white one while it is off, which cannot be seen on
 * white: call `setButtonElement`.
 *
 * <p>The text stands in the middle of what is left beside the dot. For a list of choices, call
 * `setTextAlignment(ALIGN_START | ALIGN_VERTICAL_CENTER)`.
 */
public class RadioButton extends AbsButton {
    /** Creates an unchecked button without a text. */
    public RadioButton() {
        super(self -> nativeGetRadioButtonHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("check_element", this::setButtonElement);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetRadioButtonHandle();
}
