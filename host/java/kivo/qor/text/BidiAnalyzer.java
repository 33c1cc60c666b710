package kivo.qor.text;

/**
 * Finds out whether a text runs from left to right or from right to left. An empty locale stands for the default one.
 */
public final class BidiAnalyzer {
    /** The first letter that has a direction decides; without one, left to right. */
    public static final int FIRST_STRONG_LTR = 0;
    /** The first letter that has a direction decides; without one, right to left. */
    public static final int FIRST_STRONG_RTL = 1;
    /** Always left to right. */
    public static final int LTR = 2;
    /** Always right to left. */
    public static final int RTL = 3;
    /** The locale decides. */
    public static final int LOCALE = 4;
    /** Right to left as soon as one letter is. */
    public static final int ANY_RTL = 5;

    private BidiAnalyzer() {}

    /** {@return whether the text runs from right to left} */
    public static native boolean nativeIsRtl(int strategy, String text, String locale);
    /**
     * Returns the parts of the text that run in one direction. The array begins with 0, 0 and the direction of the
     * whole text; then follow the start, the length and the direction of each part. 1 stands for right to left.
     */
    public static native int[] nativeGetBidiRuns(int strategy, String text, String locale);
}
