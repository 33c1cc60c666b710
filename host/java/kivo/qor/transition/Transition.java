package kivo.qor.transition;

import kivo.qor.animation.Animator.TimelineCurve;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Decides how one page replaces another in a {@link TransitionScheduler}. In this class, the new page comes from the
 * left. The subclasses have other sides and effects. Use transitions on the UI thread. To animate the children of a
 * container as they come and go, take a {@link kivo.qor.components.ComponentTransition}.
 *
 * <p>Give the root of each page an id of its own with `setId`. The page then moves as a whole, except for components in
 * it that have ids too: each of these moves separately. Two components with the same transition symbol, one on each
 * page, count as one: it flies from its old place to the new one.
 */
public class Transition extends NativeObject {
    /** The new page comes from the left, and the old one leaves to the right. */
    public static final int FROM_LEFT = 0;
    /** The new page comes from the right, and the old one leaves to the left. */
    public static final int FROM_RIGHT = 1;
    /** The new page comes from the top, and the old one leaves at the bottom. */
    public static final int FROM_TOP = 2;
    /** The new page comes from the bottom, and the old one leaves at the top. */
    public static final int FROM_BOTTOM = 3;

    /** The curve of your own, which the engine reads from here. */
    private TimelineCurve mCustomizedCurve;

    /** Creates a transition from the left. */
    public Transition() {
        this(nativeGetTransitionHandle());
    }

    Transition(long handle) {
        super(handle, TransitionCleaner::nativeTransitionRelease);
        CallbackHelper.add(handle, this);
    }

    /** Sets how long the change takes, in milliseconds; 500 by default. */
    public void setDuration(long duration) {
        nativeSetTransitionDurationLong(handle, duration);
        keepAlive();
    }

    /**
     * Sets how the speed changes: one of the constants of {@link kivo.qor.animation.Animator.CurveType}, by default
     * LINEAR.
     */
    public void setCurveType(int type) {
        nativeSetCurveType(handle, type);
        keepAlive();
    }

    /** Sets a curve of your own in place of a curve type. Null is not allowed: use `setCurveType(LINEAR)`. */
    public void setCurve(TimelineCurve curve) {
        mCustomizedCurve = curve;
        nativeSetCurve(handle, curve);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTransitionHandle();
    static native void nativeSetTransitionDuration(long handle, float duration);
    static native void nativeSetTransitionDurationLong(long handle, long duration);
    static native void nativeSetCurveType(long handle, int curveType);
    native void nativeSetCurve(long handle, TimelineCurve curve);

    static final class TransitionCleaner {
        /** Can be called on any thread. The transition is destroyed on the UI thread. */
        static native void nativeTransitionRelease(long handle);
    }
}
