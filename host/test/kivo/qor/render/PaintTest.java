package kivo.qor.render;

import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.util.Arrays;
import java.util.HashSet;
import java.util.List;
import java.util.Set;
import java.util.function.LongConsumer;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.Rect;
import kivo.qor.utils.RectFloat;
import org.junit.BeforeClass;
import org.junit.Test;

public class PaintTest {
    private static final String NO_PAINT = "JNI: paint is nullptr";
    private static final float DELTA = 1e-4f;
    private static final int DEFAULT_TEXT_SIZE = 24;

    private final Paint paint = new Paint();
    private final long handle = paint.getHandle();

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    @Test
    public void newPaintHasDefaults() {
        assertTrue(Paint.nativeIsAntiAlias(handle));
        assertEquals(DEFAULT_TEXT_SIZE, Paint.nativeGetTextSize(handle));
        assertEquals(4, Paint.nativeGetTextAlign(handle));  // left
        assertEquals(Integer.MAX_VALUE, Paint.nativeGetMaxLines(handle));
        assertEquals(1, Paint.nativeGetLineHeightCoefficient(handle), 0);
    }

    @Test
    public void resetRestoresDefaultsButTurnsAntiAliasingOff() {
        Paint.nativeSetTextSize(handle, 99);
        Paint.nativeReset(handle);
        assertEquals(DEFAULT_TEXT_SIZE, Paint.nativeGetTextSize(handle));
        assertFalse(Paint.nativeIsAntiAlias(handle));
    }

    @Test
    public void eachGetterReturnsTheValueOfItsSetter() {
        Paint.nativeSetStrokeWidth(handle, 1.5f);
        Paint.nativeSetStrokeMiter(handle, 2.5f);
        Paint.nativeSetDashPathEffectPhase(handle, 3.5f);
        Paint.nativeSetCornerPathEffectRadius(handle, 4.5f);
        Paint.nativeSetTextSize(handle, 5);
        Paint.nativeSetTextAlign(handle, 6);
        Paint.nativeSetMaxLines(handle, 7);
        assertArrayEquals(new float[] {1.5f, 2.5f, 3.5f, 4.5f, 5, 6, 7},
                new float[] {Paint.nativeGetStrokeWidth(handle), Paint.nativeGetStrokeMiter(handle),
                        Paint.nativeGetDashPathEffectPhase(handle),
                        Paint.nativeGetCornerPathEffectRadius(handle),
                        Paint.nativeGetTextSize(handle), Paint.nativeGetTextAlign(handle),
                        Paint.nativeGetMaxLines(handle)},
                0);
    }

    @Test
    public void eachFlagIsStoredSeparately() {
        List<LongConsumer> flags = List.of(p -> Paint.nativeSetAntiAlias(p, true),
                p -> Paint.nativeSetDither(p, true), p -> Paint.nativeSetFilterBitmap(p, true),
                p -> Paint.nativeSetMultipleLine(p, true), p -> Paint.nativeSetUnderLine(p, true),
                p -> Paint.nativeSetFakeBoldText(p, true));
        for (int i = 0; i < flags.size(); ++i) {
            Paint.nativeReset(handle);
            flags.get(i).accept(handle);
            boolean[] expected = new boolean[flags.size()];
            expected[i] = true;
            assertArrayEquals(expected,
                    new boolean[] {Paint.nativeIsAntiAlias(handle), Paint.nativeGetDither(handle),
                            Paint.nativeGetFilterBitmap(handle),
                            Paint.nativeGetMultipleLine(handle), Paint.nativeIsUnderLined(handle),
                            Paint.nativeIsFakeBoldText(handle)});
        }
    }

