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
     * Returns the part of `range` that fits into `destination` in place of `destinationRange`. Returns null for a range
     * outside its text.
     */
    public static native String nativeFilter(
            long handle, String text, int[] range, String destination, int[] destinationRange);
    /**
     * Leaves of the rich text only the part of `range` that fits into `destination` in place of `destinationRange`.
     * Returns false for a range outside its text.
     */
    public static native boolean nativeRichTextFilter(
            long handle, long richText, int[] range, long destination, int[] destinationRange);
}
