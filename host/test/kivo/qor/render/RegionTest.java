package kivo.qor.render;

import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import java.util.function.IntPredicate;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.Rect;
import kivo.qor.utils.RectFloat;
import org.junit.BeforeClass;
import org.junit.Test;

/** Tests regions and their iterators. */
public class RegionTest {
    private static final int UNION = 2;
    private static final String NO_REGION = "Region jni: SkRegion is nullptr";
    private static final String NO_RECT = "Region jni: SkRegion or rect is nullptr";
    private static final String NO_PATH = "Region jni: SkRegion or path is nullptr";
    private static final String NO_PATH_OR_CLIP = "Region jni: SkRegion or SkPath is nullptr";
    private static final String NO_ITERATOR = "Region iterator jni: region iterator or rect is nullptr";
    /** The two rectangles of the region that `setLShape` makes: left, top, right and bottom of each. */
    private static final String L_SHAPE = "0 0 10 20, 0 20 30 25";

    private final Region region = new Region();
    private final long handle = region.getHandle();
    private final Region otherRegion = new Region();
    private final long other = otherRegion.getHandle();
    /** Where natives write a rectangle. 7 is left if they write none. */
    private final Rect out = new Rect(7, 7, 7, 7);

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    private static String edges(Rect rect) {
        return rect.left + " " + rect.top + " " + rect.right + " " + rect.bottom;
    }

    private static String remainingRects(RegionIterator iterator) {
        List<String> rects = new ArrayList<>();
        for (Rect rect = new Rect(0, 0, 0, 0); RegionIterator.nativeNext(iterator.getHandle(), rect);) {
            rects.add(edges(rect));
        }
        return String.join(", ", rects);
    }

    private static String rects(Region region) {
        return remainingRects(new RegionIterator(region));
    }

    private void setLShape() {
        Region.nativeSetRect(handle, 0, 0, 10, 25);
        Region.nativeOpWithRect(handle, 0, 20, 30, 25, UNION);
    }

    /**
     * Returns all natives that combine two regions: here the region `handle`, or in the last one the rectangle
     * (0, 1, 20, 9), and the rectangle (10, 1, 30, 9). Each writes the result to `handle`.
     */
    private List<IntPredicate> prepareOperations() {
        Region.nativeSetRect(other, 10, 1, 30, 9);
        return List.of(
                op -> Region.nativeOpWithRect(handle, 10, 1, 30, 9, op),
                op -> Region.nativeOpWithRegion(handle, other, op),
                op -> Region.nativeOpWith2Region(handle, handle, other, op),
                op -> Region.nativeOpWithRectAndRegion(handle, new Rect(0, 1, 20, 9), other, op));
    }

    @Test
    public void allNativesOfAnOperationGiveTheSameResult() {
        // Difference, intersection, union, exclusive or, reverse difference, replacement.
        String[] results = {"0 1 10 9", "10 1 20 9", "0 1 30 9", "0 1 10 9, 20 1 30 9", "20 1 30 9",
            "10 1 30 9"};
        for (IntPredicate operation : prepareOperations()) {
            for (int op = 0; op < results.length; ++op) {
                Region.nativeSetRect(handle, 0, 1, 20, 9);
                assertTrue(operation.test(op));
                assertEquals(results[op], rects(region));
            }
        }
    }

    @Test
    public void unknownOperationChangesNothing() {
        setLShape();
        for (IntPredicate operation : prepareOperations()) {
            for (int op : new int[] {-1, 6, Integer.MAX_VALUE}) {
                assertFalse(operation.test(op));
                assertEquals(L_SHAPE, rects(region));
            }
        }
    }

    @Test
    public void rectangleWithoutAreaAddsNothing() {
        setLShape();
        assertEquals(List.of(), EngineLog.errorsOf(() -> assertTrue(
                Region.nativeOpWithRectAndRegion(other, new Rect(9, 9, 1, 1), handle, UNION))));
        assertEquals(L_SHAPE, rects(otherRegion));
    }

    @Test
    public void rectangleWithoutAreaMakesTheRegionEmpty() {
        setLShape();
        assertEquals(List.of(), EngineLog.errorsOf(
                () -> assertFalse(Region.nativeSetRectReturnBoolean(handle, 10, 10, 10, 20))));
        assertTrue(Region.nativeIsEmpty(handle));
        assertFalse(Region.nativeIsRect(handle));
        assertFalse(Region.nativeIsComplex(handle));
        assertFalse(Region.nativeGetBounds(handle, out));
        assertEquals("0 0 0 0", edges(out));
        assertFalse(Region.nativeOpWith2Region(other, handle, handle, UNION));  // no pixels are left
    }

