package kivo.qor.text;

import java.nio.ByteBuffer;
import kivo.qor.utils.NativeObject;

/**
 * One font file, installed or in memory. To use your own file, call `new Font(new FontFamily(new RawFont(bytes)))`.
 */
public final class RawFont extends NativeObject {
    /** Takes over a raw font of the builder or of FontManager. */
    public RawFont(long handle) {
        super(handle, RawFontCleaner::nativeRawFontRelease);
    }

    /**
     * Creates a raw font of the bytes of a font file, in the weight and slant that the file says. Bytes that are no
     * font are ignored in a family.
     */
    public RawFont(byte[] file) {
        this(Builder.nativeBuild(Builder.nativeInitBuilder(), ByteBuffer.allocateDirect(file.length).put(file),
                /*weight=*/0, /*italic=*/-1, /*index=*/0));
    }

    /** {@return the axes of a variable font, such as `wght`} */
    public static native String[] nativeGetSupportedAxes(long handle);
    /** {@return the languages for which the font is meant} */
    public static native String nativeGetLocaleProfile(long handle);
    /** {@return the settings of a variable font, such as `'wght' 650`} */
    public static native String nativeGetFontVariations(long handle);
    /** {@return the path of the font file; empty for a font in memory} */
    public static native String nativeGetFontPath(long handle);
    /** {@return the index of the font in its file} */
    public static native int nativeGetFontCollectionIndex(long handle);
    /** {@return whether the font is italic} */
    public static native boolean nativeGetItalic(long handle);
    /** {@return the weight, from 1 to 1000} */
    public static native int nativeGetWeight(long handle);

    /** Makes a raw font. */
    public static final class Builder {
        private Builder() {}

        /** Creates a builder. */
        public static native long nativeInitBuilder();
        /** Sets the settings of a variable font, such as `'wght' 650`. */
        public static native void nativeSetVariations(long builder, String settings);
        /**
         * Makes the font and frees the builder. Returns 0 if the data is no font. `data` has to be a direct buffer that
         * contains nothing but the font file; the engine keeps it. A weight of 0 stands for the weight in the file, and
         * a negative `italic` for the slant in the file. `index` is that of the font in the file, usually 0.
         */
        public static native long nativeBuild(
                long builder, ByteBuffer data, int weight, int italic, int index);

        // The properties of a font that was built.
        /** {@return the weight, from 1 to 1000} */
        public static native int nativeGetWeight(long rawFont);
        /** {@return whether the font is italic} */
        public static native boolean nativeGetIsItalic(long rawFont);
    }

    static final class RawFontCleaner {
        static native void nativeRawFontRelease(long handle);
    }
}
