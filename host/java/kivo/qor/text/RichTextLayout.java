package kivo.qor.text;

import kivo.qor.render.Paint;

/**
 * A rich text that is laid out in a box. Only two kinds of its styles have an effect: the {@link
 * kivo.qor.text.richstyles.TextFormRichStyle} of each part, and the `IndentRichStyle` that was set last. Without a
 * TextFormRichStyle it has no lines. For other styles take {@link TextLayout}.
 */
public final class RichTextLayout extends Layout {
    /** Lays the text out. `rect` is left, top, right and bottom in pixels; lines are at most `width` pixels long. */
    public RichTextLayout(RichText text, Paint paint, int[] rect, int width) {
        super(nativeRichTextLayout(handleOf(text), handleOf(paint), rect, width, /*flag=*/false));
        keepAlive(text, paint);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeRichTextLayout(long richText, long paint, int[] rect, int width, boolean flag);
    static native float nativeCalculateTextWidth(long handle, long richText);
}
