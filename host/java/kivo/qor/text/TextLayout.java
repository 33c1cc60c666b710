package kivo.qor.text;

import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.RectFloat;

/**
 * Breaks a text into lines and draws it on a canvas. Call `doLayout` after the constructor and after each setter,
 * and then `draw`. `widthLimit` is the length of a line in pixels. Lines and positions in the text count from 0. What
 * the methods return for a line that does not exist means nothing, except where they say so.
 */
public final class TextLayout extends NativeObject {
    /** Gives the lines of a paragraph, except its last, similar lengths. By default each line is filled. */
    public static final int BREAK_HIGH_QUALITY = 1;
    /** Like BREAK_HIGH_QUALITY, but for the last line too. */
    public static final int BREAK_BALANCED = 2;
    /** Breaks words now and then. By default words are not broken. This needs BREAK_HIGH_QUALITY. */
    public static final int HYPHENATION_NORMAL = 1;
    /** Breaks words wherever that is allowed. By default words are not broken. This needs BREAK_HIGH_QUALITY. */
    public static final int HYPHENATION_FULL = 2;
    /** Makes all lines but the last of a paragraph equally long, by wider spaces. Off by default. */
    public static final int JUSTIFY_INTER_WORD = 1;

    /** For `setFontPadding`: only above the first line and below the last one. */
    public static final int PADDING_OUTSIDE = 0;
    /** For `setFontPadding`: above and below each line. */
    public static final int PADDING_ALL_LINES = 1;
    /** For `setFontPadding`: nowhere. */
    public static final int PADDING_NONE = 2;

    /** For `getNextOffset`: to the left. */
    public static final int LEFT = 0;
    /** For `getNextOffset`: to the right. */
    public static final int RIGHT = 1;
    /** For `getNextOffset`: to the line above. */
    public static final int UP = 2;
    /** For `getNextOffset`: to the line below. */
    public static final int DOWN = 3;
    /** For `getNextOffset`: towards the start of the text. */
    public static final int BACK = 4;
    /** For `getNextOffset`: towards the end of the text. */
    public static final int FORWARDS = 5;

    // Kept alive here: the engine holds only their addresses.
    private Paint paint;
    private RichText richText;

    /** Creates a layout without a text and a paint. */
    public TextLayout() {
        this(nativeCreateTextLayout(), /*paint=*/null, /*richText=*/null);
    }

    /** Creates a layout for a text in one paint. */
    public TextLayout(String text, Paint paint, int widthLimit) {
        this(nativeCreateTextLayoutWithText(text, handleOf(paint), widthLimit), paint,
                /*richText=*/null);
    }

    /** Creates a layout for a text with styles. The paint counts where no style says otherwise. */
    public TextLayout(RichText text, Paint paint, int widthLimit) {
        this(nativeCreateTextLayoutWithRichText(handleOf(text), handleOf(paint), widthLimit), paint,
                text);
    }

    private TextLayout(long handle, Paint paint, RichText richText) {
        super(handle, TextLayoutCleaner::nativeTextLayoutRelease);
        this.paint = paint;
        this.richText = richText;
    }

    /** Sets another text. */
    public void setText(String text) {
        nativeSetText(handle, text);
        richText = null;
        keepAlive();
    }

    /** Sets another text with styles. */
    public void setRichText(RichText text) {
        nativeSetRichText(handle, handleOf(text));
        richText = text;
        keepAlive();
    }

    /** Sets another paint. */
    public void setPaint(Paint paint) {
        nativeSetPaint(handle, handleOf(paint));
        this.paint = paint;
        keepAlive();
    }

    /** Sets the length of a line in pixels. */
    public void setWidthLimit(int width) {
        nativeSetWidthLimit(handle, width);
        keepAlive();
    }

    /**
     * Sets how lines are broken, words are hyphenated and lines are justified: the constants of this class, or 0 for
     * the defaults.
     */
    public void setStrategies(int lineBreak, int hyphenation, int justify) {
        nativeSetLineBreakStrategy(handle, lineBreak);
        nativeSetHyphenationStrategy(handle, hyphenation);
        nativeSetJustifyStrategy(handle, justify);
        keepAlive();
    }

