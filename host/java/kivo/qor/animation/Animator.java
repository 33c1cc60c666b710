package kivo.qor.animation;

import java.lang.ref.Reference;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * The base of all animations. Take {@link AnimatorProperty} to move, fade, scale or turn a component, {@link
 * AnimatorValue} for anything else.
 *
 * <p>Use animators on the UI thread. Times are in milliseconds. Make all settings before `start`: while the animator
 * runs or is paused, they are ignored. It plays to its end even if you keep no reference to it. Methods whose names
 * begin with `native` are the engine's interface. With handle 0 they do nothing, and return 0 or false.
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

    /** A listener for the course of an animation. Override the methods that you need. */
    public interface StateChangedListener {
        /** Called when the animation starts. */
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

    /** The native handle, under the name by which the engine reads it. */
    protected final long mNativeAnimatorPtr;

    // A native such as `nativeSetStartListener` tells the engine that there is a listener. From then on, the engine
    // reads the listener from its field at every call.

    /**
     * The listener for start, stop, cancel and end, which the engine reads from here. Use `setStateChangedListener`.
     */
    public StateChangedListener mStartListener;
    /** The listener for pause and resume, which the engine reads from here. Use `setStateChangedListener`. */
    public StateChangedListener mPauseListener;
    /** The listener for repetitions, which the engine reads from here. Use `setLoopedListener`. */
    public LoopedListener mLoopedListener;
    /** The curve of your own, which the engine reads from here. Use `setCurve`. */
    public TimelineCurve mCustomizedCurve;

    /** Takes over a native animator. */
    protected Animator(long handle) {
        super(handle, AnimatorCleaner::nativeAnimatorRelease);
        mNativeAnimatorPtr = handle;
        CallbackHelper.add(handle, this);
    }

    // The natives of `start`, `stop`, `end`, `pause` and `resume` find this object by its handle: to call its
    // listeners, and to hold it while it plays. The fence keeps the object alive until the native has returned.

    /** Starts the animation from its beginning. Does nothing while it runs. */
    public void start() {
        nativeStartAnimator(handle);
        Reference.reachabilityFence(this);
    }

    /** Stops the animation and leaves everything as it is now. The listener's `onStop` is called, but not `onEnd`. */
    public void stop() {
        nativeStopAnimator(handle);
        Reference.reachabilityFence(this);
    }

    /** Jumps to the end values and stops. */
    public void end() {
        nativeEndAnimator(handle);
        Reference.reachabilityFence(this);
    }

    /** Halts the animation until `resume` is called. */
    public void pause() {
        nativePauseAnimator(handle);
        Reference.reachabilityFence(this);
    }

    /** Lets a paused animation go on. */
    public void resume() {
        nativeResumeAnimator(handle);
        Reference.reachabilityFence(this);
    }

    /** {@return whether the animation has started and has not stopped; false during a pause} */
    public boolean isRunning() {
        return nativeIsRunning(handle);
    }

    /** Sets how long the animation takes, in milliseconds; 500 by default. */
    public void setDuration(long duration) {
        nativeSetDuration(handle, duration);
    }

    /** Sets how long the animation waits after `start`, in milliseconds; 0 by default. */
    public void setDelay(long delay) {
        nativeSetDelay(handle, delay);
    }

    /** Sets how often the animation plays again after the first time, by default 0; or FOREVER. */
    public void setRepeatCount(int count) {
        nativeSetRepeatCount(handle, count);
    }

    /** Sets how the speed changes: one of the constants of {@link CurveType}, by default LINEAR. */
    public void setCurveType(int type) {
        nativeSetCurveType(handle, type);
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

    /** Implements {@link #start}. */
    public static native void nativeStartAnimator(long handle);
    /** Implements {@link #stop}. */
    public static native void nativeStopAnimator(long handle);
    /** Goes back to the start values and stops. */
    public static native void nativeCancelAnimator(long handle);
    /** Implements {@link #end}. */
    public static native void nativeEndAnimator(long handle);
    /** Implements {@link #pause}. */
    public static native void nativePauseAnimator(long handle);
    /** Implements {@link #resume}. */
    public static native void nativeResumeAnimator(long handle);
    /** {@return whether the animation is paused} */
    public static native boolean nativeIsPaused(long handle);
    /** Implements {@link #isRunning}. */
    public static native boolean nativeIsRunning(long handle);

    /** Implements {@link #setDuration}. */
    public static native void nativeSetDuration(long handle, long duration);
    /** {@return what {@link #setDuration} sets} */
    public static native long nativeGetDuration(long handle);
    /** Implements {@link #setDelay}. */
    public static native void nativeSetDelay(long handle, long delay);
    /** {@return what {@link #setDelay} sets} */
    public static native long nativeGetDelay(long handle);
    /** Implements {@link #setRepeatCount}. */
    public static native void nativeSetRepeatCount(long handle, int count);
    /** {@return what {@link #setRepeatCount} sets} */
    public static native int nativeGetRepeatCount(long handle);
    /** Implements {@link #setCurveType}. */
    public static native void nativeSetCurveType(long handle, int curveType);
    /** {@return what {@link #setCurveType} sets} */
    public static native int nativeGetCurveType(long handle);
    /** Implements {@link #setCurve}. Does not change what `nativeGetCurveType` returns. Null is ignored. */
    public native void nativeSetCurve(long handle, TimelineCurve curve);

    /** Sets the listener for start, stop, cancel and end. */
    public native void nativeSetStartListener(long handle, StateChangedListener listener);
    /** Sets the listener for pause and resume. */
    public native void nativeSetPauseListener(long handle, StateChangedListener listener);
    /** Implements {@link #setLoopedListener}. */
    public native void nativeSetRepeatListener(long handle, LoopedListener listener);

    static final class AnimatorCleaner {
        /** Can be called from any thread. The animator is destroyed on the UI thread. */
        static native void nativeAnimatorRelease(long handle);
    }
}
