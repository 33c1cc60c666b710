package kivo.qor.text.richstyles;

/** Aligns whole paragraphs. */
public final class AlignmentRichStyle extends RichStyle {
    /** `alignment` is ALIGN_LEFT, ALIGN_HORIZONTAL_CENTER or ALIGN_RIGHT of {@link kivo.qor.components.Text}. */
    public AlignmentRichStyle(int alignment) {
        super(nativeCreateAlignmentRichStyle(alignment));
    }

    /** Creates the native style. */
    public static native long nativeCreateAlignmentRichStyle(int alignment);
    /** {@return the alignment that the constructor was given} */
    public static native int nativeGetTextAlign(long handle);
}
