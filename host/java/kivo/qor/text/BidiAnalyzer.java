package kivo.qor.text;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.utils.NativeLibraries;

/**
 * Finds out whether a text runs from left to right or from right to left. An empty locale stands for the default one.
 */
public final class BidiAnalyzer {
    static {
        NativeLibraries.loadOnce();
    }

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

    /** A part of a text that runs in one direction: its characters from `start` up to, but without, `end`. */
    public record Run(int start, int end, boolean isRtl) {}

    private BidiAnalyzer() {}

    /** Returns whether the text runs from right to left. `strategy` is one of the constants. */
    public static boolean isRtl(String text, int strategy, String locale) {
        return nativeIsRtl(strategy, text, locale);
    }

    /** Returns the parts of the text that run in one direction, in the order of the text. */
    public static List<Run> getRuns(String text, int strategy, String locale) {
        int[] values = nativeGetBidiRuns(strategy, text, locale);
        List<Run> runs = new ArrayList<>();
        for (int i = 3; i < values.length; i += 3) {  // the first three numbers stand for the whole text
            runs.add(new Run(values[i], values[i] + values[i + 1], values[i + 2] == 1));
        }
        return runs;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native boolean nativeIsRtl(int strategy, String text, String locale);
    static native int[] nativeGetBidiRuns(int strategy, String text, String locale);
}
