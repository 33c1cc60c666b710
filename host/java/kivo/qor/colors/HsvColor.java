package kivo.qor.colors;

/** A colour as hue, saturation and value. */
public final class HsvColor extends Color {
    /** The hue, from 0 to 360. */
    public final float mHue;
    /** The saturation, from 0 to 100. */
    public final float mSaturation;
    /** The value, from 0, black, to 100. */
    public final float mValue;

    /** `hue` is from 0 to 360, `saturation` and `value` are from 0 to 100, `alpha` is from 0 to 255. */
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
