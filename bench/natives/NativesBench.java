import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.function.IntConsumer;
import kivo.media.image.PixelMap;
import kivo.qor.components.Component;
import kivo.qor.render.Arc;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.render.Path;
import kivo.qor.render.Picture;
import kivo.qor.render.PixelMapHolder;
import kivo.qor.render.Region;
import kivo.qor.text.TextLayout;
import kivo.qor.utils.Matrix;
import kivo.qor.utils.NativeLibraries;
import kivo.qor.utils.Point;
import kivo.qor.utils.Rect;
import kivo.qor.utils.RectFloat;

/**
 * Measures the time of each native, as a multiple of the time of an empty native. The limit is 3, plus 10 for each host
 * object (rectangle, point, array or string) that the native reads, fills or creates.
 *
 * <p>Drawing is not measured: the canvas and the path ignore what they are told to draw. What paints, matrices and
 * regions do is included, because it takes little time.
 *
 * <p>Afterwards measures the call of a click listener, and runs {@link TextBench} and {@link ListBench}.
 */
public final class NativesBench {
    private static final int CALLS = 2_000;
    private static final int ROUNDS = 1_000;

    /**
     * A native, with the number of host objects that it uses. `calls` calls it as many times as it is told, in a loop
     * of its own: a loop shared by all cases would add the call of a lambda to each call of the native.
     */
    private record Case(String name, int objects, IntConsumer calls) {
        int limit() {
            return 3 + 10 * objects;
        }
    }

    // An application may pass points and rectangles of its own classes. Natives read their fields by name.

    private static class OwnPoint {
        final float[] position = {1, 2};
    }

    private static class OwnRect {
        float left = 0, top = 0, right = 8, bottom = 8;
    }

    private static final List<Case> CASES = new ArrayList<>();

    private static final RectFloat RECT = new RectFloat(0, 0, 8, 8);
    private static final Point POINT = new Point(1, 2);
    private static final float[] FLOATS = {1, 2, 3, 4, 5, 6, 7, 8};

    private NativesBench() {}

    public static void main(String[] arguments) {
        NativeLibraries.load();
        System.load(System.getProperty("qor.kit"));  // has the natives of this class
        addCanvas();
        addPaint();
        addPath();
        addMatrix();
        addRegion();
        addComponent();
        addTextLayout();
        measure();
        measureClick();
        TextBench.measure();
        ListBench.measure();
    }

    private static void add(String name, int objects, IntConsumer calls) {
        CASES.add(new Case(name, objects, calls));
    }

    private static void addCanvas() {
        // Once a picture's recording has ended, its canvas draws nothing.
        long picture = Picture.nativeCreatePictureHandle();
        long canvas = Picture.nativeBeginRecording(picture, 8, 8);
        Picture.nativeEndRecording(picture);
        long paint = Paint.nativeGetPaintHandle();
        Arc arc = new Arc(/*startAngle=*/0, /*sweepAngle=*/90, /*useCenter=*/false);
        PixelMapHolder image = new PixelMapHolder(new PixelMap(PixelMap.nativeCreate(8, 8)));

        add("Canvas translate", 0, n -> {
            while (n-- > 0) Canvas.nativeTranslate(canvas, 1, 2);
        });
        add("Canvas draw circle", 0, n -> {
            while (n-- > 0) Canvas.nativeDrawCircle(canvas, 1, 2, 3, paint);
        });
        add("Canvas draw rectangle", 1, n -> {
            while (n-- > 0) Canvas.nativeDrawRect(canvas, RECT, paint);
        });
        add("Canvas draw points", 1, n -> {
            while (n-- > 0) Canvas.nativeDrawPoints(canvas, FLOATS, /*offset=*/0, /*count=*/8, paint);
        });
        add("Canvas draw text", 1, n -> {
            while (n-- > 0) Canvas.nativeDrawText(canvas, paint, "A line of text", 1, 2);
        });
        add("Canvas draw line", 2, n -> {
            while (n-- > 0) Canvas.nativeDrawLine(canvas, POINT, POINT, paint);
        });
        add("Canvas draw arc", 2, n -> {
            while (n-- > 0) Canvas.nativeDrawArc(canvas, RECT, arc, paint);
        });
        add("Canvas draw part of an image", 3, n -> {
            while (n-- > 0) Canvas.nativeDrawPixelMapHolderRectShape(canvas, image, RECT, RECT, paint);
        });
        add("Canvas clip bounds, new object", 1, n -> {
            while (n-- > 0) Canvas.nativeGetDeviceClipBounds(canvas);
        });
    }