    @Test
    public void eachTextAttributeChangesTheLookDifferently() {
        // The first change is none, so that each of the others has to be visible.
        List<LongConsumer> changes = List.of(p -> {}, p -> Paint.nativeHorizontalZoom(p, 0.5f),
                p -> Paint.nativeHorizontalTilt(p, 0.5f), p -> Paint.nativeSetLetterSpacing(p, 0.5f),
                p -> Paint.nativeSetFakeBoldText(p, true), p -> Paint.nativeSetUnderLine(p, true),
                p -> Paint.nativeSetStrikeThrough(p, true),
                p -> Paint.nativeSetFontFeatures(p, "kern=0, liga=0"));
        Set<String> looks = new HashSet<>();
        for (LongConsumer change : changes) {
            Paint.nativeReset(handle);
            change.accept(handle);
            Pixels pixels = new Pixels(60, 30);
            Canvas.nativeDrawText(pixels.canvas(), handle, "AVfi", 0, 22);
            int[] look = new int[60 * 30];
            Arrays.setAll(look, i -> pixels.at(i % 60, i / 60));
            assertTrue("change " + changes.indexOf(change), looks.add(Arrays.toString(look)));
        }
    }

    @Test
    public void shadowIsDrawnAtItsOffset() {
        // The shadow is moved by (20, 40), so its middle is at (25, 45).
        Paint.nativeSetBlurDrawLooper(handle, /*dx=*/20, /*dy=*/40, /*radius=*/1, 0xFFFF0000);
        Pixels pixels = new Pixels(60, 60);
        Canvas.nativeDrawRect(pixels.canvas(), new RectFloat(0, 0, 10, 10), handle);
        assertEquals(0xFF000000, pixels.at(5, 5));
        assertEquals(0xFFFF0000, pixels.at(25, 45));
    }

    @Test
    public void unknownStylesCapsAndJoinsAreIgnored() {
        // Known styles, caps and joins have the numbers 0 to 2.
        Paint.nativeSetStyle(handle, 2);
        Paint.nativeSetStrokeCap(handle, 1);
        Paint.nativeSetStrokeJoin(handle, 2);
        for (int unknown : new int[] {3, -1, 77, Integer.MAX_VALUE}) {
            Paint.nativeSetStyle(handle, unknown);
            Paint.nativeSetStrokeCap(handle, unknown);
            Paint.nativeSetStrokeJoin(handle, unknown);
        }
        assertEquals(2, Paint.nativeGetStyle(handle));
        assertEquals(1, Paint.nativeGetStrokeCap(handle));
        assertEquals(2, Paint.nativeGetStrokeJoin(handle));
    }

    @Test
    public void alphaStaysBetweenZeroAndOne() {
        // The alpha that is set, and the one that is read back.
        for (float[] alpha : new float[][] {{1.7f, 1}, {-0.2f, 0}, {0.5f, 0.5f}}) {
            Paint.nativeSetAlpha(handle, alpha[0]);
            assertEquals(alpha[1], Paint.nativeGetAlpha(handle), DELTA);
        }
    }

    @Test
    public void copyKeepsTheSettingsOfItsSource() {
        Paint.nativeSetStrokeWidth(handle, 7);
        Paint.nativeSetFontFeatures(handle, "smcp, ß\uD83D\uDE00");
        Paint copy = new Paint(paint);
        Paint.nativeReset(handle);
        assertEquals(7, Paint.nativeGetStrokeWidth(copy.getHandle()), 0);
        assertEquals("smcp, ß\uD83D\uDE00", Paint.nativeGetFontFeatures(copy.getHandle()));

        Paint.nativeSet(handle, copy.getHandle());  // copies the settings back
        assertEquals(7, Paint.nativeGetStrokeWidth(handle), 0);
    }

    @Test
    public void dashesNeedAnEvenCountWithinTheArray() {
        Paint.nativeSetDashPathEffectIntervals(handle, new float[] {1, 2, 3, 4}, /*count=*/4);
        assertEquals(4, Paint.nativeGetDashIntervalCount(handle));
        // The count has to be even, and from 2 to 20. Others are ignored without an error.
        assertEquals(List.of(), EngineLog.errorsOf(() -> {
            for (int refusedCount : new int[] {3, 22, 0, -2}) {
                Paint.nativeSetDashPathEffectIntervals(handle, new float[22], refusedCount);
            }
        }));
        // An array that is null or shorter than the count is an error.
        String failed = "Paint jni SetDashPathEffectIntervals: Set dashPathEffectIntervals failed";
        assertEquals(List.of(failed, failed), EngineLog.errorsOf(() -> {
            Paint.nativeSetDashPathEffectIntervals(handle, new float[3], /*count=*/4);
            Paint.nativeSetDashPathEffectIntervals(handle, null, /*count=*/2);
        }));
        assertEquals("unchanged", 4, Paint.nativeGetDashIntervalCount(handle));
    }

