package kivo.qor.text.richstyles;

/** Draws a line under the characters. */
public final class UnderlineRichStyle extends RichStyle {
    /** A black line, whatever the colour of the text is. */
    public UnderlineRichStyle() {
        super(nativeCreateDefaultColorUnderlineRichStyle());
    }

    /** A line in this colour, which is ARGB. */
    public UnderlineRichStyle(int color) {
        super(nativeCreateUnderlineRichStyle(color));
    }

    /** Creates the native style with a colour. */
    public static native long nativeCreateUnderlineRichStyle(int color);
    /** Creates the native style for a black line. */
    public static native long nativeCreateDefaultColorUnderlineRichStyle();
    /** {@return the colour as ARGB} */
    public static native int nativeUnderlineColor(long handle);
}
