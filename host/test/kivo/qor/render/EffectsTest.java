package kivo.qor.render;

import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotEquals;

import java.util.Arrays;
import java.util.List;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.Point;
import kivo.qor.utils.RectFloat;
import org.junit.BeforeClass;
import org.junit.Test;

/** Tests mask filters and path effects. */
public class EffectsTest {
    private static final int NONE = 0;
    private static final int BLACK = 0xFF000000;
    private static final String NO_DASH = "PathEffect jni GetDashPathEffectHandle: failed";
    private static final String NO_EMBOSS = "MaskFilter jni GetEmbossMaskFilterHandle: failed";
    private static final String NO_TABLE = "MaskFilter jni GetTableMaskFilterHandle: failed";

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    /** Returns the colours of the 40 pixels in this row. */
    private static int[] rowOf(Pixels pixels, int y) {
        int[] row = new int[40];
        Arrays.setAll(row, x -> pixels.at(x, y));
        return row;
    }

    /** Draws a black square from 10 to 30 with this filter. Returns the middle row of the 40 x 40 pixels. */
    private static int[] drawSquare(long maskFilter) {
        Paint paint = new Paint();
        Paint.nativeSetMaskFilter(paint.getHandle(), maskFilter);
        Pixels pixels = new Pixels(40, 40);
        Canvas.nativeDrawRect(pixels.canvas(), new RectFloat(10, 10, 30, 30), paint.getHandle());
        return rowOf(pixels, 20);
    }

    /** Draws a line from 0 to 40 with this effect. Returns `#` for each pixel that is drawn, and `.` for the others. */
    private static String drawLine(long pathEffect) {
        Paint paint = new Paint();
        Paint.nativeSetAntiAlias(paint.getHandle(), false);
        Paint.nativeSetStyle(paint.getHandle(), 1);  // outlines
        Paint.nativeSetPathEffect(paint.getHandle(), pathEffect);
        Pixels pixels = new Pixels(40, 40);
        Canvas.nativeDrawLine(
                pixels.canvas(), new Point(0, 0.5f), new Point(40, 0.5f), paint.getHandle());
        StringBuilder drawn = new StringBuilder();
        for (int pixel : rowOf(pixels, 0)) {
            drawn.append(pixel == NONE ? '.' : '#');
        }
        return drawn.toString();
    }

    /**
     * Draws a square with a blur of this style. Returns a pixel outside its edge and one inside: + is blurred, # is
     * black, and . is empty.
     */
    private static String blurredEdge(int style) {
        int[] row = drawSquare(MaskFilter.nativeGetBlurMaskFilterHandle(style, /*radius=*/4));
        StringBuilder edge = new StringBuilder();
        for (int pixel : new int[] {row[8], row[11]}) {
            edge.append(pixel == NONE ? '.' : pixel == BLACK ? '#' : '+');
        }
        return edge.toString();
    }

    @Test
    public void blurStyleDecidesWhichSideOfTheEdgeIsBlurred() {
        int blurAround = 1;  // keeps the shape itself black
        assertEquals("++", blurredEdge(MaskFilter.BLUR_ALL));
        assertEquals("+#", blurredEdge(blurAround));
        assertEquals("+.", blurredEdge(MaskFilter.BLUR_OUTSIDE));
        assertEquals(".+", blurredEdge(MaskFilter.BLUR_INSIDE));
    }

    @Test
    public void unknownBlurStyleBlursBothSides() {
        assertEquals("++", blurredEdge(-1));
        assertEquals("++", blurredEdge(4));
    }

    @Test
    public void embossedShapeIsLitFromTheSide() {
        float[] direction = {1, 0, 1, 99};  // only the first three count
        int[] row = drawSquare(MaskFilter.nativeGetEmbossMaskFilterHandle(
                direction, /*ambient=*/0.5f, /*specular=*/8, /*blurRadius=*/4));
        assertNotEquals("the left and the right edge", row[10], row[29]);
        assertEquals("the middle", BLACK, row[20]);
    }

    @Test
    public void tableReplacesTheOpacity() {
        byte[] table = new byte[256];
        table[255] = (byte) 204;  // the square has the opacity 255, and gets this one
        int[] row = drawSquare(MaskFilter.nativeGetTableMaskFilterHandle(table));
        int alpha = row[20] >>> 24;
        assertEquals(204, alpha);
    }

