package kivo.qor.text.richstyles;

import java.lang.ref.Reference;
import kivo.qor.components.Component;
import kivo.qor.utils.CallbackHelper;

/**
 * A link to an address. A tap calls the listener: the engine itself opens nothing. Links in an editable text ignore
 * taps. In a {@link kivo.qor.text.TextLayout} a link has the colour of the text until you call `setColor`.
 */
public final class UrlRichStyle extends RichStyle {
    /** The listener, which the engine reads from here. Use `setClickedListener`. */
    public UrlListener mUrlListener;

    /** Creates a link to this address. */
    public UrlRichStyle(String url) {
        super(nativeCreateUrlRichStyle(url));
        CallbackHelper.add(handle, this);  // the engine finds the listener through this object
    }

    /** Sets the colour of the link as ARGB. By default it has the link colour of its component. */
    public void setColor(int color) {
        nativeSetColor(handle, color);
        Reference.reachabilityFence(this);
    }

    /** A listener for taps on a link. */
    public interface UrlListener {
        /** Called when the link is tapped; `component` is the text that shows it. */
        void onClick(Component component);
    }

    /** Sets the listener for taps on the link. Null removes it. */
    public void setClickedListener(UrlListener listener) {
        mUrlListener = listener;
        if (listener != null) {
            nativeSetUrlCallback(handle, listener);
        }
    }

    /** Creates the native style. */
    public static native long nativeCreateUrlRichStyle(String url);
    /** Has the engine call `mUrlListener`. Null changes nothing: set the field to null to remove the listener. */
    public native void nativeSetUrlCallback(long handle, UrlListener listener);
    /** Implements {@link #setColor}. */
    public static native void nativeSetColor(long handle, int color);
    /** {@return the colour as ARGB} */
    public static native int nativeColor(long handle);
}
