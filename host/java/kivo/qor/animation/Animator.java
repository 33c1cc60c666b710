package kivo.qor.animation;

import java.lang.ref.Reference;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Base of all animations. It belongs to the UI thread. Once started it plays to its end, though
 * nobody holds it: the engine does. Times are milliseconds. Timing, curve and listeners cannot be
 * changed while it runs. Handle 0 changes nothing, and returns 0 or false.
 */
public abstract class Animator extends NativeObject {
    /** As a repeat count. */
    public static final int FOREVER = -1;

    public static final class CurveType {
        public static final int ACCELERATE = 0;
        public static final int ACCELERATE_DECELERATE = 1;
        public static final int ANTICIPATE = 2;
        public static final int ANTICIPATE_OVERSHOOT = 3;
        public static final int BOUNCE = 4;
        public static final int CUBIC_HERMITE = 5;
        public static final int CYCLE = 6;
        public static final int DECELERATE = 7;
        public static final int LINEAR = 8;
        public static final int OVERSHOOT = 9;
        public static final int SMOOTH_STEP = 10;
        public static final int SPRING = 11;

        private CurveType() {}
    }

    /** onStop is called before onCancel, and also before onEnd. */
    public interface StateChangedListener {
        default void onStart(Animator animator) {}

        default void onStop(Animator animator) {}

        default void onCancel(Animator animator) {}

        default void onEnd(Animator animator) {}

        default void onPause(Animator animator) {}

        default void onResume(Animator animator) {}
    }

    public interface LoopedListener {
        void onRepeat(Animator animator);
    }

    public interface TimelineCurve {
        /** Returns how much of the change is done, 1 for all of it, after `fraction` of the time. */
        float getCurvedTime(float fraction);
    }

    /** The handle, under the name by which the engine reads it. */
    protected final long mNativeAnimatorPtr;

    // The engine reads a listener from its field at every call, once its native has installed it.
    public StateChangedListener mStartListener;
    public StateChangedListener mPauseListener;
    public LoopedListener mLoopedListener;
    public TimelineCurve mCustomizedCurve;

    protected Animator(long handle) {
        super(handle, AnimatorCleaner::nativeAnimatorRelease);
        mNativeAnimatorPtr = handle;
        CallbackHelper.add(handle, this);
    }

    public void start() {
        nativeStartAnimator(handle);
        Reference.reachabilityFence(this);
    }

    /** Leaves everything as it is at the moment. Of the listener's methods only onStop follows. */
    public void stop() {
        nativeStopAnimator(handle);
        Reference.reachabilityFence(this);
    }

    /** Goes on to the end values and stops. */
    public void end() {
        nativeEndAnimator(handle);
        Reference.reachabilityFence(this);
    }

    /** Until `resume`. */
    public void pause() {
        nativePauseAnimator(handle);
        Reference.reachabilityFence(this);
    }

    public void resume() {
        nativeResumeAnimator(handle);
        Reference.reachabilityFence(this);
    }

    public boolean isRunning() {
        return nativeIsRunning(handle);
    }

    public void setDuration(long duration) {
        nativeSetDuration(handle, duration);
    }

    public void setDelay(long delay) {
        nativeSetDelay(handle, delay);
    }

    /** How often it plays after the first time, or FOREVER. */
    public void setRepeatCount(int count) {
        nativeSetRepeatCount(handle, count);
    }

    /** One of CurveType. */
    public void setCurveType(int type) {
        nativeSetCurveType(handle, type);
    }

    public void setCurve(TimelineCurve curve) {
        mCustomizedCurve = curve;
        nativeSetCurve(handle, curve);
    }

    /** Null removes it. */
    public void setStateChangedListener(StateChangedListener listener) {
        mStartListener = listener;
        mPauseListener = listener;
        nativeSetStartListener(handle, listener);
        nativeSetPauseListener(handle, listener);
    }

    /** Implements {@link #start}. */
    public static native void nativeStartAnimator(long handle);
    /** Implements {@link #stop}. */
    public static native void nativeStopAnimator(long handle);
    public static native void nativeCancelAnimator(long handle);
    /** Implements {@link #end}. */
    public static native void nativeEndAnimator(long handle);
    /** Implements {@link #pause}. */
    public static native void nativePauseAnimator(long handle);
    /** Implements {@link #resume}. */
    public static native void nativeResumeAnimator(long handle);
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
    /** Leaves the curve type as it is. Null is refused. */
    public native void nativeSetCurve(long handle, TimelineCurve curve);

    /** For start, stop, cancel and end. */
    public native void nativeSetStartListener(long handle, StateChangedListener listener);
    /** For pause and resume. */
    public native void nativeSetPauseListener(long handle, StateChangedListener listener);
    public native void nativeSetRepeatListener(long handle, LoopedListener listener);

    static final class AnimatorCleaner {
        /** From any thread: the animator ends on the UI thread. */
        static native void nativeAnimatorRelease(long handle);
    }
}
