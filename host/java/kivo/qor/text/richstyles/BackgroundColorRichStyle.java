package kivo.qor.text.richstyles;

/** Draws a colour behind the characters. */
public final class BackgroundColorRichStyle extends RichStyle {
    /** `color` is ARGB. */
    public BackgroundColorRichStyle(int color) {
        super(nativeCreateBackgroundColorRichStyle(color));
    }

    /** {@return the colour as ARGB} */
    public int getColor() {
        return kept(nativeGetBackgroundColor(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateBackgroundColorRichStyle(int color);
    static native int nativeGetBackgroundColor(long handle);
}
