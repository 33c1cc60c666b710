package kivo.qor.text.richstyles;

/** A colour behind its characters. */
public final class BackgroundColorRichStyle extends RichStyle {
    public BackgroundColorRichStyle(int color) {
        super(nativeCreateBackgroundColorRichStyle(color));
    }

    public static native long nativeCreateBackgroundColorRichStyle(int color);
    public static native int nativeGetBackgroundColor(long handle);
}
