package kivo.qor.text;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;

/**
 * Several fonts of one design, such as the regular and the bold one, to make a {@link Font} from your own files. The
 * family copies the {@link RawFont} objects, so you need not keep them.
 */
public final class FontFamily extends NativeObject {
    /** Takes over a family that the builder has made. */
    public FontFamily(long handle) {
        super(handle, FontFamilyCleaner::nativeFontFamilyRelease);
    }

    /** Creates a family of these fonts. */
    public FontFamily(RawFont... fonts) {
        this(build(fonts));
    }

    private static long build(RawFont... fonts) {
        long builder = Builder.nativeInitBuilder();
        for (RawFont font : fonts) {
            Builder.nativeAddRawFont(builder, font.getHandle());
        }
        Reference.reachabilityFence(fonts);
        return Builder.nativeBuild(builder, /*locales=*/null, /*variant=*/0, /*isCustomFallback=*/false);
    }

    /** {@return the index of the font that comes closest to this weight and slant} */
    public static native int nativeGetClosestMatch(long handle, int weight, boolean italic);
    /** Creates a family with other settings, such as `'wght' 650`; 0 if none of the fonts has such an axis. */
    public static native long nativeCreateFamilyWithVariation(long handle, String settings);
    /** {@return whether one of the fonts has this character} `variationSelector` is 0 for none. */
    public static native boolean nativeHasGlyph(long handle, int codePoint, int variationSelector);

    /** Makes a family. */
    public static final class Builder {
        private Builder() {}

        /** Creates a builder. */
        public static native long nativeInitBuilder();
        /** Adds a {@link RawFont}, which is one font file. */
        public static native void nativeAddRawFont(long builder, long rawFont);
        /**
         * Makes the family and frees the builder. Returns 0 if the fonts have no characters.
         * `locales` says for which languages the family is meant. Variants are 0 default, 1
         * compact, 2 elegant. With `isCustomFallback`, a font that consists of several families
         * prefers this one to all others but the first.
         */
        public static native long nativeBuild(
                long builder, String locales, int variant, boolean isCustomFallback);
    }

    static final class FontFamilyCleaner {
        static native void nativeFontFamilyRelease(long handle);
    }
}
