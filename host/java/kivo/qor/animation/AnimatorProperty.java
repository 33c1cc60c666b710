package kivo.qor.animation;

import kivo.qor.components.Component;

/**
 * Moves, fades, scales or turns a component: `new AnimatorProperty(box).moveByX(300).alpha(0).start()`. Only the
 * properties that you set are animated. Each has either an end value or a change, as by `alpha` or `alphaBy`: the later
 * call replaces the earlier one.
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
        nativeSetTarget(handle, handleOf(target));  // not `setTarget`, which a subclass may override
        this.target = target;
    }

    /** Does the same as `reset`, and then takes this component. Null takes the component away. */
    public void setTarget(Component target) {
        nativeSetTarget(handle, handleOf(target));
        this.target = target;
        keepAlive();
    }

    /** {@return the component that is animated, or null} */
    public Component getTarget() {
        return target;
    }

    /**
     * Stops the animation and undoes it: the component returns to the place that its layout and its translation give
     * it, and its alpha, scale and rotation to the values with which the last run began.
     */
    public void reset() {
        nativeResetAnimator(handle);
        keepAlive();
    }

    /**
     * Sets the x in the parent at which {@link #moveToX} begins, in pixels. By default it begins at the component's
     * place in its layout.
     */
    public AnimatorProperty moveFromX(float x) {
        nativeMoveFromX(handle, x);
        return kept(this);
    }

    /** Like {@link #moveFromX}, but sets the y at which {@link #moveToY} begins. */
    public AnimatorProperty moveFromY(float y) {
        nativeMoveFromY(handle, y);
        return kept(this);
    }

    /** Moves the component to this x in its parent, in pixels. */
    public AnimatorProperty moveToX(float x) {
        nativeMoveToX(handle, x);
        return kept(this);
    }

    /** Moves the component to this y in its parent, in pixels. */
    public AnimatorProperty moveToY(float y) {
        nativeMoveToY(handle, y);
        return kept(this);
    }

    /**
     * Moves the component by this distance in pixels, from where it is shown now. A positive one leads to the right.
     */
    public AnimatorProperty moveByX(float distance) {
        nativeMoveByX(handle, distance);
        return kept(this);
    }

    /** Moves the component by this distance in pixels, from where it is shown now. A positive one leads down. */
    public AnimatorProperty moveByY(float distance) {
        nativeMoveByY(handle, distance);
        return kept(this);
    }

    /** Sets the alpha at the start, from 0, invisible, to 1. By default it is the present one. */
    public AnimatorProperty alphaFrom(float alpha) {
        nativeAlphaFrom(handle, alpha);
        return kept(this);
    }

    /** Fades the component to this alpha, from 0, invisible, to 1. */
    public AnimatorProperty alpha(float alpha) {
        nativeAlpha(handle, alpha);
        return kept(this);
    }

    /** Changes the alpha by this value. */
    public AnimatorProperty alphaBy(float change) {
        nativeAlphaBy(handle, change);
        return kept(this);
    }

    /**
     * Sets the scale at the start, for width and height; 1 is the component's own size. By default it is the present
     * one.
     */
    public AnimatorProperty scaleFrom(float scale) {
        nativeScaleXFrom(handle, scale);
        nativeScaleYFrom(handle, scale);
        return kept(this);
    }

    /** Sets the scales at the start, one for the width and one for the height. */
    public AnimatorProperty scaleFrom(float sx, float sy) {
        nativeScaleXFrom(handle, sx);
        nativeScaleYFrom(handle, sy);
        return kept(this);
    }

    /** Scales the component to this factor, in width and height; 1 is its own size. */
    public AnimatorProperty scale(float scale) {
        nativeScaleX(handle, scale);
        nativeScaleY(handle, scale);
        return kept(this);
    }

    /** Scales the component to these factors, one for the width and one for the height. */
    public AnimatorProperty scale(float sx, float sy) {
        nativeScaleX(handle, sx);
        nativeScaleY(handle, sy);
        return kept(this);
    }

    /** Changes the scales by these values, one for the width and one for the height. */
    public AnimatorProperty scaleBy(float sx, float sy) {
        nativeScaleXBy(handle, sx);
        nativeScaleYBy(handle, sy);
        return kept(this);
    }

    /** Turns the component clockwise to this angle in degrees. */
    public AnimatorProperty rotate(float degrees) {
        nativeRotation(handle, degrees);
        return kept(this);
    }

    /** Turns the component clockwise by this angle in degrees. */
    public AnimatorProperty rotateBy(float degrees) {
        nativeRotationBy(handle, degrees);
        return kept(this);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetPropertyAnimatorHandle();
    static native void nativeSetTarget(long handle, long component);
    static native void nativeResetAnimator(long handle);
    static native void nativeMoveFromX(long handle, float value);
    static native void nativeMoveToX(long handle, float value);
    static native void nativeMoveByX(long handle, float value);
    static native void nativeMoveFromY(long handle, float value);
    static native void nativeMoveToY(long handle, float value);
    static native void nativeMoveByY(long handle, float value);
    static native void nativeAlphaFrom(long handle, float value);
    static native void nativeAlpha(long handle, float value);
    static native void nativeAlphaBy(long handle, float value);
    static native void nativeScaleXFrom(long handle, float value);
    static native void nativeScaleX(long handle, float value);
    static native void nativeScaleXBy(long handle, float value);
    static native void nativeScaleYFrom(long handle, float value);
    static native void nativeScaleY(long handle, float value);
    static native void nativeScaleYBy(long handle, float value);
    static native void nativeRotation(long handle, float value);
    static native void nativeRotationBy(long handle, float value);
}
