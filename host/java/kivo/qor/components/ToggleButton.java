package kivo.qor.components;

/**
 * A button that is on or off, with a text for each state and an indicator below it. By default it shows ON above
 * a black indicator, or OFF above a white one, which cannot be seen on white: call `setButtonElement`. The next
 * change of the state overwrites what `setText` sets: call `setTexts`.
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

    public static native long nativeGetToggleButtonHandle();

    public native void nativeSetToggleButtonTextOn(long handle, String text);
    public native String nativeGetToggleButtonTextOn(long handle);
    public native void nativeSetToggleButtonTextOff(long handle, String text);
    public native String nativeGetToggleButtonTextOff(long handle);
}
