package kivo.qor.text;

import java.lang.ref.Reference;
import kivo.qor.render.Paint;

/**
 * A rich text that is laid out by the {@link kivo.qor.text.richstyles.TextFormRichStyle} of its parts and by its last
 * indent. Without such a style it has no lines: take {@link TextLayout} for other styles.
 */
public final class RichTextLayout extends Layout {
    /** Lays the text out. `rect` is left, top, right and bottom in pixels; lines are at most `width` pixels long. */
    public RichTextLayout(RichText text, Paint paint, int[] rect, int width) {
        super(nativeRichTextLayout(handleOf(text), handleOf(paint), rect, width, false));
        Reference.reachabilityFence(text);
        Reference.reachabilityFence(paint);
    }

    /** Creates the native layout. `flag` is not used. */
    public static native long nativeRichTextLayout(
            long richText, long paint, int[] rect, int width, boolean flag);
    /** Returns the widths of the widest lines of the text's parts, added up. */
    public static native float nativeCalculateTextWidth(long handle, long richText);
}
