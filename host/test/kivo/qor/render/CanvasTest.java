package kivo.qor.render;

import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import java.util.function.LongConsumer;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.NativeObject;
import kivo.qor.utils.Point;
import kivo.qor.utils.RectFloat;
import org.junit.Before;
import org.junit.BeforeClass;
import org.junit.Test;

/** Tests what canvases draw on pictures of 40 x 40 pixels, and which errors their natives log. */
public class CanvasTest {
    private static final int SIZE = 40;
    private static final int NONE = 0;
    private static final int RED = 0xFFFF0000;
    private static final int GREEN = 0xFF00FF00;
    private static final int BLUE = 0xFF0000FF;

    // Blend modes for `nativeDrawColor`.
    private static final int REPLACE = 1;
    private static final int DRAW_ON_TOP = 3;

    // A style for `nativeSetStyle`.
    private static final int OUTLINE = 1;

    // Modes for `nativeDrawVertices`.
    private static final int TRIANGLES = 0;
    private static final int TRIANGLE_STRIP = 1;

    private static final String NO_CANVAS = "JNI: canvasHolder is nullptr";
    private static final String MESH_FAILED = "Draw vertices: make array failed";
    private static final String NO_RECTANGLE = "Canvas jni: Get rectangle java class failed";
    private static final String NO_POINT = "jclass is a nullptr";
    private static final String NO_IMAGE = "Canvas jni: jBitmap is null";

    private final List<NativeObject> kept = new ArrayList<>();
    private Pixels pixels;
    /** The handle of a canvas that draws on `pixels`. */
    private long canvas;
    /** The handle of a paint that is red at first. */
    private long paint;

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    @Before
    public void prepare() {
        pixels = new Pixels(SIZE, SIZE);
        canvas = pixels.canvas();
        paint = handleOf(new Paint());
        Paint.nativeSetColor(paint, RED);
        Paint.nativeSetAntiAlias(paint, false);
    }

    /** Returns the handle, which stays valid until the test ends. */
    private long handleOf(NativeObject object) {
        kept.add(object);
        return object.getHandle();
    }

    private static RectFloat rect(float left, float top, float right, float bottom) {
        return new RectFloat(left, top, right, bottom);
    }

    /** Returns the bounds of all pixels with this colour as "left top right bottom"; null if there are none. */
    private static String extentOf(int color, Pixels pixels) {
        int left = SIZE;
        int top = SIZE;
        int right = 0;
        int bottom = 0;
        for (int y = 0; y < SIZE; ++y) {
            for (int x = 0; x < SIZE; ++x) {
                if (pixels.at(x, y) == color) {
                    left = Math.min(left, x);
                    top = Math.min(top, y);
                    right = Math.max(right, x + 1);
                    bottom = Math.max(bottom, y + 1);
                }
            }
        }
        return right == 0 ? null : left + " " + top + " " + right + " " + bottom;
    }

    /** The bounds of the red pixels that a call has to leave on a new picture, and the call. */
    private record Drawing(String extent, LongConsumer draw) {}

    /** Checks each drawing on a picture of its own. */
    private void assertDrawn(List<Drawing> drawings) {
        for (int i = 0; i < drawings.size(); ++i) {
            Pixels picture = new Pixels(SIZE, SIZE);
            drawings.get(i).draw.accept(picture.canvas());
            assertEquals("drawing " + i, drawings.get(i).extent, extentOf(RED, picture));
        }
    }

    @Test
    public void shapesAppearAtTheirPlaces() {
        long path = handleOf(new Path());
        Path.nativeAddRect(path, rect(2, 3, 12, 23), /*direction=*/0);
        long region = handleOf(new Region());
        Region.nativeSetRect(region, 2, 3, 12, 23);
        assertDrawn(List.of(
                new Drawing("2 3 12 23", c -> Canvas.nativeDrawRect(c, rect(2, 3, 12, 23), paint)),
                new Drawing("2 3 12 23", c -> Canvas.nativeDrawOval(c, rect(2, 3, 12, 23), paint)),
                new Drawing("2 3 12 23",
                        c -> Canvas.nativeDrawRoundRect(c, rect(2, 3, 12, 23), /*rx=*/4, /*ry=*/9, paint)),
                // The upper right quarter of the oval.
                new Drawing("7 3 12 13",
                        c -> Canvas.nativeDrawArc(
                                c, rect(2, 3, 12, 23), new Arc(-90, 90, /*useCenter=*/true), paint)),
                new Drawing("10 15 20 25", c -> Canvas.nativeDrawCircle(c, 15, 20, 5, paint)),
                new Drawing("3 5 13 6",
                        c -> Canvas.nativeDrawLine(c, new Point(3, 5.5f), new Point(13, 5.5f), paint)),
                new Drawing("4 6 5 7", c -> Canvas.nativeDrawPoint(c, 4, 6, paint)),
                new Drawing("2 3 12 23", c -> Canvas.nativeDrawPath(c, path, paint)),
                new Drawing("2 3 12 23", c -> Canvas.nativeDrawRegion(c, region, paint))));
    }

