package kivo.qor.colors;

/** The hue runs from 0 to 360, the others from 0 to 100. */
public final class HslColor extends Color {
    public final float mHue;
    public final float mSaturation;
    public final float mLightness;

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
