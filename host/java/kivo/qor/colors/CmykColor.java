package kivo.qor.colors;

/** Components run from 0 to 100. */
public final class CmykColor extends Color {
    public final float mCyan;
    public final float mMagenta;
    public final float mYellow;
    public final float mBlack;

    public CmykColor(float cyan, float magenta, float yellow, float black, int alpha) {
        super(alpha);
        mCyan = cyan;
        mMagenta = magenta;
        mYellow = yellow;
        mBlack = black;
    }

    @Override
    public ColorSpec getSpec() {
        return ColorSpec.CMYK;
    }
}