    @Test
    public void pointsLinesAndMeshesReadTheirArrayFromAnOffset() {
        // The corners of a rectangle from (2, 3) to (12, 23). The offset skips the first value.
        float[] corners = {9, 2, 3, 12, 3, 2, 23, 12, 23};
        assertDrawn(List.of(
                // Each point is a pixel wide, so that the points reach a pixel beyond the rectangle.
                new Drawing("2 3 13 24",
                        c -> Canvas.nativeDrawPoints(c, corners, /*offset=*/1, /*count=*/8, paint)),
                // A line between the first two corners.
                new Drawing("2 3 12 4",
                        c -> Canvas.nativeDrawLines(
                                c, corners, /*offset=*/1, /*count=*/4, /*length=*/corners.length, paint)),
                // The strip of triangles fills the rectangle.
                new Drawing("2 3 12 23",
                        c -> Canvas.nativeDrawVertices(
                                c, TRIANGLE_STRIP, /*coordinateCount=*/8, corners, /*vertexOffset=*/1,
                                /*texs=*/null, 0, /*colors=*/null, 0, /*indices=*/null, 0, 0, paint)),
                // The whole image fills the rectangle, so its red left half is 5 pixels wide.
                new Drawing("2 3 7 23",
                        c -> Canvas.nativeDrawDeformedPixelMap(c, Pixels.image(2, RED, BLUE), /*gridWidth=*/1,
                                /*gridHeight=*/1, corners, /*vertexOffset=*/1, /*colors=*/null, 0, paint))));
    }

    @Test
    public void imagesAppearAtTheirPlaces() {
        // The left half of the image is red, and the right half blue.
        Object image = Pixels.image(2, RED, BLUE, RED, BLUE);
        Object redHalf = rect(0, 0, 1, 2);
        assertDrawn(List.of(
                new Drawing("5 7 6 9",
                        c -> Canvas.nativeDrawPixelMapHolder(c, image, 5, 7, paint)),
                new Drawing("5 7 15 9",
                        c -> Canvas.nativeDrawPixelMapHolderRect(c, image, rect(5, 7, 25, 9), paint)),
                new Drawing("5 7 25 9",
                        c -> Canvas.nativeDrawPixelMapHolderRectShape(
                                c, image, redHalf, rect(5, 7, 25, 9), paint)),
                new Drawing("11 16 19 24",  // pixels on its smooth edge are not fully red
                        c -> Canvas.nativeDrawPixelMapHolderCircleShape(c, image, redHalf, 15, 20, 5)),
                new Drawing("5 7 25 19",
                        c -> Canvas.nativeDrawPixelMapHolderRoundRectShape(
                                c, image, redHalf, rect(5, 7, 25, 19), /*rx=*/3, /*ry=*/3))));
    }

    @Test
    public void paintAndColorFillTheWholeClip() {
        long path = handleOf(new Path());
        Path.nativeAddRect(path, rect(2, 3, 12, 23), /*direction=*/0);
        assertDrawn(List.of(
                new Drawing("0 0 40 40", c -> Canvas.nativeDrawPaint(c, paint)),
                new Drawing("0 0 40 40", c -> Canvas.nativeDrawColor(c, RED, DRAW_ON_TOP)),
                new Drawing("2 3 12 23", c -> {
                    Canvas.nativeClipPath(c, path, Canvas.INSIDE);
                    Canvas.nativeDrawPaint(c, paint);
                })));
    }

    /** Draws a box from (2, 2) to (10, 6). */
    private void drawBox(long canvas) {
        Canvas.nativeDrawRect(canvas, rect(2, 2, 10, 6), paint);
    }

    @Test
    public void transformsChangeTheDrawing() {
        Matrix matrix = new Matrix();
        matrix.setTranslate(5, 1);
        long translation = handleOf(matrix);
        LongConsumer box = this::drawBox;
        LongConsumer enlarge = c -> Canvas.nativeScale(c, 2, 3);
        assertDrawn(List.of(
                new Drawing("4 6 20 18", enlarge.andThen(box)),
                // The translation is enlarged too, to (10, 3).
                new Drawing("14 9 30 21",
                        enlarge.andThen(c -> Canvas.nativeConcat(c, translation)).andThen(box)),
                // The matrix replaces the scale.
                new Drawing("7 3 15 7",
                        enlarge.andThen(c -> Canvas.nativeSetMatrix(c, translation)).andThen(box)),
                new Drawing("2 2 10 6", enlarge.andThen(Canvas::nativeResetMatrix).andThen(box)),
                // A point (x, y) of the box moves to (22 - y, x - 2).
                new Drawing("16 0 20 8", c -> {
                    Canvas.nativeRotate(c, /*degrees=*/90, /*px=*/12, /*py=*/10);
                    box.accept(c);
                }),
                // Each line of pixels moves to the right by its distance from the top.
                new Drawing("5 2 16 6", c -> {
                    Canvas.nativeSkew(c, /*sx=*/1, /*sy=*/0);
                    box.accept(c);
                })));
    }

