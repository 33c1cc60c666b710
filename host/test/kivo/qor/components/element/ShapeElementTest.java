package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static kivo.qor.components.element.ShapeElement.*;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotEquals;

import java.lang.ref.Reference;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import kivo.qor.render.Arc;
import kivo.qor.render.Path;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.RectFloat;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TestRule;

public class ShapeElementTest {
    @Rule public final TestRule onUiThread = ON_UI_THREAD;

    private static void assertFloats(float[] actual, float... expected) {
        assertArrayEquals(expected, actual, /*delta=*/0);
    }

    @Test
    public void simplePropertiesReadBack() throws Exception {
        Object[][] properties = {
            {"Shape", 5}, {"CornerRadius", 2.5f}, {"SectorEnabled", true}, {"RingRadius", 7},
            {"RingRadiusProportion", 1.5f}, {"RingThickness", 8}, {"RingThicknessProportion", 4.5f},
            {"ShaderType", 1}, {"Orientation", 9}, {"StrokeShaderType", 2},
            {"StrokeOrientation", 4}, {"StrokeCap", 2}, {"StrokeCapEnabled", true},
        };
        Map<Class<?>, Class<?>> types = Map.of(
                Integer.class, int.class, Float.class, float.class, Boolean.class, boolean.class);
        long h = new ShapeElement().getHandle();
        for (Object[] property : properties) {
            Class<?> type = types.get(property[1].getClass());
            ShapeElement.class.getDeclaredMethod("nativeSet" + property[0], long.class, type)
                    .invoke(null, h, property[1]);
        }
        // Ignored: the caps are 0 to 2.
        nativeSetStrokeCap(h, 3);
        nativeSetStrokeCap(h, -1);

        for (Object[] property : properties) {
            String getter = (property[1] instanceof Boolean ? "nativeIs" : "nativeGet") + property[0];
            assertEquals(getter, property[1],
                    ShapeElement.class.getDeclaredMethod(getter, long.class).invoke(null, h));
        }
    }

    @Test
    public void fillAndStrokeKeepTheirOwnGradients() {
        long h = new ShapeElement(RED, 0x80010203).getHandle();
        nativeSetStrokeGradient(h, /*width=*/3, new int[] {BLUE, GREEN});
        nativeSetShaderStops(h, new float[] {0.1f, 0.2f});
        nativeSetStrokeStops(h, new float[] {0.3f});
        nativeSetShaderCenter(h, 1, 2);
        nativeSetStrokeShaderCenter(h, 3, 4);
        nativeSetShaderRadius(h, 5, /*type=*/0);
        nativeSetStrokeShaderRadius(h, 6, /*type=*/1);
        // Null changes nothing, not even the width.
        nativeSetColors(h, null);
        nativeSetShaderStops(h, null);
        nativeSetStrokeStops(h, null);
        nativeSetStrokeGradient(h, /*width=*/9, null);

        assertArrayEquals(new int[] {RED, 0x80010203}, nativeGetColors(h));
        assertArrayEquals(new int[] {BLUE, GREEN}, nativeGetStrokeColors(h));
        assertFloats(nativeGetShaderStops(h), 0.1f, 0.2f);
        assertFloats(nativeGetStrokeStops(h), 0.3f);
        assertFloats(nativeGetShaderCenter(h), 1, 2);
        assertFloats(nativeGetStrokeShaderCenter(h), 3, 4);
        assertEquals(3, nativeGetStrokeWidth(h));
        assertEquals(5, nativeGetShaderRadius(h), /*delta=*/0);
        assertEquals(0, nativeGetShaderRadiusType(h));
        assertEquals(6, nativeGetStrokeShaderRadius(h), /*delta=*/0);
        assertEquals(1, nativeGetStrokeShaderRadiusType(h));
    }

    @Test
    public void shapeWithoutColoursIsTransparent() {
        long h = new ShapeElement(RED).getHandle();
        nativeSetColors(h, new int[0]);
        assertArrayEquals(new int[] {0}, nativeGetColors(h));
    }

    @Test
    public void dashCountIsLimitedToTheArrayLength() {
        long h = new ShapeElement().getHandle();
        float[] intervals = {1, 2, 3, 4};
        // The count that is set, and how many intervals are kept.
        for (int[] counts : new int[][] {{2, 2}, {0, 0}, {-3, 0}, {Integer.MAX_VALUE, 4}}) {
            nativeSetDashPathEffectValues(h, intervals, counts[0], /*phase=*/7);
            assertFloats(nativeGetDashPathEffectIntervals(h), Arrays.copyOf(intervals, counts[1]));
            assertEquals(7, nativeGetDashPathEffectPhase(h), 0);
        }
    }

