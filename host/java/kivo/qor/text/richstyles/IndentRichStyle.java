package kivo.qor.text.richstyles;

/** Indents the lines of whole paragraphs. */
public final class IndentRichStyle extends RichStyle {
    /** The indents of the lines in pixels; the last one counts for all further lines. */
    public IndentRichStyle(int... indents) {
        super(nativeCreateIndentRichStyle(indents, indents.length));
    }

    /** Creates the native style. */
    public static native long nativeCreateIndentRichStyle(int[] indents, int count);
    /** Sets other indents in pixels. */
    public static native void nativeSetIndents(long handle, int[] indents, int count);
    /** {@return what {@link #nativeSetIndents} sets} */
    public static native int[] nativeGetIndents(long handle);
}
