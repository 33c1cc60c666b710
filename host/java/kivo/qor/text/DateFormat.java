package kivo.qor.text;

import java.lang.ref.Reference;

/**
 * Writes dates and times with a pattern such as `d MMMM yyyy, HH:mm`, in the time zone of the machine. An empty locale
 * stands for the default one, an empty pattern for the full date and time. Can be used on any thread.
 */
public final class DateFormat {
    private DateFormat() {}

    /**
     * Replaces the pattern in `text` by the date. The parts keep their styles. `millis` counts from 1970, as
     * `System.currentTimeMillis()` does.
     */
    public static void format(long millis, RichText text, String locale) {
        nativeRichFormatMilliSeconds(millis, text.getHandle(), locale);
        Reference.reachabilityFence(text);
    }

    /** {@return this time, written with the pattern; empty if the pattern has a mistake} */
    public static native String nativeFormatMilliSeconds(
            long millis, String pattern, String locale);
    /** Implements {@link #format}. */
    public static native void nativeRichFormatMilliSeconds(
            long millis, long richText, String locale);
    /** Reads `date` with `sourcePattern`, and returns it written with `pattern`; empty if it cannot be read. */
    public static native String nativeFormatDateTime(
            String date, String pattern, String sourcePattern, String locale);
    /** Reads `date` with `sourcePattern`, writes it with the pattern in `richText`, and replaces that pattern. */
    public static native void nativeRichFormatDateTime(
            String date, long richText, String sourcePattern, String locale);
}
