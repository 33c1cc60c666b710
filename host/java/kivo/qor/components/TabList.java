package kivo.qor.components;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.styles.Style;
import kivo.qor.utils.CallbackHelper;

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
            keepAlive();
        }

        /** {@return the position of this tab, or -1 if it is in no list} */
        public int getTabPosition() {
            return kept(nativeTabListTabPosition(handle));
        }
    }

    TabListSelectionHandler mEventHandler;  // read by the engine at every call

    // Kept alive here: the engine holds only their addresses.
    private final List<Tab> tabs = new ArrayList<>();

    /** Creates a row without tabs. */
    public TabList() {
        super(self -> nativeGetTabListHandle());
    }

    /** Adds a tab with this text behind the others, and returns it. */
    public Tab addTab(String text) {
        return makeTab(text, /*position=*/-1);
    }

    /** Adds a tab with this text before the one at `position`, or behind the others if there is none. Returns it. */
    public Tab addTab(String text, int position) {
        return makeTab(text, position);
    }

    /** Implements both `addTab`. They do not call each other: a subclass may override one, and call the other there. */
    private Tab makeTab(String text, int position) {
        Tab tab = new Tab();
        tab.setText(text);
        tabs.add(tab);
        nativeTabListAddTab(handle, tab, position);
        return tab;
    }

    /** Removes a tab. If it was selected, no tab is selected any more. */
    public void removeTab(Tab tab) {
        nativeTabListRemoveTab(handle, tab);
        tabs.remove(tab);
    }

    /** Removes all tabs. */
    public void removeAllTabs() {
        nativeTabListRemoveAllTab(handle);
        tabs.removeIf(tab -> tab.getTabPosition() < 0);  // a listener may have added a new one
    }

    /** {@return how many tabs there are} */
    public int getTabCount() {
        return nativeTabListGetTabCount(handle);
    }

    /** Returns the tab at this position, or null if there is none. */
    public Tab getTabAt(int position) {
        return (Tab) CallbackHelper.find(nativeTabListGetTabAt(handle, position));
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

    /** {@return the height of the letters in pixels} */
    public int getTabTextSize() {
        return nativeTabListGetTextSize(handle);
    }

    /** {@return the alignment of the texts} */
    public int getTabTextAlignment() {
        return nativeTabListGetTextAlignment(handle);
    }

    /** {@return the colour of the texts, except for that of the selected tab} */
    public int getNormalTabTextColor() {
        return nativeTabListGetNormalTabTextColor(handle);
    }

    /** {@return the colour of the selected tab's text} */
    public int getSelectedTabTextColor() {
        return nativeTabListGetSelectedTabTextColor(handle);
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

    /** {@return what marks the selected tab: one of the INDICATOR constants} */
    public int getIndicatorType() {
        return nativeTabListGetIndicatorType(handle);
    }

    /** {@return the thickness of the indicator's line in pixels} */
    public int getIndicatorThickness() {
        return nativeTabListGetSelectedIndicatorHeight(handle);
    }

    /** {@return the colour of the indicator} */
    public int getIndicatorColor() {
        return nativeTabListGetSelectedIndicatorColor(handle);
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

    /** {@return what `setTabLength` sets; MATCH_CONTENT by default in a row} */
    public int getTabLength() {
        return nativeTabListGetTabLength(handle);
    }

    /**
     * Sets the free space before and after each tab, in pixels: between two tabs there is twice as much. Ends fixed
     * mode. If this changes anything, the list scrolls to the selected tab.
     */
    public void setTabMargin(int margin) {
        // The native scrolls to the selected tab even if nothing changes.
        if (margin != nativeTabListGetTabMargin(handle) || nativeTabListGetFixedMode(handle)) {
            nativeTabListSetTabMargin(handle, margin);
        }
    }

    /** {@return what `setTabMargin` sets} */
    public int getTabMargin() {
        return nativeTabListGetTabMargin(handle);
    }

    /** Sets whether the tabs share the length of the list, instead of scrolling. By default they do not. */
    public void setFixedMode(boolean fixed) {
        // The native scrolls to the selected tab even if nothing changes.
        if (fixed != nativeTabListGetFixedMode(handle)) {
            nativeTabListSetFixedMode(handle, fixed);
        }
    }

    /** {@return whether the tabs share the length of the list} */
    public boolean isFixedMode() {
        return nativeTabListGetFixedMode(handle);
    }

    /**
     * Sets whether the tabs form a row, as by default, or a column: `DirectionalLayout.HORIZONTAL` or `VERTICAL`. Rows
     * and columns each have a tab length of their own.
     */
    public void setOrientation(int orientation) {
        // The native scrolls to the selected tab even if nothing changes.
        if (orientation != nativeTabListGetOrientation(handle)) {
            nativeTabListSetOrientation(handle, orientation);
        }
    }

    /** {@return what `setOrientation` sets} */
    public int getOrientation() {
        return nativeTabListGetOrientation(handle);
    }

    /** See {@link #setSelectionHandler}. */
    public interface TabListSelectionHandler {
        /**
         * Called when a tab is selected, by a tap or by a call. Both positions are equal if it was selected already; -1
         * means none. Also called for the selected tab when other tabs are added or removed, with its new and its old
         * position.
         */
        void onTabSelectionChanged(int position, int previous);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTabListHandle();
    static native long nativeGetTabListTabHandle();
    static native void nativeTabListTabSelect(long tab);
    static native int nativeTabListTabPosition(long tab);
    native void nativeTabListAddTab(long handle, Tab tab, int position);
    native void nativeTabListRemoveTab(long handle, Tab tab);
    native void nativeTabListRemoveAllTab(long handle);
    native int nativeTabListGetTabCount(long handle);
    native long nativeTabListGetTabAt(long handle, int index);
    native int nativeTabListGetSelectedTabPosition(long handle);
    native void nativeTabListSetTextColors(long handle, int normal, int selected);
    native int nativeTabListGetNormalTabTextColor(long handle);
    native int nativeTabListGetSelectedTabTextColor(long handle);
    native void nativeTabListSetTextSize(long handle, int size);
    native int nativeTabListGetTextSize(long handle);
    native boolean nativeTabListSetTextAlignment(long handle, int alignment);
    native int nativeTabListGetTextAlignment(long handle);
    native void nativeTabListSetTabLength(long handle, int length);
    native int nativeTabListGetTabLength(long handle);
    native void nativeTabListSetTabMargin(long handle, int margin);
    native int nativeTabListGetTabMargin(long handle);
    native void nativeTabListSetFixedMode(long handle, boolean fixed);
    native boolean nativeTabListGetFixedMode(long handle);
    native void nativeTabListSetSelectedIndicatorColor(long handle, int color);
    native int nativeTabListGetSelectedIndicatorColor(long handle);
    /** Despite its name, sets the thickness of the line, also of one on the left. 0, the default, hides it. */
    native void nativeTabListSetSelectedIndicatorHeight(long handle, int height);
    native int nativeTabListGetSelectedIndicatorHeight(long handle);
    native void nativeTabListSetIndicatorType(long handle, int type);
    native int nativeTabListGetIndicatorType(long handle);
    native void nativeTabListSetOrientation(long handle, int orientation);
    native int nativeTabListGetOrientation(long handle);
    native void nativeTabListSetOnSelectedTabCallback(long handle, TabListSelectionHandler listener);
    native void nativeTabListRemoveOnSelectedTabCallback(long handle);
}
