package kivo.qor.components;

import kivo.qor.utils.NativeObject;

/**
 * Works out where a scroll or a fling is at this moment. Start one, then call `updateScroll` at each frame, and read
 * `getCurrX` and `getCurrY`. Velocities are pixels per second.
 */
public final class ScrollHelper extends NativeObject {
    /** Creates a helper at rest. */
    public ScrollHelper() {
        super(nativeCreateScrollHelper(), ScrollHelperCleaner::nativeRelease);
    }

    /**
     * Starts a fling, which ends within the limits. If another fling still runs in the same
     * direction, the velocities add up.
     */
    public void doFling(int startX, int startY, int velocityX, int velocityY, int minX, int maxX, int minY, int maxY) {
        nativeDoFling(handle, startX, startY, velocityX, velocityY, minX, maxX, minY, maxY);
    }

    /** Starts a scroll by this distance. `getCurrX` and `getCurrY` follow with the next update. */
    public void startScroll(int startX, int startY, int dx, int dy) {
        nativeStartScroll(handle, startX, startY, dx, dy);
    }

    /** Moves the position to where it is at this moment. Returns false if the movement had ended before. */
    public boolean updateScroll() {
        return nativeUpdateScroll(handle);
    }

    /** {@return the x of the position} */
    public int getCurrX() {
        return nativeGetCurrX(handle);
    }

    /** {@return the y of the position} */
    public int getCurrY() {
        return nativeGetCurrY(handle);
    }

    /** Creates the native helper. */
    public static native long nativeCreateScrollHelper();

    public native void nativeDoFling(long handle, int startX, int startY, int velocityX,
            int velocityY, int minX, int maxX, int minY, int maxY);
    public native void nativeStartScroll(long handle, int startX, int startY, int dx, int dy);
    public native boolean nativeUpdateScroll(long handle);
    /** Jumps to the final position. */
    public native void nativeAbortAnimation(long handle);
    /** Returns how far a fling of this velocity would go, without a sign. */
    public native int nativeGetFlingDistanceX(long handle, int velocity);
    public native int nativeGetFlingDistanceY(long handle, int velocity);
    public native int nativeGetFlingVelocityX(long handle);
    public native int nativeGetFlingVelocityY(long handle);
    /** Returns the speed in the direction of the movement, from the velocities on both axes. */
    public native float nativeGetCurrentVelocity(long handle);
    /** Returns the x at which the present scroll or fling has begun. */
    public native int nativeGetHorizontalBeginPosition(long handle);
    public native int nativeGetScrollDistanceX(long handle);
    public native int nativeGetScrollDistanceY(long handle);
    public native int nativeGetCurrX(long handle);
    public native int nativeGetCurrY(long handle);
    public native boolean nativeIsFinished(long handle);
    /** Despite its name, returns whether both axes still move. */
    public native boolean nativeIsOverScrolled(long handle);
    /** Makes a fling of v pixels per second `friction * v` pixels shorter; 0.05 by default. */
    public native void nativeSetFriction(long handle, float friction);
    public native float nativeGetFriction(long handle);

    static final class ScrollHelperCleaner {
        static native void nativeRelease(long handle);
    }
}
