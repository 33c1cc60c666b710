package kivo.qor.text;

/** Limits the length of the text that the user can type: `field.addInputFilter(new LengthFilter(20))`. */
public final class LengthFilter extends InputFilter {
    /** `maxLength` counts UTF-16 units, as `String.length()` does. */
    public LengthFilter(int maxLength) {
        super(nativeLengthFilter(maxLength));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeLengthFilter(int maxLength);
    static native String nativeFilter(long handle, String text, int[] range, String destination,
            int[] destinationRange);
    static native boolean nativeRichTextFilter(long handle, long richText, int[] range, long destination,
            int[] destinationRange);
}
