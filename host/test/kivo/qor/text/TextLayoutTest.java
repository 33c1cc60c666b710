package kivo.qor.text;

import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.text.TextLayout.*;
import static org.junit.Assert.*;

import java.util.List;
import java.util.function.IntFunction;
import kivo.qor.components.Text;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.richstyles.*;
import kivo.qor.utils.RectFloat;
import org.junit.Test;

public class TextLayoutTest extends TextFixture {
    // Directions in which a cursor moves.
    private static final int LEFT = 0;
    private static final int RIGHT = 1;
    private static final int DOWN = 3;

    /** The paint of most layouts. Its only letter, an A, is 10 pixels wide. */
    private final Paint paint = boxPaint();
    private final float ascent = paint.getFontMetrics().ascent;
    private final float descent = paint.getFontMetrics().descent;
    /** The height of a line without padding. */
    private final float height = descent - ascent;

    /** Breaks the text into lines, and returns the handle of the layout. */
    private static long layOut(TextLayout layout) {
        layout.doLayout();
        return handleOf(layout);
    }

    /** Returns a paint with the default font, for English texts. */
    private static Paint sansPaint() {
        Paint sans = paintOf(Font.getDefault());
        sans.setLocales("en-US");
        return sans;
    }

    /**
     * Lays out a line of four letters, and a line of three with an indent of 7 pixels. The lines have no padding. The
     * second line begins at the offset 5.
     */
    private long layOutTwoLines() {
        RichText text = new RichText("AAAA\nAAA");
        text.setRichStyle(new IndentRichStyle(7), 5, 8);
        TextLayout layout = new TextLayout(text, paint, 100);
        int noPadding = 2;
        nativeSetFontPaddingStrategy(handleOf(layout), noPadding);
        return layOut(layout);
    }

    /** A getter of a line, and its results for the second line and for a line that does not exist. */
    private record Measure(String name, IntFunction<Object> of, Object second, Object missing) {}

    @Test
    public void linesHaveTheirMeasuresAndMissingLinesDefaults() {
        long h = layOutTwoLines();
        // `withIndent` includes the indent, and `withTrailing` the spaces at the end. `withExtras` includes whichever
        // of them is on that side.
        Measure[] measures = {
            new Measure("width",
                    line -> nativeGetLineWidth(h, line, /*withIndent=*/true, /*withTrailing=*/true),
                    37f, -1f),
            new Measure("indent", line -> nativeGetLineIndentWidth(h, line), 7f, -1f),
            new Measure("height", line -> nativeGetLineHeight(h, line), height, -1f),
            new Measure("baseline", line -> nativeGetLineBaseline(h, line), height - ascent, -1f),
            new Measure("top", line -> nativeGetLineTop(h, line), height, 1f),
            new Measure("bottom", line -> nativeGetLineBottom(h, line), 2 * height, -1f),
            new Measure("ascent", line -> nativeGetLineAscent(h, line), ascent, 1f),
            new Measure("descent", line -> nativeGetLineDescent(h, line), descent, -1f),
            new Measure("top padding", line -> nativeGetLineTopPadding(h, line), 0f, 0f),
            new Measure("bottom padding", line -> nativeGetLineBottomPadding(h, line), 0f, 0f),
            new Measure("first character", line -> nativeGetBeginCharIndex(h, line), 5, -1),
            new Measure("last character",
                    line -> nativeGetEndCharIndex(h, line, /*withTrailing=*/true), 7, -1),
            new Measure("start",
                    line -> nativeGetLineStartPosition(h, line, /*withIndent=*/false), 7f, -1f),
            new Measure("end",
                    line -> nativeGetLineEndPosition(h, line, /*withTrailing=*/true), 37f, -1f),
            new Measure("left",
                    line -> nativeGetLineLeftPosition(h, line, /*withExtras=*/true), 0f, -1f),
            new Measure("right",
                    line -> nativeGetLineRightPosition(h, line, /*withExtras=*/true), 37f, -1f),
            new Measure("is right to left", line -> nativeIsRtlLine(h, line), false, false),
            new Measure("has a tab", line -> nativeIsLineWithTab(h, line), false, false),
            // The offset 6 is the nearest one: it lies at x = 17, after the indent and a letter.
            new Measure("offset at x = 16", line -> nativeGetOffsetByCoordinate(h, line, 16), 6, -1),
        };
        for (Measure measure : measures) {
            assertEquals(measure.name, measure.second, measure.of.apply(1));
            assertEquals(measure.name, measure.missing, measure.of.apply(-1));
            assertEquals(measure.name, measure.missing, measure.of.apply(2));
        }
    }