    @Test
    public void clipPathHidesTheUpperHalfOfTheBox() {
        long upperHalf = handleOf(new Path());
        Path.nativeAddRect(upperHalf, rect(0, 0, SIZE, 4), /*direction=*/0);
        Canvas.nativeClipPath(canvas, upperHalf, Canvas.OUTSIDE);
        Canvas.nativeClipPath(canvas, upperHalf, 2);  // ignored: there is no such side
        drawBox(canvas);
        assertEquals("2 4 10 6", extentOf(RED, pixels));
    }

    @Test
    public void layerShowsOnlyItsArea() {
        Canvas.nativeSaveLayer(canvas, 3, 4, 8, 5, paint);
        drawBox(canvas);
        Canvas.nativeRestore(canvas);
        assertEquals("3 4 8 5", extentOf(RED, pixels));
    }

    @Test
    public void layerWithAlphaIsHalfTransparent() {
        Canvas.nativeSaveLayerAlpha(canvas, 3, 4, 8, 5, /*alpha=*/128);
        drawBox(canvas);
        Canvas.nativeRestore(canvas);
        int halfTransparentRed = 0x80800000;  // the colours are multiplied by alpha
        assertEquals("3 4 8 5", extentOf(halfTransparentRed, pixels));
    }

    @Test
    public void clipToRectangleWithoutAreaHidesEverything() {
        for (RectFloat empty : List.of(rect(5, 5, 5, 20), rect(15, 5, 10, 20))) {
            pixels.canvas.save();
            pixels.canvas.clipRect(empty, Canvas.INSIDE);
            Canvas.nativeDrawPaint(canvas, paint);
            pixels.canvas.restore();
            assertNull(empty.toString(), extentOf(RED, pixels));
        }
    }

    @Test
    public void pathOutsideOfTheClipIsRejected() {
        long path = handleOf(new Path());
        Path.nativeAddRect(path, rect(0, 0, SIZE, 4), /*direction=*/0);
        assertFalse(Canvas.nativeQuickReject(canvas, path));
        Canvas.nativeClipRect(canvas, rect(0, 9, SIZE, SIZE), Canvas.INSIDE);
        assertTrue(Canvas.nativeQuickReject(canvas, path));
    }

    @Test
    public void meshReadsEachArrayFromItsOwnOffset() {
        // Each array begins with values that its offset skips. The others are a green triangle over the whole picture.
        float[] vertices = {9, 0, 0, 80, 0, 0, 80};
        int[] colors = {RED, RED, GREEN, GREEN, GREEN};
        Paint.nativeSetColor(paint, 0xFFFFFFFF);  // white, so that the colours of the mesh show
        short[] indices = {9, 9, 9, 0, 1, 2};
        Canvas.nativeDrawVertices(canvas, TRIANGLES,
                /*coordinateCount=*/6, vertices, /*vertexOffset=*/1, /*texs=*/null, 0,
                colors, /*colorOffset=*/2, indices, /*indexOffset=*/3, /*indexCount=*/3, paint);
        assertEquals(GREEN, pixels.at(0, 0));
    }

    @Test
    public void imageMeshReadsColorsFromTheirOffset() {
        Object white = Pixels.image(1, 0xFFFFFFFF);
        float[] corners = {0, 0, 9, 0, 0, 9, 9, 9};
        int[] colors = {RED, BLUE, BLUE, BLUE, BLUE};  // the offset skips the first
        Paint.nativeSetColor(paint, 0xFFFFFFFF);  // white, as the image
        Canvas.nativeDrawDeformedPixelMap(canvas, white, /*gridWidth=*/1, /*gridHeight=*/1, corners,
                /*vertexOffset=*/0, colors, /*colorOffset=*/1, paint);
        assertEquals("0 0 9 9", extentOf(BLUE, pixels));
    }

    @Test
    public void pointRangesOutsideTheirArrayAreRefused() {
        String pointsError = "Canvas jni DrawPoints: points out of bounds";
        String linesError = "Canvas jni DrawLines: Get coordinates failed";
        // Offset and count, for an array of 7. Its real length decides, not the stated one of 99.
        int[][] refusedRanges = {{2, 6}, {-1, 4}, {0, -2}, {8, 1}, {Integer.MAX_VALUE, 1}};
        for (int[] range : refusedRanges) {
            assertEquals(List.of(pointsError, linesError), EngineLog.errorsOf(() -> {
                Canvas.nativeDrawPoints(canvas, new float[7], range[0], range[1], paint);
                Canvas.nativeDrawLines(canvas, new float[7], range[0], range[1], /*length=*/99, paint);
            }));
        }
        assertEquals(List.of("Canvas jni DrawPoints: Get points failed", linesError),
                EngineLog.errorsOf(() -> {
                    Canvas.nativeDrawPoints(canvas, null, 0, 0, paint);
                    Canvas.nativeDrawLines(canvas, null, 0, 0, 0, paint);
                    // Ignored without an error: the range ends at 6, beyond the stated length of 5.
                    Canvas.nativeDrawLines(
                            canvas, new float[8], /*offset=*/2, /*count=*/4, /*length=*/5, paint);
                }));
        assertNull(extentOf(RED, pixels));
    }

