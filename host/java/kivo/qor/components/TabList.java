package kivo.qor.components;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.styles.Style;

/**
 * A row of tabs, of which an indicator marks the selected one. At first no tab is selected. By default the
 * texts are white and 100 pixels high, and the indicator has no thickness: call `setTabText` and `setIndicator`.
 * Tab and the arrow keys lead from tab to tab; Enter or the space bar selects the one with the focus.
 *
 * <p>For an icon, call `setAroundElements` on the tab. The selected tab does not have the state SELECTED. To give its
 * icon another colour, use a `StateElement`, and call `setSelected` on all tabs in the selection handler.
 */
public class TabList extends ScrollView {
    /** Nothing marks the selected tab but the colour of its text. */
    public static final int INDICATOR_NONE = 0;
    /** A line below the selected tab, as by default. */
    public static final int INDICATOR_BOTTOM_LINE = 1;
    /** A line on the left of the selected tab. */
    public static final int INDICATOR_LEFT_LINE = 2;
    /** An oval behind the selected tab. */
    public static final int INDICATOR_OVAL = 3;

    /** See {@link #setSelectionHandler}. */
    public interface TabListSelectionHandler {
        /**
         * Called when a tab is selected, by a tap or by a call. Both positions are equal if it was selected already; -1
         * means none. Also called for the selected tab when other tabs are added or removed, with its new and its old
         * position.
         */
        void onTabSelectionChanged(int position, int previous);
    }

    /** A tab, which `addTab` makes. The list sets its place and the look of its text. */
    public static class Tab extends Text {
        /** Creates a tab that is in no list. Use `addTab` instead. */
        public Tab() {
            super(self -> nativeGetTabListTabHandle());
        }

        /** Does nothing, because the list gives its tabs their place. */
        @Override
        void takeLayoutConfig(Style style) {}

        /** Selects this tab. It does not get the state SELECTED, see {@link TabList}. */
        public void select() {
            nativeTabListTabSelect(handle);
        }
    }

    public TabListSelectionHandler mEventHandler;  // read by the engine at every call

    // Kept alive here: the engine holds only their addresses.
    private final List<Tab> tabs = new ArrayList<>();

    /** Creates a row without tabs. */
    public TabList() {
        super(self -> nativeGetTabListHandle());
    }

    /** Adds a tab with this text behind the others, and returns it. */
    public Tab addTab(String text) {
        Tab tab = new Tab();
        tab.setText(text);
        tabs.add(tab);
        nativeTabListAddTab(handle, tab, /*position=*/-1);
        return tab;
    }

    /** Removes a tab. If it was selected, no tab is selected any more. */
    public void removeTab(Tab tab) {
        nativeTabListRemoveTab(handle, tab);
        tabs.remove(tab);
    }

    /** Selects the tab at this position. Does nothing if there is none. */
    public void selectTab(int position) {
        nativeTabListTabSelect(nativeTabListGetTabAt(handle, position));
    }

    /** {@return the position of the selected tab, or -1} */
    public int getSelectedTabPosition() {
        return nativeTabListGetSelectedTabPosition(handle);
    }

    /** Sets a handler that is called when a tab is selected. Null removes it. */
    public void setSelectionHandler(TabListSelectionHandler handler) {
        mEventHandler = handler;
        // Otherwise a second handler would be called twice for each selection.
        nativeTabListRemoveOnSelectedTabCallback(handle);
        nativeTabListSetOnSelectedTabCallback(handle, handler);
    }

    /**
     * Sets the look of all texts: the height of the letters in pixels, the alignment (ALIGN constants of
     * {@link Text}), and the colours of the tabs and of the selected tab.
     */
    public void setTabText(int size, int alignment, int normalColor, int selectedColor) {
        nativeTabListSetTextSize(handle, size);
        nativeTabListSetTextAlignment(handle, alignment);
        nativeTabListSetTextColors(handle, normalColor, selectedColor);
    }

