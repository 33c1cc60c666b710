package kivo.qor.render;

import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.util.List;
import java.util.Map;
import java.util.function.Consumer;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.Point;
import kivo.qor.utils.RectFloat;
import org.junit.BeforeClass;
import org.junit.Test;

public class PathTest {
    private static final float DELTA = 0.01f;
    private static final int CLOCKWISE = 0;
    private static final int COUNTERCLOCKWISE = 1;
    /** The mode that joins an added path to the last point by a line. */
    private static final int JOINED = 1;
    private static final int EVEN_ODD = 1;
    private static final int INVERSE_EVEN_ODD = 3;
    private static final String NO_PATH = "JNI: path is nullptr";
    private static final RectFloat BOX = new RectFloat(10, 20, 50, 40);
    private static final Point POINT = new Point(1, 2);

    private final Path path = new Path();
    private final long handle = path.getHandle();
    private final Path otherPath = new Path();
    private final long other = otherPath.getHandle();

    /** A point with any number of coordinates. The engine accepts any class that has this field. */
    private record Position(float... position) {}

    /** A call, and the numbers that are expected after it. */
    private record Case(String name, Runnable action, float... expected) {}

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    private static float[] edges(RectFloat rect) {
        return new float[] {rect.left, rect.top, rect.right, rect.bottom};
    }

    private static float[] tightBounds(long path) {
        RectFloat bounds = new RectFloat(-1, -1, -1, -1);
        Path.nativeComputeTightBounds(path, bounds);
        return edges(bounds);
    }

    private static float[] lastPoint(long path) {
        Point last = new Point(-1, -1);
        assertTrue(Path.nativeGetLastPoint(path, last));
        return last.position;
    }

    private static void setLine(long path, float x1, float y1, float x2, float y2) {
        Path.nativeReset(path);
        Path.nativeMoveTo(path, x1, y1);
        Path.nativeLineTo(path, x2, y2);
    }

    /** Returns the first point of the path, and the direction in which the path leaves it, each as x and y. */
    private float[] start() {
        float[] position = new float[2];
        float[] direction = new float[2];
        PathMeasure measure = new PathMeasure(path, /*forceClosed=*/false);
        assertTrue(PathMeasure.nativeGetPosTan(
                measure.getHandle(), /*distance=*/0, position, direction));
        return new float[] {position[0], position[1], direction[0], direction[1]};
    }

    @Test
    public void verbsContinueFromTheLastPoint() {
        Point control = new Point(20, 0);
        Point end = new Point(30, 20);
        // Each verb continues from (10, 20). Expected are the left, top, right and bottom edge of the path. Quads,
        // conics and cubics bend upwards to their control points at y = 0, but do not reach them.
        Case[] verbs = {
            new Case("line", () -> Path.nativeLineTo(handle, 30, 25), 10, 20, 30, 25),
            new Case("relative line", () -> Path.nativeRLineTo(handle, 20, 5), 10, 20, 30, 25),
            new Case("relative move", () -> Path.nativeRMoveTo(handle, 20, 5), 10, 20, 30, 25),
            new Case("last point", () -> Path.nativeSetLastPoint(handle, 3, 4), 3, 4, 3, 4),
            new Case("quad", () -> Path.nativeQuadTo(handle, control, end), 10, 10, 30, 20),
            new Case("relative quad", () -> Path.nativeRQuadTo(handle, 10, -20, 20, 0),
                    10, 10, 30, 20),
            new Case("conic", () -> Path.nativeConicTo(handle, control, end, /*weight=*/3),
                    10, 5, 30, 20),
            new Case("relative conic",
                    () -> Path.nativeRConicTo(handle, 10, -20, 20, 0, /*weight=*/3),
                    10, 5, 30, 20),
            new Case("cubic",
                    () -> Path.nativeCubicTo(handle, new Point(10, 0), new Point(30, 0), end),
                    10, 5, 30, 20),
            // Rounds the corner at (30, 20), and ends below it at the distance of the radius.
            new Case("tangent arc",
                    () -> Path.nativeArcTo(handle, /*corner=*/end, new Point(30, 50), /*radius=*/4),
                    10, 20, 30, 24),
            // A line to the right side of the oval, and the arc, which ends at y = 40 + 10 * sin(45 degrees).
            new Case("arc in a rectangle",
                    () -> Path.nativeArcToWithRect(handle, 20, 30, 60, 50,
                            /*startAngle=*/0, /*sweepAngle=*/45, /*forceMoveTo=*/false),
                    10, 20, 60, 47.07f),
        };
        for (Case verb : verbs) {
            Path.nativeRewind(handle);
            Path.nativeMoveTo(handle, 10, 20);
            verb.action.run();
            assertArrayEquals(verb.name, verb.expected, tightBounds(handle), DELTA);
        }
    }

