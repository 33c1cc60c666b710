package kivo.qor.text;

import java.lang.ref.Reference;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.utils.NativeObject;

/**
 * Breaks a text into lines and draws it on a canvas. Call `doLayout` after the constructor and after each setter,
 * and then `draw`. `widthLimit` is the length of a line in pixels. Lines and positions in the text count from 0.
 */
public final class TextLayout extends NativeObject {
    /** Gives the lines of a paragraph, except its last, similar lengths. By default each line is filled. */
    public static final int BREAK_HIGH_QUALITY = 1;
    /** Breaks words wherever that is allowed. By default words are not broken. This needs BREAK_HIGH_QUALITY. */
    public static final int HYPHENATION_FULL = 2;
    /** Makes all lines but the last of a paragraph equally long, by wider spaces. Off by default. */
    public static final int JUSTIFY_INTER_WORD = 1;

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
        Reference.reachabilityFence(this);
    }

    /** Sets another text with styles. */
    public void setRichText(RichText text) {
        nativeSetRichText(handle, handleOf(text));
        richText = text;
        Reference.reachabilityFence(this);
    }

    /** Sets another paint. */
    public void setPaint(Paint paint) {
        nativeSetPaint(handle, handleOf(paint));
        this.paint = paint;
        Reference.reachabilityFence(this);
    }

    /**
     * Sets how lines are broken, words are hyphenated and lines are justified: the constants of this class, or 0 for
     * the defaults.
     */
    public void setStrategies(int lineBreak, int hyphenation, int justify) {
        nativeSetLineBreakStrategy(handle, lineBreak);
        nativeSetHyphenationStrategy(handle, hyphenation);
        nativeSetJustifyStrategy(handle, justify);
        Reference.reachabilityFence(this);
    }

    /** Breaks the text into lines. Call it before `draw` and before you ask for sizes. */
    public void doLayout() {
        nativeDoLayout(handle, /*remeasure=*/true, /*breakLines=*/true);
        Reference.reachabilityFence(this);
    }

    /** Draws the text at the origin of the canvas: call `canvas.translate` first to move it. */
    public void draw(Canvas canvas) {
        nativeDrawText(handle, canvas.getHandle());
        Reference.reachabilityFence(canvas);
        Reference.reachabilityFence(this);
    }

    /** {@return the height of the text in pixels} */
    public float getHeight() {
        float height = nativeGetHeight(handle);
        Reference.reachabilityFence(this);
        return height;
    }

    /** {@return the position in the text that is nearest to this point} */
    public int getOffsetAt(float x, float y) {
        int offset = nativeGetOffsetByCoordinates(handle, x, y);
        Reference.reachabilityFence(this);
        return offset;
    }

    /** Returns the x of a cursor at this position in the text, and the y of the top of its line, in pixels. */
    public float[] getCursorCoordinates(int offset) {
        float[] point = nativeGetCursorCoordinates(handle, offset);
        Reference.reachabilityFence(this);
        return point;
    }

    /** Creates an empty native layout. */
    public static native long nativeCreateTextLayout();
    /** Creates a native layout for a plain text. */
    public static native long nativeCreateTextLayoutWithText(
            String text, long paint, int widthLimit);
    /** Creates a native layout for a rich text. */
    public static native long nativeCreateTextLayoutWithRichText(
            long richText, long paint, int widthLimit);

    /** Implements {@link #setText}. */
    public static native void nativeSetText(long handle, String text);
    /** Implements {@link #setRichText}. */
    public static native void nativeSetRichText(long handle, long richText);
    /** Implements {@link #setPaint}. */
    public static native void nativeSetPaint(long handle, long paint);
    /** Sets the length of a line in pixels. */
    public static native void nativeSetWidthLimit(long handle, int width);
    /**
     * Sets how the direction of the text is found: one of the constants of {@link BidiAnalyzer}, by default
     * FIRST_STRONG_LTR.
     */
    public static native void nativeSetBidiStrategy(long handle, int strategy);
    /**
     * Sets which lines keep the free space of the font above and below the letters: 0, the default, only above the
     * first and below the last, 1 all, 2 none.
     */
    public static native void nativeSetFontPaddingStrategy(long handle, int strategy);
    /**
     * Sets how lines are broken: 0, the default, fills each line; 1 gives the lines of a paragraph, except its last,
     * similar lengths; 2 does so for the last line too.
     */
    public static native void nativeSetLineBreakStrategy(long handle, int strategy);
    /**
     * Sets how often words are broken: 0, the default, never; 1 sometimes; 2 wherever that is allowed. It needs line
     * break strategy 1 or 2.
     */
    public static native void nativeSetHyphenationStrategy(long handle, int strategy);
    /**
     * Sets whether the lines of a paragraph, except its last, are made equally long by wider spaces: 0, the default,
     * no; 1 yes.
     */
    public static native void nativeSetJustifyStrategy(long handle, int strategy);
    /** Sets whether a line gets higher if letters come from another, higher font. On by default. */
    public static native void nativeSetFallbackFontMetricsEnabled(long handle, boolean enabled);
    /**
     * Measures the text if `remeasure` is true, as it has to be after a new text or paint. Then breaks the text into
     * lines if `breakLines` is true.
     */
    public static native void nativeDoLayout(long handle, boolean remeasure, boolean breakLines);
    /** Implements {@link #draw}. */
    public static native void nativeDrawText(long handle, long canvas);

    // The whole text. -----------------------------------------------------------------------------

    /**
     * {@return the width of the longest line in pixels} `withTrailing` includes its last spaces.
     */
    public static native float nativeGetWidth(long handle, boolean withTrailing);
    /** Implements {@link #getHeight}. */
    public static native float nativeGetHeight(long handle);
    /** {@return the width in pixels that the text needs so that no paragraph is broken} */
    public static native float nativeGetWidthOfLongestParagraph(long handle);
    /** {@return the number of lines} */
    public static native int nativeGetLineCount(long handle);
    /** {@return the free space above the first line in pixels, as a negative number, or 0} */
    public static native float nativeGetTopPadding(long handle);
    /** {@return the free space below the last line in pixels} */
    public static native float nativeGetBottomPadding(long handle);
    /** {@return the position of the first character that an ellipsis replaces} */
    public static native int nativeGetEllipsisStart(long handle);
    /** {@return how many characters an ellipsis replaces} */
    public static native int nativeGetEllipsisCount(long handle);
    /** {@return the line at this y} */
    public static native int nativeGetLineIndexByCoordinate(long handle, float y);
    /** Implements {@link #getOffsetAt}. */
    public static native int nativeGetOffsetByCoordinates(long handle, float x, float y);

    // One line. -----------------------------------------------------------------------------------

    // For a line that does not exist, the top and the ascent are 1, the paddings 0, and other numbers -1.

    /**
     * Returns the width of a line in pixels. `withIndent` includes its indent, `withTrailing` its
     * last spaces.
     */
    public static native float nativeGetLineWidth(
            long handle, int line, boolean withIndent, boolean withTrailing);
    /** {@return the indent of a line in pixels} */
    public static native float nativeGetLineIndentWidth(long handle, int line);
    /** {@return the height of a line in pixels} */
    public static native float nativeGetLineHeight(long handle, int line);
    /** {@return the y of a line's baseline} */
    public static native float nativeGetLineBaseline(long handle, int line);
    /** {@return the y of a line's top} */
    public static native float nativeGetLineTop(long handle, int line);
    /** {@return the y of a line's bottom} */
    public static native float nativeGetLineBottom(long handle, int line);
    /** {@return how far a line reaches above its baseline, as a negative number} */
    public static native float nativeGetLineAscent(long handle, int line);
    /** {@return how far a line reaches below its baseline} */
    public static native float nativeGetLineDescent(long handle, int line);
    /** {@return the free space above the letters of a line, as a negative number} */
    public static native float nativeGetLineTopPadding(long handle, int line);
    /** {@return the free space below the letters of a line} */
    public static native float nativeGetLineBottomPadding(long handle, int line);
    /** {@return the position of a line's first character} */
    public static native int nativeGetBeginCharIndex(long handle, int line);
    /** Returns the position of a line's last character. `withTrailing` includes its last spaces. */
    public static native int nativeGetEndCharIndex(long handle, int line, boolean withTrailing);
    /** Returns the x where a line begins in its direction. `withIndent` includes its indent. */
    public static native float nativeGetLineStartPosition(
            long handle, int line, boolean withIndent);
    /**
     * Returns the x where a line ends in its direction. `withTrailing` includes its last spaces.
     */
    public static native float nativeGetLineEndPosition(
            long handle, int line, boolean withTrailing);
    /**
     * Returns the x of a line's left end. `withExtras` includes the indent or, in a line from right to left, the
     * spaces at its end.
     */
    public static native float nativeGetLineLeftPosition(long handle, int line, boolean withExtras);
    /**
     * Returns the x of a line's right end. `withExtras` includes the spaces at the end or, in a line from right to
     * left, the indent.
     */
    public static native float nativeGetLineRightPosition(
            long handle, int line, boolean withExtras);
    /** {@return whether a line runs from right to left} */
    public static native boolean nativeIsRtlLine(long handle, int line);
    /** {@return whether a line has a tab} */
    public static native boolean nativeIsLineWithTab(long handle, int line);
    /** {@return the position in the text that is nearest to this x in a line} */
    public static native int nativeGetOffsetByCoordinate(long handle, int line, float x);
    /** Writes the left, top, right and bottom edge of a line. */
    public static native void nativeGetLineBounds(long handle, int line, int[] bounds);

    // Offsets. ------------------------------------------------------------------------------------

    /** {@return the line that has the character at this position; -1 outside the text} */
    public static native int nativeGetLineIndexByCharIndex(long handle, int offset);
    /** {@return the x of a cursor at this position} */
    public static native float nativeGetCursorHorizontalCoordinate(long handle, int offset);
    /** Implements {@link #getCursorCoordinates}. */
    public static native float[] nativeGetCursorCoordinates(long handle, int offset);
    /**
     * Returns where a cursor comes to from this position by one step: 0 left, 1 right, 2 up, 3 down, 4 back, 5
     * forwards.
     */
    public static native int nativeGetOffsetByMoveDirection(long handle, int offset, int direction);
    /** {@return whether the character at this position runs from right to left} */
    public static native boolean nativeIsRtlChar(long handle, int offset);

    static final class TextLayoutCleaner {
        static native void nativeTextLayoutRelease(long handle);
    }
}
