package kivo.qor.text.richstyles;

/** Shows the characters smaller and higher. */
public final class SuperscriptRichStyle extends RichStyle {
    /** Creates the style. */
    public SuperscriptRichStyle() {
        super(nativeCreateSuperscriptRichStyle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateSuperscriptRichStyle();
}
