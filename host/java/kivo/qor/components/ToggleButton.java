package kivo.qor.components;

/** A button whose text tells its state, at first "ON" and "OFF", over an indicator. */
public class ToggleButton extends AbsButton {
    public ToggleButton() {
        super(self -> nativeGetToggleButtonHandle());
    }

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
