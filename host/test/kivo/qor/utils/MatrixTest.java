package kivo.qor.utils;

import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.util.List;
import java.util.function.LongConsumer;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import org.junit.BeforeClass;
import org.junit.Test;

public class MatrixTest {
    private static final float DELTA = 1e-5f;
    private static final String NO_MATRIX = "Matrix jni: SkMatrix is nullptr";

    private final Matrix matrix = new Matrix();
    private final long handle = matrix.getHandle();

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    private float[] values() {
        float[] values = new float[9];
        Matrix.nativeGetMatrixData(handle, values);
        return values;
    }

    @Test
    public void arraysMayBeShorterOrLongerThanTheMatrix() {
        // The array lacks the last row, which stays that of the identity matrix.
        long scaled = Matrix.nativeGetMatrixHandleWithArray(new float[] {2, 0, 0, 0, 2, 0});
        float[] longer = new float[12];
        Matrix.nativeGetMatrixData(scaled, longer);
        assertArrayEquals(new float[] {2, 0, 0, 0, 2, 0, 0, 0, 1, 0, 0, 0}, longer, 0);
        Matrix.MatrixCleaner.nativeMatrixRelease(scaled);

        Matrix.nativeSetMatrixData(handle, new float[] {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11});
        assertArrayEquals(new float[] {1, 2, 3, 4, 5, 6, 7, 8, 9}, values(), 0);
    }

    @Test
    public void eachElementHasItsOwnGetterAndSetter() {
        Matrix.nativeSetScaleX(handle, 10);
        Matrix.nativeSetSkewX(handle, 11);
        Matrix.nativeSetTranslateX(handle, 12);
        Matrix.nativeSetSkewY(handle, 13);
        Matrix.nativeSetScaleY(handle, 14);
        Matrix.nativeSetTranslateY(handle, 15);
        Matrix.nativeSetPerspX(handle, 16);
        Matrix.nativeSetPerspY(handle, 17);
        Matrix.nativeSetMatrixValue(handle, 8, 18);
        assertArrayEquals(new float[] {10, 11, 12, 13, 14, 15, 16, 17, 18}, values(), 0);
        assertArrayEquals(new float[] {10, 11, 12, 13, 14, 15, 16, 17, 18}, new float[] {
            Matrix.nativeGetScaleX(handle), Matrix.nativeGetSkewX(handle),
            Matrix.nativeGetTranslateX(handle), Matrix.nativeGetSkewY(handle),
            Matrix.nativeGetScaleY(handle), Matrix.nativeGetTranslateY(handle),
            Matrix.nativeGetPerspX(handle), Matrix.nativeGetPerspY(handle),
            Matrix.nativeGet(handle, 8),
        }, 0);
    }

    @Test
    public void elementsOutsideTheMatrixReadZeroAndWriteNothing() {
        for (int index : new int[] {-1, 9, Integer.MAX_VALUE, Integer.MIN_VALUE}) {
            Matrix.nativeSetMatrixValue(handle, index, 7);
            assertEquals(0, Matrix.nativeGet(handle, index), 0);
        }
        assertTrue(Matrix.nativeIsIdentity(handle));
    }

    @Test
    public void matrixTypeFollowsElements() {
        assertTrue(Matrix.nativeIsIdentity(handle));
        Matrix.nativeSetScaleX(handle, 2);
        assertFalse(Matrix.nativeIsIdentity(handle));
        assertTrue(Matrix.nativeIsScaleTranslate(handle));
        assertFalse(Matrix.nativeIsTranslate(handle));
        Matrix.nativeSetPerspX(handle, 0.5f);
        assertTrue(Matrix.nativeHasPerspective(handle));
    }

    @Test
    public void smallPerspectiveMakesStepInXUneven() {
        // The step is fixed if points at equal distances along x keep equal distances.
        Matrix.nativeSetPerspY(handle, 0.5f);
        assertTrue(Matrix.nativeIsFixedStepInX(handle));
        Matrix.nativeSetPerspX(handle, -0.0001f);  // changes lengths by a tenth after 1,000 pixels
        assertFalse(Matrix.nativeIsFixedStepInX(handle));
    }

    @Test
    public void rotationKeepsShapesButTurnsRectangles() {
        Matrix.nativeSetRotate(handle, /*degrees=*/30, 0, 0);
        assertTrue(Matrix.nativeIsSimilarity(handle));
        assertFalse(Matrix.nativeRectStaysRect(handle));
    }

