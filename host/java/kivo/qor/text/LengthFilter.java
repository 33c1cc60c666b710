package kivo.qor.text;

/** Cuts a text to what fits into a destination, in place of the destination's range. */
public final class LengthFilter extends InputFilter {
    public LengthFilter(int maxLength) {
        super(nativeLengthFilter(maxLength));
    }

    public static native long nativeLengthFilter(int maxLength);
    public static native String nativeFilter(
            long handle, String text, int[] range, String destination, int[] destinationRange);
    public static native boolean nativeRichTextFilter(
            long handle, long richText, int[] range, long destination, int[] destinationRange);
}
