package kivo.qor.text.richstyles;

import kivo.qor.utils.CallbackHelper;

/**
 * A style in a {@link kivo.qor.text.RichText}, with its characters from `start` up to, but without, `end`. `flags` says
 * whether text that is inserted at the start or the end of the range gets the style too: see `RichText.setRichStyle`.
 */
public record RangedRichStyle(int start, int end, int flags, RichStyle style) {
    /** Called by the engine, with the handle of the style. */
    RangedRichStyle(int start, int end, int flags, long style) {
        this(start, end, flags, (RichStyle) CallbackHelper.find(style));
    }
}
