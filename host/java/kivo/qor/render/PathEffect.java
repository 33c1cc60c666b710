package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;

/** Changes the outline of what a paint draws. */
public final class PathEffect extends NativeObject {
    /** Takes over a native path effect. */
    public PathEffect(long handle) {
        super(handle, PathEffectCleaner::nativePathEffectRelease);
    }

    /** The lengths of lines and gaps in turn. */
    public static PathEffect dashes(float... intervals) {
        return new PathEffect(nativeGetDashPathEffectHandle(intervals, intervals.length, 0));
    }

    public static PathEffect roundCorners(float radius) {
        return new PathEffect(nativeGetCornerPathEffectHandle(radius));
    }

    /** The stamp every `advance` pixels, turned with the outline. */
    public static PathEffect stamps(Path stamp, float advance) {
        long effect = nativeGet1DPathEffectHandle(stamp.getHandle(), 1, advance, 0);
        Reference.reachabilityFence(stamp);
        return new PathEffect(effect);
    }

    /** The first `count` intervals are the lengths of lines and gaps in turn. */
    public static native long nativeGetDashPathEffectHandle(
            float[] intervals, int count, float phase);
    /** Implements {@link #roundCorners}. */
    public static native long nativeGetCornerPathEffectHandle(float radius);
    /**
     * Stamps the path onto the outline every `advance` pixels. Styles: 0 upright, 1 turned with the
     * outline, 2 bent along it.
     */
    public static native long nativeGet1DPathEffectHandle(
            long path, int style, float advance, float phase);
    /** Cuts the outline into segments and moves their ends by up to `deviation`. */
    public static native long nativeGetDiscretePathEffectHandle(
            float segmentLength, float deviation);
    /** Applies `inner` first. Both may be released afterwards. */
    public static native long nativeGetComposePathEffectHandle(long outer, long inner);

    static final class PathEffectCleaner {
        static native void nativePathEffectRelease(long handle);
    }
}
