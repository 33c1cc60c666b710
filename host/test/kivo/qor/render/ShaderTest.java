package kivo.qor.render;

import static kivo.qor.testkit.EngineLog.assertLogs;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotEquals;

import java.util.List;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.Point;
import org.junit.BeforeClass;
import org.junit.Test;

public class ShaderTest {
    private static final int NONE = 0;
    private static final int RED = 0xFFFF0000;
    private static final int GREEN = 0xFF00FF00;
    private static final int BLUE = 0xFF0000FF;
    private static final int BLACK = 0xFF000000;
    /** The centre of the first pixel. */
    private static final Point CENTER = new Point(0.5f, 0.5f);
    /** The tile mode that repeats the last colour beyond the edge. */
    private static final int LAST_COLOR = 0;
    /** The tile mode that repeats the shader beyond the edge. */
    private static final int REPEAT = 1;

    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    /** Fills a square with the paint, and returns its first row of pixels. */
    private static int[] draw(Paint paint, int width) {
        Pixels pixels = new Pixels(width, width);
        Canvas.nativeDrawPaint(pixels.canvas(), paint.getHandle());
        int[] row = new int[width];
        for (int x = 0; x < width; ++x) {
            row[x] = pixels.at(x, 0);
        }
        return row;
    }

    private static Paint paintWith(Shader shader) {
        Paint paint = new Paint();
        Paint.nativeSetShader(paint.getHandle(), shader.getHandle());
        return paint;
    }

    @Test
    public void coloursAreSpreadEvenlyUnlessEachHasAStop() {
        int[] colors = {RED, GREEN, BLUE};
        // No stops, one less than colours, and stops at an even distance. All give the same gradient.
        for (float[] stops : new float[][] {null, {0, 1}, {0, 0.5f, 1}}) {
            int[] row = draw(paintWith(
                    new RadialShader(CENTER, /*radius=*/20, stops, colors, LAST_COLOR)), 30);
            assertEquals(RED, row[0]);
            assertEquals(GREEN, row[10]);
            assertEquals(BLUE, row[20]);
        }
    }

    @Test
    public void tileModeDecidesTheColourBeyondTheEdge() {
        // Red up to the distance 5, and blue from there to the edge at 10.
        int[] colors = {RED, RED, BLUE, BLUE};
        float[] stops = {0, 0.5f, 0.5f, 1};
        // Each mode, and the colour that it gives at the distance 12.
        int[][] colorByMode = {
            {0, BLUE},  // the last colour
            {1, RED},  // that at 2, as the shader begins again at the edge
            {2, BLUE},  // that at 8, as the shader is mirrored at the edge
            {3, NONE},
            {4, BLUE},  // unknown modes count as 0
            {-1, BLUE},
        };
        for (int[] each : colorByMode) {
            int mode = each[0];
            Shader shader = new RadialShader(CENTER, /*radius=*/10, stops, colors, mode);
            assertEquals("mode " + mode, each[1], draw(paintWith(shader), 20)[12]);
        }
    }

    @Test
    public void sweepRunsClockwiseAroundItsCentre() {
        // Red from three to six o'clock, and blue for the rest of the turn.
        SweepShader shader = new SweepShader(/*centerX=*/10, /*centerY=*/0,
                new int[] {RED, RED, BLUE, BLUE}, new float[] {0, 0.25f, 0.25f, 1});
        int[] row = draw(paintWith(shader), 20);
        assertEquals(BLUE, row[2]);  // left of the centre, and a little below
        assertEquals(RED, row[17]);  // right of the centre, and a little below
    }

    /** Returns a shader that repeats a row of four pixels, of which the first is red. */
    private static Shader redEveryFourthPixel() {
        return new PixelMapShader(Pixels.image(4, RED, BLUE, BLUE, BLUE), REPEAT, REPEAT);
    }

    private static void moveRight(Shader shader) {
        Matrix matrix = new Matrix();
        matrix.setTranslate(1, 0);
        Shader.nativeSetShaderMatrix(shader.getHandle(), matrix.getHandle());
    }

    @Test
    public void shaderMatricesAddUp() {
        Shader shader = redEveryFourthPixel();
        moveRight(shader);
        moveRight(shader);
        Shader.nativeSetShaderMatrix(shader.getHandle(), /*matrix=*/0);  // ignored
        Shader.nativeResetShaderMatrix(shader.getHandle());  // despite its name, keeps the matrices
        assertEquals(RED, draw(paintWith(shader), 4)[2]);
    }

    @Test
    public void paintShowsAMovedShaderOnceItIsSetAgain() {
        Shader shader = redEveryFourthPixel();
        Paint paint = paintWith(shader);
        moveRight(shader);
        assertEquals(RED, draw(paint, 4)[0]);
        Paint.nativeSetShader(paint.getHandle(), shader.getHandle());
        assertEquals(RED, draw(paint, 4)[1]);
    }

