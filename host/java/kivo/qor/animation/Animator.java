package kivo.qor.animation;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * The base of all animations. Take {@link AnimatorProperty} to move, fade, scale or turn a component, {@link
 * AnimatorValue} for anything else.
 *
 * <p>Use animators on the UI thread. Times are in milliseconds. Make all settings before `start`: while the animator
 * runs or is paused, they are ignored. It plays to its end even if you keep no reference to it.
 */
public abstract class Animator extends NativeObject {
    /** For `setRepeatCount`: repeats without end. */
    public static final int FOREVER = -1;

    /** For `setCurveType`: the speed of an animation over its time. */
    public static final class CurveType {
        /** Starts slowly. */
        public static final int ACCELERATE = 0;
        /** Starts and ends slowly. */
        public static final int ACCELERATE_DECELERATE = 1;
        /** Goes back a little before it starts. */
        public static final int ANTICIPATE = 2;
        /** Goes back a little first, then too far, and returns. */
        public static final int ANTICIPATE_OVERSHOOT = 3;
        /** Bounces at the end like a dropped ball. */
        public static final int BOUNCE = 4;
        /** Runs fast up to the middle, a little back there, and fast again to the end. */
        public static final int CUBIC_HERMITE = 5;
        /** Swings around the start value and ends there. */
        public static final int CYCLE = 6;
        /** Ends slowly. */
        public static final int DECELERATE = 7;
        /** The same speed all the time; the default. */
        public static final int LINEAR = 8;
        /** Goes too far and returns. */
        public static final int OVERSHOOT = 9;
        /** Starts and ends slowly, almost exactly as ACCELERATE_DECELERATE does. */
        public static final int SMOOTH_STEP = 10;
        /** Swings around the end value and comes to rest there. */
        public static final int SPRING = 11;

        private CurveType() {}
    }

    /** The native handle, under the name by which the engine reads it. */
    private final long mNativeAnimatorPtr;

    // A native such as `nativeSetStartListener` tells the engine that there is a listener. From then on, the engine
    // reads the listener from its field at every call.

    /** The listener for start, stop, cancel and end. */
    private StateChangedListener mStartListener;
    /** The listener for pause and resume. */
    private StateChangedListener mPauseListener;
    private LoopedListener mLoopedListener;
    private TimelineCurve mCustomizedCurve;

    Animator(long handle) {
        super(handle, AnimatorCleaner::nativeAnimatorRelease);
        mNativeAnimatorPtr = handle;
        CallbackHelper.add(handle, this);
    }

    /** Starts the animation from its beginning. Does nothing while it runs. */
    public void start() {
        nativeStartAnimator(handle);
        keepAlive();
    }

    /** Stops the animation and leaves everything as it is now. The listener's `onStop` is called, but not `onEnd`. */
    public void stop() {
        nativeStopAnimator(handle);
        keepAlive();
    }

    /** Goes back to the start values and stops. */
    public void cancel() {
        nativeCancelAnimator(handle);
        keepAlive();
    }

    /** Jumps to the end values and stops. */
    public void end() {
        nativeEndAnimator(handle);
        keepAlive();
    }

    /** Halts the animation until `resume` is called. */
    public void pause() {
        nativePauseAnimator(handle);
        keepAlive();
    }

    /** Lets a paused animation go on. */
    public void resume() {
        nativeResumeAnimator(handle);
        keepAlive();
    }

    /** {@return whether the animation has started and has not stopped; false during a pause} */
    public boolean isRunning() {
        return kept(nativeIsRunning(handle));
    }

    /** {@return whether the animation is paused} */
    public boolean isPaused() {
        return kept(nativeIsPaused(handle));
    }

    /** Sets how long the animation takes, in milliseconds; 500 by default. */
    public void setDuration(long duration) {
        nativeSetDuration(handle, duration);
        keepAlive();
    }

    /** {@return how long the animation takes, in milliseconds; -1 for a group that leaves it to its animators} */
    public long getDuration() {
        return kept(nativeGetDuration(handle));
    }

    /** Sets how long the animation waits after `start`, in milliseconds; 0 by default. */
    public void setDelay(long delay) {
        nativeSetDelay(handle, delay);
        keepAlive();
    }

