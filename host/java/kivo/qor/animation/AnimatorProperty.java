package kivo.qor.animation;

import kivo.qor.components.Component;

/**
 * Moves, fades, scales and turns its target, which must be in a window when it starts. When the target
 * leaves that, the animator stops before its end: a listener hears onStop and no onEnd.
 *
 * <p>A move is no translation. It lasts until a layout gives the target another place, or a
 * translation is set.
 */
public class AnimatorProperty extends Animator {
    private Component mTarget; // kept alive: the engine holds only its address

    /** Without a target, as a ComponentTransition takes it. */
    public AnimatorProperty() {
        super(nativeGetPropertyAnimatorHandle());
    }

    public AnimatorProperty(Component target) {
        this();
        nativeSetTarget(handle, handleOf(target));
        mTarget = target;
    }

    /**
     * Stops, and puts the target back where its layout and its translation have it. Alpha, scale and
     * rotation, as far as they are animated, get the values that the last run began with.
     */
    public void reset() {
        nativeResetAnimator(handle);
    }

    /** Pixels in the parent. It starts at the target's frame. */
    public AnimatorProperty moveFromX(float x) {
        nativeMoveFromX(handle, x);
        return this;
    }

    public AnimatorProperty moveFromY(float y) {
        nativeMoveFromY(handle, y);
        return this;
    }

    public AnimatorProperty moveToX(float x) {
        nativeMoveToX(handle, x);
        return this;
    }

    public AnimatorProperty moveToY(float y) {
        nativeMoveToY(handle, y);
        return this;
    }

    /** Pixels. It starts where the target is shown. */
    public AnimatorProperty moveByX(float distance) {
        nativeMoveByX(handle, distance);
        return this;
    }

    public AnimatorProperty moveByY(float distance) {
        nativeMoveByY(handle, distance);
        return this;
    }

    public AnimatorProperty alphaFrom(float alpha) {
        nativeAlphaFrom(handle, alpha);
        return this;
    }

    public AnimatorProperty alpha(float alpha) {
        nativeAlpha(handle, alpha);
        return this;
    }

    /** Sets the start of both axes. */
    public AnimatorProperty scaleFrom(float scale) {
        nativeScaleXFrom(handle, scale);
        nativeScaleYFrom(handle, scale);
        return this;
    }

    public AnimatorProperty scale(float scale) {
        nativeScaleX(handle, scale);
        nativeScaleY(handle, scale);
        return this;
    }

    public AnimatorProperty rotate(float degrees) {
        nativeRotation(handle, degrees);
        return this;
    }

    public AnimatorProperty rotateBy(float degrees) {
        nativeRotationBy(handle, degrees);
        return this;
    }

    public static native long nativeGetPropertyAnimatorHandle();
    /** Resets the old target first. */
    public static native void nativeSetTarget(long handle, long component);
    /** Implements {@link #reset}. */
    public static native void nativeResetAnimator(long handle);

    // A property's end value and its change ("By") replace each other.
    /** Implements {@link #moveFromX}. */
    public static native void nativeMoveFromX(long handle, float value);
    /** Implements {@link #moveToX}. */
    public static native void nativeMoveToX(long handle, float value);
    /** Implements {@link #moveByX}. */
    public static native void nativeMoveByX(long handle, float value);
    /** Implements {@link #moveFromY}. */
    public static native void nativeMoveFromY(long handle, float value);
    /** Implements {@link #moveToY}. */
    public static native void nativeMoveToY(long handle, float value);
    /** Implements {@link #moveByY}. */
    public static native void nativeMoveByY(long handle, float value);
    /** Implements {@link #alphaFrom}. */
    public static native void nativeAlphaFrom(long handle, float value);
    /** Implements {@link #alpha}. */
    public static native void nativeAlpha(long handle, float value);
    public static native void nativeAlphaBy(long handle, float value);
    public static native void nativeScaleXFrom(long handle, float value);
    public static native void nativeScaleX(long handle, float value);
    public static native void nativeScaleXBy(long handle, float value);
    public static native void nativeScaleYFrom(long handle, float value);
    public static native void nativeScaleY(long handle, float value);
    public static native void nativeScaleYBy(long handle, float value);
    /** Implements {@link #rotate}. */
    public static native void nativeRotation(long handle, float value);
    /** Implements {@link #rotateBy}. */
    public static native void nativeRotationBy(long handle, float value);
}
