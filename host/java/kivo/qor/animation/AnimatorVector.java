package kivo.qor.animation;

import kivo.qor.components.Component;
import kivo.qor.components.element.VectorElement;

/**
 * Changes the shape of one path of a {@link VectorElement} that a component shows, and can turn it. If the component
 * leaves its window, the animation stops: `onStop` is called, but not `onEnd`.
 */
public class AnimatorVector extends Animator {
    // Kept alive here: the engine holds only their addresses.
    private Component target;
    private VectorElement.PathNode path;

    /** Creates an animator without a component. */
    public AnimatorVector() {
        super(nativeGetVectorAnimatorHandle());
    }

    /** Creates an animator for this component, which shows the vector element. */
    public AnimatorVector(Component target) {
        this();
        nativeSetTarget(handle, handleOf(target));  // not `setTarget`, which a subclass may override
        this.target = target;
    }

    /** Stops the animation, and takes this component. Null takes the component away. */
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
     * Sets the path, and its shapes at the start and at the end, written as in SVG. Both need the same commands with
     * the same numbers of arguments; otherwise the first shape stays.
     */
    public void setPathData(VectorElement.PathNode path, String from, String to) {
        nativeSetVectorPathData(handle, path.element().getHandle(), path.handle(),
                new String[] {from, to, ""}, new int[] {from.length(), to.length()});
        this.path = path;
        keepAlive();
    }

    /** Sets by how many degrees the path has turned at the end, around the centre of the viewport. */
    public void setRotation(float degrees) {
        nativeSetVectorRotation(handle, degrees);
        keepAlive();
    }

    /** {@return by how many degrees the path has turned at the end} */
    public float getRotation() {
        return kept(nativeGetVectorRotation(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetVectorAnimatorHandle();
    static native void nativeSetTarget(long handle, long component);
    static native void nativeResetAnimator(long handle);
    static native void nativeSetVectorPathData(long handle, long element, long path, String[] strings,
            int[] lengths);
    static native void nativeSetVectorRotation(long handle, float degrees);
    static native float nativeGetVectorRotation(long handle);
}
