/**
 * Calls of Skia that are prepared one by one and then made at once, on pixels of their own. Texts
 * are shaped beforehand, and no call has a clip to itself.
 */
final class SkiaAlone {
    private SkiaAlone() {}

    static native void open(int width, int height);

    /** Drops the prepared calls. The next begin by filling these rows of pixels, and stay in them. */
    static native void begin(int top, int bottom, int color);

    static native void addRoundRect(int x, int y, int width, int height, float radius, int color);

    static native void addDisc(int x, int y, int size, int color);

    /** Of a `PixelMapHolder`, in its own size. */
    static native void addPicture(int x, int y, long holder);

    /** In the default font, in the middle of `height`. */
    static native void addText(int x, int y, int height, String text, int size, int color);

    static native void draw();

    static native void readPixels(int[] argb);
}
