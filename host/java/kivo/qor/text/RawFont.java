package kivo.qor.text;

import java.nio.ByteBuffer;
import kivo.qor.utils.NativeObject;

/** One face of a font, in memory or installed. */
public final class RawFont extends NativeObject {
    /** Takes over a raw font of the builder or of FontManager. */
    public RawFont(long handle) {
        super(handle, RawFontCleaner::nativeRawFontRelease);
    }

    /** Tags of four letters. */
    public static native String[] nativeGetSupportedAxes(long handle);
    public static native String nativeGetLocaleProfile(long handle);
    public static native String nativeGetFontVariations(long handle);
    /** Empty for a font in memory. */
    public static native String nativeGetFontPath(long handle);
    public static native int nativeGetFontCollectionIndex(long handle);
    public static native boolean nativeGetItalic(long handle);
    public static native int nativeGetWeight(long handle);

    public static final class Builder {
        private Builder() {}

        public static native long nativeInitBuilder();
        public static native void nativeSetVariations(long builder, String settings);
        /**
         * Frees the builder, also when it fails and returns 0. The font is the whole capacity of a
         * direct buffer, which the engine holds for as long as it reads it. A weight of 0 and a
         * negative `italic` are taken from the font.
         */
        public static native long nativeBuild(
                long builder, ByteBuffer data, int weight, int italic, int index);

        // The properties of a font that was built.
        public static native int nativeGetWeight(long rawFont);
        public static native boolean nativeGetIsItalic(long rawFont);
    }

    static final class RawFontCleaner {
        static native void nativeRawFontRelease(long handle);
    }
}
