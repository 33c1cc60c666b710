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

    /** Creates the native style. */
    public static native long nativeCreateLineHeightRichStyle(boolean isScale, float lineHeight);
    /** {@return what `isScale` was} */
    public static native boolean nativeGetScale(long handle);
    /** {@return the height in pixels} */
    public static native float nativeGetLineHeight(long handle);
}