    @Test
    public void arcWithFullTurnIsWholeOval() {
        path.arcTo(BOX, /*startAngle=*/-90, /*sweepAngle=*/360);
        assertArrayEquals(edges(BOX), tightBounds(handle), DELTA);
        path.reset();
        path.addArc(BOX, /*startAngle=*/30, /*sweepAngle=*/360);
        assertArrayEquals(edges(BOX), tightBounds(handle), DELTA);
    }

    @Test
    public void strokeOfFullTurnHasNoHole() {
        Paint paint = new Paint();
        paint.setStroke(40);
        paint.setStrokeJoin(Paint.JOIN_BEVEL);
        path.addArc(new RectFloat(80, 100, 320, 308), /*startAngle=*/133, /*sweepAngle=*/360);
        // Half a turn from the start, where two half ovals would meet.
        assertTrue(paint.getFillPath(path).contains(269, 119));
    }

    @Test
    public void ellipticalArcDependsOnSizeAndDirection() {
        // The arc leads from (0, 0) to (20, 10) on an ellipse with the radii 10 and 20. This is
        // turned by 90 degrees, so it is 40 wide and 20 high. Size 1 takes the larger part of the
        // ellipse, and direction 1 is counterclockwise. Any other number counts as 0.
        int[][] arcs = { // size, direction, and the expected left, top, right and bottom edge
            {1, 0, 0, -10, 40, 10}, {1, 1, -20, 0, 20, 20}, {0, 0, 0, 0, 20, 10}, {7, -1, 0, 0, 20, 10}};
        Point radii = new Point(10, 20);
        for (int[] arc : arcs) {
            Path.nativeReset(handle);
            Path.nativeMoveTo(handle, 0, 0);
            Path.nativeArcToWithArcSize(
                    handle, radii, /*xAxisRotate=*/90, arc[0], arc[1], new Point(20, 10));
            assertArrayEquals(new float[] {arc[2], arc[3], arc[4], arc[5]}, tightBounds(handle), DELTA);
        }
    }

