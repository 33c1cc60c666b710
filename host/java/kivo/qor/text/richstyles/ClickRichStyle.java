package kivo.qor.text.richstyles;

import kivo.qor.components.Component;

/**
 * A link: a tap on the characters calls a listener. They are underlined, in the link colour of the component. Links in
 * an editable text ignore taps.
 */
public final class ClickRichStyle extends RichStyle {
    /** The listener, which the engine reads from here. */
    ClickListener mClickListener;

    /** Creates a link without a listener. */
    public ClickRichStyle() {
        super(nativeCreateClickRichStyle());
    }

    /** A listener for taps on a link. */
    public interface ClickListener {
        /** Called when the link is tapped; `component` is the text that shows it. */
        void onClick(Component component);
    }

    /** Sets the listener for taps on the link. Null removes it. */
    public void setClickedListener(ClickListener listener) {
        mClickListener = listener;
        if (listener != null) {
            nativeSetClickCallback(handle, listener);
        }
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateClickRichStyle();
    native void nativeSetClickCallback(long handle, ClickListener listener);
}
