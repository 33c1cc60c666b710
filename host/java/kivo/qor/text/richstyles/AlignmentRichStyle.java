package kivo.qor.text.richstyles;

/** Aligns its paragraphs: 4 left, 8 centre, 16 right. */
public final class AlignmentRichStyle extends RichStyle {
    public AlignmentRichStyle(int alignment) {
        super(nativeCreateAlignmentRichStyle(alignment));
    }

    public static native long nativeCreateAlignmentRichStyle(int alignment);
    public static native int nativeGetTextAlign(long handle);
}
