package kivo.qor.components.listcomponent;

/**
 * Tells removals, additions, moves and changes apart. This one starts none of them, and finishes
 * each at once.
 */
public class BaseItemAnimation extends ItemAnimation {
    @Override
    public int getKind() {
        return 1;
    }

    public void onRemoveStarting(ComponentOwner owner) {}
    public void onRemoveFinished(ComponentOwner owner) {}
    public void onAddStarting(ComponentOwner owner) {}
    public void onAddFinished(ComponentOwner owner) {}
    public void onMoveStarting(ComponentOwner owner) {}
    public void onMoveFinished(ComponentOwner owner) {}
    /** `oldItem` tells the two owners of a change apart. */
    public void onChangeStarting(ComponentOwner owner, boolean oldItem) {}
    public void onChangeFinished(ComponentOwner owner, boolean oldItem) {}

    @Override
    public native long nativeGetHandle();

    /**
     * Without them a changed item is bound again in its owner. A DefaultItemAnimation does that
     * for a change with a payload, and for no other, whatever is set here.
     */
    public native void nativeSetSupportsChangeAnimations(long handle, boolean supports);
    public native boolean nativeGetSupportsChangeAnimations(long handle);
}
