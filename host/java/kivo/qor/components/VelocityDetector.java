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

    /** Adds the present position of the pointer. Fractions of a pixel are cut off. */
    public void addMovement(float x, float y) {
        nativeAddMovement(handle, x, y);
        keepAlive();
    }

    /**
     * Calculates the velocities, in pixels per `milliseconds`: 1000 for pixels per second. They are at most `maxX` and
     * `maxY` in either direction.
     */
    public void calculateCurrentVelocity(int milliseconds, float maxX, float maxY) {
        nativeCalculateCurrentVelocity(handle, milliseconds, maxX, maxY);
        keepAlive();
    }

    /** {@return the velocity to the right that was calculated last} */
    public float getVelocityX() {
        return kept(nativeGetXVelocity(handle));
    }

    /** {@return the velocity downwards that was calculated last} */
    public float getVelocityY() {
        return kept(nativeGetYVelocity(handle));
    }

    /** Forgets all positions. */
    public void clear() {
        nativeClear(handle);
        keepAlive();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    static native void nativeAddMovement(long handle, float x, float y);
    static native void nativeCalculateCurrentVelocity(long handle, int milliseconds, float maxX, float maxY);
    static native void nativeClear(long handle);
    static native float nativeGetXVelocity(long handle);
    static native float nativeGetYVelocity(long handle);

    static final class VelocityDetectorCleaner {
        static native void nativeDispose(long handle);
    }
}
