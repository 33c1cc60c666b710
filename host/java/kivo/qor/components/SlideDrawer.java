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

    /** See {@link #setSlideListener}. */
    public interface SlideListener {
        /** Called when a drawer is open and at rest. `direction` is START, TOP, END or BOTTOM. */
        default void onOpened(int direction) {}

        /** Called when a drawer is closed and at rest. `direction` is START, TOP, END or BOTTOM. */
        default void onClosed(int direction) {}
    }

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

    /** Slides the open drawer out. One that still moves is closed at once. Returns false if none is open. */
    public boolean closeSmoothly() {
        return getState() == MIDDLE
                ? nativeClose(handle, NO_DIRECTION)
                : nativeCloseSmoothly(handle, NO_DIRECTION);
    }

    /** {@return OPEN, MIDDLE or CLOSE} */
    public int getState() {
        return nativeGetSlideStates(handle);
    }

    /** Sets whether a finger can open and close the drawers. By default it can. */
    public void setSlideEnabled(boolean enabled) {
        nativeSetSlideEnabled(handle, enabled);
    }

    /** Sets how the drawers open: WITH_ANIMATION, as by default, or NO_ANIMATION. */
    public void setDisplayMode(int mode) {
        nativeSetDisplayMode(handle, mode);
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

    // `setSlideListener` begins the calls of these methods, except for `shouldDisableSlideFromNative`. Only tools begin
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

    // Natives. ------------------------------------------------------------------------------------

    /** Creates the native component. */
    public static native long nativeGetSlideDrawerHandle();

    // These commands move a drawer: at once, or sliding if their name has "Smoothly". `ms` is the duration of the
    // slide.
    public native boolean nativeOpen(long handle, int direction);
    public native boolean nativeOpenSmoothly(long handle, int direction);
    public native boolean nativeOpenSmoothlyInterval(long handle, int direction, int ms);
    public native boolean nativeClose(long handle, int direction);
    public native boolean nativeCloseSmoothly(long handle, int direction);
    public native boolean nativeCloseSmoothlyInterval(long handle, int direction, int ms);
    public native boolean nativeToggle(long handle, int direction);
    public native boolean nativeToggleSmoothly(long handle, int direction);
    public native boolean nativeToggleSmoothlyInterval(long handle, int direction, int ms);

    public native int nativeGetSlideStates(long handle);
    /** Returns the side of the open drawer, or NO_DIRECTION if none is open. */
    public native int nativeGetSlideDirection(long handle);
    /** Returns how far the page moves to open this drawer, in pixels. */
    public native int nativeGetSlideDistance(long handle, int direction);
    /** Returns how far the drawer that was used last is open, from 0 to 1. */
    public native float nativeGetSlideDistanceRatio(long handle);
    /** Sets whether a tap closes an open drawer; true by default. */
    public native void nativeSetTouchForClose(long handle, boolean close);
    public native boolean nativeIsTouchForClose(long handle);
    public native void nativeSetSlideEnabled(long handle, boolean enabled);
    public native boolean nativeIsSlideEnabled(long handle);
    /**
     * Sets how far a drawer has to be open when the finger leaves it, to open completely: from 0 to 1, by
     * default 0.25.
     */
    public native void nativeSetOpenThreshold(long handle, float threshold);
    public native float nativeGetOpenThreshold(long handle);
    /** Limits how far each drawer opens, in pixels. */
    public native void nativeSetMaximumSlideDistance(long handle, int distance);
    public native void nativeSetDisplayMode(long handle, int mode);
    public native void nativeSetDisplayModeByDirection(long handle, int mode, int direction);
    /** Sets the four modes, in the order of the directions. */
    public native void nativeSetDisplayModeAllDirections(long handle, int[] modes);
    public native int nativeGetDisplayMode(long handle, int direction);
    public native int[] nativeGetDisplayModeArray(long handle);
    /**
     * Has the engine call the four methods that report a slide, from `onOpenFromNative` to `onSlideChangeFromNative`.
     * After two calls of this native, it calls them twice each time. Unsubscribing ends all calls.
     */
    public native void nativeSubscribeSlideEvents(long handle);
    public native void nativeUnsubscribeSlideEvents(long handle);
    /** Has the engine call `shouldDisableSlideFromNative`. */
    public native void nativeSubscribeSlideDisables(long handle);
    public native void nativeUnsubscribeSlideDisables(long handle);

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

        /** `values` has width, height, the four margins and the direction. */
        public static native void nativeSetSlideDrawerLayoutConfig(
                long component, int[] values, boolean relative);
    }
}
