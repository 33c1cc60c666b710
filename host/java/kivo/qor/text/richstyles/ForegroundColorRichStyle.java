package kivo.qor.text.richstyles;

/** Shows the characters in another colour. */
public final class ForegroundColorRichStyle extends RichStyle {
    /** `color` is ARGB. */
    public ForegroundColorRichStyle(int color) {
        super(nativeCreateForegroundColorRichStyle(color));
    }

    /** {@return the colour as ARGB} */
    public int getColor() {
        return kept(nativeGetForegroundColor(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateForegroundColorRichStyle(int color);
    static native int nativeGetForegroundColor(long handle);
}
