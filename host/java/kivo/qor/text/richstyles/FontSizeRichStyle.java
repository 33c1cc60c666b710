package kivo.qor.text.richstyles;

/** The size of its characters. */
public final class FontSizeRichStyle extends RichStyle {
    // The units of an absolute size.
    public static final int VP = 0;
    public static final int FP = 1;
    public static final int PX = 2;

    /** A multiple of the size that they would have. */
    public FontSizeRichStyle(float ratio) {
        super(nativeCreateRelativeFontSizeRichStyle(ratio));
    }

    public FontSizeRichStyle(int size, int sizeType) {
        super(nativeCreateAbsoluteFontSizeRichStyle(size, sizeType));
    }

    public static native long nativeCreateRelativeFontSizeRichStyle(float ratio);
    public static native long nativeCreateAbsoluteFontSizeRichStyle(int size, int sizeType);
    public static native float nativeGetRatio(long handle);
    public static native int nativeGetSize(long handle);
    public static native int nativeGetTextSizeType(long handle);
}
