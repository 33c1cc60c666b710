package kivo.qor.components.listcomponent;

import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.render.Canvas;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Rect;

/**
 * Keeps room around the items of a list, and draws under and over them. It draws from the list's corner. During the
 * draw callbacks `getLeft` and `getTop` of an item tell where it is shown, even while an animation or a finger moves
 * it. Only a translation that the application has set has to be added.
 */
public abstract class ListAdornment extends NativeObject {
    protected ListAdornment() {
        super(self -> ((ListAdornment) self).nativeGetHandle(), ListAdornmentCleaner::nativeRelease);
        CallbackHelper.add(handle, this);
    }

    /** Writes the room that it wants on each side of the item into `deltas`, which are 0. */
    protected void getItemDeltas(Rect deltas, Component item, ListComponent list, ListState state) {}

    protected void beforeDrawCallback(Canvas canvas, ListComponent list, ListState state) {}

    protected void afterDrawCallback(Canvas canvas, ListComponent list, ListState state) {}

    public native long nativeGetHandle();

    static final class ListAdornmentCleaner {
        /** From any thread: the adornment ends on the UI thread. */
        static native void nativeRelease(long handle);
    }
}
