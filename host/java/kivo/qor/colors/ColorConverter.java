package kivo.qor.colors;

/** Converts between the colour models, on any thread. */
public final class ColorConverter {
    private ColorConverter() {}

    /** These three take red in the top byte and alpha in the lowest. */
    public static native CmykColor nativeToCmyk(int rgba);
    public static native HslColor nativeToHsl(int rgba);
    public static native HsvColor nativeToHsv(int rgba);
    /** An RgbColor is answered itself. Null for null, and for a model of the application's own. */
    public static native RgbColor nativeToRgb(Color color);
}
