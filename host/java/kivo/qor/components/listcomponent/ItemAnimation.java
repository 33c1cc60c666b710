package kivo.qor.components.listcomponent;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * The base of what `ListComponent.setItemAnimation` takes. By itself it animates nothing. For a ready animation take
 * {@link DefaultItemAnimation}.
 */
public class ItemAnimation extends NativeObject {
    /** The listener, which the engine reads from here. */
    private ItemAnimationFinishedListener mItemAnimationFinishedListener;

    /** Creates an item animation. */
    public ItemAnimation() {
        super(self -> ((ItemAnimation) self).nativeGetHandle(), ItemAnimationCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /**
     * Returns the kind of the native animation, for `ListComponent.setItemAnimation`: 0 for this class, 1 for
     * {@link BaseItemAnimation}, and 2 for {@link DefaultItemAnimation}.
     */
    public int getKind() {
        return 0;
    }

    /** {@return whether an item is being animated} */
    public boolean isRunning() {
        return false;
    }

    /** Called when the animation of this item has ended. The list may use its component for another item afterwards. */
    public void onAnimationFinished(ComponentOwner owner) {}

    /** Sets a listener that is called when no item is animated any more. Null removes it. */
    public void setFinishedListener(ItemAnimationFinishedListener listener) {
        mItemAnimationFinishedListener = listener;
    }

    /**
     * Sets how long an item takes to appear, in milliseconds; 120 by default. Animations that run already keep their
     * duration.
     */
    public void setAddDuration(long duration) {
        nativeSetAddDuration(handle, duration);
    }

    /** {@return what `setAddDuration` sets} */
    public long getAddDuration() {
        return nativeGetAddDuration(handle);
    }

    /** Sets how long an item takes to disappear, in milliseconds; 120 by default. */
    public void setRemoveDuration(long duration) {
        nativeSetRemoveDuration(handle, duration);
    }

    /** {@return what `setRemoveDuration` sets} */
    public long getRemoveDuration() {
        return nativeGetRemoveDuration(handle);
    }

    /** Sets how long an item takes to move to another place, in milliseconds; 250 by default. */
    public void setMoveDuration(long duration) {
        nativeSetMoveDuration(handle, duration);
    }

    /** {@return what `setMoveDuration` sets} */
    public long getMoveDuration() {
        return nativeGetMoveDuration(handle);
    }

    /** Sets how long a changed item takes to cross-fade, in milliseconds; 250 by default. */
    public void setChangeDuration(long duration) {
        nativeSetChangeDuration(handle, duration);
    }

    /** {@return what `setChangeDuration` sets} */
    public long getChangeDuration() {
        return nativeGetChangeDuration(handle);
    }

    /** A listener for the end of all animations. */
    public interface ItemAnimationFinishedListener {
        /** Called when no item is animated any more. */
        void onAnimationsEnd();
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();
    native void nativeSetAddDuration(long handle, long duration);
    native long nativeGetAddDuration(long handle);
    native void nativeSetRemoveDuration(long handle, long duration);
    native long nativeGetRemoveDuration(long handle);
    native void nativeSetMoveDuration(long handle, long duration);
    native long nativeGetMoveDuration(long handle);
    native void nativeSetChangeDuration(long handle, long duration);
    native long nativeGetChangeDuration(long handle);

    static final class ItemAnimationCleaner {
        /** Can be called from any thread. The animation is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
