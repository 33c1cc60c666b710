package kivo.qor.text;

/** Turns what the user types into capitals: `field.addInputFilter(new UpperCaseFilter(null))`. */
public final class UpperCaseFilter extends InputFilter {
    /** Uses the rules of this locale. Null stands for the default one. */
    public UpperCaseFilter(String locale) {
        super(nativeUpperCaseFilter(locale));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeUpperCaseFilter(String locale);
    static native String nativeFilter(long handle, String text, int[] range);
    static native boolean nativeRichTextFilter(long handle, long richText, int[] range, long destination);
}