    @Test
    public void rectangleContainsSmallerRectangles() {
        assertTrue(Region.nativeSetRectReturnBoolean(handle, 0, 0, 10, 25));
        assertTrue(Region.nativeIsRect(handle));
        assertTrue(Region.nativeQuickContains(handle, 1, 2, 9, 24));
        assertFalse(Region.nativeQuickContains(handle, 1, 2, 1, 24));  // has no area
    }

    @Test
    public void regionOfTwoRectanglesIsComplex() {
        setLShape();
        assertTrue(Region.nativeIsComplex(handle));
        assertTrue(Region.nativeGetBounds(handle, out));
        assertEquals("0 0 30 25", edges(out));
        assertTrue(Region.nativeContains(handle, 5, 15));
        assertFalse(Region.nativeContains(handle, 15, 5));
    }

    @Test
    public void quickContainsIsFalseForAComplexRegion() {
        setLShape();
        assertFalse(Region.nativeQuickContains(handle, 1, 2, 9, 24));  // though the region contains this rectangle
    }

    @Test
    public void quickRejectComparesOnlyTheBounds() {
        setLShape();
        // The first rectangle lies in the bounds, but not in the region. The second lies outside the bounds.
        assertFalse(Region.nativeQuickRejectWithRect(handle, 26, 1, 29, 5));
        assertTrue(Region.nativeQuickRejectWithRect(handle, 1, 26, 5, 29));
        assertTrue(Region.nativeQuickRejectWithRegion(handle, other));  // the other is empty
        Region.nativeSetRect(other, 26, 1, 29, 5);
        assertFalse(Region.nativeQuickRejectWithRegion(handle, other));
    }

    @Test
    public void toStringAlwaysReturnsNull() {
        setLShape();
        assertNull(Region.nativeToString(handle));
    }

    @Test
    public void regionIsMovedInPlaceOrIntoAnother() {
        setLShape();
        Region.nativeTranslate(handle, 1, 2, /*dstRegion=*/0);  // does nothing
        Region.nativeTranslate(handle, 1, 2, other);
        assertEquals("1 2 11 22, 1 22 31 27", rects(otherRegion));

        Region.nativeSetRegion(other, handle);
        Region.nativeTranslateWithoutRegion(handle, -1, -2);
        assertEquals("-1 -2 9 18, -1 18 29 23", rects(region));
        assertEquals(L_SHAPE, rects(otherRegion));
    }

    @Test
    public void regionKeepsItsShapeAtTheEndOfTheRange() {
        for (int far : new int[] {Integer.MAX_VALUE, Integer.MIN_VALUE}) {
            setLShape();
            // The region stops where its coordinates would leave the range of int.
            Region.nativeTranslateWithoutRegion(handle, far, far);
            Region.nativeTranslateWithoutRegion(handle, far, far);
            Region.nativeGetBounds(handle, out);
            assertEquals(Integer.signum(far), Integer.signum(out.left));

            // Back at the origin, the rectangles are the same as before.
            Region.nativeTranslateWithoutRegion(handle, -out.left, -out.top);
            assertEquals(L_SHAPE, rects(region));
        }
    }

    @Test
    public void boundaryPathGivesTheRegionBack() {
        setLShape();
        Path path = new Path();
        // The boundary replaces this rectangle.
        Path.nativeAddRect(path.getHandle(), new RectFloat(50, 50, 60, 60), /*direction=*/0);
        assertTrue(Region.nativeGetBoundaryPath(handle, path.getHandle()));
        Region.nativeSetRect(other, 0, 0, 100, 100);
        assertTrue(Region.nativeSetPath(handle, path.getHandle(), /*clipRegion=*/other));
        assertEquals(L_SHAPE, rects(region));

        // A smaller clip, which the result replaces.
        Region.nativeSetRect(other, 5, 10, 20, 100);
        assertTrue(Region.nativeSetPath(other, path.getHandle(), /*clipRegion=*/other));
        assertEquals("5 10 10 20, 5 20 20 25", rects(otherRegion));
    }

