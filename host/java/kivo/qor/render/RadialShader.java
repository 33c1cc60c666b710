package kivo.qor.render;

import kivo.qor.utils.Point;

/** A gradient from the centre of a circle to its edge. */
public final class RadialShader extends Shader {
    /**
     * `radius` is in pixels. `stops` say where each colour stands, from 0 to 1; null spreads the colours evenly. The
     * tile modes are those of {@link Shader}.
     */
    public RadialShader(Point center, float radius, float[] stops, int[] colors, int tileMode) {
        super(nativeGetRadialShaderHandle(/*matrix=*/0, center, radius, stops, colors, tileMode),
                RadialShaderCleaner::nativeRadialShaderRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetRadialShaderHandle(long matrix, Object center, float radius, float[] stops,
            int[] colors, int tileMode);

    static final class RadialShaderCleaner {
        static native void nativeRadialShaderRelease(long handle);
    }
}
