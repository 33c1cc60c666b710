package kivo.qor.text;

/** Turns what the user types into capitals: `field.addInputFilter(new UpperCaseFilter(null))`. */
public final class UpperCaseFilter extends InputFilter {
    /** Uses the rules of this locale. Null stands for the default one. */
    public UpperCaseFilter(String locale) {
        super(nativeUpperCaseFilter(locale));
    }

    /** Creates the native filter. */
    public static native long nativeUpperCaseFilter(String locale);
    /** Returns this range of the text in capitals; null for a range outside it. */
    public static native String nativeFilter(long handle, String text, int[] range);
    /**
     * Cuts the rich text to this range and turns it into capitals. Returns false for a range outside it. `destination`
     * is not used.
     */
    public static native boolean nativeRichTextFilter(
            long handle, long richText, int[] range, long destination);
}
