package kivo.qor.text;

import java.lang.ref.Reference;
import java.util.HashMap;
import java.util.HashSet;
import java.util.List;
import java.util.Map;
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
    /** The capability that matches every style. */
    public static final int ANY_STYLE = 0;

    /** The styles by their handles. Kept alive here: the engine holds only their addresses. */
    private final Map<Long, RichStyle> styles = new HashMap<>();
    /** The size of `styles` after the last `forgetDroppedStyles`. */
    private int sizeAfterCleaning;

    /** Creates a text without styles. */
    public RichText(String text) {
        super(nativeCreateRichTextWithPlainText(text), RichTextCleaner::nativeRichTextRelease);
    }

    /** Creates a copy, which uses the same style objects. */
    public RichText(RichText other) {
        super(nativeCreateRichTextWithRichText(other.handle), RichTextCleaner::nativeRichTextRelease);
        styles.putAll(other.styles);
        Reference.reachabilityFence(other);
    }

    /** {@return the text without its styles} */
    public String getText() {
        String text = nativeGetText(handle);
        Reference.reachabilityFence(this);
        return text;
    }

    /**
     * Gives the characters from `start` up to, but without, `end` this style. If a component shows this text already,
     * call its `setRichText` again to see the change. A style that is set a second time moves: make a new object for
     * each part.
     *
     * <p>A style for whole paragraphs, such as an alignment, always covers the paragraphs that the range touches. For
     * the paragraph of a cursor, `start` and `end` can be the same.
     */
    public void setRichStyle(RichStyle style, int start, int end) {
        styles.put(style.getHandle(), style);
        if (start == end && style.isForParagraphs()) {
            setStyleOfParagraphAt(start, style);
        } else {
            nativeSetRichStyle(handle, style.getHandle(), start, end, /*flags=*/0);
        }
        Reference.reachabilityFence(this);
    }

    /**
     * Sets a style for the paragraph of a cursor. The engine does not find that paragraph if the cursor is at a line
     * break.
     */
    private void setStyleOfParagraphAt(int cursor, RichStyle style) {
        String text = getText();
        int start = cursor;
        int end = cursor;
        if (cursor >= 0 && cursor < text.length()) {
            start = text.lastIndexOf('\n', cursor - 1) + 1;
            int lineBreak = text.indexOf('\n', cursor);
            end = lineBreak < 0 ? text.length() : lineBreak + 1;
        }
        nativeSetRichStyle(handle, style.getHandle(), start, end, /*flags=*/0);
    }

    /** Removes this style from the text. */
    public void removeRichStyle(RichStyle style) {
        nativeRemoveRichStyle(handle, style.getHandle());
        styles.remove(style.getHandle());
        Reference.reachabilityFence(this);
    }

    /** Adds another text with its styles at the end. */
    public void append(RichText other) {
        nativeAppendRichText(handle, other.handle);
        keepStyles(other, /*start=*/0, nativeGetTextLength(other.handle));
    }

    /** Puts a part of another text, with its styles, in place of the characters from `start` up to `end`. */
    public void replace(int start, int end, RichText other, int otherStart, int otherEnd) {
        nativeReplaceRichTextSection(handle, start, end, other.handle,
                new int[] {otherStart, otherEnd});
        keepStyles(other, otherStart, otherEnd);
    }

    /** Keeps the styles that came with a piece of the source. */
    private void keepStyles(RichText source, int start, int end) {
        for (long style : source.findStyles(start, end)) {
            styles.computeIfAbsent(style, source.styles::get);
        }
        boolean hasDoubled = styles.size() > 2 * sizeAfterCleaning;
        if (hasDoubled) {  // after every edit, this would be very slow
            forgetDroppedStyles();
        }
        Reference.reachabilityFence(this);
    }

    /** Removes from `styles` what edits have removed from the text. */
    private void forgetDroppedStyles() {
        styles.keySet().retainAll(findStyles(/*start=*/0, nativeGetTextLength(handle)));
        sizeAfterCleaning = styles.size();
    }

    private Set<Long> findStyles(int start, int end) {
        Set<Long> found = new HashSet<>();
        for (var range : nativeGetRangedRichStylesByCapability(handle, start, end, ANY_STYLE)) {
            found.add(range.style());
        }
        Reference.reachabilityFence(this);
        return found;
    }

    /** Creates the native text. */
    public static native long nativeCreateRichTextWithPlainText(String text);
    /** Creates a copy of the native text. */
    public static native long nativeCreateRichTextWithRichText(long other);
    /** Implements {@link #getText}. */
    public static native String nativeGetText(long handle);
    /** {@return the length in UTF-16 units, as `String.length()` counts them} */
    public static native int nativeGetTextLength(long handle);

    // Editing. ------------------------------------------------------------------------------------

    /** Adds characters at the end. */
    public static native void nativeAppendText(long handle, String text);
    /** Implements {@link #append}. */
    public static native void nativeAppendRichText(long handle, long other);
    /** Inserts characters at this index. */
    public static native void nativeInsertText(long handle, int index, String text);
    /** Inserts another rich text with its styles at this index. */
    public static native void nativeInsertRichText(long handle, int index, long other);
    /** Inserts a part of a text at this index. */
    public static native void nativeInsertTextSection(
            long handle, int index, String text, int textStart, int textEnd);
    /** Inserts a part of another rich text with its styles at this index. */
    public static native void nativeInsertRichTextSection(
            long handle, int index, long other, int otherStart, int otherEnd);
    /** Puts a text in place of the characters from `start` up to `end`. */
    public static native void nativeReplaceText(long handle, int start, int end, String text);
    /** Puts another rich text with its styles in place of the characters from `start` up to `end`. */
    public static native void nativeReplaceRichText(long handle, int start, int end, long other);
    /**
     * Puts a part of a text in place of the characters from `start` up to `end`. `range` is the start and the end of
     * that part.
     */
    public static native void nativeReplaceTextSection(
            long handle, int start, int end, String text, int[] range);
    /** Implements {@link #replace}. */
    public static native void nativeReplaceRichTextSection(
            long handle, int start, int end, long other, int[] range);
    /** Deletes the characters from `start` up to `end`. */
    public static native void nativeDelete(long handle, int start, int end);
    /** Deletes all characters. */
    public static native void nativeDeleteAll(long handle);
    /** Keeps only the characters from `start` up to `end`. */
    public static native void nativeSubSequence(long handle, int start, int end);

    // Styles. -------------------------------------------------------------------------------------

    // A capability is a mask of what a style can do. It matches the styles that have all of its bits.

    /**
     * Sets a style for a range. With flag 1, text that is inserted at its start gets the style too; with flag 2, text
     * at its end.
     */
    public static native void nativeSetRichStyle(
            long handle, long style, int start, int end, int flags);
    /** Implements {@link #removeRichStyle}. */
    public static native void nativeRemoveRichStyle(long handle, long style);
    /** Removes all styles of this type. */
    public static native void nativeRemoveRichStyleByTypeId(long handle, int typeId);
    /** Removes all styles that have all bits of this capability. */
    public static native void nativeRemoveRichStyleByCapability(long handle, int capability);
    /** Removes all styles. */
    public static native void nativeDeleteRichStyles(long handle);
    /** {@return the range of this style, or null if the text does not have it} */
    public static native RangedRichStyle nativeGetRangedRichStyle(long handle, long style);
    /** Returns the styles of this type in a range, in the order in which they were set. */
    public static native List<RangedRichStyle> nativeGetRangedRichStylesByTypeId(
            long handle, int start, int end, int typeId);
    /** Returns the styles in a range that have all bits of this capability, in the order in which they were set. */
    public static native List<RangedRichStyle> nativeGetRangedRichStylesByCapability(
            long handle, int start, int end, int capability);
    /** Returns where the next style of this type begins or ends, or `end` if there is none. */
    public static native int nativeFindNextTransitionPointByTypeId(
            long handle, int start, int end, int typeId);
    /** Returns where the next style with this capability begins or ends, or `end` if there is none. */
    public static native int nativeFindNextTransitionPointByCapability(
            long handle, int start, int end, int capability);
    /**
     * Returns all places where a style of this type begins or ends, and `end` as the last one. For a type that the text
     * does not have, the array is empty.
     */
    public static native int[] nativeFindAllTransitionPointsByTypeId(
            long handle, int start, int end, int typeId);
    /** Returns all places where a style with this capability begins or ends, and `end` as the last one. */
    public static native int[] nativeFindAllTransitionPointsByCapability(
            long handle, int start, int end, int capability);

    static final class RichTextCleaner {
        static native void nativeRichTextRelease(long handle);
    }
}