    @Test
    public void unevenScaleBeforeARotationKeepsRightAngles() {
        Matrix.nativeSetRotate(handle, /*degrees=*/30, 0, 0);
        Matrix.nativePreScale(handle, 2, 8);
        assertFalse(Matrix.nativeIsSimilarity(handle));
        assertTrue(Matrix.nativePreservesRightAngles(handle));
        assertEquals(2, Matrix.nativeGetMinScale(handle), DELTA);
        assertEquals(8, Matrix.nativeGetMaxScale(handle), DELTA);
        assertEquals(12, Matrix.nativeMapRadius(handle, 3), DELTA);  // 3 * sqrt(2 * 8)
    }

    /** A transform as Set, Pre and Post, and the point to which it moves (3, 5). */
    private record Transform(
            LongConsumer set, LongConsumer pre, LongConsumer post, float x, float y) {}

    @Test
    public void transformsCanBeSetOrAppliedFirstOrLast() {
        Transform[] transforms = {
            new Transform(m -> Matrix.nativeSetTranslate(m, 1, 2),
                    m -> Matrix.nativePreTranslate(m, 1, 2),
                    m -> Matrix.nativePostTranslate(m, 1, 2), 4, 7),
            new Transform(m -> Matrix.nativeSetScale(m, 2, 3),
                    m -> Matrix.nativePreScale(m, 2, 3),
                    m -> Matrix.nativePostScale(m, 2, 3), 6, 15),
            new Transform(m -> Matrix.nativeSetScaleWithPoint(m, 2, 3, 1, 2),
                    m -> Matrix.nativePreScaleWithPoint(m, 2, 3, 1, 2),
                    m -> Matrix.nativePostScaleWithPoint(m, 2, 3, 1, 2), 5, 11),
            // A sine of 1 and a cosine of 0 stand for 90 degrees.
            new Transform(m -> Matrix.nativeSetSinCos(m, 1, 0),
                    m -> Matrix.nativePreRotate(m, 90),
                    m -> Matrix.nativePostRotate(m, 90), -5, 3),
            new Transform(m -> Matrix.nativeSetSinCosWithPxAndPy(m, 1, 0, 1, 2),
                    m -> Matrix.nativePreRotateWithPoint(m, 90, 1, 2),
                    m -> Matrix.nativePostRotateWithPoint(m, 90, 1, 2), -2, 4),
            new Transform(m -> Matrix.nativeSetSkew(m, 2, 3),
                    m -> Matrix.nativePreSkew(m, 2, 3),
                    m -> Matrix.nativePostSkew(m, 2, 3), 13, 14),
            new Transform(m -> Matrix.nativeSetSkewWithPoint(m, 2, 3, 1, 2),
                    m -> Matrix.nativePreSkewWithPoint(m, 2, 3, 1, 2),
                    m -> Matrix.nativePostSkewWithPoint(m, 2, 3, 1, 2), 9, 11),
        };
        for (Transform t : transforms) {
            // `set` replaces the matrix of `mapAfter`, `pre` comes before it, and `post` gets (3, 5) from it.
            assertArrayEquals(new float[] {t.x, t.y}, mapAfter(t.set, 3, 5), DELTA);
            assertArrayEquals(new float[] {2 * t.x + 1, 4 * t.y + 1}, mapAfter(t.pre, 3, 5), DELTA);
            assertArrayEquals(new float[] {t.x, t.y}, mapAfter(t.post, 1, 1), DELTA);
        }
    }

    /** Changes a matrix that moves (x, y) to (2x + 1, 4y + 1), and returns where the changed one moves this point. */
    private float[] mapAfter(LongConsumer change, float... point) {
        Matrix.nativeSetScaleTranslate(handle, 2, 4, 1, 1);
        change.accept(handle);
        mapPoint(point);
        return point;
    }

    private void mapPoint(float[] point) {
        Matrix.nativeMapPoints(
                handle, point, /*dstIndex=*/0, point, /*srcIndex=*/0, /*pointCount=*/1);
    }

    @Test
    public void matrixTimesItsInverseIsIdentity() {
        Matrix.nativeSetMatrixData(handle, new float[] {2, 1, 3, 0, 4, 5});
        Matrix inverse = new Matrix();
        assertTrue(Matrix.nativeInvert(handle, inverse.getHandle()));
        assertTrue(Matrix.nativeSetConcat(handle, inverse.getHandle(), handle));
        assertArrayEquals(new float[] {1, 0, 0, 0, 1, 0, 0, 0, 1}, values(), DELTA);
    }

