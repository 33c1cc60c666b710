package kivo.qor.text.richstyles;

/**
 * Indents the lines of whole paragraphs, like an IndentRichStyle. No dot is drawn: put a character such as "•" into the
 * text.
 */
public final class BulletRichStyle extends RichStyle {
    /**
     * `indents` are the indents of the lines in pixels; the last one counts for all further lines. `radius` has no
     * effect.
     */
    public BulletRichStyle(int[] indents, int radius) {
        super(nativeCreateIndentBulletRichStyle(indents, radius, indents.length));
    }

    /**
     * `indents` are the indents of the lines in pixels; the last one counts for all further lines. `color` and `radius`
     * have no effect.
     */
    public BulletRichStyle(int[] indents, int color, int radius) {
        super(nativeCreateColorBulletRichStyle(indents, color, radius, indents.length));
    }

    /** {@return the indents of the lines in pixels} */
    public int[] getIndents() {
        return kept(nativeGetIndents(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateIndentBulletRichStyle(int[] indents, int radius, int count);
    static native long nativeCreateColorBulletRichStyle(int[] indents, int color, int radius, int count);
    static native int nativeGetColor(long handle);
    static native int nativeGetRadius(long handle);
    static native int[] nativeGetIndents(long handle);
}
