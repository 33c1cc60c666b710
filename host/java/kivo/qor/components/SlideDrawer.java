package kivo.qor.components;

import kivo.qor.utils.CallbackHelper;

/**
 * A page with drawers that slide in from the sides. Add the page without a direction, and each drawer with
 * `new LayoutConfig(width, height).direction(START)`. A tap closes an open drawer, also a tap on an empty
 * place in the drawer. To prevent that, set a clicked listener on the drawer, even an empty one. An open drawer
 * also closes when the width of this component changes.
 *
 * <p>A drawer does not take the focus when it opens, and loses it when it begins to close. To keep the keys in
 * an open drawer, call `setFocusBlocked(true)` of the page and `requestFocus` of a component in the drawer. When
 * it has closed, call `setFocusBlocked(false)`.
 */
public class SlideDrawer extends ComponentContainer {
    /** In a LayoutConfig: the child belongs to the page. In a command: the only drawer, or the open one. */
    public static final int NO_DIRECTION = -1;
    /** The drawer on the left, or on the right if the layout direction is right to left. */
    public static final int START = 0;
    /** The drawer at the top. */
    public static final int TOP = 1;
    /** The drawer on the right, or on the left if the layout direction is right to left. */
    public static final int END = 2;
    /** The drawer at the bottom. */
    public static final int BOTTOM = 3;

    /** A drawer is open. */
    public static final int OPEN = 0;
    /** A drawer moves, or a finger holds it. */
    public static final int MIDDLE = 1;
    /** No drawer is open, as at first. */
    public static final int CLOSE = 2;

    /** For `setDisplayMode`: the drawer does not move; the page moves away from it. */
    public static final int NO_ANIMATION = 0;
    /** For `setDisplayMode`: the drawer slides in beside the page, as by default. */
    public static final int WITH_ANIMATION = 1;

    private SlideListener slideListener;

    /** Creates a component without a page and drawers. */
    public SlideDrawer() {
        super(self -> nativeGetSlideDrawerHandle());
    }

    /**
     * Returns the child at this index, or null. Counts the children of the drawers first, in the
     * order of their directions, and then those of the page.
     */
    @Override
    public Component getComponentAt(int index) {
        int passed = 0;
        // The engine keeps the children in layouts of its own: one for each of the four drawers, and one for the
        // page.
        for (int i = 0; nativeGetComponentAt(handle, i) != 0; ++i) {
            long part = nativeGetComponentAt(handle, i);
            for (int j = 0; nativeGetComponentAt(part, j) != 0; ++j) {
                if (passed++ == index) {
                    return (Component) CallbackHelper.find(nativeGetComponentAt(part, j));
                }
            }
        }
        return null;
    }

    @Override
    public int getComponentCount() {
        int count = 0;
        while (getComponentAt(count) != null) {
            ++count;
        }
        return count;
    }

    /**
     * Slides the drawer in. Returns false, and does nothing, if there are drawers on several sides, or if one
     * is open or moving.
     */
    public boolean openSmoothly() {
        return nativeOpenSmoothly(handle, NO_DIRECTION);
    }

    /**
     * Opens the drawer on that side: START, TOP, END or BOTTOM. Returns false when there is none, or when one is
     * open or moves.
     */
    public boolean openSmoothly(int direction) {
        return nativeOpenSmoothly(handle, direction);
    }

    /** Like `openSmoothly(direction)`, in this time. */
    public boolean openSmoothly(int direction, int milliseconds) {
        return nativeOpenSmoothlyInterval(handle, direction, milliseconds);
    }

    /** Like `openSmoothly(direction)`, but opens the drawer at once. */
    public boolean open(int direction) {
        return nativeOpen(handle, direction);
    }

    /** Slides the open drawer out. One that still moves is closed at once. Returns false if none is open. */
    public boolean closeSmoothly() {
        return getState() == MIDDLE
                ? nativeClose(handle, NO_DIRECTION)
                : nativeCloseSmoothly(handle, NO_DIRECTION);
    }

    /** Like `closeSmoothly()`, in this time. */
    public boolean closeSmoothly(int milliseconds) {
        return getState() == MIDDLE
                ? nativeClose(handle, NO_DIRECTION)
                : nativeCloseSmoothlyInterval(handle, NO_DIRECTION, milliseconds);
    }

    /** Like `closeSmoothly`, but closes the drawer at once. */
    public boolean close() {
        return nativeClose(handle, NO_DIRECTION);
    }

    /** {@return OPEN, MIDDLE or CLOSE} */
    public int getState() {
        return nativeGetSlideStates(handle);
    }

    /** {@return the side of the open drawer, or NO_DIRECTION if none is open} */
    public int getSlideDirection() {
        return nativeGetSlideDirection(handle);
    }

    /** {@return how far the page moves to open this drawer, in pixels} */
    public int getSlideDistance(int direction) {
        return nativeGetSlideDistance(handle, direction);
    }

    /** {@return how far the drawer that was used last is open, from 0 to 1} */
    public float getSlideDistanceRatio() {
        return nativeGetSlideDistanceRatio(handle);
    }

    /** Limits how far each drawer opens, in pixels. Closes one that is open further. */
    public void setMaxSlideDistance(int distance) {
        nativeSetMaximumSlideDistance(handle, distance);
    }

    /** Sets whether a finger can open and close the drawers. By default it can. */
    public void setSlideEnabled(boolean enabled) {
        nativeSetSlideEnabled(handle, enabled);
    }

    /** {@return whether a finger can open and close the drawers} */
    public boolean isSlideEnabled() {
        return nativeIsSlideEnabled(handle);
    }

    /** Sets whether a tap closes an open drawer. By default it does. */
    public void setClosedByTap(boolean closed) {
        nativeSetTouchForClose(handle, closed);
    }

