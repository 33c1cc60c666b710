package kivo.qor.text.richstyles;

import kivo.multimodalinput.event.TouchEvent;
import kivo.qor.components.Component;

/** Reports touches on the characters. */
public final class TouchRichStyle extends RichStyle {
    /** The listener, which the engine reads from here. */
    OnTouchListener mTouchListener;

    /** Creates the style without a listener. */
    public TouchRichStyle() {
        super(nativeCreateTouchRichStyle());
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

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateTouchRichStyle();
    native void nativeSetTouchCallback(long handle, OnTouchListener listener);
}
