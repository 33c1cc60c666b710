package kivo.qor.text.richstyles;

import kivo.multimodalinput.event.TouchEvent;
import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;

/** Hears the touches on its characters. */
public final class TouchRichStyle extends RichStyle {
    /** Read at every call, once the native has bound it. */
    public OnTouchListener mTouchListener;

    public TouchRichStyle() {
        super(nativeCreateTouchRichStyle());
        CallbackHelper.add(handle, this);
    }

    public interface OnTouchListener {
        /** True consumes the touch. */
        boolean onTouch(Component component, TouchEvent event);
    }

    public static native long nativeCreateTouchRichStyle();
    /** Null leaves it bound. */
    public native void nativeSetTouchCallback(long handle, OnTouchListener listener);
}
