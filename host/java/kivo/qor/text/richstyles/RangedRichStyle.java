package kivo.qor.text.richstyles;

/**
 * The style with that handle, over [start, end) of a rich text. Made by the engine. Text that is
 * inserted at the start joins the range with flag 1, at the end with flag 2.
 */
public record RangedRichStyle(int start, int end, int flags, long style) {}