    @Test
    public void textAlignsToItsPoint() {
        Paint.nativeSetTextSize(paint, 20);
        int width = Math.round(Paint.nativeMeasureText(paint, "l"));
        // Each alignment, and where the text begins: 4 is left, 8 is centred and 16 is right. With
        // both 8 and 16, the text is centred.
        int[][] cases = {{4, 20}, {8, 20 - width / 2}, {16, 20 - width}, {24, 20 - width / 2}};
        for (int[] alignmentAndLeft : cases) {
            Pixels picture = new Pixels(SIZE, SIZE);
            Paint.nativeSetTextAlign(paint, alignmentAndLeft[0]);
            Canvas.nativeDrawText(picture.canvas(), paint, "l", 20, 30);
            int x = Integer.parseInt(extentOf(RED, picture).split(" ")[0]);
            assertTrue("align " + alignmentAndLeft[0] + " starts at " + x,
                    x >= alignmentAndLeft[1] && x <= alignmentAndLeft[1] + width / 2);
        }
    }

    @Test
    public void textFollowsAPathAtItsOffsets() {
        long down = handleOf(new Path());
        Path.nativeMoveTo(down, 10, 0);
        Path.nativeLineTo(down, 10, 40);
        Paint.nativeSetTextSize(paint, 20);
        Canvas.nativeDrawTextOnPath(canvas, paint, "l", down, /*hOffset=*/20, /*vOffset=*/5);
        String[] extent = extentOf(RED, pixels).split(" ");
        assertEquals("the baseline is 5 pixels beside the path", "5", extent[0]);
        assertTrue("it starts 20 pixels along the path", Integer.parseInt(extent[1]) >= 20);
    }

    /** Fills the whole picture with a colour that changes from red at x = 10 to blue at x = 30. */
    private void fillWithGradient(int coordinateCount) {
        Paint.nativeSetGradientShaderColor(paint, new int[] {RED, BLUE});
        // The corners of the picture, and a fifth point. Points are taken in pairs, so that one is left out.
        float[] coordinates = {0, 0, 40, 0, 40, 40, 0, 40, 7, 7};
        Canvas.nativeDrawPolylineShadow(canvas, coordinates, new Point(10, 0), new Point(30, 0), coordinateCount,
                paint);
    }

    @Test
    public void polylineShadowFillsAPolygonWithAGradient() {
        fillWithGradient(/*coordinateCount=*/99);  // a count beyond the array stands for the whole array
        assertEquals(RED, pixels.at(5, 5));
        assertEquals(BLUE, pixels.at(35, 35));
    }

    @Test
    public void polylineShadowNeedsTwoPoints() {
        fillWithGradient(/*coordinateCount=*/3);  // one point has two coordinates
        fillWithGradient(/*coordinateCount=*/-4);
        assertEquals(NONE, pixels.at(20, 5));
    }

    /** Draws a mesh, with each array from its beginning. Returns the errors that are logged. */
    private List<String> meshErrors(int mode, int coordinateCount, float[] vertices, float[] texs,
            int[] colors, short[] indices, int indexCount) {
        return EngineLog.errorsOf(() -> Canvas.nativeDrawVertices(canvas, mode, coordinateCount,
                vertices, 0, texs, 0, colors, 0, indices, 0, indexCount, paint));
    }

    @Test
    public void meshIsDrawnOnlyIfItsArraysAreLongEnough() {
        // A triangle has six coordinates.
        float[] triangle = {0, 0, 80, 0, 0, 80};
        short[] indices = {0, 1, 2};
        assertEquals(List.of("Canvas jni DrawVertices: Get verts failed"),
                meshErrors(TRIANGLES, 6, /*vertices=*/null, null, null, null, 0));
        assertEquals(List.of("Verts array out of bounds", MESH_FAILED),
                meshErrors(TRIANGLES, /*coordinateCount=*/8, triangle, null, null, null, 0));
        assertEquals(List.of("Verts array out of bounds", MESH_FAILED),
                meshErrors(TRIANGLES, /*coordinateCount=*/-2, triangle, null, null, null, 0));
        assertEquals(List.of("Texs array out of bounds", MESH_FAILED),
                meshErrors(TRIANGLES, 6, triangle, /*texs=*/new float[5], null, null, 0));
        assertEquals(List.of("Colors array out of bounds", MESH_FAILED),
                meshErrors(TRIANGLES, 6, triangle, null, /*colors=*/new int[2], null, 0));
        assertEquals(List.of("Indices array out of bounds", MESH_FAILED),
                meshErrors(TRIANGLES, 6, triangle, null, null, indices, /*indexCount=*/4));
        assertEquals("an index beyond the three vertices",
                List.of("Indices array out of bounds", MESH_FAILED),
                meshErrors(TRIANGLES, 6, triangle, null, null, new short[] {0, 1, 3}, 3));
        for (int unknownMode : new int[] {-1, 3, Integer.MAX_VALUE}) {
            assertEquals(List.of(), meshErrors(unknownMode, 6, triangle, null, null, indices, 3));
        }
        assertNull(extentOf(RED, pixels));

        // Empty arrays count as missing.
        assertEquals(List.of(),
                meshErrors(TRIANGLES, 6, triangle, new float[0], new int[0], indices, 3));
        assertEquals(RED, pixels.at(5, 5));
    }

