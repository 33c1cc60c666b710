package kivo.qor.components;

/** One choice of a {@link RadioContainer}. A tap checks it, and no tap unchecks it. */
public class RadioButton extends AbsButton {
    public RadioButton() {
        super(self -> nativeGetRadioButtonHandle());
    }

    public static native long nativeGetRadioButtonHandle();
}
