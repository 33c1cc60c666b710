package kivo.qor.text.richstyles;

import java.lang.ref.Reference;
import kivo.qor.text.Font;

/** The font of its characters, of which it has a copy. */
public final class FontRichStyle extends RichStyle {
    public FontRichStyle(Font font) {
        super(nativeCreateFontRichStyle(handleOf(font)));
        Reference.reachabilityFence(font);
    }

    public static native long nativeCreateFontRichStyle(long font);
}