    @Test
    public void layoutIsAsWideAsItsLongestLine() {
        long h = layOutTwoLines();
        assertEquals(List.of(40f, 40f, 2 * height),
                List.of(nativeGetWidth(h, /*withTrailing=*/true),
                        nativeGetWidthOfLongestParagraph(h), nativeGetHeight(h)));
    }

    @Test
    public void lineBoundsReplaceTheFirstFourNumbers() {
        long h = layOutTwoLines();
        // A missing line and a short array change nothing.
        int[] bounds = {9, 9, 9, 9, 9};
        nativeGetLineBounds(h, 2, bounds);
        nativeGetLineBounds(h, 1, new int[3]);
        nativeGetLineBounds(h, 1, null);
        assertEquals(9, bounds[0]);

        nativeGetLineBounds(h, 1, bounds);
        assertArrayEquals(ints(7, (int) height, 37, (int) (2 * height), 9), bounds);
    }

    @Test
    public void cursorStandsBeforeTheCharacterAtItsOffset() {
        long h = layOutTwoLines();
        // Offset 6 follows the indent of 7 and one letter. An offset of -1 gives 0.
        assertArrayEquals(new float[] {17, height}, nativeGetCursorCoordinates(h, 6), 0);
        assertArrayEquals(new float[] {0, 0}, nativeGetCursorCoordinates(h, -1), 0);
        assertEquals(17, nativeGetCursorHorizontalCoordinate(h, 6), 0);
        assertEquals(0, nativeGetCursorHorizontalCoordinate(h, -1), 0);

        assertEquals(1, nativeGetLineIndexByCoordinate(h, height + 1));
        assertEquals(6, nativeGetOffsetByCoordinates(h, 16, height + 1));
    }

    @Test
    public void paddingsComeFromTheFont() {
        Paint serif = paintOf(new Font("DejaVu Serif", Font.REGULAR, false));
        Paint.FontMetrics font = serif.getFontMetrics();
        long h = layOut(new TextLayout("A", serif, 100));
        assertTrue(font.top < font.ascent && font.bottom > font.descent);
        assertEquals(font.top - font.ascent, nativeGetTopPadding(h), 0.001);
        assertEquals(font.top - font.ascent, nativeGetLineTopPadding(h, 0), 0.001);
        assertEquals(font.bottom - font.descent, nativeGetBottomPadding(h), 0.001);
        assertEquals(font.bottom - font.descent, nativeGetLineBottomPadding(h, 0), 0.001);
    }

    @Test
    public void cursorMovesByALetterOrALine() {
        long h = layOut(new TextLayout("AA\nAA", paint, 100));
        int unknown = 6;
        // Offset, direction and new offset.
        int[][] moves = {
            {1, RIGHT, 2},
            {1, LEFT, 0},
            {1, 0x100 | RIGHT, 2},  // only the low byte of the direction counts
            {1, DOWN, 4},
            {1, unknown, 0},
            // From outside the text, each step leads to the nearest end.
            {-1, RIGHT, 0},
            {9, LEFT, 5},
        };
        for (int[] move : moves) {
            assertEquals(move[2], nativeGetOffsetByMoveDirection(h, move[0], move[1]));
        }
    }

