package kivo.qor.text.richstyles;

/** Sets the height of the lines of whole paragraphs. */
public final class LineHeightRichStyle extends RichStyle {
    /**
     * `lineHeight` is the height in pixels; 0 changes nothing. With `isScale`, the free space above and below the
     * letters grows in proportion; without, the space between the lines grows.
     */
    public LineHeightRichStyle(boolean isScale, float lineHeight) {
        super(nativeCreateLineHeightRichStyle(isScale, lineHeight));
    }

    /** {@return whether the free space above and below the letters grows} */
    public boolean isScale() {
        return kept(nativeGetScale(handle));
    }

    /** {@return the height in pixels} */
    public float getLineHeight() {
        return kept(nativeGetLineHeight(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateLineHeightRichStyle(boolean isScale, float lineHeight);
    static native boolean nativeGetScale(long handle);
    static native float nativeGetLineHeight(long handle);
}
