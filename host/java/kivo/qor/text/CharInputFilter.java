package kivo.qor.text;

/** Keeps each character whose UTF-8 bytes match a regular expression. Refuses an empty text. */
public final class CharInputFilter extends InputFilter {
    public CharInputFilter(String pattern) {
        super(nativeCustomFormatFilter(pattern));
    }

    public static native long nativeCustomFormatFilter(String pattern);
    public static native String nativeFilter(long handle, String text, int[] range);
    public static native boolean nativeRichTextFilter(
            long handle, long richText, int[] range, long destination);
}
