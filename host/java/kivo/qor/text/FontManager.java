package kivo.qor.text;

import java.lang.ref.Reference;
import java.util.Arrays;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.NativeObject;

/**
 * Lists the installed fonts, and changes which fonts the names of families stand for. A change counts for all fonts,
 * paints and components that are made afterwards. The default font is the family `sans-serif`. Can be used on any
 * thread.
 */
public final class FontManager {
    static {
        NativeLibraries.loadOnce();
    }

    private FontManager() {}

    /** {@return the names of the installed families} */
    public static String[] getFamilyNames() {
        return nativeGetSystemFontFamilyNames();
    }

    /** {@return the installed fonts} */
    public static RawFont[] getRawFonts() {
        return Arrays.stream(nativeGetSystemRawFonts()).mapToObj(RawFont::new).toArray(RawFont[]::new);
    }

    /**
     * Has a name stand for your own families. Each character comes from the first one that has it, or else from an
     * installed font. Without families, the name stands for the installed family again.
     */
    public static void setFamily(String name, FontFamily... families) {
        nativeUpdateFontFamily(name, Arrays.stream(families).mapToLong(NativeObject::getHandle).toArray());
        nativeUpdateCompleted();
        Reference.reachabilityFence(families);
    }

    /**
     * Adds another name for a family. A font that is created by it with the weight REGULAR gets `weight` instead, unless
     * that is 0.
     */
    public static void addAlias(String name, String alias, int weight) {
        nativeUpdateFontAlias(name, alias, weight);
        nativeUpdateCompleted();
    }

    /** Sets the weight and the slant of a family that has variable fonts. Does nothing for others. */
    public static void setStyle(String name, int weight, boolean italic) {
        nativeUpdateVariableFonts(name, weight, italic);
    }

    /** {@return whether the default font is variable, so that `setStyle` can change it} */
    public static boolean isDefaultVariable() {
        return nativeGetSystemFontsType() == 1;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetDefault();
    static native long nativeGetDefaultBold();
    static native long nativeGetSans();
    static native long nativeGetSerif();
    static native long nativeGetMono();
    static native long nativeCreateFontWithName(String name, int weight, int italic);
    static native long nativeCreateFontWithDifferentWeight(long font, int weight, int italic);
    static native long nativeCreateFontByArray(long[] families, String name, int weight, int italic);
    static native long nativeCreateFontWithVariation(long font, String settings);
    static native long nativeGetSystemDefaultFont(String name);
    static native String[] nativeGetSystemFontFamilyNames();
    static native long[] nativeGetSystemRawFonts();
    static native int nativeGetSystemFontsType();
    static native void nativeUpdateVariableFonts(String name, int weight, boolean italic);
    static native void nativeUpdateFontFamily(String name, long[] families);
    static native void nativeUpdateFontAlias(String name, String alias, int weight);
    static native void nativeUpdateCompleted();
}