    private static void addPaint() {
        long paint = Paint.nativeGetPaintHandle();
        int[] colors = {0xFF000000, 0xFFFFFFFF};

        add("Paint set colour", 0, n -> {
            while (n-- > 0) Paint.nativeSetColor(paint, n);
        });
        add("Paint get stroke width", 0, n -> {
            while (n-- > 0) Paint.nativeGetStrokeWidth(paint);
        });
        add("Paint set gradient colours", 1, n -> {
            while (n-- > 0) Paint.nativeSetGradientShaderColor(paint, colors);
        });
        add("Paint set font features", 1, n -> {
            while (n-- > 0) Paint.nativeSetFontFeatures(paint, "smcp");
        });
    }

    private static void addPath() {
        long path = idlePath();
        OwnRect rect = new OwnRect();
        OwnPoint point = new OwnPoint();

        add("Path line", 0, n -> {
            while (n-- > 0) Path.nativeLineTo(path, 1, 2);
        });
        add("Path add rectangle", 1, n -> {
            while (n-- > 0) Path.nativeAddRect(path, RECT, /*direction=*/0);
        });
        add("Path add rectangle, own class", 1, n -> {
            while (n-- > 0) Path.nativeAddRect(path, rect, /*direction=*/0);
        });
        add("Path add circle", 1, n -> {
            while (n-- > 0) Path.nativeAddCircle(path, POINT, 3, /*direction=*/0);
        });
        add("Path add rounded rectangle", 2, n -> {
            while (n-- > 0) Path.nativeAddRoundRect(path, RECT, FLOATS, /*radiiCount=*/8, /*direction=*/0);
        });
        add("Path quadratic curve", 2, n -> {
            while (n-- > 0) Path.nativeQuadTo(path, POINT, POINT);
        });
        add("Path cubic curve", 3, n -> {
            while (n-- > 0) Path.nativeCubicTo(path, POINT, POINT, POINT);
        });
        add("Path cubic curve, own class", 3, n -> {
            while (n-- > 0) Path.nativeCubicTo(path, point, point, point);
        });
    }

    private static void addMatrix() {
        long matrix = Matrix.nativeGetMatrixHandle();
        RectFloat mappedRect = new RectFloat(0, 0, 0, 0);
        float[] mappedPoints = new float[8];

        add("Matrix set translation", 0, n -> {
            while (n-- > 0) Matrix.nativeSetTranslate(matrix, 1, 2);
        });
        add("Matrix set values", 1, n -> {
            while (n-- > 0) Matrix.nativeSetMatrixData(matrix, FLOATS);
        });
        add("Matrix fit rectangle", 2, n -> {
            while (n-- > 0) Matrix.nativeSetRectToRect(matrix, RECT, RECT, /*scaleToFit=*/0);
        });
        add("Matrix map rectangle", 2, n -> {
            while (n-- > 0) Matrix.nativeMapRect(matrix, mappedRect, RECT);
        });
        add("Matrix map points", 2, n -> {
            while (n-- > 0) Matrix.nativeMapPoints(matrix, mappedPoints, /*dstIndex=*/0, FLOATS, /*srcIndex=*/0, 4);
        });
    }

