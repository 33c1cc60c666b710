package kivo.qor.text.richstyles;

import kivo.qor.text.Font;

/**
 * Sets many attributes of the characters at once. The other styles are simpler; a {@link kivo.qor.text.RichTextLayout}
 * knows only this one.
 */
public final class TextFormRichStyle extends RichStyle {
    /**
     * Sets the attributes whose bits are set in `ints[0]`, and leaves the others. The font has the bit 0x4. The arrays
     * have these elements, in this order:
     *
     * <pre>
     * floats  horizontal scale 0x8, line height 0x40, relative size 0x100
     * ints    the mask, text size 0x1, text colour 0x2, background colour 0x20
     * flags   strike-through 0x10, underline 0x80, superscript 0x200, subscript 0x400
     * </pre>
     */
    public TextFormRichStyle(Font font, float[] floats, int[] ints, boolean[] flags) {
        super(nativeCreateTextFormRichStyle(handleOf(font), floats, ints, flags));
        keepAlive(font);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateTextFormRichStyle(long font, float[] floats, int[] ints, boolean[] flags);
}
