package kivo.qor.text;

import java.nio.ByteBuffer;
import kivo.qor.utils.NativeObject;

/**
 * One font file, installed or in memory. To use your own file, call `new Font(new FontFamily(new RawFont(bytes)))`.
 */
public final class RawFont extends NativeObject {
    /**
     * Creates a raw font of the bytes of a font file, in the weight and slant that the file says. Bytes that are no
     * font are ignored in a family.
     */
    public RawFont(byte[] file) {
        this(file, /*index=*/0, /*settings=*/"");
    }

    /**
     * Creates one of the raw fonts in a file. `index` counts from 0. A variable font takes settings such as
     * `'wght' 650`, and can be in a family several times, with different ones.
     */
    public RawFont(byte[] file, int index, String settings) {
        this(build(file, index, settings));
    }

    /** Takes over a native raw font. */
    RawFont(long handle) {
        super(handle, RawFontCleaner::nativeRawFontRelease);
    }

    private static long build(byte[] file, int index, String settings) {
        long builder = Builder.nativeInitBuilder();
        Builder.nativeSetVariations(builder, settings);
        return Builder.nativeBuild(builder, ByteBuffer.allocateDirect(file.length).put(file), /*weight=*/0,
                /*italic=*/-1, index);
    }

    /** {@return the weight, from 1 to 1000} */
    public int getWeight() {
        return kept(nativeGetWeight(handle));
    }

    /** {@return whether the font is italic} */
    public boolean isItalic() {
        return kept(nativeGetItalic(handle));
    }

    /** {@return what the settings of a variable font can change, such as `wght` for the weight} */
    public String[] getAxes() {
        return kept(nativeGetSupportedAxes(handle));
    }

    /** {@return the settings of a variable font, such as `'wght' 650`} */
    public String getSettings() {
        return kept(nativeGetFontVariations(handle));
    }

    /** {@return the path of the font file; empty for a font in memory} */
    public String getPath() {
        return kept(nativeGetFontPath(handle));
    }

    /** {@return the index of the font in its file} */
    public int getIndex() {
        return kept(nativeGetFontCollectionIndex(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native String[] nativeGetSupportedAxes(long handle);
    static native String nativeGetLocaleProfile(long handle);
    static native String nativeGetFontVariations(long handle);
    static native String nativeGetFontPath(long handle);
    static native int nativeGetFontCollectionIndex(long handle);
    static native boolean nativeGetItalic(long handle);
    static native int nativeGetWeight(long handle);

    /**
     * Makes a raw font. `nativeBuild` also frees the builder, and returns 0 if the data is no font. `data` has to be a
     * direct buffer that contains nothing but the font file; the engine keeps it. A weight of 0 stands for the weight in
     * the file, and a negative `italic` for the slant in the file.
     */
    static final class Builder {
        static native long nativeInitBuilder();
        static native void nativeSetVariations(long builder, String settings);
        static native long nativeBuild(long builder, ByteBuffer data, int weight, int italic, int index);

        // These two take a font that was built.
        static native int nativeGetWeight(long rawFont);
        static native boolean nativeGetIsItalic(long rawFont);
    }

    static final class RawFontCleaner {
        static native void nativeRawFontRelease(long handle);
    }
}
