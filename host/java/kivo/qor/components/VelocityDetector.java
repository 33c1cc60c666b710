package kivo.qor.components;

import kivo.qor.utils.NativeObject;

/**
 * Estimates how fast a pointer moves. Add each of its positions, calculate the velocities when you need them,
 * and then read them.
 */
public final class VelocityDetector extends NativeObject {
    /** Creates a detector without positions. */
    public VelocityDetector() {
        super(nativeGetHandle(), VelocityDetectorCleaner::nativeDispose);
    }

    /** Creates the native detector. */
    public static native long nativeGetHandle();
    /** Adds the present position of the pointer. Fractions of a pixel are cut off. */
    public static native void nativeAddMovement(long handle, float x, float y);
    /**
     * Calculates the velocities, in pixels per `milliseconds`: 1000 for pixels per second. They are
     * at most `maxX` and `maxY` in either direction.
     */
    public static native void nativeCalculateCurrentVelocity(
            long handle, int milliseconds, float maxX, float maxY);
    public static native void nativeClear(long handle);
    /** Returns the velocity that was calculated last. */
    public static native float nativeGetXVelocity(long handle);
    public static native float nativeGetYVelocity(long handle);

    static final class VelocityDetectorCleaner {
        static native void nativeDispose(long handle);
    }
}
