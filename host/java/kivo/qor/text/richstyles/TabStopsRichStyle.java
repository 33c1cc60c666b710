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

    /** {@return the distance of the stops behind the last place, in pixels} */
    public int getDefaultTabStop() {
        return kept(nativeGetDefaultTabStop(handle));
    }

    /** {@return the places of the stops, in pixels from the start of the line} */
    public int[] getTabStops() {
        return kept(nativeGetTabStops(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateTabStopRichStyle(int[] tabStops, int count, int defaultTabStop);
    static native long nativeCreateDefaultTabStopRichStyle(int defaultTabStop);
    static native int nativeGetDefaultTabStop(long handle);
    static native int[] nativeGetTabStops(long handle);
}