    @Test
    public void imageMeshNeedsAllItsVerticesAndColours() {
        Object image = Pixels.image(1, RED);
        String verticesError = "Canvas jni DrawPixelMapHolderMesh: Get vertices failed";
        String colorsError = "Canvas jni DrawPixelMapHolderMesh: Get colors failed";
        // Columns, rows and the offset in the array of vertices, which is long enough for a single cell.
        int[][] grids = {{1, 2, 0}, {1, 1, 1}, {1, 1, -1}, {-3, 1, 0}, {70000, 70000, 0}};
        for (int[] grid : grids) {
            assertEquals(List.of(verticesError), EngineLog.errorsOf(
                    () -> Canvas.nativeDrawDeformedPixelMap(canvas, image, grid[0], grid[1],
                            new float[8], grid[2], null, 0, paint)));
        }
        assertEquals(List.of(verticesError, colorsError), EngineLog.errorsOf(() -> {
            Canvas.nativeDrawDeformedPixelMap(canvas, image, 1, 1, /*vertices=*/null, 0, null, 0, paint);
            // Four corners need four colours.
            Canvas.nativeDrawDeformedPixelMap(
                    canvas, image, 1, 1, new float[8], 0, /*colors=*/new int[3], 0, paint);
        }));
    }

    @Test
    public void colorWithAnUnknownBlendModeCoversAll() {
        // 29 is the first number after the known modes.
        for (int unknown : new int[] {-1, 29, 255, 0x100, Integer.MIN_VALUE}) {
            Canvas.nativeDrawColor(canvas, BLUE, REPLACE);
            Canvas.nativeDrawColor(canvas, RED, unknown);
            assertEquals(RED, pixels.at(0, 0));
        }
    }

    @Test
    public void paintReadsOnlyTheLowByteOfItsBlendMode() {
        // The low byte is 0, which clears.
        for (int mode : new int[] {0, 0x100, 0x7FFFFF00}) {
            Canvas.nativeDrawColor(canvas, BLUE, REPLACE);
            Paint.nativeSetBlendMode(paint, mode);
            Canvas.nativeDrawPaint(canvas, paint);
            assertEquals("cleared", NONE, pixels.at(0, 0));
        }
        Paint.nativeSetBlendMode(paint, 29);  // an unknown mode, which covers
        Canvas.nativeDrawPaint(canvas, paint);
        assertEquals(RED, pixels.at(0, 0));
    }

    @Test
    public void clipKeepsTheInsideOrTheOutside() {
        Canvas.nativeClipRect(canvas, rect(10, 10, 30, 30), Canvas.INSIDE);
        Canvas.nativeClipRect(canvas, rect(10, 10, 30, 20), Canvas.OUTSIDE);
        // Any other number is ignored.
        assertEquals(List.of(),
                EngineLog.errorsOf(() -> Canvas.nativeClipRect(canvas, rect(0, 0, 1, 1), 2)));
        Canvas.nativeDrawPaint(canvas, paint);
        assertEquals("10 20 30 30", extentOf(RED, pixels));
    }

    @Test
    public void recordingCanvasCountsItsSaves() {
        long handle = handleOf(new Canvas());
        // Each save returns how many there were before it.
        assertEquals(0, Canvas.nativeSave(handle));
        assertEquals(1, Canvas.nativeSaveLayer(handle, 9, 9, 0, 0, paint));  // counts although it has no area
        assertEquals(2, Canvas.nativeSaveLayerAlpha(handle, 0, 0, 9, 9, /*alpha=*/128));
        Canvas.nativeRestoreToCount(handle, 1);
        assertEquals(1, Canvas.nativeGetSaveCount(handle));

        Canvas.nativeRestore(handle);
        Canvas.nativeRestore(handle);  // ignored: no save is left
        assertEquals(0, Canvas.nativeGetSaveCount(handle));
    }

