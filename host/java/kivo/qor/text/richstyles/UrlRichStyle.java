package kivo.qor.text.richstyles;

import java.lang.ref.Reference;
import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;

/** A link to an address. Outside a component it is invisible until it is given a colour. */
public final class UrlRichStyle extends RichStyle {
    /** Read at every call, once the native has bound it. */
    public UrlListener mUrlListener;

    public UrlRichStyle(String url) {
        super(nativeCreateUrlRichStyle(url));
        CallbackHelper.add(handle, this);
    }

    public void setColor(int color) {
        nativeSetColor(handle, color);
        Reference.reachabilityFence(this);
    }

    public interface UrlListener {
        void onClick(Component component);
    }

    /** Is told of taps on the link, with the text that shows it. Null removes it. */
    public void setClickedListener(UrlListener listener) {
        mUrlListener = listener;
        if (listener != null) {
            nativeSetUrlCallback(handle, listener);
        }
    }

    public static native long nativeCreateUrlRichStyle(String url);
    /** Null leaves it bound. */
    public native void nativeSetUrlCallback(long handle, UrlListener listener);
    /** Implements {@link #setColor}. */
    public static native void nativeSetColor(long handle, int color);
    public static native int nativeColor(long handle);
}