    /** {@return how long the animation waits after `start`, in milliseconds} */
    public long getDelay() {
        return kept(nativeGetDelay(handle));
    }

    /** Sets how often the animation plays again after the first time, by default 0; or FOREVER. */
    public void setRepeatCount(int count) {
        nativeSetRepeatCount(handle, count);
        keepAlive();
    }

    /** {@return how often the animation plays again after the first time, or FOREVER} */
    public int getRepeatCount() {
        return kept(nativeGetRepeatCount(handle));
    }

    /** Sets how the speed changes: one of the constants of {@link CurveType}, by default LINEAR. */
    public void setCurveType(int type) {
        nativeSetCurveType(handle, type);
        keepAlive();
    }

    /** {@return what `setCurveType` has set, also if there is a curve of your own; -1 for a group without} */
    public int getCurveType() {
        return kept(nativeGetCurveType(handle));
    }

    /** Sets a curve of your own in place of a curve type. Null is not allowed: use `setCurveType(LINEAR)`. */
    public void setCurve(TimelineCurve curve) {
        mCustomizedCurve = curve;
        nativeSetCurve(handle, curve);
    }

    /** Sets the listener for start, end and pauses. Null removes it. */
    public void setStateChangedListener(StateChangedListener listener) {
        mStartListener = listener;
        mPauseListener = listener;
        nativeSetStartListener(handle, listener);
        nativeSetPauseListener(handle, listener);
    }

    /** Sets the listener for repetitions. Null removes it. */
    public void setLoopedListener(LoopedListener listener) {
        mLoopedListener = listener;
        nativeSetRepeatListener(handle, listener);
    }

    /** A listener for the course of an animation. Override the methods that you need. */
    public interface StateChangedListener {
        /** Called when the animation starts, before its delay. */
        default void onStart(Animator animator) {}

        /** Called whenever the animation stops, by itself or by a call; before `onEnd` and `onCancel`. */
        default void onStop(Animator animator) {}

        /** Called after `onStop` if the animation was cancelled. */
        default void onCancel(Animator animator) {}

        /** Called after `onStop` if the animation has reached its end, also by a call of `end`. */
        default void onEnd(Animator animator) {}

        /** Called when the animation has been paused. */
        default void onPause(Animator animator) {}

        /** Called when the animation goes on after a pause. */
        default void onResume(Animator animator) {}
    }

    /** A listener for repetitions. */
    public interface LoopedListener {
        /** Called when the animation begins again. */
        void onRepeat(Animator animator);
    }

    /** A curve of your own. */
    public interface TimelineCurve {
        /**
         * Returns how much of the change is done after this part of the time: 0 stands for the start, 1 for the end.
         * `fraction` runs from 0 to 1.
         */
        float getCurvedTime(float fraction);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeStartAnimator(long handle);
    static native void nativeStopAnimator(long handle);
    static native void nativeCancelAnimator(long handle);
    static native void nativeEndAnimator(long handle);
    static native void nativePauseAnimator(long handle);
    static native void nativeResumeAnimator(long handle);
    static native boolean nativeIsPaused(long handle);
    static native boolean nativeIsRunning(long handle);
    static native void nativeSetDuration(long handle, long duration);
    static native long nativeGetDuration(long handle);
    static native void nativeSetDelay(long handle, long delay);
    static native long nativeGetDelay(long handle);
    static native void nativeSetRepeatCount(long handle, int count);
    static native int nativeGetRepeatCount(long handle);
    static native void nativeSetCurveType(long handle, int curveType);
    static native int nativeGetCurveType(long handle);
    native void nativeSetCurve(long handle, TimelineCurve curve);
    native void nativeSetStartListener(long handle, StateChangedListener listener);
    native void nativeSetPauseListener(long handle, StateChangedListener listener);
    native void nativeSetRepeatListener(long handle, LoopedListener listener);

    static final class AnimatorCleaner {
        /** Can be called from any thread. The animator is destroyed on the UI thread. */
        static native void nativeAnimatorRelease(long handle);
    }
}
