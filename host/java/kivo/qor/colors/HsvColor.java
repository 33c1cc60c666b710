package kivo.qor.colors;

/** The hue runs from 0 to 360, the others from 0 to 100. */
public final class HsvColor extends Color {
    public final float mHue;
    public final float mSaturation;
    public final float mValue;

    public HsvColor(float hue, float saturation, float value, int alpha) {
        super(alpha);
        mHue = hue;
        mSaturation = saturation;
        mValue = value;
    }

    @Override
    public ColorSpec getSpec() {
        return ColorSpec.HSV;
    }
}
