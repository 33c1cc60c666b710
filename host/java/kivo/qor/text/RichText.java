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
 * A text with styles over ranges of it, which follow every edit. Ends are exclusive, and a bad range
 * changes nothing. It ends on the UI thread.
 *
 * <p>Letters that the font joins into one glyph, such as "fl" or the Arabic lam-alef, have the style of
 * the first. The font feature `liga=0` of the text that shows them keeps Latin ones apart.
 */
public final class RichText extends NativeObject {
    /** As a capability, it matches every style. */
    public static final int ANY_STYLE = 0;

    /** The styles by their handles. Kept alive here: the engine holds only their addresses. */
    private final Map<Long, RichStyle> mStyles = new HashMap<>();
    /** The size of `mStyles` after it was last cleared of the styles that edits had dropped. */
    private int mStylesAfterSweep;

    public RichText(String text) {
        super(nativeCreateRichTextWithPlainText(text), RichTextCleaner::nativeRichTextRelease);
    }

    /** Shares the other's styles. */
    public RichText(RichText other) {
        super(nativeCreateRichTextWithRichText(other.handle), RichTextCleaner::nativeRichTextRelease);
        mStyles.putAll(other.mStyles);
        Reference.reachabilityFence(other);
    }

    public String getText() {
        String text = nativeGetText(handle);
        Reference.reachabilityFence(this);
        return text;
    }

    /**
     * A text that shows this one already shows the style after another `setRichText`. One for whole
     * paragraphs, such as an alignment, may also be set at a cursor: start and end are the same then.
     */
    public void setRichStyle(RichStyle style, int start, int end) {
        mStyles.put(style.getHandle(), style);
        String text = start == end && style.isForParagraphs() ? getText() : "";
        if (start >= 0 && start < text.length()) {
            start = text.lastIndexOf('\n', start - 1) + 1;
            end = text.indexOf('\n', end) + 1;
            end = end == 0 ? text.length() : end;
        }
        nativeSetRichStyle(handle, style.getHandle(), start, end, 0);
        Reference.reachabilityFence(this);
    }

    /** Removes the style from the whole text. */
    public void removeRichStyle(RichStyle style) {
        nativeRemoveRichStyle(handle, style.getHandle());
        mStyles.remove(style.getHandle());
        Reference.reachabilityFence(this);
    }

    /** With the other's styles. */
    public void append(RichText other) {
        nativeAppendRichText(handle, other.handle);
        keepStyles(other, 0, nativeGetTextLength(other.handle));
    }

    /** Puts a piece of the other, with its styles, in place of [start, end). */
    public void replace(int start, int end, RichText other, int otherStart, int otherEnd) {
        nativeReplaceRichTextSection(handle, start, end, other.handle,
                new int[] {otherStart, otherEnd});
        keepStyles(other, otherStart, otherEnd);
    }

    /** Keeps the styles that came with a piece of the source. */
    private void keepStyles(RichText source, int start, int end) {
        for (long style : source.findStyles(start, end)) {
            mStyles.computeIfAbsent(style, source.mStyles::get);
        }
        // To list them all after every edit would make building a long text very slow.
        if (mStyles.size() > 2 * mStylesAfterSweep) {
            mStyles.keySet().retainAll(findStyles(0, nativeGetTextLength(handle)));
            mStylesAfterSweep = mStyles.size();
        }
        Reference.reachabilityFence(this);
    }

    private Set<Long> findStyles(int start, int end) {
        Set<Long> styles = new HashSet<>();
        for (var range : nativeGetRangedRichStylesByCapability(handle, start, end, ANY_STYLE)) {
            styles.add(range.style());
        }
        Reference.reachabilityFence(this);
        return styles;
    }

    public static native long nativeCreateRichTextWithPlainText(String text);
    public static native long nativeCreateRichTextWithRichText(long other);
    /** Implements {@link #getText}. */
    public static native String nativeGetText(long handle);
    public static native int nativeGetTextLength(long handle);

    // Editing. A rich source brings its styles along. ---------------------------------------------

    public static native void nativeAppendText(long handle, String text);
    public static native void nativeAppendRichText(long handle, long other);
    public static native void nativeInsertText(long handle, int index, String text);
    public static native void nativeInsertRichText(long handle, int index, long other);
    public static native void nativeInsertTextSection(
            long handle, int index, String text, int textStart, int textEnd);
    public static native void nativeInsertRichTextSection(
            long handle, int index, long other, int otherStart, int otherEnd);
    public static native void nativeReplaceText(long handle, int start, int end, String text);
    public static native void nativeReplaceRichText(long handle, int start, int end, long other);
    /** `range` is the start and the end of the part to take. */
    public static native void nativeReplaceTextSection(
            long handle, int start, int end, String text, int[] range);
    /** Implements {@link #replace}. */
    public static native void nativeReplaceRichTextSection(
            long handle, int start, int end, long other, int[] range);
    public static native void nativeDelete(long handle, int start, int end);
    public static native void nativeDeleteAll(long handle);
    /** Keeps only that range. */
    public static native void nativeSubSequence(long handle, int start, int end);

    // Styles. A capability matches those that have all of its bits. -------------------------------

    /** A style that is set already moves. */
    public static native void nativeSetRichStyle(
            long handle, long style, int start, int end, int flags);
    /** Implements {@link #removeRichStyle}. */
    public static native void nativeRemoveRichStyle(long handle, long style);
    public static native void nativeRemoveRichStyleByTypeId(long handle, int typeId);
    public static native void nativeRemoveRichStyleByCapability(long handle, int capability);
    public static native void nativeDeleteRichStyles(long handle);
    public static native RangedRichStyle nativeGetRangedRichStyle(long handle, long style);
    /** In the order in which they were set. */
    public static native List<RangedRichStyle> nativeGetRangedRichStylesByTypeId(
            long handle, int start, int end, int typeId);
    public static native List<RangedRichStyle> nativeGetRangedRichStylesByCapability(
            long handle, int start, int end, int capability);
    /** Where the next such style begins or ends, or else `end`. */
    public static native int nativeFindNextTransitionPointByTypeId(
            long handle, int start, int end, int typeId);
    public static native int nativeFindNextTransitionPointByCapability(
            long handle, int start, int end, int capability);
    /** They finish with `end`; there are none for a type that was not set. */
    public static native int[] nativeFindAllTransitionPointsByTypeId(
            long handle, int start, int end, int typeId);
    public static native int[] nativeFindAllTransitionPointsByCapability(
            long handle, int start, int end, int capability);

    static final class RichTextCleaner {
        static native void nativeRichTextRelease(long handle);
    }
}
