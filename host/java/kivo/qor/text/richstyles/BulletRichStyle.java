package kivo.qor.text.richstyles;

/** Indents the lines of its paragraphs, and describes a dot before the first. */
public final class BulletRichStyle extends RichStyle {
    public BulletRichStyle(int[] indents, int radius) {
        super(nativeCreateIndentBulletRichStyle(indents, radius, indents.length));
    }

    public BulletRichStyle(int[] indents, int color, int radius) {
        super(nativeCreateColorBulletRichStyle(indents, color, radius, indents.length));
    }

    public static native long nativeCreateIndentBulletRichStyle(
            int[] indents, int radius, int count);
    public static native long nativeCreateColorBulletRichStyle(
            int[] indents, int color, int radius, int count);
    public static native int nativeGetColor(long handle);
    public static native int nativeGetRadius(long handle);
    public static native int[] nativeGetIndents(long handle);
}