    @Test
    public void failedInversionLeavesOutputUnchanged() {
        // The first matrix maps everything onto a line. The inverse of the second would be too large for a float.
        float[][] withoutInverse = {{1, 2, 0, 2, 4, 0}, {0.001f, 0.001f, 3e38f, 0, 0.001f, 0}};
        for (float[] data : withoutInverse) {
            Matrix.nativeSetMatrixData(handle, data);
            Matrix output = new Matrix();
            assertFalse(Matrix.nativeInvert(handle, output.getHandle()));
            assertEquals(1, Matrix.nativeGetScaleX(output.getHandle()), 0);
        }
    }

    @Test
    public void polygonIsMappedOntoAnother() {
        // Maps a triangle onto one that is 2 times as wide and 3 times as high, moved by (5, 6). The
        // numbers 99 stand before the points, and are skipped.
        float[] src = {99, 0, 0, 1, 0, 0, 1};
        float[] dst = {99, 99, 5, 6, 7, 6, 5, 9};
        assertTrue(Matrix.nativeSetPolyToPoly(
                handle, src, /*srcIndex=*/1, dst, /*dstIndex=*/2, /*pointCount=*/3));
        assertArrayEquals(new float[] {2, 0, 5, 0, 3, 6, 0, 0, 1}, values(), DELTA);
    }

    @Test
    public void missingArraysAndRectanglesAreLogged() {
        RectFloat rect = new RectFloat(0, 0, 1, 1);
        assertLogs(() -> Matrix.nativeGetMatrixData(handle, null));  // logs nothing
        assertLogs(() -> Matrix.nativeSetMatrixData(handle, null),
                "Matrix jni: jMatrixData is nullptr");
        assertLogs(() -> Matrix.nativeMapPoints(handle, null, 0, null, 0, 0),
                "Matrix jni: jDst is nullptr");
        assertLogs(() -> assertFalse(
                           Matrix.nativeSetPolyToPoly(handle, /*src=*/null, 0, new float[2], 0, 1)),
                "Matrix jni: jSrc is nullptr");
        assertLogs(() -> Matrix.nativeMapRectScaleTranslate(handle, null, rect),
                "MapRectScaleTranslate_GetRecFromJava has nullptr");
        // The target has fields of type int.
        assertLogs(() -> assertThrows(NoSuchFieldError.class,
                           () -> Matrix.nativeMapRect(handle, new Rect(0, 0, 0, 0), rect)),
                "Matrix jni: Get rectangle java field failed");
    }

    @Test
    public void multiplyEqualsPreConcat() {
        Matrix other = new Matrix();
        Matrix.nativeSetRotate(other.getHandle(), /*degrees=*/30, 4, 5);
        Matrix.nativeSetScaleTranslate(handle, 2, 3, 4, 5);
        long copy = Matrix.nativeGetMatrixHandleWithMatrix(handle);

        Matrix.nativeMultiply(handle, other.getHandle());
        assertTrue(Matrix.nativePreConcat(copy, other.getHandle()));
        float[] expected = new float[9];
        Matrix.nativeGetMatrixData(copy, expected);
        assertArrayEquals(expected, values(), DELTA);
        Matrix.MatrixCleaner.nativeMatrixRelease(copy);
    }

    @Test
    public void overlappingRangesMapOldCoordinates() {
        Matrix.nativeSetTranslate(handle, 10, 20);
        float[] points = {1, 2, 3, 4, 5, 6};
        // The first result is written over the second point.
        Matrix.nativeMapPoints(
                handle, points, /*dstIndex=*/2, points, /*srcIndex=*/0, /*pointCount=*/2);
        assertArrayEquals(new float[] {1, 2, 11, 22, 13, 24}, points, 0);
    }

    @Test
    public void rangesOutsideTheArraysChangeNothing() {
        // The start in `dst`, the start in `src`, and the number of points.
        int[][] ranges = {{3, 0, 1}, {0, 3, 1}, {-1, 0, 1}, {0, -2, 1}, {0, 0, 3}, {0, 0, -1},
            {0, 0, Integer.MAX_VALUE}, {Integer.MAX_VALUE, 0, 1}};
        for (int[] range : ranges) {
            float[] dst = {1, 2, 3, 4};
            float[] src = {5, 6, 7, 8};
            List<String> errors = EngineLog.errorsOf(
                    () -> Matrix.nativeMapPoints(handle, dst, range[0], src, range[1], range[2]));
            assertEquals(List.of("Array out of bounds",
                    "Matrix jni MapPoints: Get param from java failed"), errors);
            assertArrayEquals(new float[] {1, 2, 3, 4}, dst, 0);
            assertFalse(Matrix.nativeSetPolyToPoly(
                    handle, src, range[1], dst, range[0], range[2]));
        }
        assertTrue(Matrix.nativeIsIdentity(handle));
    }