    @Test
    public void newTextLimitsOffsetsBeforeItIsLaidOut() {
        TextLayout layout = new TextLayout("AA\nAA", paint, 100);
        long h = layOut(layout);
        assertEquals(1, nativeGetLineIndexByCharIndex(h, 4));
        assertEquals(-1, nativeGetLineIndexByCharIndex(h, 5));

        layout.setText("A");
        assertEquals(-1, nativeGetLineIndexByCharIndex(h, 4));
        assertEquals(1, nativeGetOffsetByMoveDirection(h, 4, LEFT));
        layout.setRichText(null);
        assertEquals(-1, nativeGetLineIndexByCharIndex(h, 0));
        assertEquals(0, nativeGetOffsetByMoveDirection(h, 0, RIGHT));
    }

    @Test
    public void oldLinesStayUntilTheTextIsMeasuredAgain() {
        RichText rich = new RichText("AAA\t\u05D0\u05D1 ".repeat(20));
        rich.setRichStyle(new UnderlineRichStyle(), 2, 100);
        TextLayout layout = new TextLayout(rich, paint, 100);
        long h = layOut(layout);
        int lines = nativeGetLineCount(h);
        Pixels pixels = new Pixels(100, 500);
        // The rich text is cut to its first three characters, and then replaced by another text.
        for (Runnable change : List.<Runnable>of(() -> RichText.nativeSubSequence(handleOf(rich), 0, 3),
                () -> layout.setText("A"))) {
            change.run();
            nativeDoLayout(h, /*remeasure=*/false, /*breakLines=*/true);
            nativeDrawText(h, pixels.canvas());
            assertEquals(lines, nativeGetLineCount(h));
            // The first text repeats 7 characters 20 times. Of the last 7, 137 is the first Hebrew letter, and 139 the
            // space.
            assertTrue(nativeIsRtlChar(h, 137) && nativeIsLineWithTab(h, 0));
            assertTrue(nativeGetCursorCoordinates(h, 139)[1] > 0);
        }

        // Measures the text "A".
        layout.doLayout();
        assertEquals(10, nativeGetWidth(h, /*withTrailing=*/true), 0);
        assertEquals("AAA", rich.getText());
    }

    @Test
    public void hyphenationFillsTheFirstLine() {
        TextLayout layout = new TextLayout(
                "an extraordinarily considerate representation", sansPaint(), 130);
        long h = layOut(layout);
        int endWithoutHyphen = nativeGetEndCharIndex(h, 0, /*withTrailing=*/true);

        // Now a part of the second word fits too.
        layout.setStrategies(BREAK_HIGH_QUALITY, HYPHENATION_FULL, /*justify=*/0);
        layout.doLayout();
        assertTrue(nativeGetEndCharIndex(h, 0, /*withTrailing=*/true) > endWithoutHyphen);
    }

    @Test
    public void justifiedLineFillsTheWidth() {
        TextLayout layout = new TextLayout("to be or not to be that is", sansPaint(), 130);
        long h = layOut(layout);
        layout.setStrategies(/*lineBreak=*/0, /*hyphenation=*/0, JUSTIFY_INTER_WORD);
        nativeSetWidthLimit(h, 150);
        nativeSetBidiStrategy(h, 0x100 | BidiAnalyzer.RTL);  // only the low byte counts
        layout.doLayout();
        assertEquals(150, nativeGetLineWidth(h, 0, /*withIndent=*/true, /*withTrailing=*/false), 0.5);
        assertTrue(nativeIsRtlLine(h, 0));
    }

    @Test
    public void lineGrowsForACharacterOfAHigherFont() {
        // The default font lacks this Chinese character.
        TextLayout layout = new TextLayout("\u6F22", sansPaint(), 130);
        long h = layOut(layout);
        // An ascent is negative, so the smaller number belongs to the higher line.
        float withFallback = nativeGetLineAscent(h, 0);
        nativeSetFallbackFontMetricsEnabled(h, false);
        layout.doLayout();
        assertTrue(nativeGetLineAscent(h, 0) > withFallback);
    }