    @Test
    public void dashedStrokeReplacesDashesAndPhase() {
        long h = new ShapeElement().getHandle();
        nativeSetDashPathEffectValues(h, new float[] {1, 2, 3, 4}, /*count=*/4, /*phase=*/7);

        nativeSetStrokeDashPathEffect(h, /*width=*/2, RED, /*dash=*/5, /*gap=*/6);
        assertFloats(nativeGetDashPathEffectIntervals(h), 5, 6);
        assertEquals(0, nativeGetDashPathEffectPhase(h), 0);
        assertArrayEquals(new int[] {RED}, nativeGetStrokeColors(h));

        nativeSetStrokeDashPathEffectGradient(h, /*width=*/4, new int[] {BLUE, RED}, /*dash=*/8, /*gap=*/9);
        assertFloats(nativeGetDashPathEffectIntervals(h), 8, 9);
        assertEquals(4, nativeGetStrokeWidth(h));
    }

    @Test
    public void radiiAndPaddingsNeedAllTheirValues() {
        long h = new ShapeElement().getHandle();
        nativeSetCornerRadii(h, new float[] {1, 1, 2, 2, 3, 3, 4, 4}, /*relative=*/true);
        nativeSetPadding(h, new int[] {1, 2, 3, 4});
        // Too few values change nothing.
        nativeSetCornerRadii(h, new float[7], /*relative=*/false);
        nativeSetCornerRadii(h, null, /*relative=*/false);
        nativeSetPaddingRtl(h, new int[3]);
        nativeSetLayoutDirection(h, 1);  // right to left: the left corners change places with the right ones

        assertFloats(nativeGetCornerRadii(h), 1, 1, 2, 2, 3, 3, 4, 4);
        assertFloats(nativeGetCornerRadiiResolved(h), 2, 2, 1, 1, 4, 4, 3, 3);
        assertArrayEquals(new int[] {1, 2, 3, 4}, nativeGetPadding(h));

        nativeSetPaddingRtl(h, new int[] {5, 6, 7, 8});
        assertArrayEquals(new int[] {5, 6, 7, 8}, nativeGetPadding(h));
    }

    @Test
    public void arcIsReadAsHostObject() {
        ShapeElement shape = new ShapeElement();
        nativeSetArc(shape.getHandle(), /*startAngle=*/30, /*sweepAngle=*/120, /*useCenter=*/true);
        Arc arc = shape.nativeGetArc(shape.getHandle());
        assertEquals(List.of(30f, 120f, true),
                List.of(arc.startAngle, arc.sweepAngle, arc.useCenter));
    }

    @Test
    public void pathIsCopiedAndKeptForHandleZero() {
        ShapeElement shape = new ShapeElement(RED);
        shape.setShape(PATH);
        Path path = new Path();
        path.addRect(new RectFloat(0, 0, 8, 8));
        nativeSetPath(shape.getHandle(), path.getHandle());
        // Does not change the copy in the shape.
        path.addRect(new RectFloat(10, 10, 20, 20));
        Reference.reachabilityFence(path);
        assertEquals(List.of("ShapeElement jni: DBG failed to construct Path from native"),
                EngineLog.errorsOf(() -> nativeSetPath(shape.getHandle(), 0)));
        Pixels pixels = draw(shape);
        assertEquals(List.of(RED, 0), List.of(pixels.at(4, 4), pixels.at(15, 15)));
    }

    @Test
    public void propertiesAreSharedOrCopied() {
        ShapeElement first = new ShapeElement();
        ShapeElement sharing = new ShapeElement();
        ShapeElement copying = new ShapeElement();
        ShapeElementSharedProps props = new ShapeElementSharedProps(first, /*source=*/null);
        nativeSetColor(first.getHandle(), RED);
        sharing.setSharedProps(props);
        // The constructor gives `copying` a copy of the properties, with the red colour.
        assertNotEquals(props.getHandle(), new ShapeElementSharedProps(copying, props).getHandle());
        nativeSetColor(first.getHandle(), BLUE);
        assertEquals(List.of(BLUE, RED), List.of(centerColorOf(sharing), centerColorOf(copying)));
    }

    @Test
    public void bindingNoPropertiesEndsTheSharing() {
        ShapeElement first = new ShapeElement();
        ShapeElement sharing = new ShapeElement();
        sharing.setSharedProps(new ShapeElementSharedProps(first, /*source=*/null));
        nativeSetColor(first.getHandle(), BLUE);
        assertEquals(BLUE, centerColorOf(sharing));

        nativeBindShapeElementProps(sharing.getHandle(), /*props=*/0);  // gives the element new properties
        assertEquals("the default colour", 0, centerColorOf(sharing));
        nativeSetColor(sharing.getHandle(), RED);
        assertEquals(List.of(RED, BLUE), List.of(centerColorOf(sharing), centerColorOf(first)));
    }

    @Test
    public void handleZeroChangesNothing() {
        // Calls all natives of the class with handle 0.
        ZeroHandles.of(ShapeElement.class).on(new ShapeElement()).assertAllAreSilent();
    }
}
