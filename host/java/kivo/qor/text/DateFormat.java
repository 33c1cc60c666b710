package kivo.qor.text;

import java.lang.ref.Reference;

/** Writes dates by ICU's patterns, in the default time zone. An empty locale is the default one. */
public final class DateFormat {
    private DateFormat() {}

    /** The rich text is the pattern and becomes the date; each field keeps its styles. */
    public static void format(long millis, RichText text, String locale) {
        nativeRichFormatMilliSeconds(millis, text.getHandle(), locale);
        Reference.reachabilityFence(text);
    }

    public static native String nativeFormatMilliSeconds(
            long millis, String pattern, String locale);
    /** Implements {@link #format}. */
    public static native void nativeRichFormatMilliSeconds(
            long millis, long richText, String locale);
    /** Reads the date by `sourcePattern`. Empty when that fails. */
    public static native String nativeFormatDateTime(
            String date, String pattern, String sourcePattern, String locale);
    public static native void nativeRichFormatDateTime(
            String date, long richText, String sourcePattern, String locale);
}
