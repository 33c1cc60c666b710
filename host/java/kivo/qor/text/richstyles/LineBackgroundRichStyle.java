package kivo.qor.text.richstyles;

/** Draws a colour behind the lines of whole paragraphs. */
public final class LineBackgroundRichStyle extends RichStyle {
    /** `color` is ARGB. */
    public LineBackgroundRichStyle(int color) {
        super(nativeCreateLineBackgroundRichStyle(color));
    }

    /** {@return the colour as ARGB} */
    public int getColor() {
        return kept(nativeGetLineBackgroundColor(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateLineBackgroundRichStyle(int color);
    static native int nativeGetLineBackgroundColor(long handle);
}
