package kivo.qor.colors;

import kivo.qor.utils.NativeLibraries;

/**
 * Converts colours between the models, on any thread. This makes a colour lighter:
 *
 * <pre>
 * HslColor color = ColorConverter.toHsl(0xFF6C4CE0);
 * HslColor lighter = new HslColor(color.mHue, color.mSaturation, color.mLightness + 10, color.mAlpha);
 * int argb = ColorConverter.toRgb(lighter).asArgbInt();
 * </pre>
 */
public final class ColorConverter {
    static {
        NativeLibraries.loadOnce();
    }

    private ColorConverter() {}

    /** {@return the ARGB colour as cyan, magenta, yellow and black} */
    public static CmykColor toCmyk(int argb) {
        return nativeToCmyk(rgbaOf(argb));
    }

    /** {@return the ARGB colour as hue, saturation and lightness} */
    public static HslColor toHsl(int argb) {
        return nativeToHsl(rgbaOf(argb));
    }

    /** {@return the ARGB colour as hue, saturation and value} */
    public static HsvColor toHsv(int argb) {
        return nativeToHsv(rgbaOf(argb));
    }

    /** {@return the colour as red, green and blue; null if its model is UNKNOWN or USER_DEFINED} */
    public static RgbColor toRgb(Color color) {
        return nativeToRgb(color);
    }

    private static int rgbaOf(int argb) {
        return RgbColor.fromArgb(argb).asRgbaInt();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native CmykColor nativeToCmyk(int rgba);
    static native HslColor nativeToHsl(int rgba);
    static native HsvColor nativeToHsv(int rgba);
    static native RgbColor nativeToRgb(Color color);
}