    /** {@return whether a tap closes an open drawer} */
    public boolean isClosedByTap() {
        return nativeIsTouchForClose(handle);
    }

    /**
     * Sets how far a drawer has to be open when the finger leaves it, to open completely: from 0 to 1, by default 0.25.
     */
    public void setOpenThreshold(float threshold) {
        nativeSetOpenThreshold(handle, threshold);
    }

    /** {@return what `setOpenThreshold` sets} */
    public float getOpenThreshold() {
        return nativeGetOpenThreshold(handle);
    }

    /** Sets how the drawers open: WITH_ANIMATION, as by default, or NO_ANIMATION. A change closes an open drawer. */
    public void setDisplayMode(int mode) {
        nativeSetDisplayMode(handle, mode);
    }

    /** Sets how the drawer on this side opens: WITH_ANIMATION or NO_ANIMATION. A change closes an open drawer. */
    public void setDisplayMode(int direction, int mode) {
        nativeSetDisplayModeByDirection(handle, mode, direction);
    }

    /** {@return how the drawer on this side opens: WITH_ANIMATION or NO_ANIMATION} */
    public int getDisplayMode(int direction) {
        return nativeGetDisplayMode(handle, direction);
    }

    /** Sets a listener that is called when a drawer has come to rest, open or closed. Null removes the listener. */
    public void setSlideListener(SlideListener listener) {
        slideListener = listener;
        nativeUnsubscribeSlideEvents(handle);  // or the listener would be called twice each time
        if (listener != null) {
            nativeSubscribeSlideEvents(handle);
        }
    }

    // Called by the engine. -----------------------------------------------------------------------

    // `setSlideListener` begins the calls of these methods, except for `shouldDisableSlideFromNative`. Only tests begin
    // those, with `nativeSubscribeSlideDisables`: an application calls `setSlideEnabled`.

    /** Called by the engine when a drawer is open. */
    protected void onOpenFromNative(int direction) {
        if (slideListener != null) {
            slideListener.onOpened(direction);
        }
    }

    /** Called by the engine when a drawer has begun to move. `stateBefore` is OPEN or CLOSE. */
    protected void onMiddleFromNative(int direction, int stateBefore) {}

    /** Called by the engine when a drawer is closed. */
    protected void onCloseFromNative(int direction) {
        if (slideListener != null) {
            slideListener.onClosed(direction);
        }
    }

    /** Called by the engine after each move, in pixels. */
    protected void onSlideChangeFromNative(int direction, int dx, int dy) {}

    /**
     * Called by the engine before each move of a finger or an animation. Return true to refuse it; the drawer
     * then stays where it is.
     */
    protected boolean shouldDisableSlideFromNative(int direction, DragInfo info) {
        return false;
    }

    /** See {@link #setSlideListener}. */
    public interface SlideListener {
        /** Called when a drawer is open and at rest. `direction` is START, TOP, END or BOTTOM. */
        default void onOpened(int direction) {}

        /** Called when a drawer is closed and at rest. `direction` is START, TOP, END or BOTTOM. */
        default void onClosed(int direction) {}
    }

    /** Says whether a child is the page or a drawer. */
    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int direction = NO_DIRECTION;

        /** Width and height are pixels, MATCH_PARENT or MATCH_CONTENT. */
        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        /**
         * Makes the child a drawer on this side: START, TOP, END or BOTTOM. Without this call it belongs to
         * the page. Returns this config.
         */
        public LayoutConfig direction(int direction) {
            this.direction = direction;
            return this;
        }

        @Override
        void applyTo(long component) {
            nativeSetSlideDrawerLayoutConfig(component, valuesWith(direction), relative);
        }

        static native void nativeSetSlideDrawerLayoutConfig(long component, int[] values, boolean relative);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetSlideDrawerHandle();
    native boolean nativeOpen(long handle, int direction);
    native boolean nativeOpenSmoothly(long handle, int direction);
    native boolean nativeOpenSmoothlyInterval(long handle, int direction, int ms);
    native boolean nativeClose(long handle, int direction);
    native boolean nativeCloseSmoothly(long handle, int direction);
    native boolean nativeCloseSmoothlyInterval(long handle, int direction, int ms);
    native boolean nativeToggle(long handle, int direction);
    native boolean nativeToggleSmoothly(long handle, int direction);
    native boolean nativeToggleSmoothlyInterval(long handle, int direction, int ms);
    native int nativeGetSlideStates(long handle);
    native int nativeGetSlideDirection(long handle);
    native int nativeGetSlideDistance(long handle, int direction);
    native float nativeGetSlideDistanceRatio(long handle);
    native void nativeSetTouchForClose(long handle, boolean close);
    native boolean nativeIsTouchForClose(long handle);
    native void nativeSetSlideEnabled(long handle, boolean enabled);
    native boolean nativeIsSlideEnabled(long handle);
    native void nativeSetOpenThreshold(long handle, float threshold);
    native float nativeGetOpenThreshold(long handle);
    native void nativeSetMaximumSlideDistance(long handle, int distance);
    native void nativeSetDisplayMode(long handle, int mode);
    native void nativeSetDisplayModeByDirection(long handle, int mode, int direction);
    native void nativeSetDisplayModeAllDirections(long handle, int[] modes);
    native int nativeGetDisplayMode(long handle, int direction);
    native int[] nativeGetDisplayModeArray(long handle);
    native void nativeSubscribeSlideEvents(long handle);
    native void nativeUnsubscribeSlideEvents(long handle);
    native void nativeSubscribeSlideDisables(long handle);
    native void nativeUnsubscribeSlideDisables(long handle);
}
