package kivo.qor.components;

import kivo.qor.utils.CallbackHelper;

/**
 * A content with a drawer on up to four sides. A child's LayoutConfig says whether it is the content or a
 * drawer. An open drawer closes when the width of this component changes, and by a tap, also one in the drawer
 * that nothing there takes. Give the drawer's child a clicked listener, and taps in it leave it open.
 *
 * <p>A drawer does not take the focus when it opens. To keep the keys in it, call
 * `setFocusBlocked(true)` of the content and `requestFocus` of something in the drawer; once it has
 * closed, undo both.
 */
public class SlideDrawer extends ComponentContainer {
    /** In a LayoutConfig: the child belongs to the content. In a command: the only drawer, or the open one. */
    public static final int NO_DIRECTION = -1;
    public static final int START = 0;
    public static final int TOP = 1;
    public static final int END = 2;
    public static final int BOTTOM = 3;

    public static final int OPEN = 0;
    public static final int MIDDLE = 1;
    public static final int CLOSE = 2;

    /** The drawer lies still, and the content uncovers it. */
    public static final int NO_ANIMATION = 0;
    public static final int WITH_ANIMATION = 1;

    public interface SlideListener {
        /** START, TOP, END or BOTTOM. */
        default void onOpened(int direction) {}

        default void onClosed(int direction) {}
    }

    private SlideListener slideListener;

    public SlideDrawer() {
        super(self -> nativeGetSlideDrawerHandle());
    }

    /** Counts the children of the drawers first, in the order of their directions, and then those of the content. */
    @Override
    public Component getComponentAt(int index) {
        int passed = 0;
        // The engine keeps the children in five layouts of its own.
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

    /** Opens the only drawer. Returns false when there are several, or when one is open or moves. */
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

    /** Closes the open drawer, and one that still moves at once. Returns false when none is open. */
    public boolean closeSmoothly() {
        return getState() == MIDDLE
                ? nativeClose(handle, NO_DIRECTION)
                : nativeCloseSmoothly(handle, NO_DIRECTION);
    }

    /** OPEN, MIDDLE or CLOSE. */
    public int getState() {
        return nativeGetSlideStates(handle);
    }

    /** Whether a finger can open and close it. */
    public void setSlideEnabled(boolean enabled) {
        nativeSetSlideEnabled(handle, enabled);
    }

    /** Is told when a drawer has come to rest, open or closed. Null removes it. */
    public void setSlideListener(SlideListener listener) {
        slideListener = listener;
        nativeUnsubscribeSlideEvents(handle);
        if (listener != null) {
            nativeSubscribeSlideEvents(handle);
        }
    }

    // What the engine tells and asks a drawer that has subscribed.

    protected void onOpenFromNative(int direction) {
        if (slideListener != null) {
            slideListener.onOpened(direction);
        }
    }

    protected void onMiddleFromNative(int direction, int stateBefore) {}

    protected void onCloseFromNative(int direction) {
        if (slideListener != null) {
            slideListener.onClosed(direction);
        }
    }

    protected void onSlideChangeFromNative(int direction, int dx, int dy) {}

    protected boolean shouldDisableSlideFromNative(int direction, DragInfo info) {
        return false;
    }

    public static native long nativeGetSlideDrawerHandle();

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
    /** NO_DIRECTION unless a drawer is open. */
    public native int nativeGetSlideDirection(long handle);
    public native int nativeGetSlideDistance(long handle, int direction);
    public native float nativeGetSlideDistanceRatio(long handle);
    public native void nativeSetTouchForClose(long handle, boolean close);
    public native boolean nativeIsTouchForClose(long handle);
    public native void nativeSetSlideEnabled(long handle, boolean enabled);
    public native boolean nativeIsSlideEnabled(long handle);
    /** The ratio above which a released drawer settles open. */
    public native void nativeSetOpenThreshold(long handle, float threshold);
    public native float nativeGetOpenThreshold(long handle);
    public native void nativeSetMaximumSlideDistance(long handle, int distance);
    public native void nativeSetDisplayMode(long handle, int mode);
    public native void nativeSetDisplayModeByDirection(long handle, int mode, int direction);
    /** Four, by direction. */
    public native void nativeSetDisplayModeAllDirections(long handle, int[] modes);
    public native int nativeGetDisplayMode(long handle, int direction);
    public native int[] nativeGetDisplayModeArray(long handle);
    /** Each subscription adds a call; unsubscribing removes them all. */
    public native void nativeSubscribeSlideEvents(long handle);
    public native void nativeUnsubscribeSlideEvents(long handle);
    public native void nativeSubscribeSlideDisables(long handle);
    public native void nativeUnsubscribeSlideDisables(long handle);

    public static final class LayoutConfig extends ChildConfig<LayoutConfig> {
        private int direction = NO_DIRECTION;

        public LayoutConfig(int width, int height) {
            super(width, height);
        }

        public LayoutConfig direction(int direction) {
            this.direction = direction;
            return this;
        }

        @Override
        void applyTo(long component) {
            nativeSetSlideDrawerLayoutConfig(component, valuesWith(direction), relative);
        }

        /** Width, height, four margins and the direction. */
        public static native void nativeSetSlideDrawerLayoutConfig(
                long component, int[] values, boolean relative);
    }
}