    @Test
    public void shapesHaveTheirStartPointAndDirection() {
        // Expected are the first point, and the direction in which the shape leaves it, each as x and y. An unknown
        // direction counts as clockwise.
        Case[] starts = {
            new Case("rectangle", () -> Path.nativeAddRect(handle, BOX, COUNTERCLOCKWISE),
                    10, 20, 0, 1),
            new Case("direction 2", () -> Path.nativeAddRect(handle, BOX, 2), 10, 20, 1, 0),
            new Case("direction -1", () -> Path.nativeAddRect(handle, BOX, -1), 10, 20, 1, 0),
            new Case("third corner",
                    () -> Path.nativeAddRectWithStart(
                            handle, BOX, COUNTERCLOCKWISE, /*startIndex=*/2),
                    50, 40, 0, -1),
            new Case("oval", () -> Path.nativeAddOval(handle, BOX, COUNTERCLOCKWISE),
                    50, 30, 0, -1),
            new Case("third side",
                    () -> Path.nativeAddOvalWithStart(handle, BOX, CLOCKWISE, /*startIndex=*/2),
                    30, 40, -1, 0),
            new Case("circle",
                    () -> Path.nativeAddCircle(handle, POINT, /*radius=*/5, COUNTERCLOCKWISE),
                    6, 2, 0, -1),
            new Case("arc",
                    () -> Path.nativeAddArc(handle, BOX, /*startAngle=*/90, /*sweepAngle=*/-45),
                    30, 40, 1, 0),
            new Case("rounded",
                    () -> Path.nativeAddRoundRectWithRadius(
                            handle, BOX, /*rx=*/8, /*ry=*/3, COUNTERCLOCKWISE),
                    10, 23, 0, 1),
            // Starts on the left side, above the lower left corner with the radii 7 and 8. The ninth is ignored.
            new Case("eight radii",
                    () -> Path.nativeAddRoundRect(handle, BOX, new float[] {1, 2, 3, 4, 5, 6, 7, 8, 9},
                            /*radiiCount=*/8, CLOCKWISE),
                    10, 32, 0, -1),
        };
        for (Case shape : starts) {
            Path.nativeReset(handle);
            shape.action.run();
            assertArrayEquals(shape.name, shape.expected, start(), DELTA);
        }
    }

    @Test
    public void addedPathIsSeparateOrJoined() {
        setLine(other, 0, 10, 0, 30);
        Matrix scale = new Matrix();
        scale.setScale(2, 3);
        // The path is a line from (0, 0) to (0, 5), and the added one a line from (0, 10) to (0, 30). Expected are the
        // last point, and the length of the first contour: 5 for the path alone, more if the added one is joined to it.
        Case[] results = {
            new Case("plain", () -> Path.nativeAddPath(handle, other), 0, 30, 5),
            new Case("joined", () -> Path.nativeAddPathWithMode(handle, other, JOINED), 0, 30, 30),
            // An unknown mode joins nothing.
            new Case("mode 9", () -> Path.nativeAddPathWithMode(handle, other, 9), 0, 30, 5),
            new Case("moved", () -> Path.nativeAddPathWithOffset(handle, other, 0, 7, JOINED),
                    0, 37, 37),
            new Case("scaled",
                    () -> Path.nativeAddPathWithMatrix(handle, other, scale.getHandle(), JOINED),
                    0, 90, 90),
            new Case("reversed", () -> Path.nativeReverseAddPath(handle, other), 0, 10, 5),
            // The line, the way back to its start, and the line again.
            new Case("itself", () -> Path.nativeAddPathWithMode(handle, handle, JOINED), 0, 5, 15),
            new Case("itself reversed", () -> Path.nativeReverseAddPath(handle, handle), 0, 0, 5),
        };
        for (Case added : results) {
            setLine(handle, 0, 0, 0, 5);
            added.action.run();
            float[] last = lastPoint(handle);
            PathMeasure measure = new PathMeasure(path, /*forceClosed=*/false);
            assertArrayEquals(added.name, added.expected, new float[] {
                last[0], last[1], PathMeasure.nativeGetLength(measure.getHandle())}, DELTA);
            assertEquals(added.name, 4, Path.nativeCountPoints(handle));  // two for each line
        }
    }

