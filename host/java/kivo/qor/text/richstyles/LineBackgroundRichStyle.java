package kivo.qor.text.richstyles;

/** Draws a colour behind the lines of whole paragraphs. */
public final class LineBackgroundRichStyle extends RichStyle {
    /** `color` is ARGB. */
    public LineBackgroundRichStyle(int color) {
        super(nativeCreateLineBackgroundRichStyle(color));
    }

    /** Creates the native style. */
    public static native long nativeCreateLineBackgroundRichStyle(int color);
    /** {@return the colour as ARGB} */
    public static native int nativeGetLineBackgroundColor(long handle);
}
