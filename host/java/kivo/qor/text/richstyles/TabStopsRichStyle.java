package kivo.qor.text.richstyles;

/** Where the tabs of its paragraphs stop, and how far apart the stops are after the last. */
public final class TabStopsRichStyle extends RichStyle {
    public TabStopsRichStyle(int defaultTabStop) {
        super(nativeCreateDefaultTabStopRichStyle(defaultTabStop));
    }

    public TabStopsRichStyle(int[] tabStops, int defaultTabStop) {
        super(nativeCreateTabStopRichStyle(tabStops, tabStops.length, defaultTabStop));
    }

    public static native long nativeCreateTabStopRichStyle(
            int[] tabStops, int count, int defaultTabStop);
    public static native long nativeCreateDefaultTabStopRichStyle(int defaultTabStop);
    public static native int nativeGetDefaultTabStop(long handle);
    public static native int[] nativeGetTabStops(long handle);
}
