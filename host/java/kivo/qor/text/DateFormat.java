package kivo.qor.text;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeLibraries;

/**
 * Writes dates and times with a pattern such as `d MMMM yyyy, HH:mm`, in the time zone of the machine. An empty locale
 * stands for the default one, an empty pattern for the full date and time. Can be used on any thread.
 */
public final class DateFormat {
    static {
        NativeLibraries.loadOnce();
    }

    private DateFormat() {}

    /**
     * Returns a time, written with the pattern; empty if the pattern has a mistake. `millis` counts from 1970, as
     * `System.currentTimeMillis()` does.
     */
    public static String format(long millis, String pattern, String locale) {
        return nativeFormatMilliSeconds(millis, pattern, locale);
    }

    /** Replaces the pattern in `text` by the time. The parts keep their styles. */
    public static void format(long millis, RichText text, String locale) {
        nativeRichFormatMilliSeconds(millis, text.getHandle(), locale);
        Reference.reachabilityFence(text);
    }

    /** Reads a date with `pattern`, and returns it written with `newPattern`; empty if it cannot be read. */
    public static String convert(String date, String pattern, String newPattern, String locale) {
        return nativeFormatDateTime(date, newPattern, pattern, locale);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native String nativeFormatMilliSeconds(long millis, String pattern, String locale);
    static native void nativeRichFormatMilliSeconds(long millis, long richText, String locale);
    static native String nativeFormatDateTime(String date, String pattern, String sourcePattern,
            String locale);
    static native void nativeRichFormatDateTime(String date, long richText, String sourcePattern,
            String locale);
}