    /**
     * Sets how the direction of a paragraph is found: a constant of {@link BidiAnalyzer}, by default FIRST_STRONG_LTR.
     */
    public void setBidiStrategy(int strategy) {
        nativeSetBidiStrategy(handle, strategy);
        keepAlive();
    }

    /** Sets which lines keep the free space of the font above and below the letters: PADDING_OUTSIDE by default. */
    public void setFontPadding(int padding) {
        nativeSetFontPaddingStrategy(handle, padding);
        keepAlive();
    }

    /** Sets whether a line gets higher if letters come from another, higher font. On by default. */
    public void setFallbackFontMetrics(boolean enabled) {
        nativeSetFallbackFontMetricsEnabled(handle, enabled);
        keepAlive();
    }

    /** Breaks the text into lines. Call it before `draw` and before you ask for sizes. */
    public void doLayout() {
        nativeDoLayout(handle, /*remeasure=*/true, /*breakLines=*/true);
        keepAlive();
    }

    /** Draws the text at the origin of the canvas: call `canvas.translate` first to move it. */
    public void draw(Canvas canvas) {
        nativeDrawText(handle, canvas.getHandle());
        keepAlive(canvas);
    }

    /** {@return the width of the longest line in pixels, without the spaces at its end} */
    public float getWidth() {
        return kept(nativeGetWidth(handle, /*withTrailing=*/false));
    }

    /** {@return the height of the text in pixels} */
    public float getHeight() {
        return kept(nativeGetHeight(handle));
    }

    /** {@return the width in pixels that the text needs so that no paragraph is broken} */
    public float getUnbrokenWidth() {
        return kept(nativeGetWidthOfLongestParagraph(handle));
    }

    /** {@return the position of the first character that an ellipsis replaces} */
    public int getEllipsisStart() {
        return kept(nativeGetEllipsisStart(handle));
    }

    /** {@return how many characters an ellipsis replaces} */
    public int getEllipsisCount() {
        return kept(nativeGetEllipsisCount(handle));
    }

    // Lines. --------------------------------------------------------------------------------------

    /** {@return the number of lines} */
    public int getLineCount() {
        return kept(nativeGetLineCount(handle));
    }

    /**
     * Returns the place of a line in pixels, without its indent and the spaces at its end. Returns null if there is no
     * such line.
     */
    public RectFloat getLineBounds(int line) {
        if (line < 0 || line >= getLineCount()) {
            return null;
        }
        return kept(new RectFloat(nativeGetLineLeftPosition(handle, line, /*withExtras=*/false),
                nativeGetLineTop(handle, line), nativeGetLineRightPosition(handle, line, /*withExtras=*/false),
                nativeGetLineBottom(handle, line)));
    }

    /** {@return the y of a line's baseline} */
    public float getLineBaseline(int line) {
        return kept(nativeGetLineBaseline(handle, line));
    }

    /** {@return the position of a line's first character} */
    public int getLineStart(int line) {
        return kept(nativeGetBeginCharIndex(handle, line));
    }

    /** {@return the position behind a line's last character, without a line break} */
    public int getLineEnd(int line) {
        return kept(nativeGetEndCharIndex(handle, line, /*withTrailing=*/true)) + 1;
    }

    /** {@return whether a line runs from right to left} */
    public boolean isLineRtl(int line) {
        return kept(nativeIsRtlLine(handle, line));
    }

    /** {@return the line at this y} */
    public int getLineAt(float y) {
        return kept(nativeGetLineIndexByCoordinate(handle, y));
    }

    /** {@return the line that has the character at this position; -1 outside the text} */
    public int getLineOf(int offset) {
        return kept(nativeGetLineIndexByCharIndex(handle, offset));
    }

    // Positions in the text. ----------------------------------------------------------------------

    /** {@return the position in the text that is nearest to this point} */
    public int getOffsetAt(float x, float y) {
        return kept(nativeGetOffsetByCoordinates(handle, x, y));
    }

