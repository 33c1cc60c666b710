package kivo.qor.text.richstyles;

/** Makes its characters wider or narrower. */
public final class HorizontalScaleRichStyle extends RichStyle {
    public HorizontalScaleRichStyle(float ratio) {
        super(nativeCreateHorizontalScaleRichStyle(ratio));
    }

    public static native long nativeCreateHorizontalScaleRichStyle(float ratio);
    public static native float nativeGetRatio(long handle);
}
