package kivo.qor.text;

import java.lang.ref.Reference;
import kivo.qor.render.Paint;

/** A plain text in one paint. */
public final class SimpleTextLayout extends Layout {
    public SimpleTextLayout(String text, Paint paint, int[] rect, int width) {
        super(nativeSimpleTextLayout(text, handleOf(paint), rect, width, false));
        Reference.reachabilityFence(paint);
    }

    /** `rect` is left, top, right and bottom; lines break at `width`. The flag is not read. */
    public static native long nativeSimpleTextLayout(
            String text, long paint, int[] rect, int width, boolean flag);
    /** Returns the width of the widest line between line feeds. */
    public static native float nativeCalculateTextWidth(long handle, String text, long paint);
}
