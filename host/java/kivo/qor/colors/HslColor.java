package kivo.qor.colors;

/** A colour as hue, saturation and lightness. */
public final class HslColor extends Color {
    /** The hue, from 0 to 360. */
    public final float mHue;
    /** The saturation, from 0 to 100. */
    public final float mSaturation;
    /** The lightness, from 0, black, to 100, white. */
    public final float mLightness;

    /** `hue` is from 0 to 360, `saturation` and `lightness` are from 0 to 100, `alpha` is from 0 to 255. */
    public HslColor(float hue, float saturation, float lightness, int alpha) {
        super(alpha);
        mHue = hue;
        mSaturation = saturation;
        mLightness = lightness;
    }

    @Override
    public ColorSpec getSpec() {
        return ColorSpec.HSL;
    }
}
