package kivo.qor.text;

import kivo.qor.utils.NativeObject;

/** Raw fonts of one design. It has copies of them, and fonts that are made of it share it. */
public final class FontFamily extends NativeObject {
    /** Takes over a family of the builder, or a variation of one. */
    public FontFamily(long handle) {
        super(handle, FontFamilyCleaner::nativeFontFamilyRelease);
    }

    /** The font's place in the order in which they were added. */
    public static native int nativeGetClosestMatch(long handle, int weight, boolean italic);
    /** 0 when no font has any of the axes. */
    public static native long nativeCreateFamilyWithVariation(long handle, String settings);
    /** A selector of 0 is none. */
    public static native boolean nativeHasGlyph(long handle, int codePoint, int variationSelector);

    public static final class Builder {
        private Builder() {}

        public static native long nativeInitBuilder();
        public static native void nativeAddRawFont(long builder, long rawFont);
        /**
         * Frees the builder. 0 for a family without any character. Variants: 0 default, 1 compact,
         * 2 elegant.
         */
        public static native long nativeBuild(
                long builder, String locales, int variant, boolean isCustomFallback);
    }

    static final class FontFamilyCleaner {
        static native void nativeFontFamilyRelease(long handle);
    }
}
