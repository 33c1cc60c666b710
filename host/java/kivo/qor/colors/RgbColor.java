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

    @Override
    public ColorSpec getSpec() {
        return ColorSpec.RGB;
    }
}
