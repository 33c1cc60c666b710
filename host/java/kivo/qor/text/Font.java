package kivo.qor.text;

import java.lang.ref.Reference;
import java.util.function.LongConsumer;
import kivo.qor.utils.NativeObject;

/** A family in one weight and slant. Weights run from 1 to 1000; 400 is regular. */
public final class Font extends NativeObject {
    public static final int REGULAR = 400;
    public static final int BOLD = 700;

    /** Takes over a font that FontManager has created. */
    public Font(long handle) {
        this(handle, FontCleaner::nativeFontRelease);
    }

    /** An unknown name gives the default family. */
    public Font(String name, int weight, boolean italic) {
        this(FontManager.nativeCreateFontWithName(name, weight, italic ? 1 : 0));
    }

    private Font(long handle, LongConsumer release) {
        super(handle, release);
    }

    // The fixed fonts are never released. After an update of the fonts they are other ones.

    public static Font getDefault() {
        return new Font(FontManager.nativeGetDefault(), null);
    }

    public static Font getDefaultBold() {
        return new Font(FontManager.nativeGetDefaultBold(), null);
    }

    public static Font getSansSerif() {
        return new Font(FontManager.nativeGetSans(), null);
    }

    public static Font getSerif() {
        return new Font(FontManager.nativeGetSerif(), null);
    }

    public static Font getMonospace() {
        return new Font(FontManager.nativeGetMono(), null);
    }

    public Font withStyle(int weight, boolean italic) {
        long font = FontManager.nativeCreateFontWithDifferentWeight(handle, weight, italic ? 1 : 0);
        Reference.reachabilityFence(this);
        return new Font(font);
    }

    public static native boolean nativeIsBold(long handle);
    public static native int nativeGetWeight(long handle);
    public static native boolean nativeIsItalic(long handle);
    public static native String nativeGetFamilyName(long handle);

    static final class FontCleaner {
        static native void nativeFontRelease(long handle);
    }
}
