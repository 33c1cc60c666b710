package kivo.qor.text.richstyles;

import java.lang.ref.Reference;
import kivo.qor.text.Font;

/**
 * Sets many attributes of the characters at once. The other styles are simpler; a {@link kivo.qor.text.RichTextLayout}
 * knows only this one.
 */
public final class TextFormRichStyle extends RichStyle {
    /**
     * Sets the attributes that `ints[0]` names; the others stay. See {@link #nativeCreateTextFormRichStyle} for the
     * values.
     */
    public TextFormRichStyle(Font font, float[] floats, int[] ints, boolean[] flags) {
        super(nativeCreateTextFormRichStyle(handleOf(font), floats, ints, flags));
        Reference.reachabilityFence(font);
    }

    /**
     * Creates the native style. The first int is a mask: only what it names is used. It has 0x4 for the font, and for
     * the elements of the arrays:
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
