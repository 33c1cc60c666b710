package kivo.qor.components;

import kivo.qor.styles.Style;

/** One choice of a {@link RadioContainer}. A tap checks it, and no tap unchecks it. */
public class RadioButton extends AbsButton {
    public RadioButton() {
        super(self -> nativeGetRadioButtonHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("check_element", this::setButtonElement);
    }

    public static native long nativeGetRadioButtonHandle();
}
