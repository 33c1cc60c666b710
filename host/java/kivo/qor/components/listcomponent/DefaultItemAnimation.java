package kivo.qor.components.listcomponent;

/**
 * The usual item animation: first removed items fade out, then the others move to their places while changed ones
 * cross-fade, then added items fade in. Pass it to `ListComponent.setItemAnimation`. A changed item gets another
 * component, unless its change has a payload or the user is touching or editing the item.
 *
 * <p>Each change begins the moves anew. If items come and go several times a second, as in a log, do without it: the
 * items would not arrive at their places, but lie on each other.
 */
public class DefaultItemAnimation extends BaseItemAnimation {
    @Override
    public int getKind() {
        return 2;  // see `ItemAnimation.getKind`
    }

    /** {@return whether an item is being animated, or is about to be} */
    @Override
    public boolean isRunning() {
        return nativeIsRunning(handle);
    }

    /** Ends the animation of this item at once. The item then looks as it does after the animation. */
    public void endAnimation(ComponentOwner owner) {
        nativeEndAnimation(handle, owner);
    }

    /** Ends all animations at once. */
    public void endAnimations() {
        nativeEndAnimations(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    @Override native long nativeGetHandle();
    native boolean nativeIsRunning(long handle);
    native void nativeEndAnimation(long handle, ComponentOwner owner);
    native void nativeEndAnimations(long handle);
}
