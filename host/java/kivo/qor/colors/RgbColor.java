package kivo.qor.colors;

/** Components run from 0 to 255. */
public final class RgbColor extends Color {
    public final int mRed;
    public final int mGreen;
    public final int mBlue;

    public RgbColor(int red, int green, int blue, int alpha) {
        super(alpha);
        mRed = red;
        mGreen = green;
        mBlue = blue;
    }

    /** Red in the highest byte, alpha in the lowest. */
    public RgbColor(int rgba) {
        this(rgba >>> 24, rgba >> 16 & 0xFF, rgba >> 8 & 0xFF, rgba & 0xFF);
    }

    /** Returns the colour of an ARGB number such as 0xFF6C4CE0, the form in which components take colours. */
    public static RgbColor fromArgb(int argb) {
        return new RgbColor(Integer.rotateLeft(argb, 8));
    }

    public int asRgbaInt() {
        return mRed << 24 | mGreen << 16 | mBlue << 8 | mAlpha;
    }

    @Override
    public ColorSpec getSpec() {
        return ColorSpec.RGB;
    }
}
