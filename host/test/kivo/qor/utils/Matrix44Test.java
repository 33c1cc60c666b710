package kivo.qor.utils;

import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.util.List;
import java.util.Map;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import org.junit.BeforeClass;
import org.junit.Test;

public class Matrix44Test {
    private static final float DELTA = 1e-5f;
    private static final String NO_MATRIX = "Matrix44 jni: SkMatrix44 is nullptr";

    private final Matrix44 matrix = new Matrix44();
    private final long handle = matrix.getHandle();

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    @Test
    public void matrixTypeFollowsElements() {
        assertTrue(Matrix44.nativeIsIdentity(handle));

        Matrix44.nativeSet(handle, /*row=*/0, /*col=*/3, 5);  // moves along x
        assertTrue(Matrix44.nativeIsTranslate(handle));
        assertFalse(Matrix44.nativeIsScale(handle));

        Matrix44.nativeSetDouble(handle, /*row=*/1, /*col=*/1, 2.0);  // scales along y
        assertFalse(Matrix44.nativeIsTranslate(handle));
        assertTrue(Matrix44.nativeIsScaleTranslate(handle));

        Matrix44.nativeSet(handle, /*row=*/3, /*col=*/0, 1);
        assertTrue(Matrix44.nativeHasPerspective(handle));
    }

    @Test
    public void elementsOutsideTheMatrixReadZeroAndWriteNothing() {
        for (int[] element : new int[][] {{-1, 0}, {0, 4}, {4, 0}, {0, Integer.MIN_VALUE}}) {
            Matrix44.nativeSetFloat(handle, element[0], element[1], 7);
            assertEquals(0, Matrix44.nativeGet(handle, element[0], element[1]), 0);
        }
        assertTrue(Matrix44.nativeIsIdentity(handle));
    }

    @Test
    public void preAppliesFirstAndPostLast() {
        // Row 0 of column 3 is the distance along x.
        Matrix44 translation = new Matrix44();
        Matrix44.nativeSetTranslate(translation.getHandle(), 1, 2, 3);

        Matrix44.nativeSetScaleWithScale(handle, 2);
        Matrix44.nativePreConcat(handle, translation.getHandle());
        assertEquals(2, Matrix44.nativeGet(handle, 0, 3), DELTA);  // moves by 1, and then scales by 2

        Matrix44.nativeSetScaleWithScale(handle, 2);
        Matrix44.nativePostConcat(handle, translation.getHandle());
        assertEquals(1, Matrix44.nativeGet(handle, 0, 3), DELTA);  // scales by 2, and then moves by 1
        Matrix44.nativePostScale(handle, 10, 1, 1);
        assertEquals(10, Matrix44.nativeGet(handle, 0, 3), DELTA);
    }

    @Test
    public void scalesAndTranslationsUseTheRightAxes() {
        Matrix44 shift = new Matrix44();
        Matrix44.nativeSetTranslate(shift.getHandle(), 1, 2, 3);
        // Each change is applied to a matrix that scales by (2, 3, 4) and then moves by (1, 1, 1). Expected are the
        // diagonal and then the last column.
        Map<Runnable, float[]> results = Map.of(
                () -> Matrix44.nativePreTranslate(handle, 1, 2, 3), new float[] {2, 3, 4, 3, 7, 13},
                () -> Matrix44.nativePostTranslate(handle, 1, 2, 3), new float[] {2, 3, 4, 2, 3, 4},
                () -> Matrix44.nativePreScale(handle, 1, 2, 3), new float[] {2, 6, 12, 1, 1, 1},
                () -> Matrix44.nativePostScale(handle, 1, 2, 3), new float[] {2, 6, 12, 1, 2, 3},
                () -> Matrix44.nativePreScaleWithScale(handle, 2), new float[] {4, 6, 8, 1, 1, 1},
                () -> Matrix44.nativePostScaleWithScale(handle, 2), new float[] {4, 6, 8, 2, 2, 2},
                () -> Matrix44.nativeSetConcat(handle, handle, shift.getHandle()),
                new float[] {2, 3, 4, 3, 7, 13});
        results.forEach((change, expected) -> {
            Matrix44.nativeSetScale(handle, 2, 3, 4);
            Matrix44.nativePostTranslate(handle, 1, 1, 1);
            change.run();
            float[] actual = new float[6];
            for (int axis = 0; axis < 3; ++axis) {
                actual[axis] = Matrix44.nativeGet(handle, axis, axis);
                actual[3 + axis] = Matrix44.nativeGet(handle, axis, 3);
            }
            assertArrayEquals(expected, actual, DELTA);
        });
    }

    @Test
    public void rotationsInDegreesAndRadiansAreEqual() {
        // Both turn around the z axis. Only `nativeSetRotateAboutUnit` needs an axis of length 1.
        Matrix44 other = new Matrix44();
        Matrix44.nativeSetRotateDegreesAbout(handle, 0, 0, 2, 90);
        Matrix44.nativeSetRotateAboutUnit(other.getHandle(), 0, 0, 1, (float) (Math.PI / 2));
        assertEquals(1, Matrix44.nativeGet(handle, 1, 0), DELTA);
        assertEquals(Matrix44.nativeGet(other.getHandle(), 0, 1), Matrix44.nativeGet(handle, 0, 1),
                DELTA);
    }

    @Test
    public void determinantUsesAllFourRows() {
        int[][] rows = {{2, 1, 0, 3}, {0, 3, 5, 1}, {4, 0, 1, 2}, {1, 2, 0, 1}};
        for (int row = 0; row < 4; ++row) {
            for (int col = 0; col < 4; ++col) {
                Matrix44.nativeSet(handle, row, col, rows[row][col]);
            }
        }
        // Expanded along the first row: 2 * 21 - 1 * -11 + 0 * 2 - 3 * 43.
        assertEquals(-76, Matrix44.nativeDeterminant(handle), DELTA);

        Matrix44.nativeTranspose(handle);
        assertEquals(rows[1][2], Matrix44.nativeGet(handle, 2, 1), 0);
        assertEquals(-76, Matrix44.nativeDeterminant(handle), DELTA);
    }

    @Test
    public void flatMatrixHasNoInverse() {
        Matrix44 inverse = new Matrix44();
        Matrix44.nativeSetScale(handle, 1, 0, 1);
        assertFalse(Matrix44.nativeInvert(handle, inverse.getHandle()));
        assertTrue(Matrix44.nativeIsIdentity(inverse.getHandle()));
    }

    @Test
    public void inverseUndoesTheScale() {
        Matrix44 inverse = new Matrix44();
        Matrix44.nativeSetScale(handle, 2, 4, 8);
        assertTrue(Matrix44.nativeInvert(handle, inverse.getHandle()));
        assertEquals(0.25, Matrix44.nativeGetDouble(inverse.getHandle(), 1, 1), DELTA);
    }

    @Test
    public void handleZeroIsLoggedAndGivesDefaults() {
        ZeroHandles.of(Matrix44.class).expectResult(-1d, "nativeDeterminant").assertAllLog(NO_MATRIX);
    }

    @Test
    public void missingSecondMatrixIsLogged() {
        assertEquals(List.of(NO_MATRIX, NO_MATRIX),
                EngineLog.errorsOf(() -> {
                    assertEquals(0, Matrix44.nativeGetMatrix44HandleWithTwoMatrix(handle, 0));
                    assertFalse(Matrix44.nativeInvert(handle, 0));
                }));
    }
}
