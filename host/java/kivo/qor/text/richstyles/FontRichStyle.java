package kivo.qor.text.richstyles;

import java.lang.ref.Reference;
import kivo.qor.text.Font;

/** Shows the characters in another font. */
public final class FontRichStyle extends RichStyle {
    /** Uses a copy of this font. */
    public FontRichStyle(Font font) {
        super(nativeCreateFontRichStyle(handleOf(font)));
        Reference.reachabilityFence(font);
    }

    /** Creates the native style. */
    public static native long nativeCreateFontRichStyle(long font);
}
