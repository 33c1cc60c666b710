package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static kivo.qor.components.element.VectorElement.*;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.lang.ref.Reference;
import java.util.ArrayList;
import java.util.List;
import kivo.qor.render.PixelMapShader;
import kivo.qor.render.RadialShader;
import kivo.qor.render.Shader;
import kivo.qor.render.SweepShader;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.Point;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TestRule;

public class VectorElementTest {
    @Rule public final TestRule onUiThread = ON_UI_THREAD;

    /** The data of a path that fills the element. */
    private static final String SQUARE = "M0,0 H20 V20 H0 Z";

    /** The look of a path. By default, nothing is drawn. */
    private static final class Look {
        int strokeColor;
        int fillColor;
        float strokeWidth;
        float strokeAlpha = 1;
        float fillAlpha = 1;
        float trimStart;
        float trimEnd = 1;
        float trimOffset;
        int cap;
        int join;
        int fillType;

        static Look fill(int color) {
            Look look = new Look();
            look.fillColor = color;
            return look;
        }

        static Look stroke(int color, float width) {
            Look look = new Look();
            look.strokeColor = color;
            look.strokeWidth = width;
            return look;
        }

        void applyTo(long path) {
            float miterLimit = 4;
            nativeUpdateFullPathProperties(path, strokeColor, fillColor, strokeWidth, strokeAlpha, fillAlpha,
                    trimStart, trimEnd, trimOffset, miterLimit, cap, join, fillType);
        }
    }

    private VectorElement vector;

    /** Starts anew with an empty drawing, whose viewport has the size of the element. */
    private void createVector() {
        vector = new VectorElement(SIZE, SIZE, SIZE, SIZE);
    }

    /** Adds a path to a group, or to the drawing if `parent` is 0. Returns the handle of the path. */
    private long addPath(long parent, String data, int fillColor) {
        long path = VFullPath.nativeGetFullPathHandle(vector.getHandle(), parent);
        nativeSetPathDataString(path, data, data.length());
        Look.fill(fillColor).applyTo(path);
        return path;
    }

    /** Returns the colours at some points. `points` has the x and the y of each in turn. */
    private List<Integer> colorsAt(int... points) {
        Pixels pixels = draw(vector);
        List<Integer> colors = new ArrayList<>();
        for (int i = 0; i < points.length; i += 2) {
            colors.add(pixels.at(points[i], points[i + 1]));
        }
        return colors;
    }

    @Test
    public void viewportScalesAndClipCutsLaterPaths() {
        vector = new VectorElement(/*viewportWidth=*/10, /*viewportHeight=*/40, SIZE, SIZE);
        // The upper half is red.
        vector.addPath("M0,0 H10 V20 H0 Z", /*fillColor=*/RED, /*strokeColor=*/0, /*strokeWidth=*/0);
        // Clips the paths that follow to the left half. The length leaves out the question mark.
        nativeSetPathDataString(VClipPath.nativeGetClipPathHandle(vector.getHandle(), /*parent=*/0),
                "M0,0 H5 V40 H0 Z?", /*length=*/16);
        // Without the clip, everything would be blue.
        vector.addPath("M0,0 H10 V40 H0 Z", /*fillColor=*/BLUE, /*strokeColor=*/0, /*strokeWidth=*/0);
        nativeSetAntiAlias(vector.getHandle(), false);
        assertFalse(nativeGetAntiAlias(vector.getHandle()));

        // The points lie in the lower left, the upper right and the lower right quarter.
        assertEquals(List.of(BLUE, RED, 0), colorsAt(8, 15, 12, 8, 12, 12));
    }

    @Test
    public void groupNeedsSevenValuesWithPivotBeforeScale() {
        createVector();
        long group = VGroup.nativeGetGroupHandle(vector.getHandle(), /*parent=*/0);
        addPath(group, "M4,6 h2 v2 h-2 Z", RED);
        // Scaled by 2 and 3, rotated by 90 degrees around (4, 6), and moved by 10 and 1. The square then fills x from 8
        // to 14 and y from 7 to 11.
        nativeUpdateGroupListProperties(group, new float[] {90, 4, 6, 2, 3, 10, 1});
        // Arrays of another length are logged, and change nothing.
        for (float[] values : new float[][] {new float[6], new float[8], null}) {
            assertEquals(1, EngineLog.errorsOf(
                    () -> nativeUpdateGroupListProperties(group, values)).size());
        }
        // Two opposite corners of the square, and the points beside them on the outside.
        assertEquals(List.of(RED, RED, 0, 0), colorsAt(8, 7, 13, 10, 7, 7, 13, 11));
    }

    @Test
    public void invalidPathDataKeepsTheOldPath() {
        createVector();
        long path = addPath(/*parent=*/0, SQUARE, RED);
        assertTrue(EngineLog.errorsOf(() -> nativeSetPathDataString(path, "M0,0 L1", /*length=*/99))
                .contains("VectorElement jni:: parse path data error"));
        nativeSetPathDataString(path, null, /*length=*/5);
        assertEquals(List.of(RED), colorsAt(10, 10));
    }