    @Test
    public void paintWithoutItsShaderHasItsOwnColour() {
        Paint paint = paintWith(redEveryFourthPixel());
        Paint.nativeSetShader(paint.getHandle(), 0);
        assertEquals(BLACK, draw(paint, 4)[0]);
    }

    @Test
    public void enlargedImageIsSmoothOnlyWithFilterBitmap() {
        PixelMapShader shader = new PixelMapShader(Pixels.image(2, RED, BLUE), LAST_COLOR, LAST_COLOR);
        Matrix matrix = new Matrix();
        matrix.setScale(4, 4);
        Shader.nativeSetShaderMatrix(shader.getHandle(), matrix.getHandle());
        Paint paint = paintWith(shader);

        // The last red pixel of four, which stands beside a blue one.
        assertEquals(RED, draw(paint, 8)[3]);
        Paint.nativeSetFilterBitmap(paint.getHandle(), true);
        assertNotEquals(RED, draw(paint, 8)[3]);
    }

    @Test
    public void paintKeepsAColourFilterThatTheHostReleased() {
        int replace = 1;  // the blend mode that replaces the colour of the paint
        long filter = ColorFilter.nativeGetBlendModeColorFilterHandle(BLUE, replace);
        Paint paint = new Paint();
        Paint.nativeSetColorFilterWithFilterHandle(paint.getHandle(), filter);
        ColorFilter.ColorFilterCleaner.nativeColorFilterRelease(filter);
        assertEquals(BLUE, draw(paint, 1)[0]);

        Paint.nativeSetColorFilterWithFilterHandle(paint.getHandle(), 0);
        assertEquals(BLACK, draw(paint, 1)[0]);
    }

    @Test
    public void colourMatrixNeedsTwentyValues() {
        // The matrix has a row for each of red, green, blue and alpha: four factors, one for each old value in the same
        // order, and a number to add.
        float[] redToCyan = new float[20];
        redToCyan[9] = 255;  // green is always at its maximum
        redToCyan[10] = 1;  // blue gets the value of red
        redToCyan[18] = 1;  // alpha keeps its own value
        Paint paint = new Paint();
        Paint.nativeSetColor(paint.getHandle(), RED);
        Paint.nativeSetColorFilter(paint.getHandle(), redToCyan);
        assertEquals(GREEN | BLUE, draw(paint, 1)[0]);

        Paint.nativeSetColorFilter(paint.getHandle(), new float[19]);
        Paint.nativeSetColorFilter(paint.getHandle(), null);
        assertEquals("the filter stays", GREEN | BLUE, draw(paint, 1)[0]);
    }

    @Test
    public void unknownBlendModesGiveNoColourFilter() {
        // The modes are 0 to 28.
        String failed = "ColorFilter jni GetBlendModeColorFilterHandle: failed";
        assertEquals(List.of(failed, failed), EngineLog.errorsOf(() -> {
            assertEquals(0, ColorFilter.nativeGetBlendModeColorFilterHandle(RED, 29));
            assertEquals(0, ColorFilter.nativeGetBlendModeColorFilterHandle(RED, -1));
        }));
        assertNotEquals(0, new ColorFilter(RED, 28).getHandle());
    }

    @Test
    public void missingArgumentsAreLogged() {
        int[] colors = {RED};
        assertLogs(() -> new RadialShader(/*center=*/null, 1, /*stops=*/null, colors, LAST_COLOR),
                "jclass is a nullptr", "GetJavaPoint has nullptr");
        assertLogs(() -> new RadialShader(CENTER, 1, /*stops=*/null, /*colors=*/null, LAST_COLOR),
                "RadialShader jni GetRadialShaderHandle: colorsValues is nullptr");
        assertLogs(() -> new SweepShader(0, 0, /*colors=*/null, /*stops=*/null),
                "SweepShader jni GetSweepShaderHandle: Get SweepShader handle failed");
        assertLogs(() -> new PixelMapShader(/*pixelMapHolder=*/null, LAST_COLOR, LAST_COLOR),
                "BitmapShader jni: jBitmap is null", "PixelMapShader jni: Get pixelMap failed");
        assertLogs(() -> Shader.nativeSetShaderMatrix(0, /*matrix=*/0), "Shader jni: shader is nullptr");
        assertLogs(() -> Shader.nativeResetShaderMatrix(0), "Shader jni: shader is nullptr");
        assertLogs(() -> PixelMapShader.PixelMapShaderCleaner.nativePixelMapShaderRelease(0),
                "PixelMapShader jni: shader is nullptr");
        assertLogs(() -> RadialShader.RadialShaderCleaner.nativeRadialShaderRelease(0),
                "RadialShader jni: shader is nullptr");
        assertLogs(() -> SweepShader.SweepShaderCleaner.nativeSweepShaderRelease(0),
                "SweepShader jni: shader is nullptr");
        assertLogs(() -> ColorFilter.ColorFilterCleaner.nativeColorFilterRelease(0),
                "ColorFilter jni: SkColorFilter is nullptr");
    }
}
