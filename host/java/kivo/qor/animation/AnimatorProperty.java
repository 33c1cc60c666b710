package kivo.qor.animation;

import kivo.qor.components.Component;

/**
 * Moves, fades, scales or turns a component: `new AnimatorProperty(box).moveByX(300).alpha(0).start()`. Only the
 * properties that you set are animated.
 *
 * <p>The component has to be in a window when the animation starts. If it leaves the window, the animation stops:
 * `onStop` is called, but not `onEnd`.
 *
 * <p>The component stays where a move has brought it until a layout gives it another place, or `setTranslation` is
 * called. `getTranslationX` and `getTranslationY` do not include the move.
 */
public class AnimatorProperty extends Animator {
    private Component target; // kept alive: the engine holds only its address

    /** Creates an animator without a component, for a ComponentTransition. */
    public AnimatorProperty() {
        super(nativeGetPropertyAnimatorHandle());
    }

    /** Creates an animator for this component. */
    public AnimatorProperty(Component target) {
        this();
        nativeSetTarget(handle, handleOf(target));
        this.target = target;
    }

    /**
     * Stops the animation and undoes it: the component returns to the place that its layout and its translation give
     * it, and its alpha, scale and rotation to the values with which the last run began.
     */
    public void reset() {
        nativeResetAnimator(handle);
    }

    /**
     * Sets the x in the parent at which {@link #moveToX} begins, in pixels. By default it begins at the component's
     * place in its layout.
     */
    public AnimatorProperty moveFromX(float x) {
        nativeMoveFromX(handle, x);
        return this;
    }

    /** Like {@link #moveFromX}, but sets the y at which {@link #moveToY} begins. */
    public AnimatorProperty moveFromY(float y) {
        nativeMoveFromY(handle, y);
        return this;
    }

    /** Moves the component to this x in its parent, in pixels. */
    public AnimatorProperty moveToX(float x) {
        nativeMoveToX(handle, x);
        return this;
    }

    /** Moves the component to this y in its parent, in pixels. */
    public AnimatorProperty moveToY(float y) {
        nativeMoveToY(handle, y);
        return this;
    }

    /**
     * Moves the component by this distance in pixels, from where it is shown now. A positive one leads to the right.
     */
    public AnimatorProperty moveByX(float distance) {
        nativeMoveByX(handle, distance);
        return this;
    }

    /** Moves the component by this distance in pixels, from where it is shown now. A positive one leads down. */
    public AnimatorProperty moveByY(float distance) {
        nativeMoveByY(handle, distance);
        return this;
    }

    /** Sets the alpha at the start, from 0, invisible, to 1. By default it is the present one. */
    public AnimatorProperty alphaFrom(float alpha) {
        nativeAlphaFrom(handle, alpha);
        return this;
    }

    /** Fades the component to this alpha, from 0, invisible, to 1. */
    public AnimatorProperty alpha(float alpha) {
        nativeAlpha(handle, alpha);
        return this;
    }

    /**
     * Sets the scale at the start, for width and height; 1 is the component's own size. By default it is the present
     * one.
     */
    public AnimatorProperty scaleFrom(float scale) {
        nativeScaleXFrom(handle, scale);
        nativeScaleYFrom(handle, scale);
        return this;
    }

    /** Scales the component to this factor, in width and height; 1 is its own size. */
    public AnimatorProperty scale(float scale) {
        nativeScaleX(handle, scale);
        nativeScaleY(handle, scale);
        return this;
    }

    /** Turns the component clockwise to this angle in degrees. */
    public AnimatorProperty rotate(float degrees) {
        nativeRotation(handle, degrees);
        return this;
    }

    /** Turns the component clockwise by this angle in degrees. */
    public AnimatorProperty rotateBy(float degrees) {
        nativeRotationBy(handle, degrees);
        return this;
    }

    /** Creates the native animator. */
    public static native long nativeGetPropertyAnimatorHandle();
    /** Does the same as {@link #nativeResetAnimator}, and then sets the component. */
    public static native void nativeSetTarget(long handle, long component);
    /** Implements {@link #reset}. */
    public static native void nativeResetAnimator(long handle);

    // A property has either an end value or a change ("By"): the later call replaces the earlier one.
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
    /** Changes the alpha by this value. */
    public static native void nativeAlphaBy(long handle, float value);
    /** Sets the horizontal scale at the start. */
    public static native void nativeScaleXFrom(long handle, float value);
    /** Sets the horizontal scale at the end. */
    public static native void nativeScaleX(long handle, float value);
    /** Changes the horizontal scale by this value. */
    public static native void nativeScaleXBy(long handle, float value);
    /** Sets the vertical scale at the start. */
    public static native void nativeScaleYFrom(long handle, float value);
    /** Sets the vertical scale at the end. */
    public static native void nativeScaleY(long handle, float value);
    /** Changes the vertical scale by this value. */
    public static native void nativeScaleYBy(long handle, float value);
    /** Implements {@link #rotate}. */
    public static native void nativeRotation(long handle, float value);
    /** Implements {@link #rotateBy}. */
    public static native void nativeRotationBy(long handle, float value);
}
