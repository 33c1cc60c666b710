package kivo.qor.text;

/** The system's fonts, and new ones. A font of 0 stands for the default one. */
public final class FontManager {
    private FontManager() {}

    // The fixed fonts, which must not be released.
    public static native long nativeGetDefault();
    public static native long nativeGetDefaultBold();
    public static native long nativeGetSans();
    public static native long nativeGetSerif();
    public static native long nativeGetMono();

    // New fonts, which the caller releases. `italic` is 0 for upright.
    public static native long nativeCreateFontWithName(String name, int weight, int italic);
    public static native long nativeCreateFontWithDifferentWeight(long font, int weight, int italic);
    /** What the families lack comes from the system's font of that name. */
    public static native long nativeCreateFontByArray(
            long[] families, String name, int weight, int italic);
    /** As in "'wght' 650, 'ital' 1". */
    public static native long nativeCreateFontWithVariation(long font, String settings);
    /** As it is installed, whatever was put in its place. */
    public static native long nativeGetSystemDefaultFont(String name);

    public static native String[] nativeGetSystemFontFamilyNames();
    /** New raw fonts, which the caller releases. */
    public static native long[] nativeGetSystemRawFonts();
    /** 1 when the default font is variable, else 0. */
    public static native int nativeGetSystemFontsType();

    /** Counts at once. */
    public static native void nativeUpdateVariableFonts(String name, int weight, boolean italic);
    /** Counts from nativeUpdateCompleted on. No families undo it. */
    public static native void nativeUpdateFontFamily(String name, long[] families);
    /** Counts from nativeUpdateCompleted on. A weight above 0 is that of the alias' regular text. */
    public static native void nativeUpdateFontAlias(String name, String alias, int weight);
    public static native void nativeUpdateCompleted();
}