    @Test
    public void restoreToCountKeepsEarlierSavesOnAnyCanvas() {
        Picture picture = new Picture();
        kept.add(picture);
        for (Canvas each : List.of(pixels.canvas, new Canvas(), picture.beginRecording(SIZE, SIZE))) {
            each.save();
            each.translate(1, 0);
            int count = each.getSaveCount();
            each.save();
            each.translate(2, 0);
            each.restoreToCount(count);
            assertEquals(1, each.getMatrix().get(Matrix.TRANSLATE_X), 0);
        }
    }

    @Test
    public void recordingCanvasReportsItsMatrixAndClip() {
        long handle = handleOf(new Canvas());
        Canvas.nativeTranslate(handle, 3, 4);
        Canvas.nativeScale(handle, 4, 4);
        Matrix matrix = new Matrix();
        Canvas.nativeGetMatrix(handle, matrix.getHandle());
        assertEquals(4, matrix.get(Matrix.TRANSLATE_Y), 0);
        assertEquals(4, matrix.get(Matrix.SCALE_X), 0);

        Canvas.nativeClipRect(handle, rect(2, 3, 5, 6), Canvas.INSIDE);
        // The scale of 4 and the translation by (3, 4) apply to the clip.
        assertEquals("Rect(11, 16, 23, 28)", Canvas.nativeGetDeviceClipBounds(handle).toString());
        // In the coordinates before the scale, the clip is larger by a quarter on each side, for
        // smooth edges: 1.75, 2.75, 5.25 and 6.25. Fractions are cut off.
        assertEquals("Rect(1, 2, 5, 6)", Canvas.nativeGetLocalClipBounds(handle).toString());
        assertFalse(Canvas.nativeQuickReject(handle, 4f, 4f, 9f, 9f));
        assertTrue(Canvas.nativeQuickReject(handle, 7f, 7f, 9f, 9f));
    }

    @Test
    public void recordingCanvasSwitchesToATexture() {
        long recording = handleOf(new Canvas());
        Canvas.nativeDrawPaint(recording, paint);
        Canvas.nativeSetTexture(recording, pixels.texture());
        assertNull("what was recorded before does not appear", extentOf(RED, pixels));
        Canvas.nativeDrawPoint(recording, 1, 1, paint);
        assertEquals("1 1 2 2", extentOf(RED, pixels));
    }

    @Test
    public void changelessTextureKeepsItsFirstPixels() {
        Pixels source = new Pixels(10, 10);
        Canvas.nativeDrawColor(source.canvas(), RED, REPLACE);
        Canvas.nativeDrawChangelessTexture(canvas, 0, 0, source.texture());
        Canvas.nativeDrawColor(source.canvas(), BLUE, REPLACE);
        Canvas.nativeDrawChangelessTexture(canvas, 10, 0, source.texture());
        Canvas.nativeDrawTexture(canvas, 20, 0, source.texture());
        assertEquals("0 0 20 10", extentOf(RED, pixels));
        assertEquals("20 0 30 10", extentOf(BLUE, pixels));
    }

    // Each call in the following tests leaves out some arguments, with null or 0. The error names the one that the
    // native checks first.

    @Test
    public void shapesLogTheirFirstMissingArgument() {
        Object area = rect(0, 0, 9, 9);
        long c = canvas;
        assertLogs(() -> Canvas.nativeDrawRect(0, null, 0), NO_CANVAS);
        assertLogs(() -> Canvas.nativeDrawRect(c, null, 0), "DrawRect_Paint is a nullptr");
        assertLogs(() -> Canvas.nativeDrawRect(c, null, paint),
                NO_RECTANGLE, "DrawRect_GetRecFromJava has nullptr");
        assertLogs(() -> Canvas.nativeDrawCircle(c, 0, 0, 1, 0), "DrawCircle_Paint is a nullptr");
        assertLogs(() -> Canvas.nativeDrawRoundRect(c, null, 0, 0, 0),
                "DrawRoundRect_paint is a nullptr");
        assertLogs(() -> Canvas.nativeDrawRoundRect(c, null, 0, 0, paint),
                NO_RECTANGLE, "DrawRound_RectGetRectFromJava has nullptr");
        assertLogs(() -> Canvas.nativeDrawLine(c, null, null, 0), "DrawLine_paint has nullptr");
        assertLogs(() -> Canvas.nativeDrawLine(c, new Point(0, 0), null, paint),
                NO_POINT, "DrawLine_GetPointFromJava has nullptr");
        assertLogs(() -> Canvas.nativeDrawOval(c, null, 0), "DrawOval_paint has nullptr");
        assertLogs(() -> Canvas.nativeDrawOval(c, null, paint),
                NO_RECTANGLE, "DrawOval_GetRectFromJava has nullptr");
        assertLogs(() -> Canvas.nativeDrawRegion(c, 0, 0), "DrawRegion_paint has nullptr");
        assertLogs(() -> Canvas.nativeDrawRegion(c, 0, paint), "DrawRegion_region has nullptr");
        assertLogs(() -> Canvas.nativeDrawArc(c, null, null, 0),
                "Canvas jni DrawArc: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawArc(c, null, null, paint),
                NO_RECTANGLE, "Canvas jni DrawArc: Get param from java failed");
        assertLogs(() -> Canvas.nativeDrawArc(c, area, null, paint),
                "Canvas jni: Get arc java class failed",
                "Canvas jni DrawArc: Get param from java failed");
        assertLogs(() -> Canvas.nativeDrawPoint(c, 0, 0, 0),
                "Canvas jni DrawPoint: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawPaint(c, 0), "Canvas jni DrawPaint: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawPoints(c, null, 0, 0, 0), "JNI: paint is nullptr");
        assertLogs(() -> Canvas.nativeDrawLines(c, null, 0, 0, 0, 0),
                "Canvas jni DrawLines: Get paint failed");
    }

