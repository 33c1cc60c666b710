package kivo.qor.text;

import java.util.function.LongConsumer;
import kivo.qor.utils.NativeObject;

/** A font in one weight, upright or italic. Weights run from 1 to 1000. */
public final class Font extends NativeObject {
    /** The usual weight. */
    public static final int REGULAR = 400;
    /** The weight of bold text. */
    public static final int BOLD = 700;

    /** Takes over a font that FontManager has created. */
    Font(long handle) {
        this(handle, FontCleaner::nativeFontRelease);
    }

    /**
     * Creates a font by the name of its family, such as `DejaVu Sans`. `weight` is from 1 to 1000, for example REGULAR
     * or BOLD. If no such family is installed, the default font is used.
     */
    public Font(String name, int weight, boolean italic) {
        this(FontManager.nativeCreateFontWithName(name, weight, italic ? 1 : 0));
    }

    /**
     * Creates a regular font from your own files. `withStyle` returns the others of the family. Characters that the
     * family lacks come from the default font.
     */
    public Font(FontFamily family) {
        this(FontManager.nativeCreateFontByArray(new long[] {family.getHandle()}, /*name=*/"", REGULAR, /*italic=*/0));
        keepAlive(family);
    }

    private Font(long handle, LongConsumer release) {
        super(handle, release);
    }

    // The fonts of the system, from `getDefault` to `getMonospace`. The engine owns them, so nothing
    // releases them here. After an update of the fonts, these methods return other ones.

    /** {@return the default font} */
    public static Font getDefault() {
        return new Font(FontManager.nativeGetDefault(), /*release=*/null);
    }

    /** {@return the default font in bold} */
    public static Font getDefaultBold() {
        return new Font(FontManager.nativeGetDefaultBold(), /*release=*/null);
    }

    /** {@return the font for text without serifs} */
    public static Font getSansSerif() {
        return new Font(FontManager.nativeGetSans(), /*release=*/null);
    }

    /** {@return the font for text with serifs} */
    public static Font getSerif() {
        return new Font(FontManager.nativeGetSerif(), /*release=*/null);
    }

    /** {@return the font whose letters all have the same width} */
    public static Font getMonospace() {
        return new Font(FontManager.nativeGetMono(), /*release=*/null);
    }

    /** {@return the same font in another weight, upright or italic} */
    public Font withStyle(int weight, boolean italic) {
        return kept(new Font(FontManager.nativeCreateFontWithDifferentWeight(handle, weight, italic ? 1 : 0)));
    }

    /** {@return the same variable font with other settings, such as `'wght' 650`} */
    public Font withVariation(String settings) {
        return kept(new Font(FontManager.nativeCreateFontWithVariation(handle, settings)));
    }

    /** {@return the name of the font's family} */
    public String getFamilyName() {
        return kept(nativeGetFamilyName(handle));
    }

    /** {@return the weight, from 1 to 1000} */
    public int getWeight() {
        return kept(nativeGetWeight(handle));
    }

    /** {@return whether the font is bold} */
    public boolean isBold() {
        return kept(nativeIsBold(handle));
    }

    /** {@return whether the font is italic} */
    public boolean isItalic() {
        return kept(nativeIsItalic(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native boolean nativeIsBold(long handle);
    static native int nativeGetWeight(long handle);
    static native boolean nativeIsItalic(long handle);
    static native String nativeGetFamilyName(long handle);

    static final class FontCleaner {
        static native void nativeFontRelease(long handle);
    }
}
