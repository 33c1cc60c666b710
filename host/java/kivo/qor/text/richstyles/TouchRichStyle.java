package kivo.qor.text.richstyles;

import kivo.multimodalinput.event.TouchEvent;
import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;

/** Reports touches on the characters. */
public final class TouchRichStyle extends RichStyle {
    /** The listener, which the engine reads from here. Use `setTouchListener`. */
    public OnTouchListener mTouchListener;

    /** Creates the style without a listener. */
    public TouchRichStyle() {
        super(nativeCreateTouchRichStyle());
        CallbackHelper.add(handle, this);
    }

    /** A listener for touches on the characters. */
    public interface OnTouchListener {
        /**
         * Called for each touch; `component` is the text that shows the characters. Return true if you have used the
         * touch.
         */
        boolean onTouch(Component component, TouchEvent event);
    }

    /** Sets the listener for touches on the characters. Null removes it. */
    public void setTouchListener(OnTouchListener listener) {
        mTouchListener = listener;
        if (listener != null) {
            nativeSetTouchCallback(handle, listener);
        }
    }

    /** Creates the native style. */
    public static native long nativeCreateTouchRichStyle();
    /** Has the engine call `mTouchListener`. Null changes nothing: set the field to null to remove the listener. */
    public native void nativeSetTouchCallback(long handle, OnTouchListener listener);
}
