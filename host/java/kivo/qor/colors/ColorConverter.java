package kivo.qor.colors;

/**
 * Converts colours between the models, on any thread. An `rgba` has red in the top byte and alpha in the lowest, unlike
 * the ARGB numbers of most methods.
 */
public final class ColorConverter {
    private ColorConverter() {}

    /** {@return the colour as cyan, magenta, yellow and black} */
    public static native CmykColor nativeToCmyk(int rgba);
    /** {@return the colour as hue, saturation and lightness} */
    public static native HslColor nativeToHsl(int rgba);
    /** {@return the colour as hue, saturation and value} */
    public static native HsvColor nativeToHsv(int rgba);
    /** {@return the colour as red, green and blue; null if it is null, or if its model is UNKNOWN or USER_DEFINED} */
    public static native RgbColor nativeToRgb(Color color);
}
