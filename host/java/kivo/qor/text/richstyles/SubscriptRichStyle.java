package kivo.qor.text.richstyles;

/** Smaller and lower. */
public final class SubscriptRichStyle extends RichStyle {
    public SubscriptRichStyle() {
        super(nativeCreateSubscriptRichStyle());
    }

    public static native long nativeCreateSubscriptRichStyle();
}
