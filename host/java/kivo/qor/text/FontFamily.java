package kivo.qor.text;

import kivo.qor.utils.NativeObject;

/**
 * Several fonts of one design, such as the regular and the bold one, to make a {@link Font} from your own files. The
 * family copies the {@link RawFont} objects, so you need not keep them.
 */
public final class FontFamily extends NativeObject {
    /** Creates a family of these fonts. */
    public FontFamily(RawFont... fonts) {
        this(build(fonts));
        keepAlive(fonts);
    }

    /** Takes over a native family. */
    FontFamily(long handle) {
        super(handle, FontFamilyCleaner::nativeFontFamilyRelease);
    }

    private static long build(RawFont... fonts) {
        long builder = Builder.nativeInitBuilder();
        for (RawFont font : fonts) {
            Builder.nativeAddRawFont(builder, font.getHandle());
        }
        return Builder.nativeBuild(builder, /*locales=*/null, /*variant=*/0, /*isCustomFallback=*/false);
    }

    /** {@return whether one of the fonts has this character} */
    public boolean hasCharacter(int codePoint) {
        return kept(nativeHasGlyph(handle, codePoint, /*variationSelector=*/0));
    }

    /**
     * Returns the same variable fonts with other settings, such as `'wght' 650`. Returns null if none of them has such
     * a setting.
     */
    public FontFamily withVariation(String settings) {
        long family = kept(nativeCreateFamilyWithVariation(handle, settings));
        return family == 0 ? null : new FontFamily(family);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native int nativeGetClosestMatch(long handle, int weight, boolean italic);
    static native long nativeCreateFamilyWithVariation(long handle, String settings);
    static native boolean nativeHasGlyph(long handle, int codePoint, int variationSelector);

    /** Makes a family. `nativeBuild` also frees the builder, and returns 0 if the fonts have no characters. */
    static final class Builder {
        static native long nativeInitBuilder();
        static native void nativeAddRawFont(long builder, long rawFont);
        static native long nativeBuild(long builder, String locales, int variant, boolean isCustomFallback);
    }

    static final class FontFamilyCleaner {
        static native void nativeFontFamilyRelease(long handle);
    }
}
