package kivo.qor.text;

import java.util.HashSet;
import java.util.List;
import java.util.Set;
import kivo.qor.text.richstyles.RangedRichStyle;
import kivo.qor.text.richstyles.RichStyle;
import kivo.qor.utils.NativeObject;

/**
 * A text in which parts have their own colour, size, font or link. Make it, call `setRichStyle` for each part, and show
 * it with `Text.setRichText`. A part goes from `start` up to, but without, `end`. It moves along when the text is
 * edited. A range outside the text is ignored.
 *
 * <pre>
 * RichText text = new RichText("Only today");
 * text.setRichStyle(new ForegroundColorRichStyle(0xFFD00000), 5, 10);
 * label.setRichText(text);
 * </pre>
 *
 * <p>Letters that the font joins into one glyph, such as "fl" or the Arabic lam-alef, have the style of the first. The
 * font feature `liga=0` of the text that shows them keeps Latin ones apart.
 */
public final class RichText extends NativeObject {
    /** For `setRichStyle`: text that is inserted at the start of the range gets the style too. */
    public static final int GROWS_AT_START = 1;
    /** For `setRichStyle`: text that is inserted at the end of the range gets the style too. */
    public static final int GROWS_AT_END = 2;

    /** The capability that matches every style. */
    static final int ANY_STYLE = 0;

    /** Kept alive here: the engine holds only their addresses. */
    private final Set<RichStyle> styles = new HashSet<>();
    /** The size of `styles` after the last `forgetDroppedStyles`. */
    private int sizeAfterCleaning;

    /** Creates a text without styles. */
    public RichText(String text) {
        super(nativeCreateRichTextWithPlainText(text), RichTextCleaner::nativeRichTextRelease);
    }

    /** Creates a copy, which uses the same style objects. */
    public RichText(RichText other) {
        super(nativeCreateRichTextWithRichText(other.handle), RichTextCleaner::nativeRichTextRelease);
        styles.addAll(other.styles);
        keepAlive(other);
    }

    /** {@return the text without its styles} */
    public String getText() {
        return kept(nativeGetText(handle));
    }

    /** {@return the number of characters, as `String.length()` counts them} */
    public int length() {
        return kept(nativeGetTextLength(handle));
    }

    // Editing. ------------------------------------------------------------------------------------

    /** Adds characters at the end. */
    public void append(String text) {
        nativeAppendText(handle, text);
        keepAlive();
    }

    /** Adds another text with its styles at the end. */
    public void append(RichText other) {
        insert(length(), other);
    }

    /** Inserts characters at this position. */
    public void insert(int position, String text) {
        nativeInsertText(handle, position, text);
        keepAlive();
    }

    /** Inserts another text with its styles at this position. */
    public void insert(int position, RichText other) {
        replace(position, position, other);
    }

    /** Puts a text in place of the characters from `start` up to `end`. */
    public void replace(int start, int end, String text) {
        nativeReplaceText(handle, start, end, text);
        keepAlive();
    }

    /** Puts another text, with its styles, in place of the characters from `start` up to `end`. */
    public void replace(int start, int end, RichText other) {
        replace(start, end, other, /*otherStart=*/0, other.length());
    }

    /** Puts a part of another text, with its styles, in place of the characters from `start` up to `end`. */
    public void replace(int start, int end, RichText other, int otherStart, int otherEnd) {
        nativeReplaceRichTextSection(handle, start, end, other.handle,
                new int[] {otherStart, otherEnd});
        keepStyles(other, otherStart, otherEnd);
    }

    /** Deletes the characters from `start` up to `end`. */
    public void delete(int start, int end) {
        nativeDelete(handle, start, end);
        keepAlive();
    }

    /** {@return a new text with the characters from `start` up to `end` and their styles} */
    public RichText subSequence(int start, int end) {
        RichText part = new RichText("");
        part.replace(0, 0, this, start, end);
        return part;
    }

    // Styles. -------------------------------------------------------------------------------------

    /**
     * Gives the characters from `start` up to, but without, `end` this style. If a component shows this text already,
     * call its `setRichText` again to see the change. A style that is set a second time moves: make a new object for
     * each part.
     *
     * <p>A style for whole paragraphs, such as an alignment, always covers the paragraphs that the range touches. For
     * the paragraph of a cursor, `start` and `end` can be the same.
     */
    public void setRichStyle(RichStyle style, int start, int end) {
        setRichStyle(style, start, end, /*flags=*/0);
    }

    /**
     * Like the other `setRichStyle`. `flags` says whether the range grows when text is inserted at its edges:
     * GROWS_AT_START, GROWS_AT_END, both joined with `|`, or 0.
     */
    public void setRichStyle(RichStyle style, int start, int end, int flags) {
        styles.add(style);
        if (start == end && style.isForParagraphs()) {
            setStyleOfParagraphAt(start, style, flags);
        } else {
            nativeSetRichStyle(handle, style.getHandle(), start, end, flags);
        }
        keepAlive();
    }

