import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.function.IntConsumer;
import kivo.media.image.PixelMap;
import kivo.qor.components.Component;
import kivo.qor.render.Arc;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.render.PathNatives;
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
 * Measures the time of calls of the engine, as a multiple of the time of an empty native. The limit is 3, plus 10 for
 * each host object (rectangle, point, array or string) that the native reads, fills or creates.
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

    // Another host may pass points and rectangles of its own classes. Natives read their fields by name.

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
        Picture picture = new Picture();
        Canvas canvas = picture.beginRecording(8, 8);
        picture.endRecording();
        Paint paint = new Paint();
        Arc arc = new Arc(/*startAngle=*/0, /*sweepAngle=*/90, /*useCenter=*/false);
        PixelMapHolder image = new PixelMapHolder(new PixelMap(8, 8));

        add("Canvas translate", 0, n -> {
            while (n-- > 0) canvas.translate(1, 2);
        });
        add("Canvas draw circle", 0, n -> {
            while (n-- > 0) canvas.drawCircle(1, 2, 3, paint);
        });
        add("Canvas draw rectangle", 1, n -> {
            while (n-- > 0) canvas.drawRect(RECT, paint);
        });
        add("Canvas draw points", 1, n -> {
            while (n-- > 0) canvas.drawPoints(FLOATS, paint);
        });
        add("Canvas draw text", 1, n -> {
            while (n-- > 0) canvas.drawText("A line of text", 1, 2, paint);
        });
        add("Canvas draw line", 1, n -> {
            while (n-- > 0) canvas.drawLine(1, 2, 3, 4, paint);
        });
        add("Canvas draw arc", 2, n -> {
            while (n-- > 0) canvas.drawArc(RECT, arc, paint);
        });
        add("Canvas draw part of an image", 3, n -> {
            while (n-- > 0) canvas.drawImage(image, RECT, RECT, paint);
        });
        add("Canvas clip bounds, new object", 1, n -> {
            while (n-- > 0) canvas.getDeviceClipBounds();
        });
    }

    private static void addPaint() {
        Paint paint = new Paint();

        add("Paint set colour", 0, n -> {
            while (n-- > 0) paint.setColor(n);
        });
        add("Paint get stroke width", 0, n -> {
            while (n-- > 0) paint.getStrokeWidth();
        });
        add("Paint set gradient colours", 1, n -> {
            while (n-- > 0) paint.setGradientColors(0xFF000000, 0xFFFFFFFF);
        });
        add("Paint set font features", 1, n -> {
            while (n-- > 0) paint.setFontFeatures("smcp");
        });
    }

    private static void addPath() {
        long path = idlePath();
        OwnRect rect = new OwnRect();
        OwnPoint point = new OwnPoint();

        add("Path line", 0, n -> {
            while (n-- > 0) PathNatives.lineTo(path, 1, 2);
        });
        add("Path add rectangle", 1, n -> {
            while (n-- > 0) PathNatives.addRect(path, RECT);
        });
        add("Path add rectangle, own class", 1, n -> {
            while (n-- > 0) PathNatives.addRect(path, rect);
        });
        add("Path add circle", 1, n -> {
            while (n-- > 0) PathNatives.addCircle(path, POINT, 3);
        });
        add("Path add rounded rectangle", 2, n -> {
            while (n-- > 0) PathNatives.addRoundRect(path, RECT, FLOATS);
        });
        add("Path quadratic curve", 2, n -> {
            while (n-- > 0) PathNatives.quadTo(path, POINT, POINT);
        });
        add("Path cubic curve", 3, n -> {
            while (n-- > 0) PathNatives.cubicTo(path, POINT, POINT, POINT);
        });
        add("Path cubic curve, own class", 3, n -> {
            while (n-- > 0) PathNatives.cubicTo(path, point, point, point);
        });
    }

    private static void addMatrix() {
        Matrix matrix = new Matrix();

        add("Matrix set translation", 0, n -> {
            while (n-- > 0) matrix.setTranslate(1, 2);
        });
        add("Matrix set values", 1, n -> {
            while (n-- > 0) matrix.setValues(FLOATS);
        });
        add("Matrix fit rectangle", 2, n -> {
            while (n-- > 0) matrix.setRectToRect(RECT, RECT, Matrix.STRETCH);
        });
        add("Matrix map rectangle", 2, n -> {
            while (n-- > 0) matrix.mapRect(RECT);
        });
        add("Matrix map points", 2, n -> {
            while (n-- > 0) matrix.mapPoints(FLOATS);
        });
    }

    private static void addRegion() {
        Rect rect = new Rect(0, 0, 8, 8);
        Region region = new Region();
        region.set(rect);

        add("Region contains", 0, n -> {
            while (n-- > 0) region.contains(1, 2);
        });
        add("Region intersect rectangle", 0, n -> {
            while (n-- > 0) region.combine(rect, Region.INTERSECT);
        });
        add("Region get bounds", 1, n -> {
            while (n-- > 0) region.getBounds();
        });
    }

    private static void addComponent() {
        Component component = new Component();

        add("Component get left", 0, n -> {
            while (n-- > 0) component.getLeft();
        });
        add("Component is enabled", 0, n -> {
            while (n-- > 0) component.isEnabled();
        });
    }

    private static void addTextLayout() {
        TextLayout layout = TextBench.createLayout(20);
        int line = 7;  // any line will do

        add("Text layout line baseline", 0, n -> {
            while (n-- > 0) layout.getLineBaseline(line);
        });
        add("Text layout line start", 0, n -> {
            while (n-- > 0) layout.getLineStart(line);
        });
    }

    private static void measureClick() {
        Component component = new Component();
        component.setClickedListener(clicked -> {});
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
