package kivo.qor.components;

/**
 * A button that is on or off, with a text for each state, and an indicator below the text.
 *
 * <p>Set the texts with `setTexts`: the next change of the state overwrites what `setText` sets.
 * The indicator is black for on and white for off, so on a white background the button needs
 * another one: call `setButtonElement`.
 */
public class ToggleButton extends AbsButton {
    /** Creates a button that is off. */
    public ToggleButton() {
        super(self -> nativeGetToggleButtonHandle());
    }

    /** Sets the texts of the two states, by default `ON` and `OFF`. */
    public void setTexts(String on, String off) {
        nativeSetToggleButtonTextOn(handle, on);
        nativeSetToggleButtonTextOff(handle, off);
    }

    /** {@return the text that the button shows while it is on} */
    public String getTextOn() {
        return nativeGetToggleButtonTextOn(handle);
    }

    /** {@return the text that the button shows while it is off} */
    public String getTextOff() {
        return nativeGetToggleButtonTextOff(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetToggleButtonHandle();
    native void nativeSetToggleButtonTextOn(long handle, String text);
    native String nativeGetToggleButtonTextOn(long handle);
    native void nativeSetToggleButtonTextOff(long handle, String text);
    native String nativeGetToggleButtonTextOff(long handle);
}
