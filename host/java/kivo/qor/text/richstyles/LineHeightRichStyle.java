package kivo.qor.text.richstyles;

/** The height of its lines: with `isScale` all metrics stretch, else the leading does. */
public final class LineHeightRichStyle extends RichStyle {
    public LineHeightRichStyle(boolean isScale, float lineHeight) {
        super(nativeCreateLineHeightRichStyle(isScale, lineHeight));
    }

    public static native long nativeCreateLineHeightRichStyle(boolean isScale, float lineHeight);
    public static native boolean nativeGetScale(long handle);
    public static native float nativeGetLineHeight(long handle);
}