    @Test
    public void unknownCapJoinOrFillTypeCountsAsZero() {
        // The colours beyond the end of a line with this cap, at the tip of its corner with this join, and outside of a
        // shape with this fill type.
        record Case(int value, int beyondEnd, int atCorner, int outside) {}
        List<Case> cases = List.of(
                new Case(0, 0, RED, 0),  // a flat end, a sharp corner and no inversion
                new Case(2, RED, 0, RED),  // a square end, a cut corner and an inverted shape
                new Case(4, 0, RED, 0),
                new Case(258, 0, RED, 0),  // its lowest byte is 2, but all bytes count
                new Case(-1, 0, RED, 0));
        for (Case each : cases) {
            createVector();
            Look line = Look.stroke(RED, 6);
            line.cap = each.value;
            line.join = each.value;
            line.applyTo(addPath(/*parent=*/0, "M5,5 H14 V14", /*fillColor=*/0));
            assertEquals(List.of(each.beyondEnd, each.atCorner), colorsAt(2, 2, 16, 2));

            createVector();
            Look shape = Look.fill(RED);
            shape.fillType = each.value;
            shape.applyTo(addPath(/*parent=*/0, "M5,5 H14 V14 Z", /*fillColor=*/0));
            assertEquals(List.of(each.outside), colorsAt(1, 18));
        }
    }

    @Test
    public void strokeAndFillHaveSeparateAlphas() {
        createVector();
        Look line = Look.stroke(RED, 4);
        line.strokeAlpha = 0.2f;
        line.trimStart = 0.1f;
        line.trimEnd = 0.4f;
        line.trimOffset = 0.5f;
        line.applyTo(addPath(/*parent=*/0, "M0,2 H20", /*fillColor=*/0));
        Look area = Look.fill(BLUE);
        area.fillAlpha = 0.4f;
        area.applyTo(addPath(/*parent=*/0, "M0,10 H20 V20 H0 Z", /*fillColor=*/0));

        // The stroke shows from 0.1 to 0.4 of its 20 pixels, moved by 0.5: x from 12 to 18. The colours are multiplied
        // by alpha: 0x33 is 0.2 of 255, and 0x66 is 0.4.
        assertEquals(List.of(0, 0x33330000, 0, 0x66000066), colorsAt(10, 2, 15, 2, 19, 2, 10, 15));
    }

    // The first half of each gradient is green, and the second half blue.
    private static final int[] COLORS = {GREEN, GREEN, BLUE, BLUE};
    private static final float[] STOPS = {0, 0.5f, 0.5f, 1};

    /** Returns a gradient that is green in the lower half of the element, and blue in the upper half. */
    private static Shader greenBelowBlue() {
        return new SweepShader(10, 10, COLORS, STOPS);
    }

    @Test
    public void fillGradientReplacesTheFillColor() {
        Shader sweep = greenBelowBlue();
        createVector();
        nativeUpdateFullPathFillGradient(addPath(/*parent=*/0, SQUARE, RED), sweep.getHandle());
        assertEquals(List.of(GREEN, BLUE), colorsAt(10, 15, 10, 5));
        Reference.reachabilityFence(sweep);
    }

    @Test
    public void strokeGradientReplacesTheStrokeColor() {
        Shader radial = new RadialShader(new Point(10, 10), /*radius=*/10, STOPS, COLORS, /*tileMode=*/0);
        createVector();
        long line = addPath(/*parent=*/0, "M0,10 H20", /*fillColor=*/0);
        Look.stroke(RED, 4).applyTo(line);
        nativeUpdateFullPathStrokeGradient(line, radial.getHandle());
        assertEquals(List.of(GREEN, BLUE), colorsAt(10, 10, 2, 10));  // in the centre and near the edge
        Reference.reachabilityFence(radial);
    }

    @Test
    public void shaderOfAnImageRemovesTheGradient() {
        Shader sweep = greenBelowBlue();
        Shader image = new PixelMapShader(Pixels.image(1, GREEN), 0, 0);
        createVector();
        long path = addPath(/*parent=*/0, SQUARE, RED);
        nativeUpdateFullPathFillGradient(path, sweep.getHandle());
        assertEquals(List.of("VectorElement jni:, Unknown shaderType."),
                EngineLog.errorsOf(
                        () -> nativeUpdateFullPathFillGradient(path, image.getHandle())));
        assertEquals(List.of(RED), colorsAt(10, 15));
        Reference.reachabilityFence(List.of(sweep, image));
    }

    @Test
    public void copiedPropertiesHaveTheirOwnPaths() {
        createVector();
        VectorSharedProps props = new VectorSharedProps(vector, /*source=*/null);
        nativeSetElementSize(vector.getHandle(), SIZE, SIZE, SIZE, SIZE);  // the new properties have no size yet
        addPath(/*parent=*/0, SQUARE, RED);
        VectorElement sharing = new VectorElement(1, 1, 1, 1);
        VectorElement copying = new VectorElement(1, 1, 1, 1);
        sharing.setSharedProps(props);
        new VectorSharedProps(copying, props);  // gives `copying` a copy of the properties

        addPath(/*parent=*/0, SQUARE, BLUE);  // covers the red square
        assertEquals(List.of(BLUE, RED), List.of(centerColorOf(sharing), centerColorOf(copying)));
    }

    @Test
    public void handleZeroChangesNothing() {
        String unit = "VectorElement jni::";
        ZeroHandles.of(VectorElement.class).except("nativeUpdateGroupListProperties")
                .expectLog(unit + " vector element is null", "nativeGetGroupHandle",
                        "nativeGetFullPathHandle",
                        "nativeGetClipPathHandle", "nativeGetNativeVectorSharedPropsHandle")
                .expectLog(unit + ":bind vector element is null", "nativeBindVectorSharedProps")
                .expectLog(unit + " path data error", "nativeSetPathDataString")
                .expectLog(unit + " full path update error", "nativeUpdateFullPathProperties")
                .assertAllAreSilent();
        assertEquals(List.of(unit + " group is null"),
                EngineLog.errorsOf(() -> nativeUpdateGroupListProperties(0, new float[7])));
    }
}
