package kivo.qor.text.richstyles;

import java.lang.ref.Reference;
import kivo.qor.text.Font;

/** Many attributes of its characters at once. */
public final class TextFormRichStyle extends RichStyle {
    public TextFormRichStyle(Font font, float[] floats, int[] ints, boolean[] flags) {
        super(nativeCreateTextFormRichStyle(handleOf(font), floats, ints, flags));
        Reference.reachabilityFence(font);
    }

    /**
     * The first int is a mask, and only what it names is taken. That has 0x4 for the font, and for
     * the elements:
     *
     * <pre>
     * floats  0x8 horizontal scale, 0x40 line height, 0x100 relative size
     * ints    the mask, 0x1 text size, 0x2 text colour, 0x20 background colour
     * flags   0x10 strike-through, 0x80 underline, 0x200 superscript, 0x400 subscript
     * </pre>
     */
    public static native long nativeCreateTextFormRichStyle(
            long font, float[] floats, int[] ints, boolean[] flags);
}
