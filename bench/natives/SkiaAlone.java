/**
 * The baseline of ScreenBench: the same picture drawn with Skia only.
 *
 * <p>After {@link #begin}, the functions whose names begin with `add` prepare the calls of Skia, and shape the texts.
 * {@link #draw} makes these calls, so that a benchmark can measure nothing else. They draw on pixels of their own,
 * which {@link #open} creates. Lengths are pixels, and colours are ARGB.
 */
final class SkiaAlone {
    private SkiaAlone() {}

    /** Creates the pixels to draw on. */
    static native void open(int width, int height);

    /**
     * Drops the prepared calls. The next drawing begins by filling the rows of pixels from `top` to `bottom` with
     * `color`, and changes no others.
     */
    static native void begin(int top, int bottom, int color);

    static native void addRoundRect(int x, int y, int width, int height, float radius, int color);

    static native void addDisc(int x, int y, int size, int color);

    /** Adds the picture of a `PixelMapHolder`, in its own size. `holder` is its handle. */
    static native void addPicture(int x, int y, long holder);

    /** Adds a line of text in the default font. It is centred vertically between `y` and `y + height`. */
    static native void addText(int x, int y, int height, String text, int size, int color);

    static native void draw();

    static native void readPixels(int[] argb);
}
