package kivo.qor.components.listcomponent;

import java.util.List;
import kivo.qor.components.ListComponent;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * The rules by which an ItemTouchExpand swipes and drags items. The directions hold for all items. To keep a
 * swiped item, such as a header, call notifyItemChanged for it in onSwipeDetected: it slides back.
 */
public abstract class ItemTouchExpandCallback extends NativeObject {
    // Directions, as bits. START and END go by the list's layout direction.
    public static final int UP = 1;
    public static final int DOWN = 2;
    public static final int LEFT = 4;
    public static final int RIGHT = 8;
    public static final int START = 16;
    public static final int END = 32;

    /** What is done with the selected item. */
    public static final int STATE_SWIPE = 1;
    public static final int STATE_DRAG = 2;

    /** How an item that was let go comes to rest. */
    public static final int RECOVER_SWIPED = 2;
    public static final int RECOVER_SWIPE_BACK = 4;
    public static final int RECOVER_DRAG = 8;

    /**
     * Without swipe directions, swipes are disabled, and the list scrolls like any other in a page slider or
     * beside a drawer. To set some later, also enable swipes before the list gets these rules.
     */
    protected ItemTouchExpandCallback(int dragDirections, int swipeDirections) {
        super(self -> ((ItemTouchExpandCallback) self).nativeGetHandle(dragDirections, swipeDirections),
                ItemTouchExpandCallbackCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
        nativeSetItemViewSwipeEnabled(handle, swipeDirections != 0);
    }

    public long getNativePtr() {
        return handle;
    }

    /** Move the item to the target's place in the data, notify the provider, and return true; or return false. */
    public abstract boolean onMove(ListComponent list, ComponentOwner dragged, ComponentOwner target);

    /** Called when a swiped item has left the list. Remove it from the data. */
    public abstract void onSwipeDetected(ComponentOwner owner, int direction);

    /** Whether the dragged item may take the target's place. */
    public boolean getCanPutOnTop(ListComponent list, ComponentOwner dragged, ComponentOwner target) {
        return true;
    }

    /**
     * Returns the target whose place the dragged item takes, or null for none. `targets` has the nearest one first;
     * `x` and `y` are the dragged item's corner in the list. By default the item takes the place of the target whose
     * far edge it has passed by the most.
     */
    public ComponentOwner selectDropObjective(
            ComponentOwner dragged, List<ComponentOwner> targets, int x, int y) {
        return (ComponentOwner) CallbackHelper.find(nativeChooseDropTarget(handle, dragged, targets, x, y));
    }

    /**
     * Called when a swipe or a drag of the item begins; `state` is STATE_SWIPE or STATE_DRAG. To show a dragged item
     * on top of the others, call its `setTranslationZ` here. Nothing is called at the end of the drag: reset the
     * translation in the list's forward touch listener, when the finger lifts.
     */
    public void onSelectedItemUpdated(ComponentOwner owner, int state) {
        nativeOnSelectedChanged(handle, owner, state);
    }

    public native long nativeGetHandle(int dragDirections, int swipeDirections);

    // Directions for all items.
    public native void nativeSetDefaultSwipeDirs(long handle, int directions);
    public native int nativeGetSwipeDirs(long handle, ListComponent list, ComponentOwner owner);
    public native void nativeSetDefaultDragDirs(long handle, int directions);
    public native int nativeGetDragDirs(long handle, ListComponent list, ComponentOwner owner);

    public native void nativeSetLongPressDragEnabled(long handle, boolean enabled);
    public native boolean nativeGetLongPressDragEnabled(long handle);
    public native void nativeSetItemViewSwipeEnabled(long handle, boolean enabled);
    public native boolean nativeGetItemViewSwipeEnabled(long handle);
    /** How far around a dragged item targets are sought. */
    public native void nativeSetMarginOfBoundingBox(long handle, int pixels);
    public native int nativeGetMarginOfBoundingBox(long handle);

    /** The share of the list's size that a slow swipe has to pass. It holds for all owners. */
    public native void nativeSetSwipeThreshold(long handle, long owner, float share);
    public native float nativeGetSwipeThreshold(long handle, long owner);
    /** The share of its own size that an item is dragged before targets are sought. It holds for all owners. */
    public native void nativeSetMoveThreshold(long handle, long owner, float share);
    public native float nativeGetMoveThreshold(long handle, long owner);

    /** Does what `onSelectedItemUpdated` does by default. */
    public native void nativeOnSelectedChanged(long handle, ComponentOwner owner, int state);
    /** Returns the handle of the target that `selectDropObjective` chooses by default, or 0. */
    public native long nativeChooseDropTarget(
            long handle, ComponentOwner dragged, List<ComponentOwner> targets, int x, int y);
    /** In milliseconds: as the list's item animation moves or removes an item. */
    public native long nativeGetAnimationDuration(
            long handle, ListComponent list, int recoverType, float dx, float dy);

    static final class ItemTouchExpandCallbackCleaner {
        /** From any thread: the callback ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