    @Test
    public void pathIsTransformedInPlaceOrIntoAnother() {
        Matrix scale = new Matrix();
        scale.setScale(2, 3);
        // The path is a line to (1, 2), and the other a line to (7, 8). Expected are the last points of both.
        Case[] ends = {
            new Case("offset", () -> Path.nativeOffset(handle, 10, 20), 11, 22, 7, 8),
            new Case("offset copy", () -> Path.nativeOffsetWithDst(handle, 10, 20, other),
                    1, 2, 11, 22),
            // The matrix has its rows one after the other. Its last value, 2, halves the result.
            new Case("values",
                    () -> Path.nativeTransform(handle, new float[] {1, 2, 3, 4, 5, 6, 0, 0, 2}),
                    4, 10, 7, 8),
            new Case("matrix", () -> Path.nativeTransformToNewPath(handle, scale.getHandle(), 0),
                    2, 6, 7, 8),
            new Case("copy", () -> Path.nativeTransformToNewPath(handle, scale.getHandle(), other),
                    1, 2, 2, 6),
            new Case("set", () -> Path.nativeSet(handle, other), 7, 8, 7, 8),
            new Case("swap", () -> Path.nativeSwap(handle, other), 7, 8, 1, 2),
            // A quarter of the path, and three quarters of the other.
            new Case("between", () -> Path.nativeInterpolate(handle, other, /*weight=*/0.25f, other),
                    1, 2, 5.5f, 6.5f),
        };
        for (Case change : ends) {
            setLine(handle, 0, 0, 1, 2);
            setLine(other, 0, 0, 7, 8);
            change.action.run();
            float[] first = lastPoint(handle);
            float[] second = lastPoint(other);
            assertArrayEquals(change.name, change.expected,
                    new float[] {first[0], first[1], second[0], second[1]}, DELTA);
        }
    }

    @Test
    public void pathsWithDifferentVerbsAreNotInterpolated() {
        setLine(handle, 0, 0, 1, 2);
        // The other path has as many points, but no line.
        Path.nativeMoveTo(other, 0, 0);
        Path.nativeMoveTo(other, 7, 8);

        assertFalse(Path.nativeIsInterpolatable(handle, other));
        assertFalse(Path.nativeInterpolate(handle, other, /*weight=*/0.5f, other));
        assertArrayEquals(new float[] {7, 8}, lastPoint(other), 0);
    }

    @Test
    public void copyKeepsContoursAndFillTypeOfItsSource() {
        Path.nativeAddRect(handle, BOX, CLOCKWISE);
        Path.nativeSetFillType(handle, INVERSE_EVEN_ODD);
        Path copy = new Path(path);
        Path.nativeReset(handle);

        assertEquals(INVERSE_EVEN_ODD, Path.nativeGetFillType(copy.getHandle()));
        assertArrayEquals(edges(BOX), tightBounds(copy.getHandle()), 0);
    }

    @Test
    public void fillTypeDecidesWhatIsInside() {
        // Two equal rectangles, which both cover the point (45, 25).
        Path.nativeAddRect(handle, BOX, CLOCKWISE);
        Path.nativeAddRect(handle, BOX, CLOCKWISE);
        assertTrue(Path.nativeContains(handle, 45, 25));

        Path.nativeSetFillType(handle, EVEN_ODD);  // what two rectangles cover is outside
        assertFalse(Path.nativeContains(handle, 45, 25));

        Path.nativeToggleInverseFillType(handle);
        assertTrue(Path.nativeIsInverseFillType(handle));
        assertTrue(Path.nativeContains(handle, 45, 25));
    }

    @Test
    public void unknownFillTypeSetsTheDefaultSilently() {
        for (int unknown : new int[] {4, -1}) {
            Path.nativeSetFillType(handle, EVEN_ODD);
            assertEquals(List.of(), EngineLog.errorsOf(() -> Path.nativeSetFillType(handle, unknown)));
            assertEquals(0, Path.nativeGetFillType(handle));
        }
    }

    @Test
    public void contourIsOpenUntilItIsClosed() {
        assertTrue(Path.nativeIsEmpty(handle));
        Path.nativeQuadTo(handle, new Point(20, 40), new Point(40, 0));
        assertFalse(Path.nativeIsLastContourClosed(handle));
        Path.nativeClose(handle);
        assertTrue(Path.nativeIsLastContourClosed(handle));

        assertEquals(3, Path.nativeCountVerbs(handle));  // move, quad and close
    }

