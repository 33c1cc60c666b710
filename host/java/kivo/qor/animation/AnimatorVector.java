package kivo.qor.animation;

import kivo.qor.components.Component;
import kivo.qor.components.element.VectorElement;

/**
 * Morphs and turns one path of a vector element that its target shows. When the target leaves its
 * window, the animator stops before its end: a listener hears onStop and no onEnd.
 */
public class AnimatorVector extends Animator {
    // Kept alive here: the engine holds only their addresses.
    private Component mTarget;
    private VectorElement.PathNode mPath;

    public AnimatorVector() {
        super(nativeGetVectorAnimatorHandle());
    }

    public AnimatorVector(Component target) {
        this();
        nativeSetTarget(handle, handleOf(target));
        mTarget = target;
    }

    /** `from` and `to` need the same commands with the same numbers of arguments. */
    public void setPathData(VectorElement.PathNode path, String from, String to) {
        nativeSetVectorPathData(handle, path.element().getHandle(), path.handle(),
                new String[] {from, to, ""}, new int[] {from.length(), to.length()});
        mPath = path;
    }

    /** The turn about the centre of the viewport that is reached at the end. */
    public void setRotation(float degrees) {
        nativeSetVectorRotation(handle, degrees);
    }

    public static native long nativeGetVectorAnimatorHandle();
    public static native void nativeSetTarget(long handle, long component);
    public static native void nativeResetAnimator(long handle);
    /** Start shape, end shape and the path's name; and how many characters of each shape count. */
    public static native void nativeSetVectorPathData(
            long handle, long element, long path, String[] strings, int[] lengths);
    /** Implements {@link #setRotation}. */
    public static native void nativeSetVectorRotation(long handle, float degrees);
    /** {@return what {@link #nativeSetVectorRotation} sets} */
    public static native float nativeGetVectorRotation(long handle);
}
