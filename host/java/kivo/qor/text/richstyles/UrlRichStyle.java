package kivo.qor.text.richstyles;

import kivo.qor.components.Component;

/**
 * A link to an address. A tap calls the listener: the engine itself opens nothing. Links in an editable text ignore
 * taps. In a {@link kivo.qor.text.TextLayout} a link has the colour of the text until you call `setColor`.
 */
public final class UrlRichStyle extends RichStyle {
    /** The listener, which the engine reads from here. */
    UrlListener mUrlListener;

    private final String url;

    /** Creates a link to this address. */
    public UrlRichStyle(String url) {
        super(nativeCreateUrlRichStyle(url));
        this.url = url;
    }

    /** {@return the address} */
    public String getUrl() {
        return url;
    }

    /** Sets the colour of the link as ARGB. By default it has the link colour of its component. */
    public void setColor(int color) {
        nativeSetColor(handle, color);
        keepAlive();
    }

    /** {@return the colour of the link as ARGB; 0 if it was never set or shown} */
    public int getColor() {
        return kept(nativeColor(handle));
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

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateUrlRichStyle(String url);
    native void nativeSetUrlCallback(long handle, UrlListener listener);
    static native void nativeSetColor(long handle, int color);
    static native int nativeColor(long handle);
}
