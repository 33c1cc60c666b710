package kivo.qor.text.richstyles;

/** Shows the characters in another size. */
public final class FontSizeRichStyle extends RichStyle {
    /** The unit vp. Here one vp has 3 pixels on every screen. */
    public static final int VP = 0;
    /** A unit that is meant for text, but does not differ from VP. */
    public static final int FP = 1;
    /** The unit pixel. */
    public static final int PX = 2;

    /** A multiple of the size that the text has otherwise: 2 is twice as large. */
    public FontSizeRichStyle(float ratio) {
        super(nativeCreateRelativeFontSizeRichStyle(ratio));
    }

    /** A size in the unit `sizeType`: VP, FP or PX. */
    public FontSizeRichStyle(int size, int sizeType) {
        super(nativeCreateAbsoluteFontSizeRichStyle(size, sizeType));
    }

    /** {@return the multiple of the other size; 0 if the style has a size in a unit} */
    public float getRatio() {
        return kept(nativeGetRatio(handle));
    }

    /** {@return the size in its unit; 0 if the style has a multiple} */
    public int getSize() {
        return kept(nativeGetSize(handle));
    }

    /** {@return the unit of the size: VP, FP or PX} */
    public int getSizeType() {
        return kept(nativeGetTextSizeType(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateRelativeFontSizeRichStyle(float ratio);
    static native long nativeCreateAbsoluteFontSizeRichStyle(int size, int sizeType);
    static native float nativeGetRatio(long handle);
    static native int nativeGetSize(long handle);
    static native int nativeGetTextSizeType(long handle);
}
