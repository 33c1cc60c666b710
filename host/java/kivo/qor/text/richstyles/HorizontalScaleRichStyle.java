package kivo.qor.text.richstyles;

/** Makes the characters wider or narrower. */
public final class HorizontalScaleRichStyle extends RichStyle {
    /** `ratio` is the factor for the width: 2 is twice as wide. */
    public HorizontalScaleRichStyle(float ratio) {
        super(nativeCreateHorizontalScaleRichStyle(ratio));
    }

    /** {@return the factor for the width} */
    public float getRatio() {
        return kept(nativeGetRatio(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateHorizontalScaleRichStyle(float ratio);
    static native float nativeGetRatio(long handle);
}
