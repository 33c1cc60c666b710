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
    private ComponentContainer root;

    /** Calls the native method `native` + `name` of the widget with its handle and the values. */
    static Object call(Component widget, String name, Object... values) throws Exception {
        Method method = Stream.of(widget.getClass().getMethods())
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

    /** Returns the events of a tap at (7, 5). */
    private String tap(Component widget) {
        if (root == null) {
            root = root();
            place(root, widget, 0, 0, 10);
        }
        Events.traverse(root.getHandle());
        events.clear();
        Events.fire(widget.getHandle(), "short stroke", null, false);
        return String.join(", ", events);
    }

    @Test
    public void propertiesReadBack() throws Exception {
        onUiThread(() -> {
            ProgressBar bar = new ProgressBar();
            assertReadBack(bar, "ProgressBarMin", -6, "ProgressBarMax", 60, "ProgressBarStep", 3,
                    "ProgressBarProgress", 9, "ProgressBarSecondaryProgress", 20, "Orientation", 7,
                    "ProgressBarMaxWidth", -1, "ProgressBarMaxHeight", 80, "Color", 0x80112233,
                    "ProgressBarProgressWidth", 14, "HintText", "h\u00e9", "HintTextSize", 17,
                    "HintTextColor", 0xFF445566, "TextAlignment", 0x28, "DividerLinesNumber", 4,
                    "DividerLineThickness", 2, "DividerLineColor", 0x40778899);
            call(bar, "SetDividerLinesNumber", -1);
            assertEquals(4, call(bar, "GetDividerLinesNumber"));
            call(bar, "EnableDividerLines", true);
            assertEquals(true, call(bar, "IsDividerLinesEnabled"));
            assertReadBack(bar, "ProgressBarIndeterminate", true);
            assertEquals(true, call(bar, "IsIndeterminate"));
            assertReadBack(new RoundProgressBar(), "StartAngle", 30f, "MaxAngle", 270f);

            Rating rating = new Rating();
            assertReadBack(rating, "RatingItems", 4, "GrainSize", 0.5f);
            rating.setScore(2.5f);
            assertEquals(2.5f, rating.getScore(), 0);
            call(rating, "SetIsIndicator", true);
            assertEquals(true, call(rating, "IsIndicator"));
            // The count as it is set and as it is read: the engine keeps 8 bits.
            for (int[] counts : new int[][] {{-3, 0}, {300, 44}}) {
                call(rating, "SetRatingItems", counts[0]);
                assertEquals(counts[1], call(rating, "GetRatingItems"));
            }
        });
    }

    @Test
    public void progressWidthSetAgainAppliesToNewElements() throws Exception {
        onUiThread(() -> {
            ProgressBar bar = new ProgressBar();
            bar.setProgressWidth(14);
            ShapeElement fill = box(100, 30);
            bar.setProgressElement(fill);
            // The element is moved by half of the width, but not again when the same width is set again.
            for (int i = 0; i < 2; ++i) {
                bar.setProgressWidth(14);
                assertArrayEquals(
                        new int[] {7, 0, 107, 14}, ShapeElement.nativeGetBounds(fill.getHandle()));
            }
            ShapeElement other = box(100, 30);
            bar.applyStyle(new Style("look").set("progress_element", other).set("progress_width", 14));
            assertArrayEquals(
                    new int[] {7, 0, 107, 14}, ShapeElement.nativeGetBounds(other.getHandle()));
        });
    }

    @Test
    public void gradientColorsBelongToTheProgressElement() throws Exception {
        onUiThread(() -> {
            int[] colors = {0xFF010203, 0x80040506, 0xFF070809};
            for (ProgressBar bar : List.of(new ProgressBar(), new RoundProgressBar())) {
                bar.nativeSetColors(bar.getHandle(), colors);
                bar.nativeSetColors(bar.getHandle(), null);
                assertArrayEquals(colors, bar.nativeGetColors(bar.getHandle()));
                bar.setProgressElement(null);
                String log = EngineLog.errorsOf(
                        () -> assertNull(bar.nativeGetColors(bar.getHandle()))).toString();
                assertTrue(log, log.contains("ProgressBar_nativeGetColors Invalid element"));
            }
        });
    }

    @Test
    public void sliderReportsTouchesAndButtonClicks() throws Exception {
        onUiThread(() -> {
            Slider slider = new Slider();
            slider.setValueChangedListener(new Slider.ValueChangedListener() {
                public void onProgressUpdated(Slider source, int progress, boolean fromUser) {
                    events.add((source == slider) + " " + progress + " " + fromUser);
                }

                public void onTouchStart(Slider source) {
                    events.add("start");
                }

                public void onTouchEnd(Slider source) {
                    events.add("end");
                }
            });
            slider.setStep(25);
            slider.setThumbElement(box(0, 0));
            // The tap at 7 of 10 pixels sets the progress 70, which is rounded to a step.
            assertEquals("start, true 75 true, end", tap(slider));
            slider.setDecreaseButton(box(10, 10), source -> events.add("less"));
            assertEquals("less", tap(slider));
            slider.setIncreaseButton(box(10, 10), source -> events.add("more"));
            assertEquals("more", tap(slider));
            slider.setIncreaseButton(box(10, 10), null);  // now the button raises the progress itself
            assertEquals("true 100 false", tap(slider));
        });
    }

    @Test
    public void ratingReportsTouches() throws Exception {
        onUiThread(() -> {
            Rating rating = new Rating();
            rating.setStarElements(box(2, 10), null, box(2, 10));
            rating.setRatingChangedListener(new Rating.RatingChangedListener() {
                public void onProgressChanged(Rating source, int progress, boolean fromUser) {
                    events.add(progress + " " + fromUser);
                }

                public void onStartTrackingTouch(Rating source) {
                    events.add("start");
                }

                public void onStopTrackingTouch(Rating source) {
                    events.add("stop");
                }
            });
            // Each of the five stars is 2 pixels wide: the tap at 7 is on the fourth.
            assertEquals("start, 4 true, stop", tap(rating));
        });
    }

    @Test
    public void barUpdateRunsFormatterAndDrawTask() throws Exception {
        onUiThread(() -> {
            ComponentContainer window = root();
            Slider slider = new Slider();
            place(window, slider, 0, 0, 50);
            slider.setFormatter(progress -> events.add("format " + progress) ? "text" : null);
            Events.traverse(window.getHandle());
            slider.setProgress(42);
            Events.traverse(window.getHandle());
            slider.setFormatter(null);
            RoundProgressBar ring = new RoundProgressBar();
            place(window, ring, 50, 0, 50);
            ring.setIndeterminateDrawTask(
                    (source, canvas) -> events.add("draw " + (source == ring && canvas != null)));
            Events.traverse(window.getHandle());
            ring.setIndeterminateDrawTask(null);
            assertEquals(List.of("format 0", "format 42", "draw true"), events);
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            String prefix = "Java_kivo_qor_components_ProgressBar_";
            ZeroHandles.of(ProgressBar.class).on(new ProgressBar())
                    .expectLog(prefix + "nativeSetColors Invalid ProgressBar", "nativeSetColors")
                    .expectLog(prefix + "nativeGetColors Invalid ProgressBar", "nativeGetColors")
                    .assertTheRestIsSilent();
            ZeroHandles.of(RoundProgressBar.class).on(new RoundProgressBar()).assertTheRestIsSilent();
            ZeroHandles.of(AbsSlider.class).on(new Slider()).assertTheRestIsSilent();
            ZeroHandles.of(Slider.class).on(new Slider()).assertTheRestIsSilent();
            ZeroHandles.of(Rating.class).on(new Rating()).assertTheRestIsSilent();
        });
    }
}
