package kivo.qor.text;

/** Limits the length of the text that the user can type: `field.addInputFilter(new LengthFilter(20))`. */
public final class LengthFilter extends InputFilter {
    /** `maxLength` counts UTF-16 units, as `String.length()` does. */
    public LengthFilter(int maxLength) {
        super(nativeLengthFilter(maxLength));
    }

    /** Creates the native filter. */
    public static native long nativeLengthFilter(int maxLength);
    /**
     * Returns this range of the text, cut to the length that may replace `destinationRange` in `destination`. Returns
     * null for a range outside its text.
     */
    public static native String nativeFilter(
            long handle, String text, int[] range, String destination, int[] destinationRange);
    /**
     * Cuts the rich text to this range, and the range to the length that may replace `destinationRange` in
     * `destination`. Returns false for a range outside its text.
     */
    public static native boolean nativeRichTextFilter(
            long handle, long richText, int[] range, long destination, int[] destinationRange);
}