    /** Returns the x of a cursor at this position in the text, and the y of the top of its line, in pixels. */
    public float[] getCursorCoordinates(int offset) {
        return kept(nativeGetCursorCoordinates(handle, offset));
    }

    /** Returns where a cursor comes to from this position by one step in a direction, such as LEFT or DOWN. */
    public int getNextOffset(int offset, int direction) {
        return kept(nativeGetOffsetByMoveDirection(handle, offset, direction));
    }

    /** {@return whether the character at this position runs from right to left} */
    public boolean isRtlAt(int offset) {
        return kept(nativeIsRtlChar(handle, offset));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreateTextLayout();
    static native long nativeCreateTextLayoutWithText(String text, long paint, int widthLimit);
    static native long nativeCreateTextLayoutWithRichText(long richText, long paint, int widthLimit);
    static native void nativeSetText(long handle, String text);
    static native void nativeSetRichText(long handle, long richText);
    static native void nativeSetPaint(long handle, long paint);
    static native void nativeSetWidthLimit(long handle, int width);
    static native void nativeSetBidiStrategy(long handle, int strategy);
    static native void nativeSetFontPaddingStrategy(long handle, int strategy);
    static native void nativeSetLineBreakStrategy(long handle, int strategy);
    static native void nativeSetHyphenationStrategy(long handle, int strategy);
    static native void nativeSetJustifyStrategy(long handle, int strategy);
    static native void nativeSetFallbackFontMetricsEnabled(long handle, boolean enabled);
    static native void nativeDoLayout(long handle, boolean remeasure, boolean breakLines);
    static native void nativeDrawText(long handle, long canvas);
    static native float nativeGetWidth(long handle, boolean withTrailing);
    static native float nativeGetHeight(long handle);
    static native float nativeGetWidthOfLongestParagraph(long handle);
    static native int nativeGetLineCount(long handle);
    static native float nativeGetTopPadding(long handle);
    static native float nativeGetBottomPadding(long handle);
    static native int nativeGetEllipsisStart(long handle);
    static native int nativeGetEllipsisCount(long handle);
    static native int nativeGetLineIndexByCoordinate(long handle, float y);
    static native int nativeGetOffsetByCoordinates(long handle, float x, float y);
    static native float nativeGetLineWidth(long handle, int line, boolean withIndent, boolean withTrailing);
    static native float nativeGetLineIndentWidth(long handle, int line);
    static native float nativeGetLineHeight(long handle, int line);
    static native float nativeGetLineBaseline(long handle, int line);
    static native float nativeGetLineTop(long handle, int line);
    static native float nativeGetLineBottom(long handle, int line);
    static native float nativeGetLineAscent(long handle, int line);
    static native float nativeGetLineDescent(long handle, int line);
    static native float nativeGetLineTopPadding(long handle, int line);
    static native float nativeGetLineBottomPadding(long handle, int line);
    static native int nativeGetBeginCharIndex(long handle, int line);
    static native int nativeGetEndCharIndex(long handle, int line, boolean withTrailing);
    static native float nativeGetLineStartPosition(long handle, int line, boolean withIndent);
    static native float nativeGetLineEndPosition(long handle, int line, boolean withTrailing);
    static native float nativeGetLineLeftPosition(long handle, int line, boolean withExtras);
    static native float nativeGetLineRightPosition(long handle, int line, boolean withExtras);
    static native boolean nativeIsRtlLine(long handle, int line);
    static native boolean nativeIsLineWithTab(long handle, int line);
    static native int nativeGetOffsetByCoordinate(long handle, int line, float x);
    static native void nativeGetLineBounds(long handle, int line, int[] bounds);
    static native int nativeGetLineIndexByCharIndex(long handle, int offset);
    static native float nativeGetCursorHorizontalCoordinate(long handle, int offset);
    static native float[] nativeGetCursorCoordinates(long handle, int offset);
    static native int nativeGetOffsetByMoveDirection(long handle, int offset, int direction);
    static native boolean nativeIsRtlChar(long handle, int offset);

    static final class TextLayoutCleaner {
        static native void nativeTextLayoutRelease(long handle);
    }
}