    @Test
    public void boundsOfACurveIncludeItsControlPoint() {
        Path.nativeQuadTo(handle, /*control=*/new Point(20, 40), /*end=*/new Point(40, 0));
        Path.nativeClose(handle);
        assertTrue(Path.nativeIsConvex(handle));
        assertFalse(Path.nativeConservativelyContainsRect(handle, BOX));  // BOX reaches beyond the curve
        RectFloat bounds = new RectFloat(0, 0, 0, 0);
        Path.nativeComputeBounds(handle, bounds);
        assertArrayEquals(new float[] {0, 0, 40, 40}, edges(bounds), 0);
    }

    @Test
    public void largeRectangleContainsASmallerRectangle() {
        Path.nativeAddRect(handle, new RectFloat(0, 0, 60, 60), CLOCKWISE);
        assertTrue(Path.nativeConservativelyContainsRect(handle, BOX));
    }

    @Test
    public void nanCoordinateMakesThePathNotFinite() {
        Path.nativeQuadTo(handle, new Point(20, 40), new Point(40, 0));
        assertTrue(Path.nativeIsFinite(handle));
        Path.nativeAddRect(handle, new RectFloat(Float.NaN, 0, 1, 1), CLOCKWISE);
        assertFalse(Path.nativeIsFinite(handle));
    }

    @Test
    public void emptyPathWritesNoLastPoint() {
        Point point = new Point(7, 7);
        assertFalse(Path.nativeGetLastPoint(handle, point));
        assertArrayEquals(new float[] {7, 7}, point.position, 0);
    }

    @Test
    public void onlyAnOvalWritesItsBounds() {
        RectFloat bounds = new RectFloat(7, 7, 7, 7);
        Path.nativeAddRect(handle, BOX, CLOCKWISE);
        assertFalse(Path.nativeIsOval(handle, bounds));
        assertArrayEquals(new float[] {7, 7, 7, 7}, edges(bounds), 0);

        // The centre is (1, 2). The engine ignores the third coordinate.
        Path.nativeAddCircle(other, new Position(1, 2, 99), /*radius=*/5, CLOCKWISE);
        assertTrue(Path.nativeIsOval(other, bounds));
        assertArrayEquals(new float[] {1 - 5, 2 - 5, 1 + 5, 2 + 5}, edges(bounds), 0);
    }

    @Test
    public void hintsDoNotChangeThePath() {
        setLine(handle, 1, 2, 3, 4);
        // The engine ignores the large counts: if the memory could not be reserved, the process would end.
        for (int count : new int[] {100, 2_000_000_000, Integer.MAX_VALUE, Integer.MIN_VALUE}) {
            Path.nativeIncReserve(handle, count);
        }
        Path.nativeShrinkToFit(handle);
        Path.nativeUpdateBoundsCache(handle);
        Path.nativeSetIsVolatile(handle, true);
        assertTrue(Path.nativeIsVolatile(handle));
        assertTrue(Path.nativeIsValid(handle));
        assertArrayEquals(new float[] {1, 2, 3, 4}, tightBounds(handle), 0);
    }

    @Test
    public void rectangleMayBeOfAnyClassWithTheFields() {
        class Plain {
            float left = 1, top = 2, right = 30, bottom = 40;
        }
        // These are six classes, and the engine caches the fields of only four. The last three have
        // a `left` of their own, which hides that of Plain.
        Map<Object, Float> lefts = Map.of(new Plain(), 1f, new RectFloat(2, 2, 30, 40), 2f,
                new Object() { float bottom = 40, right = 30, top = 2, left = 3; }, 3f,
                new Plain() { float left = 4; }, 4f,
                new Plain() { long padding; float left = 5; }, 5f,
                new Plain() { float padding, left = 6; }, 6f);
        for (int round = 0; round < 3; ++round) {
            lefts.forEach((rect, left) -> {
                Path.nativeReset(handle);
                Path.nativeAddRect(handle, rect, 0);
                assertArrayEquals(new float[] {left, 2, 30, 40}, tightBounds(handle), 0);
            });
        }
    }

