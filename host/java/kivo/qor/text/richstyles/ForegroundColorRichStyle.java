package kivo.qor.text.richstyles;

/** The colour of its characters. */
public final class ForegroundColorRichStyle extends RichStyle {
    public ForegroundColorRichStyle(int color) {
        super(nativeCreateForegroundColorRichStyle(color));
    }

    public static native long nativeCreateForegroundColorRichStyle(int color);
    public static native int nativeGetForegroundColor(long handle);
}