    @Test
    public void nullOrShortArraysGiveNoMaskFilter() {
        assertLogs(() -> assertEquals(0, MaskFilter.nativeGetEmbossMaskFilterHandle(null, 1, 1, 1)),
                NO_EMBOSS + ", direction is nullptr");
        assertLogs(() -> assertEquals(
                           0, MaskFilter.nativeGetEmbossMaskFilterHandle(new float[2], 1, 1, 1)),
                NO_EMBOSS);
        assertLogs(() -> assertEquals(0, MaskFilter.nativeGetTableMaskFilterHandle(null)),
                NO_TABLE + ", table is nullptr");
        assertLogs(() -> assertEquals(0, MaskFilter.nativeGetTableMaskFilterHandle(new byte[255])),
                NO_TABLE);
    }

    @Test
    public void dashesUseTheGivenNumberOfIntervals() {
        float[] intervals = {6, 4, 1, 1};
        // The phase takes 2 pixels from the first dash.
        assertEquals("####....######....######....######....##",
                drawLine(PathEffect.nativeGetDashPathEffectHandle(intervals, /*count=*/2, /*phase=*/2)));
        assertEquals("######....#.######....#.######....#.####",
                drawLine(PathEffect.nativeGetDashPathEffectHandle(intervals, /*count=*/4, /*phase=*/0)));
    }

    @Test
    public void dashCountsOutsideTheArrayAreRefused() {
        float[] intervals = {6, 4};
        assertEquals(List.of(NO_DASH, NO_DASH, NO_DASH, NO_DASH), EngineLog.errorsOf(() -> {
            for (int count : new int[] {4, -2, Integer.MAX_VALUE}) {
                assertEquals(0, PathEffect.nativeGetDashPathEffectHandle(intervals, count, /*phase=*/0));
            }
            assertEquals(0, PathEffect.nativeGetDashPathEffectHandle(/*intervals=*/null, 0, 0));
        }));
    }

    @Test
    public void stampRepeatsFromItsPhase() {
        Path stamp = new Path();
        Path.nativeAddRect(stamp.getHandle(), new RectFloat(0, -1, 2, 1), /*direction=*/0);
        // The stamps are 10 pixels apart, and the phase moves them by 3 pixels to the left. The unknown style 5 counts
        // as 0.
        assertEquals(".......##........##........##........##.",
                drawLine(PathEffect.nativeGet1DPathEffectHandle(
                        stamp.getHandle(), /*style=*/5, /*advance=*/10, /*phase=*/3)));
    }

    @Test
    public void discreteEffectStaysWithinItsDeviation() {
        // With a deviation below half a pixel, the line stays in its row of pixels.
        String straight = "#".repeat(40);
        assertEquals(straight, drawLine(
                PathEffect.nativeGetDiscretePathEffectHandle(/*segmentLength=*/5, /*deviation=*/0.3f)));
        assertNotEquals(straight, drawLine(
                PathEffect.nativeGetDiscretePathEffectHandle(/*segmentLength=*/5, /*deviation=*/4)));
    }

    @Test
    public void composedEffectOutlivesItsParts() {
        long longDashes = PathEffect.nativeGetDashPathEffectHandle(
                new float[] {20, 20}, /*count=*/2, /*phase=*/0);
        long shortDashes = PathEffect.nativeGetDashPathEffectHandle(
                new float[] {3, 2}, /*count=*/2, /*phase=*/0);
        long both = PathEffect.nativeGetComposePathEffectHandle(shortDashes, longDashes);
        PathEffect.PathEffectCleaner.nativePathEffectRelease(longDashes);
        PathEffect.PathEffectCleaner.nativePathEffectRelease(shortDashes);
        // The short dashes divide the long one. After 20 pixels, its gap follows.
        assertEquals("###..###..###..###......................", drawLine(both));
    }

    @Test
    public void handleZeroIsLoggedAndGivesZero() {
        long effect = PathEffect.nativeGetCornerPathEffectHandle(3);
        assertLogs(() -> assertEquals(0, PathEffect.nativeGet1DPathEffectHandle(0, 0, 1, 0)),
                "JNI: shape path is nullptr");
        assertLogs(() -> assertEquals(0, PathEffect.nativeGetComposePathEffectHandle(0, effect)),
                "PathEffect jni: outer path effect is nullptr");
        assertLogs(() -> assertEquals(0, PathEffect.nativeGetComposePathEffectHandle(effect, 0)),
                "PathEffect jni: inner path effect is nullptr");
        assertLogs(() -> PathEffect.PathEffectCleaner.nativePathEffectRelease(0),
                "PathEffect jni: QORPathEffect is nullptr");
        assertLogs(() -> MaskFilter.MaskFilterCleaner.nativeMaskFilterRelease(0),
                "MaskFilter jni: QORMaskFilter is nullptr");
    }
}