    /** Checks that the call throws if its object lacks the fields of a point or rectangle, and logs these errors. */
    private static void assertFieldsMissing(Consumer<Object> call, String... errors) {
        assertLogs(() -> assertThrows(NoSuchFieldError.class, () -> call.accept("text")), errors);
    }

    /** Checks what the call logs for objects that are no points. `name` stands for the point in the messages. */
    private static void assertPointRefused(String name, Consumer<Object> call) {
        String failed = "Failed get " + name + " Info from java object";
        assertLogs(() -> call.accept(null), "jclass is a nullptr", failed);
        for (Position tooShort : List.of(new Position(1), new Position((float[]) null))) {
            assertLogs(() -> call.accept(tooShort), "The element number point is wrong", failed);
        }
        assertFieldsMissing(call, "GetPointInfoFromJava_jFieldPosition is a nullptr", failed);
    }

    /** Checks what the call logs for objects that are no rectangles, and for rectangles without an area. */
    private static void assertRectangleRefused(String name, Consumer<Object> call) {
        String failed = name + "_GetRectInfoFromJava has nullptr";
        assertLogs(() -> call.accept(null), "Canvas jni: Get rectangle java class failed", failed);
        assertLogs(() -> call.accept(new RectFloat(1, 2, 1, 4)),
                "Canvas jni: Get rectangle java invalid field(left 1.000000 top 2.000000 "
                        + "right 1.000000 bottom 4.000000)",
                failed);
        assertLogs(() -> call.accept(new RectFloat(1, 5, 3, 4)),
                "Canvas jni: Get rectangle java invalid field(left 1.000000 top 5.000000 "
                        + "right 3.000000 bottom 4.000000)",
                failed);
        assertFieldsMissing(call, "Canvas jni: Get rectangle java field failed", failed);
    }

    /** Each call logs only the invalid point, and not the null or the handle 0 beside it. */
    @Test
    public void firstInvalidPointIsLoggedAndNothingIsAdded() {
        assertPointRefused("point0", p -> Path.nativeQuadTo(0, p, null));
        assertPointRefused("point1", p -> Path.nativeConicTo(handle, POINT, p, 1));
        assertPointRefused("point1", p -> Path.nativeCubicTo(handle, POINT, p, null));
        assertPointRefused("point2", p -> Path.nativeCubicTo(handle, POINT, POINT, p));
        assertPointRefused("javaCenter", p -> Path.nativeAddCircle(handle, p, 1, 0));
        assertPointRefused("point1", p -> Path.nativeArcToWithArcSize(handle, p, 0, 0, 0, null));
        assertPointRefused("jPoint2", p -> Path.nativeArcToWithArcSize(handle, POINT, 0, 0, 0, p));
        assertTrue(Path.nativeIsEmpty(handle));
    }

    /** Each call logs only the rectangle, and not the null or the handle 0 beside it. */
    @Test
    public void invalidRectangleIsLoggedAndNothingIsAdded() {
        assertRectangleRefused("AddRect", r -> Path.nativeAddRect(0, r, 0));
        assertRectangleRefused("AddRectWithStart", r -> Path.nativeAddRectWithStart(handle, r, 0, 0));
        assertRectangleRefused("AddOval", r -> Path.nativeAddOval(handle, r, 0));
        assertRectangleRefused("AddOvalWithStart", r -> Path.nativeAddOvalWithStart(handle, r, 0, 0));
        assertRectangleRefused("AddArc", r -> Path.nativeAddArc(handle, r, 0, 90));
        assertRectangleRefused("AddRoundRect", r -> Path.nativeAddRoundRect(handle, r, null, 8, 0));
        assertRectangleRefused("AddRoundRectWithRadius",
                r -> Path.nativeAddRoundRectWithRadius(handle, r, 1, 1, 0));
        assertRectangleRefused("ConservativelyContainsRect",
                r -> assertFalse(Path.nativeConservativelyContainsRect(handle, r)));
        assertTrue(Path.nativeIsEmpty(handle));
    }

