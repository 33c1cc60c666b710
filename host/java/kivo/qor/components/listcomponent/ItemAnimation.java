package kivo.qor.components.listcomponent;

import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * Hears what a layout pass has done to the items of a list. This one animates nothing: each item is
 * finished at once.
 */
public class ItemAnimation extends NativeObject {
    public interface ItemAnimationFinishedListener {
        /** No item is animated any more. */
        void onAnimationsEnd();
    }

    public ItemAnimationFinishedListener mItemAnimationFinishedListener;

    public ItemAnimation() {
        super(self -> ((ItemAnimation) self).nativeGetHandle(), ItemAnimationCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /** As ListComponent.nativeSetItemAnimation takes it. */
    public int getKind() {
        return 0;
    }

    public boolean isRunning() {
        return false;
    }

    /** The list may recycle the owner afterwards. */
    public void onAnimationFinished(ComponentOwner owner) {}

    public void setFinishedListener(ItemAnimationFinishedListener listener) {
        mItemAnimationFinishedListener = listener;
    }

    /** Each of the three classes makes its own kind of native object. */
    public native long nativeGetHandle();

    /** In milliseconds. They count for the animations that start afterwards. */
    public native void nativeSetAddDuration(long handle, long duration);
    public native long nativeGetAddDuration(long handle);
    public native void nativeSetRemoveDuration(long handle, long duration);
    public native long nativeGetRemoveDuration(long handle);
    public native void nativeSetMoveDuration(long handle, long duration);
    public native long nativeGetMoveDuration(long handle);
    public native void nativeSetChangeDuration(long handle, long duration);
    public native long nativeGetChangeDuration(long handle);

    static final class ItemAnimationCleaner {
        /** From any thread: the animation ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