    @Test
    public void polylineShadowLogsItsFirstMissingArgument() {
        float[] floats = new float[8];
        Object point = new Point(0, 0);
        assertLogs(() -> Canvas.nativeDrawPolylineShadow(0, null, null, null, 4, 0),
                "Canvas jni DrawPolylineShadow: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawPolylineShadow(0, null, null, null, 4, paint),
                "Canvas jni DrawPolylineShadow: Get coordinates failed");
        assertLogs(() -> Canvas.nativeDrawPolylineShadow(0, floats, point, null, 4, paint),
                NO_POINT, "DrawPolylineShadow_GetPointFromJava has nullptr");
        assertLogs(() -> Canvas.nativeDrawPolylineShadow(0, floats, point, point, 4, paint),
                NO_CANVAS);
    }

    @Test
    public void pathsAndTextsLogTheirFirstMissingArgument() {
        long c = canvas;
        long path = handleOf(new Path());
        assertLogs(() -> Canvas.nativeDrawPath(0, 0, 0), "Canvas jni DrawPath: Get path failed");
        assertLogs(() -> Canvas.nativeDrawPath(0, path, 0), "Canvas jni DrawPath: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawPath(0, path, paint),
                "Canvas jni DrawPath: Get canvasHolder failed");

        assertLogs(() -> Canvas.nativeDrawText(c, 0, "a", 0, 0),
                "Canvas jni DrawText: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawTextOnPath(c, paint, "a", 0, 0, 0),
                "JNI: null input for drawTextOnPath.");
    }

    @Test
    public void imagesLogTheirFirstMissingArgument() {
        Object area = rect(0, 0, 9, 9);
        Object image = Pixels.image(1, RED);
        long c = canvas;
        assertLogs(() -> Canvas.nativeDrawPixelMapHolder(c, null, 0, 0, 0),
                "Canvas jni DrawBitmap: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolder(c, null, 0, 0, paint),
                NO_IMAGE, "Canvas jni DrawBitmap: Get pixelMap failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolder(c, new Pixels.HolderStandIn(), 0, 0, paint),
                "Canvas jni DrawBitmap: Get pixelMap failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRect(c, null, null, 0),
                "Canvas jni DrawBitmapRect: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRect(c, null, null, paint),
                NO_IMAGE, "Canvas jni DrawBitmapRect: Get pixelMap failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRect(c, image, null, paint),
                NO_RECTANGLE, "Canvas jni DrawBitmapRect: Get rect failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRectShape(c, null, null, null, 0),
                "Canvas jni DrawBitmapRectShape: Get paint failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRectShape(c, null, null, null, paint),
                NO_IMAGE, "Canvas jni DrawBitmapRectShape: Get pixelMap failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRectShape(c, image, null, null, paint),
                NO_RECTANGLE, "Canvas jni DrawBitmapRectShape: Get srcRect failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRectShape(c, image, area, null, paint),
                NO_RECTANGLE, "Canvas jni DrawBitmapRectShape: Get dstRect failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderCircleShape(c, null, null, 0, 0, 0),
                NO_IMAGE, "Canvas jni DrawBitmapCircleShape: Get pixelMap failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderCircleShape(c, image, null, 0, 0, 0),
                NO_RECTANGLE, "Canvas jni DrawBitmapCircleShape: Get dstRect failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRoundRectShape(c, null, null, null, 0, 0),
                NO_IMAGE, "Canvas jni DrawBitmapRoundRectShape: Get pixelMap failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRoundRectShape(c, image, null, null, 0, 0),
                NO_RECTANGLE, "Canvas jni DrawBitmapRoundRectShape: Get dstRect failed");
        assertLogs(() -> Canvas.nativeDrawPixelMapHolderRoundRectShape(c, image, area, null, 0, 0),
                NO_RECTANGLE, "Canvas jni DrawBitmapRoundRectShape: Get roundRect failed");
        assertLogs(() -> Canvas.nativeDrawTexture(c, 0, 0, 0),
                "JNI: offScreenCanvasHolder is nullptr");
        assertLogs(() -> Canvas.nativeDrawChangelessTexture(c, 0, 0, 0),
                "JNI: offScreenCanvasHolder is nullptr");
        assertLogs(() -> Canvas.nativeDrawPicture(c, 0), "JNI: qorPicture is nullptr");
        assertLogs(() -> Canvas.nativeDrawElement(c, 0), "JNI: element is nullptr");
    }

