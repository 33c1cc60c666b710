package kivo.qor.text.richstyles;

/** Draws a line through the characters. */
public final class StrikeThroughRichStyle extends RichStyle {
    /** Creates the style. */
    public StrikeThroughRichStyle() {
        super(nativeCreateStrikeThroughRichStyle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateStrikeThroughRichStyle();
}
