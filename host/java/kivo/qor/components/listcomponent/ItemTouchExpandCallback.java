package kivo.qor.components.listcomponent;

import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;

/**
 * The rules by which an ItemTouchExpand swipes and drags items, and what happens to your data then. The directions
 * are the same for all items. To keep an item that was swiped, such as a heading, call `notifyItemChanged` for it in
 * `onSwipeDetected`: it slides back.
 */
public abstract class ItemTouchExpandCallback extends NativeObject {
    /** Upwards. Directions can be joined with `|`. */
    public static final int UP = 1;
    /** Downwards. */
    public static final int DOWN = 2;
    /** To the left. */
    public static final int LEFT = 4;
    /** To the right. */
    public static final int RIGHT = 8;
    /** Towards the side where lines begin: to the left, or in a right-to-left layout to the right. */
    public static final int START = 16;
    /** Towards the side where lines end: to the right, or in a right-to-left layout to the left. */
    public static final int END = 32;

    /** The item is being swiped. */
    public static final int STATE_SWIPE = 1;
    /** The item is being dragged. */
    public static final int STATE_DRAG = 2;

    /** The item leaves the list after a swipe. */
    public static final int RECOVER_SWIPED = 2;
    /** The item returns to its place after a swipe that was too short. */
    public static final int RECOVER_SWIPE_BACK = 4;
    /** The item moves to its place after a drag. */
    public static final int RECOVER_DRAG = 8;