    @Test
    public void emptyRegionLeavesTheBoundaryPathUnchanged() {
        Path path = new Path();
        Path.nativeAddRect(path.getHandle(), new RectFloat(50, 50, 60, 60), /*direction=*/0);
        assertFalse(Region.nativeGetBoundaryPath(handle, path.getHandle()));
        assertTrue(Path.nativeContains(path.getHandle(), 55, 55));
    }

    @Test
    public void iteratorIgnoresLaterChangesAndStaysAtTheEnd() {
        setLShape();
        RegionIterator iterator = new RegionIterator(region);
        Region.nativeTranslateWithoutRegion(handle, 1, 1);

        assertEquals(L_SHAPE, remainingRects(iterator));
        assertFalse(RegionIterator.nativeNext(iterator.getHandle(), out));
        assertEquals("7 7 7 7", edges(out));
    }

    @Test
    public void rectanglesNeedIntFields() {
        setLShape();
        RegionIterator iterator = new RegionIterator(region);
        RectFloat floats = new RectFloat(0, 0, 1, 1);
        String noField = " jni: Get rectangle java field failed";
        assertLogs(() -> assertThrows(NoSuchFieldError.class,
                           () -> Region.nativeOpWithRectAndRegion(handle, floats, other, UNION)),
                "Region" + noField, "Region jni: get rect from java object failed");
        assertLogs(() -> assertThrows(NoSuchFieldError.class,
                           () -> Region.nativeGetBounds(handle, floats)),
                "Region" + noField);
        assertLogs(() -> assertThrows(NoSuchFieldError.class,
                           () -> RegionIterator.nativeNext(iterator.getHandle(), floats)),
                "Region iterator" + noField);
        assertLogs(() -> assertFalse(RegionIterator.nativeNext(iterator.getHandle(), null)),
                NO_ITERATOR);
        assertEquals(L_SHAPE, remainingRects(iterator));
    }

    @Test
    public void handleZeroIsLoggedAndGivesDefaults() {
        ZeroHandles.of(Region.class)
                .expectLog(NO_RECT, "nativeGetBounds", "nativeOpWithRectAndRegion",
                        "nativeQuickRejectWithRegion")
                .expectLog(NO_PATH, "nativeGetBoundaryPath")
                .expectLog(NO_PATH_OR_CLIP, "nativeSetPath")
                .expectLog("JNI: SkRegion is nullptr", "nativeRegionRelease")
                .assertAllLog(NO_REGION);
        ZeroHandles.of(RegionIterator.class)
                .expectLog("Region iterator jni: SkRegion is nullptr", "nativeGetIteratorHandle")
                .expectLog(NO_ITERATOR, "nativeNext")
                .assertAllLog("Region iterator jni: region iterator is nullptr");
    }

    @Test
    public void missingArgumentIsLoggedAndChangesNothing() {
        setLShape();
        Path path = new Path();
        assertLogs(() -> Region.nativeSetRegion(handle, 0), NO_REGION);
        assertLogs(() -> assertFalse(Region.nativeOpWithRegion(handle, 0, UNION)), NO_REGION);
        assertLogs(() -> assertFalse(Region.nativeOpWith2Region(handle, 0, other, UNION)),
                NO_REGION);
        assertLogs(() -> assertFalse(Region.nativeOpWith2Region(handle, other, 0, UNION)),
                NO_REGION);
        assertLogs(() -> assertFalse(Region.nativeOpWithRectAndRegion(handle, null, other, UNION)),
                NO_RECT);
        assertLogs(() -> assertFalse(Region.nativeOpWithRectAndRegion(handle, out, 0, UNION)),
                NO_RECT);
        assertLogs(() -> assertFalse(Region.nativeGetBounds(handle, null)), NO_RECT);
        assertLogs(() -> assertFalse(Region.nativeQuickRejectWithRegion(handle, 0)), NO_RECT);
        assertLogs(() -> assertFalse(Region.nativeGetBoundaryPath(handle, 0)), NO_PATH);
        assertLogs(() -> assertFalse(Region.nativeSetPath(handle, 0, other)), NO_PATH_OR_CLIP);
        assertLogs(() -> assertFalse(Region.nativeSetPath(handle, path.getHandle(), 0)),
                NO_PATH_OR_CLIP);
        assertEquals(L_SHAPE, rects(region));
    }
}
