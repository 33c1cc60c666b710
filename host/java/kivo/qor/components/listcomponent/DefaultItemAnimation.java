package kivo.qor.components.listcomponent;

/**
 * The usual item animation: first removed rows fade out, then the others move to their places while changed ones
 * cross-fade, then added rows fade in. Pass it to `ListComponent.setItemAnimation`. A changed row gets another
 * component, unless its change has a payload or the user is touching or editing the row.
 */
public class DefaultItemAnimation extends BaseItemAnimation {
    @Override
    public int getKind() {
        return 2;
    }

    /** {@return whether a row is being animated, or is about to be} */
    @Override
    public boolean isRunning() {
        return nativeIsRunning(handle);
    }

    @Override
    public native long nativeGetHandle();

    /** Returns whether an animation is waiting or runs, also if a subclass overrides `isRunning`. */
    public native boolean nativeIsRunning(long handle);
    /** Ends the animation of this row at once. The row then looks as it does after the animation. */
    public native void nativeEndAnimation(long handle, ComponentOwner owner);
    /** Ends all animations at once. */
    public native void nativeEndAnimations(long handle);
}
