package kivo.qor.text;

/** Lets the user type only certain characters: `field.addInputFilter(new CharInputFilter("[0-9]"))`. */
public final class CharInputFilter extends InputFilter {
    /**
     * `pattern` is a regular expression that each allowed character matches, such as `[\\wÀ-ž' -]` for names. It is
     * written as in ECMAScript, where Java's `\\p{L}` does not stand for a letter. If it is invalid or too long, no
     * character is allowed. Only one with thousands of characters without brackets or `|` is too long.
     */
    public CharInputFilter(String pattern) {
        super(nativeCustomFormatFilter(pattern));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCustomFormatFilter(String pattern);
    static native String nativeFilter(long handle, String text, int[] range);
    static native boolean nativeRichTextFilter(long handle, long richText, int[] range, long destination);
}
