package kivo.qor.render;

/** Colours from the centre of a circle to its edge. */
public final class RadialShader extends Shader {
    /** `stops` run from 0 to 1, one for each colour; null spreads the colours evenly. */
    public RadialShader(Object center, float radius, float[] stops, int[] colors, int tileMode) {
        super(nativeGetRadialShaderHandle(0, center, radius, stops, colors, tileMode),
                RadialShaderCleaner::nativeRadialShaderRelease);
    }

    public static native long nativeGetRadialShaderHandle(
            long matrix, Object center, float radius, float[] stops, int[] colors, int tileMode);

    static final class RadialShaderCleaner {
        static native void nativeRadialShaderRelease(long handle);
    }
}
