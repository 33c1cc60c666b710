package kivo.qor.text.richstyles;

/** Indents the lines of whole paragraphs. */
public final class IndentRichStyle extends RichStyle {
    /** The indents of the lines in pixels; the last one counts for all further lines. */
    public IndentRichStyle(int... indents) {
        super(nativeCreateIndentRichStyle(indents, indents.length));
    }

    /** Sets other indents. If a component shows the text already, call its `setRichText` again to see the change. */
    public void setIndents(int... indents) {
        nativeSetIndents(handle, indents, indents.length);
        keepAlive();
    }

    /** {@return the indents of the lines in pixels} */
    public int[] getIndents() {
        return kept(nativeGetIndents(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateIndentRichStyle(int[] indents, int count);
    static native void nativeSetIndents(long handle, int[] indents, int count);
    static native int[] nativeGetIndents(long handle);
}
