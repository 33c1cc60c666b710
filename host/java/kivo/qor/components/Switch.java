package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;

/** A track with a thumb that is tapped or dragged. The thumb is the button element. */
public class Switch extends AbsButton {
    /** Kept alive here: the engine holds only its address. */
    private Element mTrack;

    public Switch() {
        super(self -> nativeGetSwitchHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("track_element", this::setTrackElement);
        style.takeElement("thumb_element", this::setButtonElement);
    }

    /** They stand beside the thumb. */
    public void setTexts(String on, String off) {
        nativeSetSwitchTextOn(handle, on);
        nativeSetSwitchTextOff(handle, off);
    }

    /** Null brings the default back. */
    public void setTrackElement(Element element) {
        mTrack = withOwnStates(element);
        nativeSetTrackElement(handle, handleOf(mTrack));
    }

    public void setThumbPadding(int horizontal, int vertical) {
        nativeSetThumbPadding(handle, horizontal, vertical);
    }

    public static native long nativeGetSwitchHandle();

    public native void nativeSetSwitchTextOn(long handle, String text);
    public native String nativeGetSwitchTextOn(long handle);
    public native void nativeSetSwitchTextOff(long handle, String text);
    public native String nativeGetSwitchTextOff(long handle);
    public native void nativeSetTrackElement(long handle, long element);
    /** The vertical one moves the thumb down. */
    public native void nativeSetThumbPadding(long handle, int horizontal, int vertical);
    public native int nativeGetThumbHorizontalPadding(long handle);
    public native int nativeGetThumbVerticalPadding(long handle);
    /** Ignored while the thumb's element has bounds. */
    public native void nativeSetThumbSize(long handle, int width, int height);
    public native int nativeGetThumbWidth(long handle);
    public native int nativeGetThumbHeight(long handle);
}
