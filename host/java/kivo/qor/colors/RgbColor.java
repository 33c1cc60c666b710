package kivo.qor.colors;

/** A colour as red, green and blue. */
public final class RgbColor extends Color {
    /** Red, from 0 to 255. */
    public final int mRed;
    /** Green, from 0 to 255. */
    public final int mGreen;
    /** Blue, from 0 to 255. */
    public final int mBlue;

    /** All four parts are from 0 to 255: `new RgbColor(0x6C, 0x4C, 0xE0, 255)`. */
    public RgbColor(int red, int green, int blue, int alpha) {
        super(alpha);
        mRed = red;
        mGreen = green;
        mBlue = blue;
    }

    /**
     * Creates a colour from an RGBA number: red is in the highest byte, alpha in the lowest. Most other methods take
     * ARGB numbers.
     */
    public RgbColor(int rgba) {
        this(rgba >>> 24, rgba >> 16 & 0xFF, rgba >> 8 & 0xFF, rgba & 0xFF);
    }

    /** Returns the colour of an ARGB number such as 0xFF6C4CE0, the form in which components take colours. */
    public static RgbColor fromArgb(int argb) {
        return new RgbColor(Integer.rotateLeft(argb, 8));
    }

    /** {@return the colour as an RGBA number, with red in the highest byte} */
    public int asRgbaInt() {
        return mRed << 24 | mGreen << 16 | mBlue << 8 | mAlpha;
    }

    /** {@return the colour as an ARGB number, the form in which components take colours} */
    public int asArgbInt() {
        return mAlpha << 24 | mRed << 16 | mGreen << 8 | mBlue;
    }

    @Override
    public ColorSpec getSpec() {
        return ColorSpec.RGB;
    }
}
