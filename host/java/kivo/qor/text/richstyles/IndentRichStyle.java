package kivo.qor.text.richstyles;

/** Indents the lines of its paragraphs, one by one, by so many pixels. */
public final class IndentRichStyle extends RichStyle {
    public IndentRichStyle(int... indents) {
        super(nativeCreateIndentRichStyle(indents, indents.length));
    }

    public static native long nativeCreateIndentRichStyle(int[] indents, int count);
    public static native void nativeSetIndents(long handle, int[] indents, int count);
    /** {@return what {@link #nativeSetIndents} sets} */
    public static native int[] nativeGetIndents(long handle);
}
