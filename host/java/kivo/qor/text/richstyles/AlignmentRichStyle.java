package kivo.qor.text.richstyles;

/** Aligns whole paragraphs. */
public final class AlignmentRichStyle extends RichStyle {
    /** `alignment` is ALIGN_LEFT, ALIGN_HORIZONTAL_CENTER or ALIGN_RIGHT of {@link kivo.qor.components.Text}. */
    public AlignmentRichStyle(int alignment) {
        super(nativeCreateAlignmentRichStyle(alignment));
    }

    /** {@return the alignment} */
    public int getAlignment() {
        return kept(nativeGetTextAlign(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateAlignmentRichStyle(int alignment);
    static native int nativeGetTextAlign(long handle);
}
