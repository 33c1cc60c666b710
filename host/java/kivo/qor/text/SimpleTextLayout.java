package kivo.qor.text;

import kivo.qor.render.Paint;

/** A text that is laid out with one paint. */
public final class SimpleTextLayout extends Layout {
    /**
     * Lays the text out in lines of at most `width` pixels. `rect` is the box in which the lines are aligned: its left,
     * top, right and bottom in pixels. Only its size counts.
     */
    public SimpleTextLayout(String text, Paint paint, int[] rect, int width) {
        super(nativeSimpleTextLayout(text, handleOf(paint), rect, width, /*flag=*/false));
        keepAlive(paint);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeSimpleTextLayout(String text, long paint, int[] rect, int width, boolean flag);
    static native float nativeCalculateTextWidth(long handle, String text, long paint);
}
