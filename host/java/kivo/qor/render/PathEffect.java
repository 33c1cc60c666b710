package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/** Changes the lines that a paint draws. Set it with `Paint.setPathEffect`. */
public final class PathEffect extends NativeObject {
    /** For `stamps`: all are upright. */
    public static final int UPRIGHT = 0;
    /** For `stamps`: each is turned with the line. */
    public static final int TURNED = 1;
    /** For `stamps`: each is bent along the line. */
    public static final int BENT = 2;

    /** `used` are the objects whose handles the native got that has made the effect. */
    private PathEffect(long handle, NativeObject... used) {
        super(handle, PathEffectCleaner::nativePathEffectRelease);
        keepAlive(used);
    }

    /** Draws dashes: the lengths of dashes and gaps in turn, in pixels. Their number has to be even. */
    public static PathEffect dashes(float... intervals) {
        return dashes(intervals, /*phase=*/0);
    }

    /** Draws dashes. `phase` is where in the pattern they begin, in pixels. */
    public static PathEffect dashes(float[] intervals, float phase) {
        return new PathEffect(nativeGetDashPathEffectHandle(intervals, intervals.length, phase));
    }

    /** Rounds the corners with this radius in pixels. */
    public static PathEffect roundCorners(float radius) {
        return new PathEffect(nativeGetCornerPathEffectHandle(radius));
    }

    /** Draws the path `stamp` every `advance` pixels, turned with the line. */
    public static PathEffect stamps(Path stamp, float advance) {
        return stamps(stamp, advance, /*phase=*/0, TURNED);
    }

    /**
     * Draws the path `stamp` every `advance` pixels. `phase` is how far the pattern is moved back, in pixels, and
     * `style` is UPRIGHT, TURNED or BENT.
     */
    public static PathEffect stamps(Path stamp, float advance, float phase, int style) {
        return new PathEffect(nativeGet1DPathEffectHandle(stamp.getHandle(), style, advance, phase), stamp);
    }

    /** Makes lines rough: cuts them into segments and moves their ends by up to `deviation` pixels. */
    public static PathEffect rough(float segmentLength, float deviation) {
        return new PathEffect(nativeGetDiscretePathEffectHandle(segmentLength, deviation));
    }

    /** Combines two effects: `inner` is applied first. */
    public static PathEffect combine(PathEffect outer, PathEffect inner) {
        return new PathEffect(nativeGetComposePathEffectHandle(outer.handle, inner.handle), outer, inner);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetDashPathEffectHandle(float[] intervals, int count, float phase);
    static native long nativeGetCornerPathEffectHandle(float radius);
    static native long nativeGet1DPathEffectHandle(long path, int style, float advance, float phase);
    static native long nativeGetDiscretePathEffectHandle(float segmentLength, float deviation);
    static native long nativeGetComposePathEffectHandle(long outer, long inner);

    static final class PathEffectCleaner {
        static native void nativePathEffectRelease(long handle);
    }
}