    @Test
    public void layersMatricesAndClipsLogTheirFirstMissingArgument() {
        long c = canvas;
        assertLogs(() -> assertEquals(0, Canvas.nativeGetTextureCanvasHandle(0)),
                "Canvas jni GetTextureCanvasHandle: Get canvasHolder failed");
        assertLogs(() -> Canvas.nativeSetTexture(c, 0),
                "Canvas jni SetTexture: Get QORSkiaTexture failed");
        assertLogs(() -> assertEquals(0, Canvas.nativeSaveLayer(c, 0, 0, 9, 9, 0)),
                "Canvas jni SaveLayer: Get paint failed");
        assertLogs(() -> Canvas.nativeSetMatrix(c, 0), "JNI: matrix is nullptr");
        assertLogs(() -> Canvas.nativeClipRect(c, null, 0),
                NO_RECTANGLE, "Canvas jni ClipRect: Get param from java failed");
        assertLogs(() -> Canvas.nativeClipPath(c, 0, 0), "Canvas jni DrawPath: Get path failed");
        assertLogs(() -> assertFalse(Canvas.nativeQuickReject(c, 0)), "JNI: path is nullptr");
        assertLogs(() -> assertNull(Canvas.nativeGetLocalClipBounds(0)), NO_CANVAS);
        assertLogs(() -> Canvas.CanvasCleaner.nativeCanvasRelease(0), NO_CANVAS);
    }

    @Test
    public void everyNativeLogsAMissingCanvas() {
        ZeroHandles.of(Canvas.class)
                .expectLog("Canvas jni GetTextureCanvasHandle: Get canvasHolder failed",
                        "nativeGetTextureCanvasHandle")
                .expectLog("Canvas jni DrawPath: Get path failed", "nativeDrawPath")
                .expectLog("Canvas jni DrawPolylineShadow: Get paint failed", "nativeDrawPolylineShadow")
                .expectLog("JNI: null input for drawTextOnPath.", "nativeDrawTextOnPath")
                .assertAllLog(NO_CANVAS);
    }

    @Test
    public void nativesRefuseARectangleWithoutWidthOrHeight() {
        RectFloat flat = rect(3, 5, 9, 5);
        String isFlat = "Canvas jni: Get rectangle java invalid field(left 3.000000 top 5.000000 "
                + "right 9.000000 bottom 5.000000)";
        Paint.nativeSetStyle(paint, OUTLINE);  // that of a flat rectangle would be a line
        assertLogs(() -> Canvas.nativeDrawRect(canvas, flat, paint),
                isFlat, "DrawRect_GetRecFromJava has nullptr");
        assertLogs(() -> Canvas.nativeDrawRect(canvas, rect(3, 0, 3, 9), paint),
                "Canvas jni: Get rectangle java invalid field(left 3.000000 top 0.000000 "
                        + "right 3.000000 bottom 9.000000)",
                "DrawRect_GetRecFromJava has nullptr");
        assertLogs(() -> Canvas.nativeClipRect(canvas, flat, Canvas.INSIDE),
                isFlat, "Canvas jni ClipRect: Get param from java failed");
        assertNull(extentOf(RED, pixels));

        Canvas.nativeDrawPaint(canvas, paint);
        assertEquals("nothing is cut off by the refused clip", "0 0 40 40", extentOf(RED, pixels));
    }

    @Test
    public void hostClassSkipsAFlatRectangleSilently() {
        Paint outline = new Paint();
        Paint.nativeSetStyle(outline.getHandle(), OUTLINE);
        Canvas recording = new Canvas();
        assertLogs(() -> recording.drawRect(rect(3, 5, 9, 5), outline));  // logs nothing
    }

    /** A host may pass a point class of its own. This one lacks a coordinate. */
    private static final class ShortPoint {
        @SuppressWarnings("unused")
        final float[] position = {1};
    }

    @Test
    public void pointsNeedTwoCoordinates() {
        assertLogs(() -> Canvas.nativeDrawLine(canvas, new ShortPoint(), null, paint),
                "The position of line is wrong", "DrawLine_GetPointFromJava has nullptr");
    }

    @Test
    public void objectsWithoutTheExpectedFieldsThrow() {
        // A string has none of the fields that the natives read.
        assertThrows(NoSuchFieldError.class,
                () -> Canvas.nativeDrawLine(canvas, "no point", null, paint));
        assertLogs(() -> assertThrows(NoSuchFieldError.class,
                           () -> Canvas.nativeDrawArc(canvas, rect(0, 0, 9, 9), "no arc", paint)),
                "Canvas jni: Get arc java field failed",
                "Canvas jni DrawArc: Get param from java failed");
    }
}
