package kivo.qor.colors;

/** A colour as cyan, magenta, yellow and black, from 0 to 100. */
public final class CmykColor extends Color {
    /** Cyan, from 0 to 100. */
    public final float mCyan;
    /** Magenta, from 0 to 100. */
    public final float mMagenta;
    /** Yellow, from 0 to 100. */
    public final float mYellow;
    /** Black, from 0 to 100. */
    public final float mBlack;

    /** The four parts are from 0 to 100, `alpha` is from 0 to 255. */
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
