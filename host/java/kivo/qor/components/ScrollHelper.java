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

    /** Ends the movement, and jumps to its final position. */
    public void endAnimation() {
        nativeAbortAnimation(handle);
    }

    /** {@return whether the movement has ended} */
    public boolean isFinished() {
        return nativeIsFinished(handle);
    }

    /** {@return the x of the position} */
    public int getCurrX() {
        return nativeGetCurrX(handle);
    }

    /** {@return the y of the position} */
    public int getCurrY() {
        return nativeGetCurrY(handle);
    }

    /** {@return the x by which the present scroll or fling moves the position} */
    public int getScrollDistanceX() {
        return nativeGetScrollDistanceX(handle);
    }

    /** {@return the y by which the present scroll or fling moves the position} */
    public int getScrollDistanceY() {
        return nativeGetScrollDistanceY(handle);
    }

    /** {@return the speed of a fling in the direction of the movement; 0 during a scroll} */
    public float getCurrentVelocity() {
        return nativeGetCurrentVelocity(handle);
    }

    /** {@return how far a fling of this velocity goes to the side, without a sign} */
    public int getFlingDistanceX(int velocity) {
        return nativeGetFlingDistanceX(handle, velocity);
    }

    /** {@return how far a fling of this velocity goes up or down, without a sign} */
    public int getFlingDistanceY(int velocity) {
        return nativeGetFlingDistanceY(handle, velocity);
    }

    /** Sets the friction: a fling of v pixels per second gets `friction * v` pixels shorter. By default it is 0.05. */
    public void setFriction(float friction) {
        nativeSetFriction(handle, friction);
    }

    /** {@return what `setFriction` sets} */
    public float getFriction() {
        return nativeGetFriction(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateScrollHelper();
    native void nativeDoFling(long handle, int startX, int startY, int velocityX, int velocityY, int minX,
            int maxX, int minY, int maxY);
    native void nativeStartScroll(long handle, int startX, int startY, int dx, int dy);
    native boolean nativeUpdateScroll(long handle);
    native void nativeAbortAnimation(long handle);
    native int nativeGetFlingDistanceX(long handle, int velocity);
    native int nativeGetFlingDistanceY(long handle, int velocity);
    native int nativeGetFlingVelocityX(long handle);
    native int nativeGetFlingVelocityY(long handle);
    native float nativeGetCurrentVelocity(long handle);
    native int nativeGetHorizontalBeginPosition(long handle);
    native int nativeGetScrollDistanceX(long handle);
    native int nativeGetScrollDistanceY(long handle);
    native int nativeGetCurrX(long handle);
    native int nativeGetCurrY(long handle);
    native boolean nativeIsFinished(long handle);
    /** Despite its name, returns whether both axes still move. */
    native boolean nativeIsOverScrolled(long handle);
    native void nativeSetFriction(long handle, float friction);
    native float nativeGetFriction(long handle);

    static final class ScrollHelperCleaner {
        static native void nativeRelease(long handle);
    }
}
