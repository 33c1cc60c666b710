package kivo.qor.text.richstyles;

/** Draws a colour behind the characters. */
public final class BackgroundColorRichStyle extends RichStyle {
    /** `color` is ARGB. */
    public BackgroundColorRichStyle(int color) {
        super(nativeCreateBackgroundColorRichStyle(color));
    }

    /** Creates the native style. */
    public static native long nativeCreateBackgroundColorRichStyle(int color);
    /** {@return the colour as ARGB} */
    public static native int nativeGetBackgroundColor(long handle);
}
