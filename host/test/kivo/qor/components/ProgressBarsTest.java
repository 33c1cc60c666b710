package kivo.qor.components;

import static kivo.qor.components.ComponentTest.place;
import static kivo.qor.components.ComponentTest.root;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.lang.reflect.Method;
import java.util.ArrayList;
import java.util.List;
import java.util.stream.Stream;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.styles.Style;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

public class ProgressBarsTest {
    private final List<String> events = new ArrayList<>();

    /** Calls the native method `native` + `name` of the widget with its handle and the values. */
    static Object call(Component widget, String name, Object... values) throws Exception {
        // Natives are not public, so `getMethods` does not find those that are inherited.
        Method method = Stream.<Class<?>>iterate(widget.getClass(), Class::getSuperclass)
                .flatMap(type -> Stream.of(type.getDeclaredMethods()))
                .filter(each -> each.getName().equals("native" + name))
                .findFirst()
                .orElseThrow();
        return method.invoke(widget,
                Stream.concat(Stream.of(widget.getHandle()), Stream.of(values)).toArray());
    }

    /**
     * Sets all properties, and then checks that each is read as it was set. `namesAndValues` has the name and
     * the value of each property in turn.
     */
    static void assertReadBack(Component widget, Object... namesAndValues) throws Exception {
        for (int i = 0; i < namesAndValues.length; i += 2) {
            call(widget, "Set" + namesAndValues[i], namesAndValues[i + 1]);
        }
        for (int i = 0; i < namesAndValues.length; i += 2) {
            assertEquals((String) namesAndValues[i], namesAndValues[i + 1], call(widget, "Get" + namesAndValues[i]));
        }
    }

    private static ShapeElement box(int width, int height) {
        ShapeElement shape = new ShapeElement();
        shape.setBounds(0, 0, width, height);
        return shape;
    }

    /** Adds the widget with 10 x 10 pixels to a new scene. Returns the root of the scene. */
    private static ComponentContainer sceneWith(Component widget) {
        ComponentContainer root = root();
        place(root, widget, 0, 0, 10);
        return root;
    }

    /** Taps a widget of 10 x 10 pixels at (7, 5), and returns what its listeners report. */
    private String tap(ComponentContainer root, Component widget) {
        Events.traverse(root.getHandle());
        events.clear();
        // This stroke goes from (5, 5) to (7, 5), which is short enough to count as a tap at its end.
        Events.fire(widget.getHandle(), "short stroke", /*hostEvent=*/null, /*onNativeThread=*/false);
        return String.join(", ", events);
    }

    @Test
    public void progressBarPropertiesReadBack() throws Exception {
        onUiThread(() -> {
            ProgressBar bar = new ProgressBar();
            // The progress 9 is five steps above the minimum. Between two steps, it would be rounded.
            assertReadBack(bar, "ProgressBarMin", -6, "ProgressBarMax", 60, "ProgressBarStep", 3,
                    "ProgressBarProgress", 9, "ProgressBarSecondaryProgress", 20, "Orientation", 7,
                    "ProgressBarMaxWidth", -1, "ProgressBarMaxHeight", 80, "Color", 0x80112233,
                    "ProgressBarProgressWidth", 14, "HintText", "h\u00e9", "HintTextSize", 17,
                    "HintTextColor", 0xFF445566, "TextAlignment", Text.ALIGN_HORIZONTAL_CENTER | Text.ALIGN_TOP,
                    "DividerLinesNumber", 4, "DividerLineThickness", 2, "DividerLineColor", 0x40778899);
            call(bar, "SetDividerLinesNumber", -1);  // ignored, because it is negative
            assertEquals(4, call(bar, "GetDividerLinesNumber"));
            call(bar, "EnableDividerLines", true);
            assertEquals(true, call(bar, "IsDividerLinesEnabled"));
            assertReadBack(bar, "ProgressBarIndeterminate", true);
            assertEquals(true, call(bar, "IsIndeterminate"));
            assertReadBack(new RoundProgressBar(), "StartAngle", 30f, "MaxAngle", 270f);
        });
    }

    @Test
    public void ratingPropertiesReadBack() throws Exception {
        onUiThread(() -> {
            Rating rating = new Rating();
            assertReadBack(rating, "RatingItems", 4, "GrainSize", 0.5f);
            rating.setScore(2.5f);
            assertEquals(2.5f, rating.getScore(), 0);
            call(rating, "SetIsIndicator", true);
            assertEquals(true, call(rating, "IsIndicator"));
        });
    }

    @Test
    public void ratingKeepsEightBitsOfItsStarCount() throws Exception {
        onUiThread(() -> {
            Rating rating = new Rating();
            call(rating, "SetRatingItems", 300);
            assertEquals(300 % 256, call(rating, "GetRatingItems"));
            call(rating, "SetRatingItems", -3);  // a negative count stands for 0
            assertEquals(0, call(rating, "GetRatingItems"));
        });
    }

    @Test
    public void progressWidthSetAgainAppliesToNewElements() throws Exception {
        onUiThread(() -> {
            ProgressBar bar = new ProgressBar();
            bar.setProgressWidth(14);
            // The width becomes the height of the element, and half of it moves the element to the right.
            String adapted = "Rect(7, 0, 107, 14)";

            ShapeElement fill = box(100, 30);
            bar.setProgressElement(fill);
            for (int i = 0; i < 2; ++i) {  // the second call does not move the element further
                bar.setProgressWidth(14);
                assertEquals(adapted, fill.getBounds().toString());
            }

            // A style sets a new element, and then the same width again.
            ShapeElement fillOfStyle = box(100, 30);
            bar.applyStyle(new Style("look").set("progress_element", fillOfStyle).set("progress_width", 14));
            assertEquals(adapted, fillOfStyle.getBounds().toString());
        });
    }

