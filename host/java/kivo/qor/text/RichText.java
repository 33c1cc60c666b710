package kivo.qor.text;

import java.lang.ref.Reference;
import java.util.HashMap;
import java.util.List;
import java.util.Map;
import kivo.qor.text.richstyles.RangedRichStyle;
import kivo.qor.text.richstyles.RichStyle;
import kivo.qor.utils.NativeObject;

/**
 * A text with styles over ranges of it, which follow every edit. Ends are exclusive, and a bad range
 * changes nothing. It ends on the UI thread.
 */
public final class RichText extends NativeObject {
    /** As a capability, it matches every style. */
    public static final int ANY_STYLE = 0;

    /** Those that the engine borrows, by their handles. */
    private Map<Long, RichStyle> mStyles = new HashMap<>();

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

    public void setRichStyle(RichStyle style, int start, int end) {
        mStyles.put(style.getHandle(), style);
        nativeSetRichStyle(handle, style.getHandle(), start, end, 0);
        Reference.reachabilityFence(this);
    }

    /** With the other's styles. */
    public void append(RichText other) {
        nativeAppendRichText(handle, other.handle);
        keepStyles(other);
    }

    /** Puts a piece of the other, with its styles, in place of [start, end). */
    public void replace(int start, int end, RichText other, int otherStart, int otherEnd) {
        nativeReplaceRichTextSection(handle, start, end, other.handle,
                new int[] {otherStart, otherEnd});
        keepStyles(other);
    }

    /** Those that are left after an edit, and those that came from its source. */
    private void keepStyles(RichText source) {
        Map<Long, RichStyle> kept = new HashMap<>();
        int length = nativeGetTextLength(handle);
        for (var range : nativeGetRangedRichStylesByCapability(handle, 0, length, ANY_STYLE)) {
            long style = range.style();
            kept.put(style, mStyles.getOrDefault(style, source.mStyles.get(style)));
        }
        mStyles = kept;
        Reference.reachabilityFence(source);
    }

    public static native long nativeCreateRichTextWithPlainText(String text);
    public static native long nativeCreateRichTextWithRichText(long other);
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
