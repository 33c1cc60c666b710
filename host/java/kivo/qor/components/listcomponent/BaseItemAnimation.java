package kivo.qor.components.listcomponent;

/**
 * The base of an item animation of your own, with methods for the start and the end of each addition, removal, move
 * and change. By itself it animates nothing: the methods that end in Finished are called at once. For a ready
 * animation take {@link DefaultItemAnimation}.
 */
public class BaseItemAnimation extends ItemAnimation {
    @Override
    public int getKind() {
        return 1;  // the number of this class, see ItemAnimation
    }

    /** Called when an item begins to disappear. */
    public void onRemoveStarting(ComponentOwner owner) {}
    /** Called when an item has disappeared. */
    public void onRemoveFinished(ComponentOwner owner) {}
    /** Called when an item begins to appear. */
    public void onAddStarting(ComponentOwner owner) {}
    /** Called when an item has appeared. */
    public void onAddFinished(ComponentOwner owner) {}
    /** Called when an item begins to move to another place. */
    public void onMoveStarting(ComponentOwner owner) {}
    /** Called when an item has reached its new place. */
    public void onMoveFinished(ComponentOwner owner) {}
    /** Called when a changed item begins its animation. `oldItem` is true for the component with the old content. */
    public void onChangeStarting(ComponentOwner owner, boolean oldItem) {}
    /**
     * Called when the animation of a changed item has ended. `oldItem` is true for the component with the old
     * content.
     */
    public void onChangeFinished(ComponentOwner owner, boolean oldItem) {}

    /**
     * Sets whether changed items are animated, which needs a second component for each; true by default. With false,
     * the component of a changed item is filled again. A DefaultItemAnimation ignores this setting.
     */
    public void setChangeAnimationsEnabled(boolean enabled) {
        nativeSetSupportsChangeAnimations(handle, enabled);
    }

    /** {@return whether changed items are animated} */
    public boolean isChangeAnimationsEnabled() {
        return nativeGetSupportsChangeAnimations(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    @Override native long nativeGetHandle();
    native void nativeSetSupportsChangeAnimations(long handle, boolean supports);
    native boolean nativeGetSupportsChangeAnimations(long handle);
}
