package kivo.qor.components.listcomponent;

import kivo.qor.components.ListComponent;

/**
 * Lets the user swipe the items of a list away, and drag them to other places. Pass it to
 * `ListComponent.setItemTouchExpand`.
 *
 * <p>A long press on an item picks it up, so a long-clicked listener of the item's component is not called. The
 * components in the item keep theirs.
 *
 * <p><b>In a page that scrolls.</b> The page takes upward and downward drags before a list with items to swipe, as
 * long as the page itself can scroll. To let the list scroll first:
 *
 * <pre>
 * list.setForwardTouchListener((self, event, x, y, action, mask) -&gt; {
 *     fingerInList = action != TouchEvent.UP &amp;&amp; action != TouchEvent.CANCEL;
 *     return true;  // lets the items have the touch
 * });
 * page.setCanAcceptScrollListener((self, direction, accepts) -&gt; accepts
 *         &amp;&amp; !(fingerInList &amp;&amp; list.canScroll(direction)));
 * </pre>
 *
 * <p><b>In a page slider or beside a drawer.</b> These take sideward drags before a list whose items can be swiped,
 * and before one that scrolls sideways. An item is swiped only by a drag that they can't use, such as one back on the
 * first page. To let the items have all sideward drags, refuse them in the slider's `setCanAcceptScrollListener`
 * while `fingerInList` is true. Items can always be dragged after a long press.
 */
public class ItemTouchExpand extends ListAttachment {
    /** The rules, kept alive here: the engine does not do so. */
    private final ItemTouchExpandCallback callback;

    /** Creates it with the rules for swiping and dragging. With null it does nothing. */
    public ItemTouchExpand(ItemTouchExpandCallback callback) {
        super(nativeGetHandle(callback), ItemTouchExpandCleaner::nativeRelease);
        this.callback = callback;
    }

    /**
     * Picks up this item without a long press, for example when the user touches a handle in it. The item follows the
     * finger that is down, or else the next one. The handle needs only a touch listener, also in a page that scrolls.
     * A dragged listener for the same direction would take the drag from the item.
     */
    public void startDrag(ComponentOwner owner) {
        nativeStartDrag(handle, owner);
    }

    /** Lets the finger that is down swipe this item, or else the next finger. */
    public void startSwipe(ComponentOwner owner) {
        nativeStartSwipe(handle, owner);
    }

    /** Sets the speed in pixels per second from which a swipe succeeds, however short it is; 120 by default. */
    public void setSwipeEscapeSpeed(float speed) {
        nativeSetSwipeEscapeSpeed(handle, speed);
    }

    /** {@return what `setSwipeEscapeSpeed` sets} */
    public float getSwipeEscapeSpeed() {
        return nativeGetSwipeEscapeSpeed(handle);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle(ItemTouchExpandCallback callback);
    @Override native void nativeBoundToListContainer(long handle, ListComponent list);
    native void nativeStartDrag(long handle, ComponentOwner owner);
    native void nativeStartSwipe(long handle, ComponentOwner owner);
    native void nativeSetSwipeEscapeSpeed(long handle, float speed);
    native float nativeGetSwipeEscapeSpeed(long handle);

    static final class ItemTouchExpandCleaner {
        /** Can be called from any thread. The object is unbound and destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
