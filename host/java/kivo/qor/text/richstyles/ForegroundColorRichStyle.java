package kivo.qor.text.richstyles;

/** Shows the characters in another colour. */
public final class ForegroundColorRichStyle extends RichStyle {
    /** `color` is ARGB. */
    public ForegroundColorRichStyle(int color) {
        super(nativeCreateForegroundColorRichStyle(color));
    }

    /** Creates the native style. */
    public static native long nativeCreateForegroundColorRichStyle(int color);
    /** {@return the colour as ARGB} */
    public static native int nativeGetForegroundColor(long handle);
}
