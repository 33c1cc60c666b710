package kivo.qor.text.richstyles;

/** Shows the characters smaller and lower. */
public final class SubscriptRichStyle extends RichStyle {
    /** Creates the style. */
    public SubscriptRichStyle() {
        super(nativeCreateSubscriptRichStyle());
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateSubscriptRichStyle();
}
