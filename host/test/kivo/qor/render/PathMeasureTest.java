package kivo.qor.render;

import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.util.Arrays;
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
    private final PathMeasure measure = new PathMeasure(path, /*forceClosed=*/false);
    private final long handle = measure.getHandle();

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    /**
     * Returns a path that leads from (0, 0) 30 to the right and then 40 down. A small rectangle follows as a second
     * contour, which is not measured.
     */
    private static Path corner() {
        Path path = new Path();
        Path.nativeLineTo(path.getHandle(), 30, 0);
        Path.nativeLineTo(path.getHandle(), 30, 40);
        Path.nativeAddRect(path.getHandle(), new RectFloat(0, 0, 1, 1), /*direction=*/0);
        return path;
    }

    @Test
    public void firstContourIsMeasuredOpenOrClosed() {
        assertEquals(30 + 40, PathMeasure.nativeGetLength(handle), DELTA);
        assertFalse(PathMeasure.nativeIsClosed(handle));

        PathMeasure closed = new PathMeasure(path, /*forceClosed=*/true);
        // The way back to the start is 50 long.
        assertEquals(30 + 40 + 50, PathMeasure.nativeGetLength(closed.getHandle()), DELTA);
        assertTrue(PathMeasure.nativeIsClosed(closed.getHandle()));
    }

    @Test
    public void laterChangesOfThePathAreNotMeasured() {
        float[] twiceAsLarge = {2, 0, 0, 0, 2, 0, 0, 0, 1};
        PathMeasure.nativeSetPath(handle, path.getHandle(), /*forceClosed=*/true);
        Path.nativeTransform(path.getHandle(), twiceAsLarge);
        assertEquals(30 + 40 + 50, PathMeasure.nativeGetLength(handle), DELTA);

        // The change counts once the path is set again.
        PathMeasure.nativeSetPath(handle, path.getHandle(), /*forceClosed=*/false);
        assertEquals(2 * (30 + 40), PathMeasure.nativeGetLength(handle), DELTA);
    }

    @Test
    public void measureWithoutAPathHasNoLength() {
        long createdWithoutPath = PathMeasure.nativeCreatePathMeasureHandle(/*path=*/0, /*forceClosed=*/true);
        PathMeasure.nativeSetPath(handle, /*path=*/0, /*forceClosed=*/true);

        for (long empty : new long[] {createdWithoutPath, handle}) {
            float[] untouched = {7, 7};
            assertEquals(0, PathMeasure.nativeGetLength(empty), 0);
            assertFalse(PathMeasure.nativeIsClosed(empty));
            assertFalse(PathMeasure.nativeGetPosTan(empty, /*distance=*/0, untouched, untouched));
            assertArrayEquals(new float[] {7, 7}, untouched, 0);
        }
        PathMeasure.PathMeasureCleaner.nativePathMeasureRelease(createdWithoutPath);
    }

    @Test
    public void positionAndTangentAreXAndY() {
        float[] position = {7, 7, 7};
        float[] tangent = {7, 7};
        assertTrue(PathMeasure.nativeGetPosTan(handle, /*distance=*/45, position, tangent));
        // 30 to the right, and the remaining 15 down. The third element stays as it was.
        assertArrayEquals(new float[] {30, 15, 7}, position, DELTA);
        assertArrayEquals(new float[] {0, 1}, tangent, DELTA);
    }

    @Test
    public void shortOrMissingArraysAreSkippedSilently() {
        float[] tooShort = {7};
        float[] tangent = {7, 7};
        assertEquals(List.of(), EngineLog.errorsOf(() -> {
            assertTrue(PathMeasure.nativeGetPosTan(handle, /*distance=*/5, tooShort, tangent));
            assertTrue(PathMeasure.nativeGetPosTan(handle, /*distance=*/5, null, null));
        }));
        assertArrayEquals(new float[] {7}, tooShort, 0);
        assertArrayEquals(new float[] {1, 0}, tangent, DELTA);
    }

    @Test
    public void flagsDecideWhetherTheMatrixMovesOrTurns() {
        // At the distance 45 the path leads down at (30, 15). Flag 1 moves there, flag 2 turns in that direction.
        // Expected are the first two rows of each matrix, for the flags 0 to 3.
        float[][] matrixByFlags = {
            {1, 0, 0, 0, 1, 0}, {1, 0, 30, 0, 1, 15}, {0, -1, 0, 1, 0, 0}, {0, -1, 30, 1, 0, 15}};
        Matrix matrix = new Matrix();
        for (int flags = 0; flags < matrixByFlags.length; ++flags) {
            assertTrue(PathMeasure.nativeGetMatrix(handle, /*distance=*/45, matrix.getHandle(), flags));
            assertArrayEquals(matrixByFlags[flags], Arrays.copyOf(matrix.getValues(), 6), DELTA);
        }
    }

    @Test
    public void segmentsAreAppendedToTheDestination() {
        Path segments = new Path();
        long destination = segments.getHandle();
        assertTrue(PathMeasure.nativeGetSegment(handle, 10, 20, destination, /*startWithMoveTo=*/true));
        assertTrue(PathMeasure.nativeGetSegment(handle, 20, 45, destination, /*startWithMoveTo=*/false));
        // A segment that ends before it starts adds nothing.
        assertFalse(PathMeasure.nativeGetSegment(handle, 60, 50, destination, /*startWithMoveTo=*/true));
        assertTrue(PathMeasure.nativeGetSegment(handle, 50, 60, destination, /*startWithMoveTo=*/true));

        // The segments lead from (10, 0) past the corner at (30, 0) to (30, 30), which is at the distance 60.
        RectFloat bounds = new RectFloat(0, 0, 0, 0);
        Path.nativeComputeBounds(destination, bounds);
        assertEquals("RectFloat(10.0, 0.0, 30.0, 30.0)", bounds.toString());
        // The first two segments join to one contour, from 10 to 45. Only that is measured.
        PathMeasure.nativeSetPath(handle, destination, /*forceClosed=*/false);
        assertEquals(45 - 10, PathMeasure.nativeGetLength(handle), DELTA);
    }

    @Test
    public void handleZeroIsLoggedAndGivesDefaults() {
        ZeroHandles.of(PathMeasure.class)
                .except("nativeCreatePathMeasureHandle")  // accepts 0, and then has the length 0
                .expectLog("JNI: skPathMeasure is nullptr", "nativeGetLength", "nativeGetPosTan")
                .assertAllLog("JNI: pathMeasure is nullptr");

        // A missing matrix is logged, a missing destination is not.
        assertEquals(List.of("JNI: matrix is nullptr"), EngineLog.errorsOf(() -> {
            assertFalse(PathMeasure.nativeGetMatrix(handle, /*distance=*/5, /*matrix=*/0, /*flags=*/3));
            assertFalse(PathMeasure.nativeGetSegment(
                    handle, 0, 5, /*dstPath=*/0, /*startWithMoveTo=*/true));
        }));
    }
}