    private static void addRegion() {
        long region = Region.nativeGetRegionHandle();
        long other = Region.nativeGetRegionHandle();
        Region.nativeSetRect(region, 0, 0, 8, 8);
        Region.nativeSetRect(other, 0, 0, 8, 8);
        Rect rect = new Rect(0, 0, 8, 8);

        add("Region contains", 0, n -> {
            while (n-- > 0) Region.nativeContains(region, 1, 2);
        });
        add("Region intersect rectangle", 1, n -> {
            while (n-- > 0) Region.nativeOpWithRectAndRegion(region, rect, other, /*op=*/1);
        });
        add("Region get bounds", 1, n -> {
            while (n-- > 0) Region.nativeGetBounds(region, rect);
        });
    }

    private static void addComponent() {
        Component component = new Component();
        long handle = component.getHandle();

        add("Component get left", 0, n -> {
            while (n-- > 0) component.nativeGetLeft(handle);
        });
        add("Component is enabled", 0, n -> {
            while (n-- > 0) component.nativeIsEnabled(handle);
        });
    }

    private static void addTextLayout() {
        long layout = TextBench.createLayout(20);
        int line = 7;  // any line will do

        add("Text layout line width", 0, n -> {
            while (n-- > 0) TextLayout.nativeGetLineWidth(layout, line, /*withIndent=*/true, /*withTrailing=*/true);
        });
        add("Text layout line height", 0, n -> {
            while (n-- > 0) TextLayout.nativeGetLineHeight(layout, line);
        });
    }

    private static void measureClick() {
        Component component = new Component();
        component.mClickedListener = clicked -> {};
        double engineTime = Double.MAX_VALUE;
        double plainJniTime = Double.MAX_VALUE;
        for (int round = 0; round < ROUNDS; ++round) {
            engineTime = Math.min(
                    engineTime, nanosecondsPerCall(n -> click(component, component.getHandle(), n)));
            plainJniTime = Math.min(
                    plainJniTime, nanosecondsPerCall(n -> clickWithPlainJni(component, component.getHandle(), n)));
        }
        System.out.printf("%nA click listener's call / the host calls in it: %.2f (at most 1.5)%n",
                engineTime / plainJniTime);
    }

    /**
     * Measures all cases in turn, many times, and prints the shortest time of each: other programs on the machine can
     * only add time.
     */
    private static void measure() {
        IntConsumer empty = n -> {
            while (n-- > 0) empty();
        };
        double emptyTime = Double.MAX_VALUE;
        double[] times = new double[CASES.size()];
        Arrays.fill(times, Double.MAX_VALUE);
        for (int round = 0; round < ROUNDS; ++round) {
            emptyTime = Math.min(emptyTime, nanosecondsPerCall(empty));
            for (int i = 0; i < times.length; ++i) {
                times[i] = Math.min(times[i], nanosecondsPerCall(CASES.get(i).calls()));
            }
        }

        System.out.printf("An empty native takes %.1f ns.%n%n", emptyTime);
        System.out.printf("%-32s %7s %7s %7s%n", "", "objects", "ratio", "at most");
        for (int i = 0; i < times.length; ++i) {
            Case measured = CASES.get(i);
            double ratio = times[i] / emptyTime;
            System.out.printf("%-32s %7d %7.1f %7d%s%n", measured.name(), measured.objects(), ratio,
                    measured.limit(), ratio > measured.limit() ? "  too slow" : "");
        }
    }

    private static double nanosecondsPerCall(IntConsumer calls) {
        long start = System.nanoTime();
        calls.accept(CALLS);
        return (double) (System.nanoTime() - start) / CALLS;
    }

    private static native void empty();

    /** Returns the handle of a path that stays empty. */
    private static native long idlePath();

    /** Has the engine call the component's click listener `times` times. */
    private static native void click(Component component, long handle, int times);

    /** Makes the same calls to the host as `click`, but directly with JNI. */
    private static native void clickWithPlainJni(Component component, long handle, int times);
}