    @Test
    public void gradientColorsBelongToTheProgressElement() throws Exception {
        onUiThread(() -> {
            int[] colors = {0xFF010203, 0x80040506, 0xFF070809};
            for (ProgressBar bar : List.of(new ProgressBar(), new RoundProgressBar())) {
                bar.nativeSetColors(bar.getHandle(), colors);
                bar.nativeSetColors(bar.getHandle(), /*colors=*/null);  // changes nothing
                assertArrayEquals(colors, bar.nativeGetColors(bar.getHandle()));

                bar.setProgressElement(null);
                String log = EngineLog.errorsOf(
                        () -> assertNull(bar.nativeGetColors(bar.getHandle()))).toString();
                assertTrue(log, log.contains("ProgressBar_nativeGetColors Invalid element"));
            }
        });
    }

    @Test
    public void sliderReportsTouches() throws Exception {
        onUiThread(() -> {
            Slider slider = sliderWithListener();
            // The tap at 7 of 10 pixels stands for 70, which is rounded up to a step.
            assertEquals("start, 75 fromUser=true, end", tap(sceneWith(slider), slider));
        });
    }

    @Test
    public void buttonsOfSliderCallTheirListeners() throws Exception {
        onUiThread(() -> {
            Slider slider = sliderWithListener();
            ComponentContainer root = sceneWith(slider);
            // Each button covers the whole slider, and the increase button lies over the decrease button.
            slider.setDecreaseButton(box(10, 10), source -> events.add("less"));
            assertEquals("less", tap(root, slider));
            slider.setIncreaseButton(box(10, 10), source -> events.add("more"));
            assertEquals("more", tap(root, slider));
        });
    }

    @Test
    public void buttonWithoutListenerMovesSliderByAStep() throws Exception {
        onUiThread(() -> {
            Slider slider = sliderWithListener();
            ComponentContainer root = sceneWith(slider);
            slider.setIncreaseButton(box(10, 10), source -> events.add("more"));
            assertEquals("more", tap(root, slider));

            slider.setIncreaseButton(box(10, 10), /*listener=*/null);
            assertEquals("25 fromUser=false", tap(root, slider));
        });
    }

    /** Returns a slider from 0 to 100 with steps of 25, and a listener that records its calls. */
    private Slider sliderWithListener() {
        Slider slider = new Slider();
        slider.setValueChangedListener(new Slider.ValueChangedListener() {
            public void onProgressUpdated(Slider source, int progress, boolean fromUser) {
                events.add((source == slider ? "" : "other slider ") + progress + " fromUser=" + fromUser);
            }

            public void onTouchStart(Slider source) {
                events.add("start");
            }

            public void onTouchEnd(Slider source) {
                events.add("end");
            }
        });
        slider.setStep(25);
        slider.setThumbElement(box(0, 0));  // a larger thumb would shorten the bar
        return slider;
    }

    @Test
    public void ratingReportsTouches() throws Exception {
        onUiThread(() -> {
            Rating rating = new Rating();
            rating.setStarElements(/*filled=*/box(2, 10), /*half=*/null, /*unfilled=*/box(2, 10));
            rating.setRatingChangedListener(new Rating.RatingChangedListener() {
                public void onProgressChanged(Rating source, int steps, boolean fromUser) {
                    events.add(steps + " fromUser=" + fromUser);
                }

                public void onStartTrackingTouch(Rating source) {
                    events.add("start");
                }

                public void onStopTrackingTouch(Rating source) {
                    events.add("stop");
                }
            });
            // Each of the five stars is 2 pixels wide: the tap at 7 is on the fourth.
            assertEquals("start, 4 fromUser=true, stop", tap(sceneWith(rating), rating));
        });
    }

    @Test
    public void sliderUpdateRunsItsFormatter() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            Slider slider = new Slider();
            place(root, slider, 0, 0, 50);
            slider.setFormatter(progress -> {
                events.add("format " + progress);
                return "text";
            });
            Events.traverse(root.getHandle());
            slider.setProgress(42);
            Events.traverse(root.getHandle());
            slider.setFormatter(null);
            Events.traverse(root.getHandle());  // calls no formatter any more

            assertEquals(List.of("format 0", "format 42"), events);
        });
    }

    @Test
    public void ringUpdateRunsItsDrawTask() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            RoundProgressBar ring = new RoundProgressBar();
            place(root, ring, 0, 0, 50);
            ring.setDrawTaskOverRing(
                    (source, canvas) -> events.add("draw " + (source == ring && canvas != null)));
            Events.traverse(root.getHandle());
            ring.setDrawTaskOverRing(null);

            assertEquals(List.of("draw true"), events);
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            String prefix = "Java_kivo_qor_components_ProgressBar_";
            ZeroHandles.of(ProgressBar.class).on(new ProgressBar())
                    .expectLog(prefix + "nativeSetColors Invalid ProgressBar", "nativeSetColors")
                    .expectLog(prefix + "nativeGetColors Invalid ProgressBar", "nativeGetColors")
                    .assertAllAreSilent();
            ZeroHandles.of(RoundProgressBar.class).on(new RoundProgressBar()).assertAllAreSilent();
            ZeroHandles.of(AbsSlider.class).on(new Slider()).assertAllAreSilent();
            ZeroHandles.of(Slider.class).on(new Slider()).assertAllAreSilent();
            ZeroHandles.of(Rating.class).on(new Rating()).assertAllAreSilent();
        });
    }
}
