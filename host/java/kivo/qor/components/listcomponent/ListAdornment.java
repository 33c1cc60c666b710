package kivo.qor.components.listcomponent;

import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.render.Canvas;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Draws behind and in front of the items of a list, for example lines between them, and keeps free space for that.
 * Add it with `ListComponent.addListAdornment`.
 *
 * <p>Coordinates count from the upper left corner of the list, in pixels. While it draws, `getLeft` and `getTop` of
 * an item say where the item is shown, even if an animation or a finger moves it. They leave out only a translation
 * that you have set yourself: add that.
 */
public abstract class ListAdornment extends NativeObject {
    /** Creates an adornment. */
    protected ListAdornment() {
        super(self -> ((ListAdornment) self).nativeGetHandle(), ListAdornmentCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /**
     * Called to find out how much free space this item needs on each side, for example for a line.
     * Set `left`, `top`, `right` and `bottom` of `deltas`, in pixels. They are 0 when the method is
     * called.
     *
     * <p>For free space below the last item, set `bottom` for it alone. In a grid, set it for all items of the last
     * row, or the others grow into the space. Call `ListComponent.invalidateListAdornments` whenever other items
     * become the last, also after `setLaneCount`.
     */
    protected void getItemDeltas(Rect deltas, Component item, ListComponent list, ListState state) {}

    /** Called to draw behind the items. */
    protected void beforeDrawCallback(Canvas canvas, ListComponent list, ListState state) {}

    /** Called to draw in front of the items. */
    protected void afterDrawCallback(Canvas canvas, ListComponent list, ListState state) {}

    // Natives. ------------------------------------------------------------------------------------

    native long nativeGetHandle();

    static final class ListAdornmentCleaner {
        /** Can be called from any thread. The adornment is destroyed on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
