package kivo.qor.text;

import java.lang.ref.Reference;
import kivo.qor.render.Paint;

/** A rich text, by its text forms and its last indent. Without a form it has no lines. */
public final class RichTextLayout extends Layout {
    public RichTextLayout(RichText text, Paint paint, int[] rect, int width) {
        super(nativeRichTextLayout(handleOf(text), handleOf(paint), rect, width, false));
        Reference.reachabilityFence(text);
        Reference.reachabilityFence(paint);
    }

    /** `rect` is left, top, right and bottom; lines break at `width`. The flag is not read. */
    public static native long nativeRichTextLayout(
            long richText, long paint, int[] rect, int width, boolean flag);
    /** Returns the widths of the widest lines of its segments, added up. */
    public static native float nativeCalculateTextWidth(long handle, long richText);
}
