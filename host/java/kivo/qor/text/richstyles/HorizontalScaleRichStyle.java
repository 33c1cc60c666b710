package kivo.qor.text.richstyles;

/** Makes the characters wider or narrower. */
public final class HorizontalScaleRichStyle extends RichStyle {
    /** `ratio` is the factor for the width: 2 is twice as wide. */
    public HorizontalScaleRichStyle(float ratio) {
        super(nativeCreateHorizontalScaleRichStyle(ratio));
    }

    /** Creates the native style. */
    public static native long nativeCreateHorizontalScaleRichStyle(float ratio);
    /** {@return the factor for the width} */
    public static native float nativeGetRatio(long handle);
}