    @Test
    public void gradientsNeedTwoColours() {
        String failed = "Paint jni SetGradientShaderColor: Set gradientShaderColor failed";
        assertEquals(List.of(failed, failed), EngineLog.errorsOf(() -> {
            Paint.nativeSetGradientShaderColor(handle, new int[1]);
            Paint.nativeSetGradientShaderColor(handle, null);
        }));
    }

    @Test
    public void positionReadsBack() {
        Paint.nativeSetPosition(handle, 3, -7);
        assertEquals(3, Paint.nativeGetPositionX(handle));
        assertEquals(-7, Paint.nativeGetPositionY(handle));
    }

    @Test
    public void fontMetricsArriveInTheRightFields() {
        Paint.nativeSetTextSize(handle, 100);
        Paint.FontMetrics metrics = Paint.nativeGetFontMetrics(handle);
        assertEquals(metrics.ascent, Paint.nativeAscent(handle), 0);
        assertEquals(metrics.descent, Paint.nativeDescent(handle), 0);
        // Distances above the baseline are negative.
        assertTrue(metrics.top < -50 && metrics.ascent < -50);
        assertTrue(metrics.descent > 10 && metrics.bottom > 10);
        assertEquals(0, metrics.leading, 10);
    }

    @Test
    public void advanceWidthsAddUpToTheTextWidth() {
        String text = "Wide 漢";
        float[] widths = new float[text.length() + 1];
        widths[text.length()] = 5;  // must not be overwritten
        float total = Paint.nativeGetAdvanceWidths(handle, text, widths);
        assertEquals(Paint.nativeMeasureText(handle, text), total, DELTA);
        float sum = 0;
        for (int i = 0; i < text.length(); ++i) {
            assertTrue(widths[i] > 0);
            sum += widths[i];
        }
        assertEquals(total, sum, 0.01);
        assertEquals("what lies behind the text", 5, widths[text.length()], 0);
    }

    @Test
    public void displayNumberCountsTheCharactersThatFit() {
        String text = "iiiW";
        float[] widths = new float[4];
        float textWidth = Paint.nativeGetAdvanceWidths(handle, text, widths);
        float[] measured = new float[4];
        // From the start of the text, with space for two and a half "i".
        assertEquals(2, Paint.nativeGetDisplayNumber(
                handle, text, /*forwards=*/true, widths[0] * 2.5f, measured));
        assertArrayEquals("all widths are written", widths, measured, 0);
        // From its end, with space for the "W" and half an "i".
        assertEquals(1, Paint.nativeGetDisplayNumber(
                handle, text, /*forwards=*/false, widths[3] + widths[0] / 2, measured));
        // With space for the whole text.
        assertEquals(4, Paint.nativeGetDisplayNumber(
                handle, text, /*forwards=*/false, textWidth + 1, measured));
    }

    @Test
    public void widthsNeedAnArrayAsLongAsTheText() {
        String failed = "Paint JNI: advanceWidths is nullptr";
        float[] widths = {7, 7};
        assertEquals(List.of(failed, failed, failed, failed), EngineLog.errorsOf(() -> {
            assertEquals(-1, Paint.nativeGetAdvanceWidths(handle, "abc", widths), 0);
            assertEquals(-1, Paint.nativeGetAdvanceWidths(handle, "abc", null), 0);
            assertEquals(0, Paint.nativeGetDisplayNumber(
                    handle, "abc", /*forwards=*/true, /*maxWidth=*/99, widths));
            assertEquals(0, Paint.nativeGetDisplayNumber(
                    handle, "abc", /*forwards=*/true, /*maxWidth=*/99, null));
        }));
        assertArrayEquals("unchanged", new float[] {7, 7}, widths, 0);
    }

