package kivo.qor.text;

import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.text.Layout.*;
import static org.junit.Assert.*;

import java.util.List;
import kivo.qor.render.Paint;
import kivo.qor.render.Path;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.richstyles.TextFormRichStyle;
import kivo.qor.utils.RectFloat;
import org.junit.Test;

public class LayoutTest extends TextFixture {
    private static final String TEXT = "AAAA\nAAA";
    /** The left, top, right and bottom edge of the layouts. */
    private static final int[] BOX = {10, 20, 110, 120};

    /** Returns the text in red, in a test font whose letter A is a box. At the text size 20, it is 10 pixels wide. */
    private static RichText richText() {
        RichText text = new RichText(TEXT);
        Font font = fontOf(family(rawFont(boxFontFile(), 400, UPRIGHT)));
        // The mask 0x7 stands for the font, the text size and the colour.
        text.setRichStyle(new TextFormRichStyle(font, /*floats=*/null, ints(0x7, 20, RED), /*flags=*/null),
                0, TEXT.length());
        return text;
    }

    /**
     * Returns the handles of a simple and a rich layout of TEXT. The letters of the second line begin at index 5, and
     * each is 10 pixels wide. Their texts and paints have been collected as garbage: a layout must not need them any
     * longer.
     */
    private static long[] simpleAndRichLayout() throws Exception {
        long[] layouts = {
            handleOf(new SimpleTextLayout(TEXT, boxPaint(), BOX, /*width=*/100)),
            handleOf(new RichTextLayout(richText(), boxPaint(), BOX, /*width=*/100))
        };
        collectGarbage();
        return layouts;
    }

    @Test
    public void textIsAsWideAsItsLongestLine() throws Exception {
        long[] layouts = simpleAndRichLayout();
        long paint = handleOf(boxPaint());
        assertEquals(40, SimpleTextLayout.nativeCalculateTextWidth(layouts[0], TEXT, paint), 0);
        assertEquals(40, RichTextLayout.nativeCalculateTextWidth(layouts[1], handleOf(richText())), 0);
        for (long h : layouts) {
            assertTrue(nativeGetWidth(h) >= 40);
        }
    }

    @Test
    public void linesHaveTheirLettersAndWidths() throws Exception {
        for (long h : simpleAndRichLayout()) {
            assertEquals(2, nativeGetLineCount(h));
            assertEquals(5, nativeGetEndCharIndex(h, 0));
            assertEquals(5, nativeGetBeginCharIndex(h, 1));
            assertEquals(30, nativeGetTextWidth(h, 1), 0);
            assertEquals(30, nativeGetLimitWidth(h, 1));
            assertEquals(0, nativeGetLineStart(h, 1), 0);
            assertEquals(30, nativeGetLineEnd(h, 1), 0);
            assertEquals("a missing line", -1, nativeGetLineStart(h, -1), 0);
        }
    }

    @Test
    public void linesHaveTheirHeights() throws Exception {
        for (long h : simpleAndRichLayout()) {
            int baseline = nativeGetBaseline(h, 1);
            assertTrue(nativeGetAscent(h, 1) < 0 && nativeGetDescent(h, 1) > 0);
            assertTrue(nativeGetTop(h, 1) < baseline && baseline <= nativeGetBottom(h, 1));
            assertEquals(nativeGetBottom(h, 1), nativeGetHeight(h), 1);
            assertEquals(1, nativeGetLineIndexByCoordinate(h, baseline));
            assertEquals(1, nativeGetNumOfFontHeight(h), 0);  // the factor for the height of lines
        }
    }

    @Test
    public void letterIsFoundByIndexAndByPosition() throws Exception {
        // The second letter of the second line.
        for (long h : simpleAndRichLayout()) {
            assertEquals(1, nativeGetLineIndexByCharIndex(h, 6));
            // In a text with one direction, a cursor inside a line has the same place in both.
            assertEquals(10, nativeGetCoordinateInMainDir(h, 6), 0);
            assertEquals(10, nativeGetCoordinateInSecondDir(h, 6), 0);
            assertEquals(nativeGetBaseline(h, 1), nativeGetCoordinateForVertical(h, 6), 1);
            assertEquals(6, nativeGetCharIndexByCoordinate(h, 1, 12));
        }
    }

    @Test
    public void layoutsDrawTextAndHighlight() throws Exception {
        long paint = handleOf(boxPaint());
        for (long h : simpleAndRichLayout()) {
            Pixels pixels = new Pixels(100, 100);
            Path path = new Path();
            path.addRect(new RectFloat(80, 0, 90, 10));
            nativeDrawText(h, pixels.canvas());
            nativeDrawHighlight(h, pixels.canvas(), /*path=*/0, paint, /*offsetY=*/0);  // draws nothing
            nativeDrawHighlight(h, pixels.canvas(), handleOf(path), paint, /*offsetY=*/50);
            // A letter of the second line, the place of the path, and the place to which it was moved.
            int baseline = nativeGetBaseline(h, 1);
            assertEquals(List.of(RED, 0, RED),
                    List.of(pixels.at(25, baseline - 5), pixels.at(85, 5), pixels.at(85, 55)));
        }
    }

    @Test
    public void invalidInputGivesNoLayout() {
        Paint paint = boxPaint();
        int width = 100;
        assertEquals(0, handleOf(new SimpleTextLayout(TEXT, paint, /*rect=*/new int[3], width)));
        assertEquals(0, handleOf(new RichTextLayout(richText(), paint, /*rect=*/null, width)));
        // Without a text there is a layout, but it has no lines.
        assertEquals(0, nativeGetLineCount(handleOf(new RichTextLayout(null, paint, BOX, width))));
    }

    @Test
    public void handleZeroGivesDefaults() {
        ZeroHandles.of(SimpleTextLayout.class).assertAllAreSilent();
        ZeroHandles.of(RichTextLayout.class).assertAllAreSilent();
        ZeroHandles.of(Layout.class)
                .expectLog("JNI: textLayout is nullptr", "nativeLayoutRelease")
                .assertAllAreSilent();
    }
}
