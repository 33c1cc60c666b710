package kivo.qor.text.richstyles;

/**
 * A style in a rich text, as the engine returns it: its characters from `start` up to, but without, `end`, and its
 * handle. With flag 1, text that is inserted at the start of the range gets the style too; with flag 2, text at its
 * end.
 */
public record RangedRichStyle(int start, int end, int flags, long style) {}
