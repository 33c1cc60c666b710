package kivo.qor.components;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.styles.Style;

/** A row or a column of tabs, of which an indicator marks the selected one. */
public class TabList extends ScrollView {
    public static final int INDICATOR_NONE = 0;
    public static final int INDICATOR_BOTTOM_LINE = 1;
    public static final int INDICATOR_LEFT_LINE = 2;
    public static final int INDICATOR_OVAL = 3;

    public interface TabListSelectionHandler {
        /** -1 stands for none. The two are equal when a selection is only confirmed. */
        void onTabSelectionChanged(int position, int previous);
    }

    public static class Tab extends Text {
        public Tab() {
            super(self -> nativeGetTabListTabHandle());
        }

        /** The list gives its tabs their place. */
        @Override
        void takeLayoutConfig(Style style) {}

        public void select() {
            nativeTabListTabSelect(handle);
        }
    }

    public TabListSelectionHandler mEventHandler;

    // Kept alive here: the engine holds only their addresses.
    private final List<Tab> tabs = new ArrayList<>();

    public TabList() {
        super(self -> nativeGetTabListHandle());
    }

    /** After the others. */
    public Tab addTab(String text) {
        Tab tab = new Tab();
        tab.setText(text);
        tabs.add(tab);
        nativeTabListAddTab(handle, tab, -1);
        return tab;
    }

    public void removeTab(Tab tab) {
        nativeTabListRemoveTab(handle, tab);
        tabs.remove(tab);
    }

    public void selectTab(int position) {
        nativeTabListTabSelect(nativeTabListGetTabAt(handle, position));
    }

    /** -1 for none. */
    public int getSelectedTabPosition() {
        return nativeTabListGetSelectedTabPosition(handle);
    }

    /** Null removes it. */
    public void setSelectionHandler(TabListSelectionHandler handler) {
        mEventHandler = handler;
        nativeTabListRemoveOnSelectedTabCallback(handle);
        nativeTabListSetOnSelectedTabCallback(handle, handler);
    }

    /** The alignment is one of Text's. */
    public void setTabText(int size, int alignment, int normalColor, int selectedColor) {
        nativeTabListSetTextSize(handle, size);
        nativeTabListSetTextAlignment(handle, alignment);
        nativeTabListSetTextColors(handle, normalColor, selectedColor);
    }

    public void setIndicator(int type, int thickness, int color) {
        nativeTabListSetIndicatorType(handle, type);
        nativeTabListSetSelectedIndicatorHeight(handle, thickness);
        nativeTabListSetSelectedIndicatorColor(handle, color);
    }

    /** Ends fixed mode. Setting the present length again does not scroll the list. */
    public void setTabLength(int length) {
        if (length != nativeTabListGetTabLength(handle) || nativeTabListGetFixedMode(handle)) {
            nativeTabListSetTabLength(handle, length);
        }
    }

    /**
     * Whether the tabs share the length of the list, instead of scrolling. Setting the present mode again does
     * not scroll the list.
     */
    public void setFixedMode(boolean fixed) {
        if (fixed != nativeTabListGetFixedMode(handle)) {
            nativeTabListSetFixedMode(handle, fixed);
        }
    }

    public static native long nativeGetTabListHandle();
    public static native long nativeGetTabListTabHandle();
    public static native void nativeTabListTabSelect(long tab);
    /** -1 for a tab that is in no list. */
    public static native int nativeTabListTabPosition(long tab);

    /** A position beyond the end, or below 0, appends. */
    public native void nativeTabListAddTab(long handle, Tab tab, int position);
    public native void nativeTabListRemoveTab(long handle, Tab tab);
    public native void nativeTabListRemoveAllTab(long handle);
    public native int nativeTabListGetTabCount(long handle);
    /** The tab's handle, or 0. */
    public native long nativeTabListGetTabAt(long handle, int index);
    public native int nativeTabListGetSelectedTabPosition(long handle);
    public native void nativeTabListSetTextColors(long handle, int normal, int selected);
    public native int nativeTabListGetNormalTabTextColor(long handle);
    public native int nativeTabListGetSelectedTabTextColor(long handle);
    public native void nativeTabListSetTextSize(long handle, int size);
    public native int nativeTabListGetTextSize(long handle);
    public native boolean nativeTabListSetTextAlignment(long handle, int alignment);
    public native int nativeTabListGetTextAlignment(long handle);
    /** A length or a margin ends fixed mode, or else brings the selected tab into view. */
    public native void nativeTabListSetTabLength(long handle, int length);
    public native int nativeTabListGetTabLength(long handle);
    public native void nativeTabListSetTabMargin(long handle, int margin);
    public native int nativeTabListGetTabMargin(long handle);
    /** Brings the selected tab into view. So does nativeTabListSetOrientation. */
    public native void nativeTabListSetFixedMode(long handle, boolean fixed);
    public native boolean nativeTabListGetFixedMode(long handle);
    public native void nativeTabListSetSelectedIndicatorColor(long handle, int color);
    public native int nativeTabListGetSelectedIndicatorColor(long handle);
    public native void nativeTabListSetSelectedIndicatorHeight(long handle, int height);
    public native int nativeTabListGetSelectedIndicatorHeight(long handle);
    public native void nativeTabListSetIndicatorType(long handle, int type);
    public native int nativeTabListGetIndicatorType(long handle);
    public native void nativeTabListSetOrientation(long handle, int orientation);
    public native int nativeTabListGetOrientation(long handle);
    /** Each call adds a call of mEventHandler; null removes them all. */
    public native void nativeTabListSetOnSelectedTabCallback(
            long handle, TabListSelectionHandler listener);
    public native void nativeTabListRemoveOnSelectedTabCallback(long handle);
}
