package kivo.qor.text;

/** Which way a text runs. An empty locale is the default one. */
public final class BidiAnalyzer {
    // Strategies.
    public static final int FIRST_STRONG_LTR = 0;
    public static final int FIRST_STRONG_RTL = 1;
    public static final int LTR = 2;
    public static final int RTL = 3;
    public static final int LOCALE = 4;
    public static final int ANY_RTL = 5;

    private BidiAnalyzer() {}

    public static native boolean nativeIsRtl(int strategy, String text, String locale);
    /** 0, 0 and the paragraph's direction, then start, length and direction of each run: 1 is RTL. */
    public static native int[] nativeGetBidiRuns(int strategy, String text, String locale);
}
