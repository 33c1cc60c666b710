package kivo.qor.transition;

import kivo.qor.animation.Animator.TimelineCurve;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Animates a switch of a TransitionScheduler, and is the base of the effects. This class only moves
 * the components. Each one with an id of its own moves by itself, and what has none goes along with it:
 * a scene that is to move as a whole has an id at its root alone. Two with the same transition symbol
 * are one shared element. It belongs to the UI thread. Handle 0 changes nothing.
 */
public class Transition extends NativeObject {
    // Where the new components come from. The old ones leave on the opposite side.
    public static final int FROM_LEFT = 0;
    public static final int FROM_RIGHT = 1;
    public static final int FROM_TOP = 2;
    public static final int FROM_BOTTOM = 3;

    public TimelineCurve mCustomizedCurve;

    public Transition() {
        this(nativeGetTransitionHandle());
    }

    protected Transition(long handle) {
        super(handle, TransitionCleaner::nativeTransitionRelease);
        CallbackHelper.add(handle, this);
    }

    /** Milliseconds, 500 at first. */
    public void setDuration(long duration) {
        nativeSetTransitionDurationLong(handle, duration);
    }

    /** One of Animator.CurveType. */
    public void setCurveType(int type) {
        nativeSetCurveType(handle, type);
    }

    public static native long nativeGetTransitionHandle();
    public static native void nativeSetTransitionDuration(long handle, float duration);
    /** Implements {@link #setDuration}. */
    public static native void nativeSetTransitionDurationLong(long handle, long duration);
    // A curve type and a curve replace each other. -1 and null are refused.
    /** Implements {@link #setCurveType}. */
    public static native void nativeSetCurveType(long handle, int curveType);
    public native void nativeSetCurve(long handle, TimelineCurve curve);

    static final class TransitionCleaner {
        /** From any thread: the transition ends on the UI thread. */
        static native void nativeTransitionRelease(long handle);
    }
}
