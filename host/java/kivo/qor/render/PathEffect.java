package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;

/** Changes the lines that a paint draws. Set it with `Paint.setPathEffect`. */
public final class PathEffect extends NativeObject {
    /** Takes over a native effect. */
    public PathEffect(long handle) {
        super(handle, PathEffectCleaner::nativePathEffectRelease);
    }

    /** Draws dashes: the lengths of dashes and gaps in turn, in pixels. Their number has to be even. */
    public static PathEffect dashes(float... intervals) {
        return new PathEffect(
                nativeGetDashPathEffectHandle(intervals, intervals.length, /*phase=*/0));
    }

    /** Rounds the corners with this radius in pixels. */
    public static PathEffect roundCorners(float radius) {
        return new PathEffect(nativeGetCornerPathEffectHandle(radius));
    }

    /** Draws the path `stamp` every `advance` pixels, turned with the line. */
    public static PathEffect stamps(Path stamp, float advance) {
        long effect = nativeGet1DPathEffectHandle(
                stamp.getHandle(), /*style=*/1, advance, /*phase=*/0);
        Reference.reachabilityFence(stamp);
        return new PathEffect(effect);
    }

    /** Creates dashes from the first `count` lengths. `phase` is where in the pattern they begin, in pixels. */
    public static native long nativeGetDashPathEffectHandle(
            float[] intervals, int count, float phase);
    /** Creates round corners with this radius in pixels. */
    public static native long nativeGetCornerPathEffectHandle(float radius);
    /**
     * Draws the path every `advance` pixels: for style 0 upright, for 1 turned with the line, for 2 bent along it.
     * `phase` is how far the pattern is moved back, in pixels.
     */
    public static native long nativeGet1DPathEffectHandle(
            long path, int style, float advance, float phase);
    /** Makes lines rough: cuts them into segments and moves their ends by up to `deviation` pixels. */
    public static native long nativeGetDiscretePathEffectHandle(
            float segmentLength, float deviation);
    /** Combines two effects: `inner` is applied first. Both may be released afterwards. */
    public static native long nativeGetComposePathEffectHandle(long outer, long inner);

    static final class PathEffectCleaner {
        static native void nativePathEffectRelease(long handle);
    }
}
