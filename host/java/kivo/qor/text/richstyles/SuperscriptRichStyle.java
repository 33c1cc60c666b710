package kivo.qor.text.richstyles;

/** Smaller and higher. */
public final class SuperscriptRichStyle extends RichStyle {
    public SuperscriptRichStyle() {
        super(nativeCreateSuperscriptRichStyle());
    }

    public static native long nativeCreateSuperscriptRichStyle();
}
