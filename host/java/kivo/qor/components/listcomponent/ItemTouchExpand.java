package kivo.qor.components.listcomponent;

import kivo.qor.components.ListComponent;

/**
 * Lets the user swipe items away and drag them elsewhere: see ListComponent.setItemTouchExpand. It takes the
 * long presses of the items; the components in them keep theirs.
 *
 * <p>In a page slider or beside a drawer, these take drags to the side before a list whose callback has swipe
 * directions: no item is swiped to the side there, and a row of cards does not scroll. Items can still be
 * dragged after a long press.
 */
public class ItemTouchExpand extends ListAttachment {
    private final ItemTouchExpandCallback callback;

    /** Without a callback it does nothing. */
    public ItemTouchExpand(ItemTouchExpandCallback callback) {
        super(nativeGetHandle(callback), ItemTouchExpandCleaner::nativeRelease);
        this.callback = callback;
    }

    /** The item follows the finger that is down, or else the next one. */
    public void startDrag(ComponentOwner owner) {
        nativeStartDrag(handle, owner);
    }

    public void startSwipe(ComponentOwner owner) {
        nativeStartSwipe(handle, owner);
    }

    /** 0 without a callback. */
    public static native long nativeGetHandle(ItemTouchExpandCallback callback);

    /** Null unbinds. */
    @Override
    public native void nativeBoundToListContainer(long handle, ListComponent list);
    public native void nativeStartDrag(long handle, ComponentOwner owner);
    public native void nativeStartSwipe(long handle, ComponentOwner owner);
    /** Pixels per second. A swipe that ends so fast succeeds, however short it is. */
    public native void nativeSetSwipeEscapeSpeed(long handle, float speed);
    public native float nativeGetSwipeEscapeSpeed(long handle);

    static final class ItemTouchExpandCleaner {
        /** From any thread: it is unbound and ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
