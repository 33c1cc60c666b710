package kivo.qor.text;

/** Lets the user type only certain characters: `field.addInputFilter(new CharInputFilter("[0-9]"))`. */
public final class CharInputFilter extends InputFilter {
    /**
     * `pattern` is a regular expression that each allowed character matches. If it is invalid or too long, no character
     * is allowed. Only one with thousands of characters without brackets or `|` is too long.
     */
    public CharInputFilter(String pattern) {
        super(nativeCustomFormatFilter(pattern));
    }

    /** Creates the native filter. */
    public static native long nativeCustomFormatFilter(String pattern);
    /** Returns the allowed characters from this range of the text; null for an empty text or a range outside it. */
    public static native String nativeFilter(long handle, String text, int[] range);
    /**
     * Leaves only the allowed characters from this range in the rich text. Returns false for an empty text or a range
     * outside it. `destination` is not used.
     */
    public static native boolean nativeRichTextFilter(
            long handle, long richText, int[] range, long destination);
}
