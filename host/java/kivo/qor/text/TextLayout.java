package kivo.qor.text;

import java.lang.ref.Reference;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.utils.NativeObject;

/** Paragraphs in lines, as text components have them. Nothing changes before it is laid out. */
public final class TextLayout extends NativeObject {
    public static final int BREAK_HIGH_QUALITY = 1;
    public static final int HYPHENATION_FULL = 2;
    public static final int JUSTIFY_INTER_WORD = 1;

    // Kept alive here: the engine holds only their addresses.
    private Paint mPaint;
    private RichText mRichText;

    public TextLayout() {
        this(nativeCreateTextLayout(), null, null);
    }

    public TextLayout(String text, Paint paint, int widthLimit) {
        this(nativeCreateTextLayoutWithText(text, handleOf(paint), widthLimit), paint, null);
    }

    public TextLayout(RichText text, Paint paint, int widthLimit) {
        this(nativeCreateTextLayoutWithRichText(handleOf(text), handleOf(paint), widthLimit), paint,
                text);
    }

    private TextLayout(long handle, Paint paint, RichText richText) {
        super(handle, TextLayoutCleaner::nativeTextLayoutRelease);
        mPaint = paint;
        mRichText = richText;
    }

    public void setText(String text) {
        nativeSetText(handle, text);
        mRichText = null;
        Reference.reachabilityFence(this);
    }

    public void setRichText(RichText text) {
        nativeSetRichText(handle, handleOf(text));
        mRichText = text;
        Reference.reachabilityFence(this);
    }

    public void setPaint(Paint paint) {
        nativeSetPaint(handle, handleOf(paint));
        mPaint = paint;
        Reference.reachabilityFence(this);
    }

    public void setStrategies(int lineBreak, int hyphenation, int justify) {
        nativeSetLineBreakStrategy(handle, lineBreak);
        nativeSetHyphenationStrategy(handle, hyphenation);
        nativeSetJustifyStrategy(handle, justify);
        Reference.reachabilityFence(this);
    }

    public void doLayout() {
        nativeDoLayout(handle, true, true);
        Reference.reachabilityFence(this);
    }

    public void draw(Canvas canvas) {
        nativeDrawText(handle, canvas.getHandle());
        Reference.reachabilityFence(canvas);
        Reference.reachabilityFence(this);
    }

    public float getHeight() {
        float height = nativeGetHeight(handle);
        Reference.reachabilityFence(this);
        return height;
    }

    public int getOffsetAt(float x, float y) {
        int offset = nativeGetOffsetByCoordinates(handle, x, y);
        Reference.reachabilityFence(this);
        return offset;
    }

    public float[] getCursorCoordinates(int offset) {
        float[] point = nativeGetCursorCoordinates(handle, offset);
        Reference.reachabilityFence(this);
        return point;
    }

    public static native long nativeCreateTextLayout();
    public static native long nativeCreateTextLayoutWithText(
            String text, long paint, int widthLimit);
    public static native long nativeCreateTextLayoutWithRichText(
            long richText, long paint, int widthLimit);

    /** Implements {@link #setText}. */
    public static native void nativeSetText(long handle, String text);
    /** Implements {@link #setRichText}. */
    public static native void nativeSetRichText(long handle, long richText);
    /** Implements {@link #setPaint}. */
    public static native void nativeSetPaint(long handle, long paint);
    public static native void nativeSetWidthLimit(long handle, int width);
    /** One of BidiAnalyzer's. */
    public static native void nativeSetBidiStrategy(long handle, int strategy);
    /** 0 above the first line and below the last, 1 around each, 2 none. */
    public static native void nativeSetFontPaddingStrategy(long handle, int strategy);
    /** 0 greedy, 1 high quality, 2 balanced. */
    public static native void nativeSetLineBreakStrategy(long handle, int strategy);
    /** 0 none, 1 normal, 2 full. Greedy lines have no hyphens. */
    public static native void nativeSetHyphenationStrategy(long handle, int strategy);
    public static native void nativeSetJustifyStrategy(long handle, int strategy);
    public static native void nativeSetFallbackFontMetricsEnabled(long handle, boolean enabled);
    /** A new text or paint needs `remeasure`. */
    public static native void nativeDoLayout(long handle, boolean remeasure, boolean breakLines);
    /** Implements {@link #draw}. */
    public static native void nativeDrawText(long handle, long canvas);

    // The whole. `withTrailing` counts the spaces at the end of a line. ---------------------------

    public static native float nativeGetWidth(long handle, boolean withTrailing);
    /** Implements {@link #getHeight}. */
    public static native float nativeGetHeight(long handle);
    public static native float nativeGetWidthOfLongestParagraph(long handle);
    public static native int nativeGetLineCount(long handle);
    public static native float nativeGetTopPadding(long handle);
    public static native float nativeGetBottomPadding(long handle);
    public static native int nativeGetEllipsisStart(long handle);
    public static native int nativeGetEllipsisCount(long handle);
    public static native int nativeGetLineIndexByCoordinate(long handle, float y);
    /** Implements {@link #getOffsetAt}. */
    public static native int nativeGetOffsetByCoordinates(long handle, float x, float y);

    // One line. Without it: top and ascent 1, the paddings 0, other numbers -1. -------------------

    public static native float nativeGetLineWidth(
            long handle, int line, boolean withIndent, boolean withTrailing);
    public static native float nativeGetLineIndentWidth(long handle, int line);
    public static native float nativeGetLineHeight(long handle, int line);
    public static native float nativeGetLineBaseline(long handle, int line);
    public static native float nativeGetLineTop(long handle, int line);
    public static native float nativeGetLineBottom(long handle, int line);
    public static native float nativeGetLineAscent(long handle, int line);
    public static native float nativeGetLineDescent(long handle, int line);
    public static native float nativeGetLineTopPadding(long handle, int line);
    public static native float nativeGetLineBottomPadding(long handle, int line);
    public static native int nativeGetBeginCharIndex(long handle, int line);
    /** Returns the index of the line's last character. */
    public static native int nativeGetEndCharIndex(long handle, int line, boolean withTrailing);
    public static native float nativeGetLineStartPosition(
            long handle, int line, boolean withIndent);
    public static native float nativeGetLineEndPosition(
            long handle, int line, boolean withTrailing);
    /** The extras are the indent at the line's start, the trailing spaces at its end. */
    public static native float nativeGetLineLeftPosition(long handle, int line, boolean withExtras);
    public static native float nativeGetLineRightPosition(
            long handle, int line, boolean withExtras);
    public static native boolean nativeIsRtlLine(long handle, int line);
    public static native boolean nativeIsLineWithTab(long handle, int line);
    public static native int nativeGetOffsetByCoordinate(long handle, int line, float x);
    /** Writes left, top, right and bottom. */
    public static native void nativeGetLineBounds(long handle, int line, int[] bounds);

    // Offsets. ------------------------------------------------------------------------------------

    /** -1 outside the text. */
    public static native int nativeGetLineIndexByCharIndex(long handle, int offset);
    public static native float nativeGetCursorHorizontalCoordinate(long handle, int offset);
    /** The cursor's x, and the top of its line. */
    public static native float[] nativeGetCursorCoordinates(long handle, int offset);
    /** 0 left, 1 right, 2 up, 3 down, 4 before, 5 after. */
    public static native int nativeGetOffsetByMoveDirection(long handle, int offset, int direction);
    public static native boolean nativeIsRtlChar(long handle, int offset);

    static final class TextLayoutCleaner {
        static native void nativeTextLayoutRelease(long handle);
    }
}
