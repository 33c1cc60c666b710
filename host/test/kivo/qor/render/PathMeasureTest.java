package kivo.qor.render;

import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.util.List;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.RectFloat;
import org.junit.BeforeClass;
import org.junit.Test;

public class PathMeasureTest {
    private static final float DELTA = 1e-4f;

    private final Path path = corner();
    private final PathMeasure measure = new PathMeasure(path, false);
    private final long handle = measure.getHandle();

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    /** Returns a path that leads 30 to the right and then 40 down. It has a small rectangle as a second contour. */
    private static Path corner() {
        Path path = new Path();
        Path.nativeLineTo(path.getHandle(), 30, 0);
        Path.nativeLineTo(path.getHandle(), 30, 40);
        Path.nativeAddRect(path.getHandle(), new RectFloat(0, 0, 1, 1), 0);
        return path;
    }

    @Test
    public void firstContourIsMeasuredOpenOrClosed() {
        assertEquals(70, PathMeasure.nativeGetLength(handle), DELTA);
        assertFalse(PathMeasure.nativeIsClosed(handle));
        PathMeasure closed = new PathMeasure(path, true);
        // The way back to the start is 50 long.
        assertEquals(120, PathMeasure.nativeGetLength(closed.getHandle()), DELTA);
        assertTrue(PathMeasure.nativeIsClosed(closed.getHandle()));
    }

    @Test
    public void laterChangesOfThePathAreNotMeasured() {
        PathMeasure.nativeSetPath(handle, path.getHandle(), true);
        Path.nativeTransform(path.getHandle(), new float[] {2, 0, 0, 0, 2, 0, 0, 0, 1});
        assertEquals(120, PathMeasure.nativeGetLength(handle), DELTA);
        PathMeasure.nativeSetPath(handle, path.getHandle(), false);
        assertEquals(140, PathMeasure.nativeGetLength(handle), DELTA);
    }

    @Test
    public void measureWithoutAPathHasNoLength() {
        long unset = PathMeasure.nativeCreatePathMeasureHandle(0, true);
        PathMeasure.nativeSetPath(handle, 0, true);
        for (long empty : new long[] {unset, handle}) {
            float[] untouched = {7, 7};
            assertEquals(0, PathMeasure.nativeGetLength(empty), 0);
            assertFalse(PathMeasure.nativeIsClosed(empty));
            assertFalse(PathMeasure.nativeGetPosTan(empty, 0, untouched, untouched));
            assertArrayEquals(new float[] {7, 7}, untouched, 0);
        }
        PathMeasure.PathMeasureCleaner.nativePathMeasureRelease(unset);
    }

    @Test
    public void positionAndTangentNeedArraysOfTwo() {
        float[] position = {7, 7, 7};
        float[] tangent = {7, 7};
        assertTrue(PathMeasure.nativeGetPosTan(handle, 45, position, tangent));
        assertArrayEquals(new float[] {30, 15, 7}, position, DELTA);
        assertArrayEquals(new float[] {0, 1}, tangent, DELTA);

        float[] tooShort = {7};
        assertEquals(List.of(), EngineLog.errorsOf(() -> {
            assertTrue(PathMeasure.nativeGetPosTan(handle, 5, tooShort, tangent));
            assertTrue(PathMeasure.nativeGetPosTan(handle, 5, null, null));
        }));
        assertArrayEquals(new float[] {7}, tooShort, 0);
        assertArrayEquals(new float[] {1, 0}, tangent, DELTA);
    }

    @Test
    public void flagsDecideWhetherTheMatrixMovesOrTurns() {
        // At 45 the path leads down at (30, 15). Flag 1 moves there, flag 2 turns in that direction.
        float[][] matrixByFlags = {
            {1, 0, 0, 0, 1, 0}, {1, 0, 30, 0, 1, 15}, {0, -1, 0, 1, 0, 0}, {0, -1, 30, 1, 0, 15}};
        Matrix matrix = new Matrix();
        for (int flags = 0; flags < matrixByFlags.length; ++flags) {
            assertTrue(PathMeasure.nativeGetMatrix(handle, 45, matrix.getHandle(), flags));
            float[] values = new float[6];
            Matrix.nativeGetMatrixData(matrix.getHandle(), values);
            assertArrayEquals(matrixByFlags[flags], values, DELTA);
        }
    }

    @Test
    public void segmentsAreAppendedToTheDestination() {
        Path segments = new Path();
        long destination = segments.getHandle();
        assertTrue(PathMeasure.nativeGetSegment(handle, 10, 20, destination, true));
        assertTrue(PathMeasure.nativeGetSegment(handle, 20, 45, destination, false));
        assertFalse(PathMeasure.nativeGetSegment(handle, 60, 50, destination, true));  // ends before it starts
        assertTrue(PathMeasure.nativeGetSegment(handle, 50, 60, destination, true));

        RectFloat bounds = new RectFloat(0, 0, 0, 0);
        Path.nativeComputeBounds(destination, bounds);
        assertEquals("RectFloat(10.0, 0.0, 30.0, 30.0)", bounds.toString());
        PathMeasure.nativeSetPath(handle, destination, false);
        // From 10 to 45: the first two segments join, and only the first contour is measured.
        assertEquals(35, PathMeasure.nativeGetLength(handle), DELTA);
    }

    @Test
    public void handleZeroIsLoggedAndGivesDefaults() {
        ZeroHandles.of(PathMeasure.class)
                .except("nativeCreatePathMeasureHandle")
                .expectLog("JNI: skPathMeasure is nullptr", "nativeGetLength", "nativeGetPosTan")
                .assertTheRestLogs("JNI: pathMeasure is nullptr");
        assertEquals(List.of("JNI: matrix is nullptr"), EngineLog.errorsOf(() -> {
            assertFalse(PathMeasure.nativeGetMatrix(handle, 5, 0, 3));
            assertFalse(PathMeasure.nativeGetSegment(handle, 0, 5, 0, true));  // a missing destination is not logged
        }));
    }
}
