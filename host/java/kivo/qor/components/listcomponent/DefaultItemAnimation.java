package kivo.qor.components.listcomponent;

/** Removed items fade out; moved ones slide while changed ones cross-fade; added ones fade in. */
public class DefaultItemAnimation extends BaseItemAnimation {
    @Override
    public int getKind() {
        return 2;
    }

    @Override
    public boolean isRunning() {
        return nativeIsRunning(handle);
    }

    @Override
    public native long nativeGetHandle();

    /** Whether an animation is queued or runs, whatever isRunning says. */
    public native boolean nativeIsRunning(long handle);
    public native void nativeEndAnimation(long handle, ComponentOwner owner);
    public native void nativeEndAnimations(long handle);
}
