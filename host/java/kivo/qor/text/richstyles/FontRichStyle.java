package kivo.qor.text.richstyles;

import kivo.qor.text.Font;

/** Shows the characters in another font. */
public final class FontRichStyle extends RichStyle {
    private final Font font;

    /** Uses a copy of this font. */
    public FontRichStyle(Font font) {
        super(nativeCreateFontRichStyle(handleOf(font)));
        this.font = font;
        keepAlive(font);
    }

    /** {@return the font} */
    public Font getFont() {
        return font;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateFontRichStyle(long font);
}
