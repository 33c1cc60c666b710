package kivo.qor.text.richstyles;

/** A colour behind the lines of its paragraphs. */
public final class LineBackgroundRichStyle extends RichStyle {
    public LineBackgroundRichStyle(int color) {
        super(nativeCreateLineBackgroundRichStyle(color));
    }

    public static native long nativeCreateLineBackgroundRichStyle(int color);
    public static native int nativeGetLineBackgroundColor(long handle);
}