    /**
     * Sets what marks the selected tab: one of the INDICATOR constants, the thickness of a line in pixels,
     * and the colour.
     */
    public void setIndicator(int type, int thickness, int color) {
        nativeTabListSetIndicatorType(handle, type);
        nativeTabListSetSelectedIndicatorHeight(handle, thickness);
        nativeTabListSetSelectedIndicatorColor(handle, color);
    }

    /**
     * Sets how long each tab is, in pixels; 0 makes it as long as its text, which is the default. Ends fixed mode. If
     * this changes anything, the list scrolls to the selected tab.
     */
    public void setTabLength(int length) {
        // The native scrolls to the selected tab even if nothing changes.
        if (length != nativeTabListGetTabLength(handle) || nativeTabListGetFixedMode(handle)) {
            nativeTabListSetTabLength(handle, length);
        }
    }

    /** Sets whether the tabs share the length of the list, instead of scrolling. By default they do not. */
    public void setFixedMode(boolean fixed) {
        // The native scrolls to the selected tab even if nothing changes.
        if (fixed != nativeTabListGetFixedMode(handle)) {
            nativeTabListSetFixedMode(handle, fixed);
        }
    }

    /** Creates the native list. */
    public static native long nativeGetTabListHandle();
    /** Creates the native tab. */
    public static native long nativeGetTabListTabHandle();
    public static native void nativeTabListTabSelect(long tab);
    /** Returns the position of a tab, or -1 if it is in no list. */
    public static native int nativeTabListTabPosition(long tab);

    /** Adds a tab. A position beyond the end, or below 0, adds it at the end. */
    public native void nativeTabListAddTab(long handle, Tab tab, int position);
    public native void nativeTabListRemoveTab(long handle, Tab tab);
    public native void nativeTabListRemoveAllTab(long handle);
    public native int nativeTabListGetTabCount(long handle);
    /** Returns the handle of the tab, or 0. */
    public native long nativeTabListGetTabAt(long handle, int index);
    public native int nativeTabListGetSelectedTabPosition(long handle);
    public native void nativeTabListSetTextColors(long handle, int normal, int selected);
    public native int nativeTabListGetNormalTabTextColor(long handle);
    public native int nativeTabListGetSelectedTabTextColor(long handle);
    public native void nativeTabListSetTextSize(long handle, int size);
    public native int nativeTabListGetTextSize(long handle);
    public native boolean nativeTabListSetTextAlignment(long handle, int alignment);
    public native int nativeTabListGetTextAlignment(long handle);
    /**
     * Sets the length of each tab. Ends fixed mode, and scrolls to the selected tab, even if the length is the same.
     * So does `nativeTabListSetTabMargin`.
     */
    public native void nativeTabListSetTabLength(long handle, int length);
    public native int nativeTabListGetTabLength(long handle);
    public native void nativeTabListSetTabMargin(long handle, int margin);
    public native int nativeTabListGetTabMargin(long handle);
    /** Implements {@link #setFixedMode}. False scrolls to the selected tab, even if fixed mode is already off. */
    public native void nativeTabListSetFixedMode(long handle, boolean fixed);
    public native boolean nativeTabListGetFixedMode(long handle);
    public native void nativeTabListSetSelectedIndicatorColor(long handle, int color);
    public native int nativeTabListGetSelectedIndicatorColor(long handle);
    /** Despite its name, sets the thickness of the line, also of one on the left. 0, the default, hides it. */
    public native void nativeTabListSetSelectedIndicatorHeight(long handle, int height);
    public native int nativeTabListGetSelectedIndicatorHeight(long handle);
    public native void nativeTabListSetIndicatorType(long handle, int type);
    public native int nativeTabListGetIndicatorType(long handle);
    public native void nativeTabListSetOrientation(long handle, int orientation);
    public native int nativeTabListGetOrientation(long handle);
    /**
     * Has the engine call `mEventHandler` when a tab is selected. After two calls of this native, the engine calls the
     * handler twice for each selection. Null ends all calls.
     */
    public native void nativeTabListSetOnSelectedTabCallback(
            long handle, TabListSelectionHandler listener);
    public native void nativeTabListRemoveOnSelectedTabCallback(long handle);
}