    @Test
    public void mapRectGivesBoundsOfRotatedRectangle() {
        Matrix.nativeSetRotate(handle, /*degrees=*/45, 0, 0);
        RectFloat mapped = new RectFloat(0, 0, 0, 0);
        // Returns false, because the square stands on a corner.
        assertFalse(Matrix.nativeMapRect(handle, mapped, new RectFloat(0, 0, 1, 1)));
        float halfDiagonal = (float) Math.sqrt(0.5);
        assertArrayEquals(new float[] {-halfDiagonal, 0, halfDiagonal, 2 * halfDiagonal},
                new float[] {mapped.left, mapped.top, mapped.right, mapped.bottom}, DELTA);
    }

    @Test
    public void rectangleWithoutWidthIsMappedAsALine() {
        matrix.setRotate(90);
        assertEquals("RectFloat(-7.0, 3.0, -2.0, 3.0)", matrix.mapRect(new RectFloat(3, 2, 3, 7)).toString());
    }

    @Test
    public void emptyAndNullRectanglesAreRefusedAsSource() {
        RectFloat empty = new RectFloat(3, 0, 3, 1);
        RectFloat target = new RectFloat(0, 0, 1, 1);
        assertEquals(List.of(
                "Matrix jni: Get rectangle java invalid field(left 3.000000 top 0.000000 "
                        + "right 3.000000 bottom 1.000000)",
                "MapRect_GetRecFromJava has nullptr"),
                EngineLog.errorsOf(() -> Matrix.nativeMapRect(handle, target, empty)));
        assertEquals(List.of("Matrix jni: Get rectangle java class failed",
                "SetRectToRect_GetRecFromJava has nullptr"),
                EngineLog.errorsOf(
                        () -> Matrix.nativeSetRectToRect(handle, null, target, /*scaleToFit=*/0)));
    }

    @Test
    public void fittedRectangleIsCentred() {
        int center = 2;
        assertTrue(Matrix.nativeSetRectToRect(
                handle, new RectFloat(0, 0, 10, 10), new RectFloat(0, 0, 40, 20), center));
        // Scales by 2, and moves by 10 along x.
        assertArrayEquals(new float[] {2, 0, 10, 0, 2, 0, 0, 0, 1}, values(), DELTA);

        RectFloat mapped = new RectFloat(0, 0, 0, 0);
        Matrix.nativeMapRectScaleTranslate(handle, mapped, new RectFloat(0, 0, 10, 10));
        assertEquals("RectFloat(10.0, 0.0, 30.0, 20.0)", mapped.toString());
    }

    @Test
    public void cheapComparisonDistinguishesNegativeZero() {
        Matrix other = new Matrix();
        assertTrue(Matrix.nativeCheapEqualTo(handle, other.getHandle()));
        Matrix.nativeSetSkewX(other.getHandle(), -0.0f);
        assertFalse(Matrix.nativeCheapEqualTo(handle, other.getHandle()));
    }

    @Test
    public void integerDivisionScalesBothRowsAndRefusesZero() {
        Matrix.nativeSetScaleTranslate(handle, 8, 9, 4, 6);
        assertFalse(Matrix.nativePostIDiv(handle, /*divx=*/0, /*divy=*/3));
        assertTrue(Matrix.nativePostIDiv(handle, /*divx=*/4, /*divy=*/3));
        assertArrayEquals(new float[] {2, 0, 1, 0, 3, 2, 0, 0, 1}, values(), DELTA);
    }

    @Test
    public void handleZeroIsLoggedAndGivesDefaults() {
        ZeroHandles.of(Matrix.class)
                .expectResult(-1f, "nativeGetMinScale", "nativeGetMaxScale")
                .assertAllLog(NO_MATRIX);
        assertEquals(List.of(NO_MATRIX, NO_MATRIX, NO_MATRIX, NO_MATRIX, NO_MATRIX),
                EngineLog.errorsOf(() -> {
                    assertEquals(0, Matrix.nativeGetMatrixHandleWithMatrix(0));
                    assertEquals(-1, Matrix.nativeGetMinScale(0), 0);
                    assertFalse(Matrix.nativePreConcat(handle, 0));
                    Matrix.nativeSetTranslate(0, 1, 2);
                    Matrix.MatrixCleaner.nativeMatrixRelease(0);
                }));
    }

    @Test
    public void sourceZeroResetsTheMatrix() {
        Matrix.nativeSetScale(handle, 2, 2);
        Matrix.nativeSetMatrix(handle, /*source=*/0);
        assertTrue(Matrix.nativeIsIdentity(handle));
    }
}
