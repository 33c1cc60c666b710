package kivo.qor.colors;

/** Converts between the colour models, on any thread. */
public final class ColorConverter {
    private ColorConverter() {}

    // An `rgba` has red in the top byte and alpha in the lowest.
    public static native CmykColor nativeToCmyk(int rgba);
    public static native HslColor nativeToHsl(int rgba);
    public static native HsvColor nativeToHsv(int rgba);
    /** Returns an RgbColor itself; null for null, and for a model of the application's own. */
    public static native RgbColor nativeToRgb(Color color);
}
