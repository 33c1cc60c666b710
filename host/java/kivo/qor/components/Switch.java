package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;

/**
 * A switch that the user taps or drags. `setTrackElement` and `setButtonElement` change the look of its track
 * and its thumb. By default the thumb is black on a blue track while the switch is on, and white on a gray one
 * while it is off. The switch shows the text of its state, and not that of `setText`: call `setTexts`.
 */
public class Switch extends AbsButton {
    /** Kept alive here: the engine holds only its address. */
    private Element track;

    /** Creates a switch that is off. */
    public Switch() {
        super(self -> nativeGetSwitchHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("track_element", this::setTrackElement);
        style.takeElement("thumb_element", this::setButtonElement);
    }

    /** Sets the texts of the two states, which appear beside the thumb. By default there are none. */
    public void setTexts(String on, String off) {
        nativeSetSwitchTextOn(handle, on);
        nativeSetSwitchTextOff(handle, off);
    }

    /** {@return the text that the switch shows while it is on} */
    public String getTextOn() {
        return nativeGetSwitchTextOn(handle);
    }

    /** {@return the text that the switch shows while it is off} */
    public String getTextOff() {
        return nativeGetSwitchTextOff(handle);
    }

    /**
     * Sets the look of the track, for example a StateElement with a CHECKED state. Null brings the default
     * back: blue while the switch is on, gray while it is off.
     */
    public void setTrackElement(Element element) {
        track = copyIfStatesAreShared(element);
        nativeSetTrackElement(handle, handleOf(track));
    }

    /**
     * Keeps the thumb this many pixels away from the ends of the track, and moves it down by `vertical`
     * pixels. By default both are 0.
     */
    public void setThumbPadding(int horizontal, int vertical) {
        nativeSetThumbPadding(handle, horizontal, vertical);
    }

    /**
     * Sets the size of the thumb in pixels. It is ignored while the thumb's element has bounds. By default both are 0:
     * the thumb then depends on the size of the switch.
     */
    public void setThumbSize(int width, int height) {
        nativeSetThumbSize(handle, width, height);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetSwitchHandle();
    native void nativeSetSwitchTextOn(long handle, String text);
    native String nativeGetSwitchTextOn(long handle);
    native void nativeSetSwitchTextOff(long handle, String text);
    native String nativeGetSwitchTextOff(long handle);
    native void nativeSetTrackElement(long handle, long element);
    native void nativeSetThumbPadding(long handle, int horizontal, int vertical);
    native int nativeGetThumbHorizontalPadding(long handle);
    native int nativeGetThumbVerticalPadding(long handle);
    native void nativeSetThumbSize(long handle, int width, int height);
    native int nativeGetThumbWidth(long handle);
    native int nativeGetThumbHeight(long handle);
}