    @Test
    public void emptyTextHasNoWidths() {
        assertLogs(() -> assertEquals(
                           -1, Paint.nativeGetAdvanceWidths(handle, "", new float[1]), 0),
                "QORPaint : text length is 0");
        assertLogs(() -> {  // logs nothing
            assertEquals(0, Paint.nativeGetDisplayNumber(
                    handle, "", /*forwards=*/true, /*maxWidth=*/9, new float[0]));
            assertEquals(0, Paint.nativeMeasureText(handle, null), 0);
            assertEquals(0, new Paint().getAdvanceWidths("").length);
        });
    }

    @Test
    public void textBoundsAreRelativeToTheBaseline() {
        Rect bounds = Paint.nativeGetTextBounds(handle, "Ag");
        assertTrue(bounds.toString(), bounds.top < -10 && bounds.bottom > 2);
        assertTrue(bounds.toString(), bounds.left >= 0 && bounds.right > 20);
    }

    @Test
    public void fillPathOfStrokedLineIsRectangle() {
        Path line = new Path();
        Path.nativeMoveTo(line.getHandle(), 10, 20);
        Path.nativeLineTo(line.getHandle(), 30, 20);
        Paint.nativeSetStyle(handle, 1);  // draws only outlines
        Path outline = new Path();
        assertFalse("a line without a width", Paint.nativeGetFillPath(
                handle, line.getHandle(), outline.getHandle()));
        assertTrue(Path.nativeIsEmpty(outline.getHandle()));

        Paint.nativeSetStrokeWidth(handle, 6);
        assertTrue(Paint.nativeGetFillPath(handle, line.getHandle(), outline.getHandle()));
        // The line at y = 20 is 6 pixels thick.
        assertEquals("RectFloat(10.0, 17.0, 30.0, 23.0)", boundsOf(outline).toString());
    }

    @Test
    public void textPathHasThePlaceOfTheText() {
        Path path = new Path();
        Paint.nativeAddTextToPath(handle, "H", /*x=*/100, /*y=*/200, path.getHandle());
        RectFloat bounds = boundsOf(path);
        assertEquals("the baseline", 200, bounds.bottom, 0.5);
        assertTrue(bounds.toString(), bounds.left >= 100 && bounds.left < 105);
    }

    private static RectFloat boundsOf(Path path) {
        RectFloat bounds = new RectFloat(0, 0, 0, 0);
        Path.nativeComputeTightBounds(path.getHandle(), bounds);
        return bounds;
    }

    @Test
    public void handleZeroIsLoggedAndGivesDefaults() {
        assertLogs(() -> assertEquals(-1, Paint.nativeGetStyle(0)), NO_PAINT);
        assertLogs(() -> assertEquals(-1, Paint.nativeGetAlpha(0), 0), NO_PAINT);
        assertLogs(() -> assertFalse(Paint.nativeIsAntiAlias(0)), NO_PAINT);
        assertLogs(() -> assertEquals(-1, Paint.nativeMeasureText(0, "a"), 0), NO_PAINT);
        assertLogs(() -> assertNull(Paint.nativeGetFontMetrics(0)), NO_PAINT);
        assertLogs(() -> Paint.PaintCleaner.nativePaintRelease(0), NO_PAINT);
        assertLogs(() -> assertEquals(0, Paint.nativeGetPaintHandleWithPaint(0)),
                "Paint JNI: paramPaint is nullptr");
        assertLogs(() -> Paint.nativeSet(handle, 0), "JNI: srcPaint is nullptr");
        assertLogs(() -> Paint.nativeSetPathEffect(0, 0), "Paint JNI: native paint is nullptr");
        assertLogs(() -> Paint.nativeSetBlurDrawLooper(0, 1, 1, 1, 0), "Paint JNI: paint is null");
        assertLogs(() -> Paint.nativeAddTextToPath(handle, "a", 0, 0, 0),
                "JNI: null input for GetTextPath.");
        assertLogs(() -> assertFalse(Paint.nativeGetFillPath(handle, 0, 0)),
                "JNI: null input for GetFillPath.");
    }
}
