package kivo.qor.text.richstyles;

import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;

/** A link, in the colour that its component has for links. */
public final class ClickRichStyle extends RichStyle {
    /** Read at every call, once the native has bound it. */
    public ClickListener mClickListener;

    public ClickRichStyle() {
        super(nativeCreateClickRichStyle());
        CallbackHelper.add(handle, this);
    }

    public interface ClickListener {
        void onClick(Component component);
    }

    /** Is told of taps on the link, with the text that shows it. Null removes it. */
    public void setClickedListener(ClickListener listener) {
        mClickListener = listener;
        if (listener != null) {
            nativeSetClickCallback(handle, listener);
        }
    }

    public static native long nativeCreateClickRichStyle();
    /** Null leaves it bound. */
    public native void nativeSetClickCallback(long handle, ClickListener listener);
}
