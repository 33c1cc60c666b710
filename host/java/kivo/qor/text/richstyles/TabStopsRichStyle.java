package kivo.qor.text.richstyles;

/** Sets where the text behind a tab begins, for whole paragraphs. */
public final class TabStopsRichStyle extends RichStyle {
    /** Tabs stop every `defaultTabStop` pixels. */
    public TabStopsRichStyle(int defaultTabStop) {
        super(nativeCreateDefaultTabStopRichStyle(defaultTabStop));
    }

    /**
     * Tabs stop at these places, in pixels from the start of the line, and behind the last one every `defaultTabStop`
     * pixels.
     */
    public TabStopsRichStyle(int[] tabStops, int defaultTabStop) {
        super(nativeCreateTabStopRichStyle(tabStops, tabStops.length, defaultTabStop));
    }

    /** Creates the native style. */
    public static native long nativeCreateTabStopRichStyle(
            int[] tabStops, int count, int defaultTabStop);
    /** Creates the native style without places of its own. */
    public static native long nativeCreateDefaultTabStopRichStyle(int defaultTabStop);
    /** {@return the distance of the regular stops in pixels} */
    public static native int nativeGetDefaultTabStop(long handle);
    /** {@return the places of the stops in pixels} */
    public static native int[] nativeGetTabStops(long handle);
}