    @Test
    public void objectsThatCannotTakeAResultAreLogged() {
        Path.nativeAddOval(handle, BOX, 0);
        Consumer<Object> getLastPoint = p -> assertFalse(Path.nativeGetLastPoint(handle, p));
        String pointFailed = "SetJavaPoint_GetLastPoint failed";
        assertLogs(() -> getLastPoint.accept(null), "Canvas jni: Get point java class failed", pointFailed);
        assertLogs(() -> getLastPoint.accept(new Position(1)), "The element number point is wrong", pointFailed);
        assertFieldsMissing(getLastPoint, "SetJavaPoint_jFieldPosition is a nullptr", pointFailed);

        Map<String, Consumer<Object>> writers = Map.of(
                "compute bounds", r -> Path.nativeComputeBounds(handle, r),
                "compute tight bounds", r -> Path.nativeComputeTightBounds(handle, r),
                "is oval", r -> assertTrue(Path.nativeIsOval(handle, r)));
        writers.forEach((what, call) -> {
            String failed = "JNI: Path failed to " + what;
            assertLogs(() -> call.accept(null), "Canvas jni: Get rectangle java class failed", failed);
            assertFieldsMissing(call, "Canvas jni: Get rectangle java field failed", failed);
        });
    }

    @Test
    public void shortArraysAndWrongCountsChangeNothing() {
        setLine(handle, 1, 2, 3, 4);
        // A matrix has nine values, and the corners have eight radii.
        for (float[] values : new float[][] {null, new float[7]}) {
            assertEquals(List.of("Path jni Transform: get matrix data failed",
                    "AddRoundRect_GetFloatArrayElements failed"), EngineLog.errorsOf(() -> {
                        Path.nativeTransform(handle, values);
                        Path.nativeAddRoundRect(handle, BOX, values, /*radiiCount=*/8, CLOCKWISE);
                    }));
        }

        for (int count : new int[] {4, 9, -8}) {
            assertEquals(List.of("QORPathSkia: invalid arraySize"),
                    EngineLog.errorsOf(
                            () -> Path.nativeAddRoundRect(
                                    handle, BOX, new float[9], count, CLOCKWISE)));
        }
        assertArrayEquals(new float[] {1, 2, 3, 4}, tightBounds(handle), 0);
    }

    @Test
    public void handleZeroIsLoggedAndGivesDefaults() {
        ZeroHandles.of(Path.class)
                .expectLog("JNI: copyPath is nullptr", "nativeCopyPath")
                .expectLog("JNI: param is nullptr", "nativeTransformToNewPath")
                .expectResult(-1, "nativeGetFillType")
                .assertAllLog(NO_PATH);
    }

    @Test
    public void handleZeroAsAnArgumentIsLoggedAndChangesNothing() {
        setLine(handle, 1, 2, 3, 4);
        assertLogs(() -> Path.nativeSet(handle, /*source=*/0), "JNI: srcPath is nullptr");
        assertLogs(() -> Path.nativeAddPathWithMatrix(handle, handle, /*matrix=*/0, /*mode=*/0),
                "JNI: SkMatrix is nullptr");
        assertLogs(() -> Path.nativeAddPathWithMatrix(
                           handle, /*source=*/0, /*matrix=*/0, /*mode=*/0),
                NO_PATH);
        assertLogs(() -> Path.nativeTransformToNewPath(handle, /*matrix=*/0, other),
                "JNI: param is nullptr");
        assertLogs(() -> Path.nativeOffsetWithDst(handle, 1, 1, /*destination=*/0), NO_PATH);
        assertLogs(() -> assertFalse(
                           Path.nativeInterpolate(handle, /*ending=*/0, /*weight=*/0, other)),
                NO_PATH);
        assertLogs(() -> assertFalse(
                           Path.nativeInterpolate(handle, handle, /*weight=*/0, /*output=*/0)),
                NO_PATH);
        assertArrayEquals(new float[] {1, 2, 3, 4}, tightBounds(handle), 0);
    }
}