    @Test
    public void ellipsisReportsTheReplacedCharacters() {
        paint.setMultipleLine(false);
        paint.setTruncationMode(3);  // at the end
        long h = layOut(new TextLayout("A".repeat(30), paint, 100));
        // Ten letters would fill the width. Some of them give way to the ellipsis.
        assertTrue(nativeGetEllipsisStart(h) > 0 && nativeGetEllipsisStart(h) < 10);
        assertEquals(30, nativeGetEllipsisStart(h) + nativeGetEllipsisCount(h));
    }

    @Test
    public void movedCanvasShowsEveryLineInItsClip() {
        long h = layOut(new TextLayout("A\n".repeat(30), paint, 100));
        for (int shift : ints(100, -300)) {
            Pixels pixels = new Pixels(20, 200);
            pixels.canvas.translate(0, shift);
            nativeDrawText(h, pixels.canvas());
            for (int line = 0; line < 30; line++) {
                // A pixel inside the letter, 5 above the baseline. It may lie outside the picture.
                int y = (int) nativeGetLineBaseline(h, line) - 5 + shift;
                assertTrue("line " + line, y < 0 || y >= 200 || pixels.at(5, y) == RED);
            }
        }
    }

    @Test
    public void bottomAlignedTextStandsAtTheBottomOfTheClip() {
        paint.setTextAlign(Text.ALIGN_BOTTOM);
        long h = layOut(new TextLayout("A", paint, 100));
        Pixels pixels = new Pixels(20, 200);
        pixels.canvas.clipRect(new RectFloat(0, 50, 20, 150), Canvas.INSIDE);
        nativeDrawText(h, pixels.canvas());
        // A pixel inside the letter, 5 above the baseline.
        assertEquals(RED,
                pixels.at(5, (int) (150 - nativeGetHeight(h) + nativeGetLineBaseline(h, 0)) - 5));
    }

    @Test
    public void layoutDrawsAfterGettingAPaint() {
        TextLayout layout = new TextLayout();
        long h = handleOf(layout);
        Pixels pixels = new Pixels(20, 40);
        nativeDrawText(h, pixels.canvas());  // draws nothing yet

        layout.setText("A");
        layout.setPaint(paint);
        layout.doLayout();
        nativeDrawText(h, /*canvas=*/0);  // ignored
        nativeDrawText(h, pixels.canvas());
        assertEquals(RED, pixels.at(5, (int) nativeGetLineBaseline(h, 0) - 5));
    }

    @Test
    public void droppedLayoutsLeakNoMemory() throws Exception {
        // Each text is so long that its characters need memory of their own.
        Runnable makeAndDrop = () -> {
            Font font = new Font("serif", 700, false);
            RichText text = new RichText("A text too long to lie inside its string");
            text.setRichStyle(new FontRichStyle(font), 0, 3);
            new TextLayout(text, paint, 100).setText("Another text of about the same length");
        };
        long before = Events.bytesInUse();
        for (int i = 0; i < 100_000; i++) {
            makeAndDrop.run();
        }
        // A leak of the smallest object would take 6 MB. The cleaners need some time.
        long deadline = System.nanoTime() + 60_000_000_000L;
        while (Events.bytesInUse() - before > 4_000_000) {
            assertTrue("left: " + (Events.bytesInUse() - before), System.nanoTime() < deadline);
            collectGarbage();
        }
    }

    @Test
    public void handleZeroGivesDefaults() {
        ZeroHandles.of(TextLayout.class)
                .except("nativeCreateTextLayoutWithText")
                .except("nativeCreateTextLayoutWithRichText")
                .assertAllAreSilent();
        // The two natives accept 0, and make a layout without lines.
        assertEquals(0, nativeGetLineCount(layOut(new TextLayout((RichText) null, null, 10))));
    }
}
