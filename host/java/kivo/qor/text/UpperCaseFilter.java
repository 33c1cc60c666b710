package kivo.qor.text;

/** Makes capitals, by the rules of a locale; null is the default one. */
public final class UpperCaseFilter extends InputFilter {
    public UpperCaseFilter(String locale) {
        super(nativeUpperCaseFilter(locale));
    }

    public static native long nativeUpperCaseFilter(String locale);
    public static native String nativeFilter(long handle, String text, int[] range);
    public static native boolean nativeRichTextFilter(
            long handle, long richText, int[] range, long destination);
}