    /**
     * Creates rules with the directions in which items can be dragged and swiped, for example `UP | DOWN` and `START
     * | END`; 0 for none.
     *
     * <p>A list with items to swipe shares drags in its own way with a page, a page slider or a drawer around it: see
     * {@link ItemTouchExpand}. The list prepares for swipes when it gets the ItemTouchExpand, and only if swipes are
     * enabled by then. To set the swipe directions later with `setSwipeDirections`, first call `setSwipeEnabled(true)`,
     * and then give the ItemTouchExpand to the list.
     */
    protected ItemTouchExpandCallback(int dragDirections, int swipeDirections) {
        super(self -> ((ItemTouchExpandCallback) self).nativeGetHandle(dragDirections, swipeDirections),
                ItemTouchExpandCallbackCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
        nativeSetItemViewSwipeEnabled(handle, swipeDirections != 0);
    }

    /** Sets the directions in which all items can be dragged. */
    public void setDragDirections(int directions) {
        nativeSetDefaultDragDirs(handle, directions);
    }

    /** Sets whether a long press picks up an item; true by default. With false, call `ItemTouchExpand.startDrag`. */
    public void setLongPressDragEnabled(boolean enabled) {
        nativeSetLongPressDragEnabled(handle, enabled);
    }

    /** {@return whether a long press picks up an item} */
    public boolean isLongPressDragEnabled() {
        return nativeGetLongPressDragEnabled(handle);
    }

    /** Sets whether items can be swiped. By default they can if the constructor got swipe directions. */
    public void setSwipeEnabled(boolean enabled) {
        nativeSetItemViewSwipeEnabled(handle, enabled);
    }

    /** {@return whether items can be swiped} */
    public boolean isSwipeEnabled() {
        return nativeGetItemViewSwipeEnabled(handle);
    }

    /** Sets the directions in which all items can be swiped. Swipes have to be enabled: see the constructor. */
    public void setSwipeDirections(int directions) {
        nativeSetDefaultSwipeDirs(handle, directions);
    }

    /** Sets which part of the list's width, or height, a slow swipe has to pass to succeed; 0.5 by default. */
    public void setSwipeThreshold(float share) {
        ComponentOwner anyItem = new ComponentOwner(new Component());  // the native wants one, but sets it for all
        nativeSetSwipeThreshold(handle, anyItem.getHandle(), share);
        keepAlive(anyItem);
    }

    /** Sets which part of its own size an item has to be dragged before it takes another place; 0.5 by default. */
    public void setMoveThreshold(float share) {
        ComponentOwner anyItem = new ComponentOwner(new Component());  // the native wants one, but sets it for all
        nativeSetMoveThreshold(handle, anyItem.getHandle(), share);
        keepAlive(anyItem);
    }

    /** Sets how far around a dragged item other items count as touched, in pixels; 0 by default. */
    public void setBoundingBoxMargin(int pixels) {
        nativeSetMarginOfBoundingBox(handle, pixels);
    }

    /** {@return what `setBoundingBoxMargin` sets} */
    public int getBoundingBoxMargin() {
        return nativeGetMarginOfBoundingBox(handle);
    }

    /**
     * Returns how long an item takes to come to rest, in milliseconds: as long as the list's item animation takes to
     * move an item or to remove it. `recoverType` is one of the RECOVER constants.
     */
    public final long getAnimationDuration(ListComponent list, int recoverType) {
        return nativeGetAnimationDuration(handle, list, recoverType, /*dx=*/0, /*dy=*/0);
    }

    /** Returns the address of the callback in the engine, which calls this method. */
    public long getNativePtr() {
        return handle;
    }

    /**
     * Called when the dragged item is to take the place of `target`. Move it in your data, call `notifyItemMoved`,
     * and return true. Return false to leave it where it is.
     */
    public abstract boolean onMove(ListComponent list, ComponentOwner dragged, ComponentOwner target);

    /**
     * Called when an item was swiped out of the list, in one of the directions. Remove it from your data and call
     * `notifyItemRemoved`. If it is to appear at another place of the list, then insert it there and call
     * `notifyItemInserted`. Do not call `notifyItemMoved` instead: the item would stay out of sight.
     */
    public abstract void onSwipeDetected(ComponentOwner owner, int direction);

    /** {@return whether the dragged item may take the place of `target`; by default always true} */
    public boolean getCanPutOnTop(ListComponent list, ComponentOwner dragged, ComponentOwner target) {
        return true;
    }

    /**
     * Returns the item whose place the dragged one takes, or null for none. `targets` are the items that the dragged
     * one touches, the nearest first. Its upper left corner is at `x` and `y` in the list, in pixels.
     *
     * <p>By default it takes the place of the item whose far edge it has passed by the most. In a grid, it can cover a
     * place without passing that edge: there, override this method and return the first of `targets`.
     */
    public ComponentOwner selectDropObjective(
            ComponentOwner dragged, List<ComponentOwner> targets, int x, int y) {
        return (ComponentOwner) CallbackHelper.find(nativeChooseDropTarget(handle, dragged, targets, x, y));
    }

    /**
     * Called when a swipe or a drag of an item begins; `state` is STATE_SWIPE or STATE_DRAG. To show a dragged item
     * on top of the others, call its `setTranslationZ` here. Nothing is called at the end of the drag: reset the
     * translation in the list's forward touch listener, when the finger is lifted. If the list splits touches, a
     * second finger may drag another item by then: reset both. An override need not call this method.
     */
    public void onSelectedItemUpdated(ComponentOwner owner, int state) {
        nativeOnSelectedChanged(handle, owner, state);
    }

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle(int dragDirections, int swipeDirections);
    native void nativeSetDefaultSwipeDirs(long handle, int directions);
    native int nativeGetSwipeDirs(long handle, ListComponent list, ComponentOwner owner);
    native void nativeSetDefaultDragDirs(long handle, int directions);
    native int nativeGetDragDirs(long handle, ListComponent list, ComponentOwner owner);
    native void nativeSetLongPressDragEnabled(long handle, boolean enabled);
    native boolean nativeGetLongPressDragEnabled(long handle);
    native void nativeSetItemViewSwipeEnabled(long handle, boolean enabled);
    native boolean nativeGetItemViewSwipeEnabled(long handle);
    native void nativeSetMarginOfBoundingBox(long handle, int pixels);
    native int nativeGetMarginOfBoundingBox(long handle);
    native void nativeSetSwipeThreshold(long handle, long owner, float share);
    native float nativeGetSwipeThreshold(long handle, long owner);
    native void nativeSetMoveThreshold(long handle, long owner, float share);
    native float nativeGetMoveThreshold(long handle, long owner);
    native void nativeOnSelectedChanged(long handle, ComponentOwner owner, int state);
    native long nativeChooseDropTarget(long handle, ComponentOwner dragged, List<ComponentOwner> targets,
            int x, int y);
    native long nativeGetAnimationDuration(long handle, ListComponent list, int recoverType, float dx,
            float dy);

    static final class ItemTouchExpandCallbackCleaner {
        /** Can be called from any thread. The callback is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
