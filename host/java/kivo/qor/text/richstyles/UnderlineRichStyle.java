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

    /** {@return the colour as ARGB; 0 for the line that is always black} */
    public int getColor() {
        return kept(nativeUnderlineColor(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateUnderlineRichStyle(int color);
    static native long nativeCreateDefaultColorUnderlineRichStyle();
    static native int nativeUnderlineColor(long handle);
}