    /**
     * Sets a style for the paragraph of a cursor. The engine does not find that paragraph if the cursor is at a line
     * break.
     */
    private void setStyleOfParagraphAt(int cursor, RichStyle style, int flags) {
        String text = getText();
        int start = cursor;
        int end = cursor;
        if (cursor >= 0 && cursor < text.length()) {
            start = text.lastIndexOf('\n', cursor - 1) + 1;
            int lineBreak = text.indexOf('\n', cursor);
            end = lineBreak < 0 ? text.length() : lineBreak + 1;
        }
        nativeSetRichStyle(handle, style.getHandle(), start, end, flags);
    }

    /** Removes this style from the text. */
    public void removeRichStyle(RichStyle style) {
        nativeRemoveRichStyle(handle, style.getHandle());
        styles.remove(style);
        keepAlive();
    }

    /** Removes all styles. */
    public void clearRichStyles() {
        nativeDeleteRichStyles(handle);
        forgetDroppedStyles();
    }

    /** {@return all styles with their ranges, in the order in which they were set} */
    public List<RangedRichStyle> getRichStyles() {
        return getRichStyles(/*start=*/0, length());
    }

    /** {@return the styles of the characters from `start` up to `end`, in the order in which they were set} */
    public List<RangedRichStyle> getRichStyles(int start, int end) {
        return kept(nativeGetRangedRichStylesByCapability(handle, start, end, ANY_STYLE));
    }

    /**
     * Returns the end of each section within which the styles stay the same, in the order of the text. The last one is
     * the end of the text.
     */
    public int[] getSectionEnds() {
        return kept(nativeFindAllTransitionPointsByCapability(handle, /*start=*/0, length(), ANY_STYLE));
    }

    /** Keeps the styles that came with a piece of the source. */
    private void keepStyles(RichText source, int start, int end) {
        for (RangedRichStyle range : source.getRichStyles(start, end)) {
            styles.add(range.style());
        }
        boolean hasDoubled = styles.size() > 2 * sizeAfterCleaning;
        if (hasDoubled) {  // after every edit, this would be very slow
            forgetDroppedStyles();
        }
    }

    /** Removes from `styles` what edits have removed from the text. */
    private void forgetDroppedStyles() {
        Set<RichStyle> left = new HashSet<>();
        getRichStyles().forEach(range -> left.add(range.style()));
        styles.retainAll(left);
        sizeAfterCleaning = styles.size();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateRichTextWithPlainText(String text);
    static native long nativeCreateRichTextWithRichText(long other);
    static native String nativeGetText(long handle);
    static native int nativeGetTextLength(long handle);
    static native void nativeAppendText(long handle, String text);
    static native void nativeAppendRichText(long handle, long other);
    static native void nativeInsertText(long handle, int index, String text);
    static native void nativeInsertRichText(long handle, int index, long other);
    static native void nativeInsertTextSection(long handle, int index, String text, int textStart,
            int textEnd);
    static native void nativeInsertRichTextSection(long handle, int index, long other, int otherStart,
            int otherEnd);
    static native void nativeReplaceText(long handle, int start, int end, String text);
    static native void nativeReplaceRichText(long handle, int start, int end, long other);
    static native void nativeReplaceTextSection(long handle, int start, int end, String text, int[] range);
    static native void nativeReplaceRichTextSection(long handle, int start, int end, long other, int[] range);
    static native void nativeDelete(long handle, int start, int end);
    static native void nativeDeleteAll(long handle);
    static native void nativeSubSequence(long handle, int start, int end);
    static native void nativeSetRichStyle(long handle, long style, int start, int end, int flags);
    static native void nativeRemoveRichStyle(long handle, long style);
    static native void nativeRemoveRichStyleByTypeId(long handle, int typeId);
    static native void nativeRemoveRichStyleByCapability(long handle, int capability);
    static native void nativeDeleteRichStyles(long handle);
    static native RangedRichStyle nativeGetRangedRichStyle(long handle, long style);
    static native List<RangedRichStyle> nativeGetRangedRichStylesByTypeId(long handle, int start, int end,
            int typeId);
    static native List<RangedRichStyle> nativeGetRangedRichStylesByCapability(long handle, int start, int end,
            int capability);
    static native int nativeFindNextTransitionPointByTypeId(long handle, int start, int end, int typeId);
    static native int nativeFindNextTransitionPointByCapability(long handle, int start, int end,
            int capability);
    static native int[] nativeFindAllTransitionPointsByTypeId(long handle, int start, int end, int typeId);
    static native int[] nativeFindAllTransitionPointsByCapability(long handle, int start, int end,
            int capability);

    static final class RichTextCleaner {
        static native void nativeRichTextRelease(long handle);
    }
}
