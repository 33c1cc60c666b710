package kivo.qor.render;

/** Colours once around a centre, clockwise from three o'clock. */
public final class SweepShader extends Shader {
    /** `stops` run from 0 to 1, one for each colour; null spreads the colours evenly. */
    public SweepShader(float centerX, float centerY, int[] colors, float[] stops) {
        super(nativeGetSweepShaderHandle(0, centerX, centerY, colors, stops),
                SweepShaderCleaner::nativeSweepShaderRelease);
    }

    public static native long nativeGetSweepShaderHandle(
            long matrix, float centerX, float centerY, int[] colors, float[] stops);

    static final class SweepShaderCleaner {
        static native void nativeSweepShaderRelease(long handle);
    }
}
