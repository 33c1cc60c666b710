package kivo.qor.text.richstyles;

/** A line under its characters. */
public final class UnderlineRichStyle extends RichStyle {
    /** A black one, whatever the colour of the letters. */
    public UnderlineRichStyle() {
        super(nativeCreateDefaultColorUnderlineRichStyle());
    }

    public UnderlineRichStyle(int color) {
        super(nativeCreateUnderlineRichStyle(color));
    }

    public static native long nativeCreateUnderlineRichStyle(int color);
    public static native long nativeCreateDefaultColorUnderlineRichStyle();
    public static native int nativeUnderlineColor(long handle);
}
