package kivo.qor.text;

/** The natives for fonts. Applications usually take {@link Font}. A font of 0 stands for the default one. */
public final class FontManager {
    private FontManager() {}

    /** {@return the default font, which must not be released} */
    public static native long nativeGetDefault();
    /** {@return the default font in bold, which must not be released} */
    public static native long nativeGetDefaultBold();
    /** {@return the font without serifs, which must not be released} */
    public static native long nativeGetSans();
    /** {@return the font with serifs, which must not be released} */
    public static native long nativeGetSerif();
    /** {@return the font whose letters all have the same width, which must not be released} */
    public static native long nativeGetMono();

    /** Creates a font from an installed family. `italic` is 0 for upright. The caller releases the font. */
    public static native long nativeCreateFontWithName(String name, int weight, int italic);
    /** Creates a font from another one, in this weight and slant. The caller releases it. */
    public static native long nativeCreateFontWithDifferentWeight(long font, int weight, int italic);
    /**
     * Creates a font from your own families. Characters that these lack come from the installed font `name`. The caller
     * releases it.
     */
    public static native long nativeCreateFontByArray(
            long[] families, String name, int weight, int italic);
    /** Creates a font from a variable one, with settings such as `'wght' 650, 'ital' 1`. The caller releases it. */
    public static native long nativeCreateFontWithVariation(long font, String settings);
    /** Creates the font of this name as it is installed, even if an update has replaced it. The caller releases it. */
    public static native long nativeGetSystemDefaultFont(String name);

    /** {@return the names of the installed families} */
    public static native String[] nativeGetSystemFontFamilyNames();
    /** Creates a {@link RawFont} for each installed font. The caller releases them. */
    public static native long[] nativeGetSystemRawFonts();
    /** {@return 1 if the default font is variable, otherwise 0} */
    public static native int nativeGetSystemFontsType();

    /** Changes the weight and slant of a variable font for all texts, at once. */
    public static native void nativeUpdateVariableFonts(String name, int weight, boolean italic);
    /**
     * Replaces an installed font by your own families, from `nativeUpdateCompleted` on. Without families, the installed
     * one comes back.
     */
    public static native void nativeUpdateFontFamily(String name, long[] families);
    /**
     * Adds another name for a font, from `nativeUpdateCompleted` on. A font that is created as `alias` with weight 400
     * gets `weight`, if that is above 0.
     */
    public static native void nativeUpdateFontAlias(String name, String alias, int weight);
    /** Applies the updates of families and names. */
    public static native void nativeUpdateCompleted();
}
