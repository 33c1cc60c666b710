package kivo.qor.components;

import static kivo.qor.components.ComponentTest.place;
import static kivo.qor.components.ComponentTest.root;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNotEquals;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.styles.Style;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.Font;
import org.junit.Test;

public class PickerAndClocksTest {
    private final List<String> events = new ArrayList<>();
    /** The timer of a test. Nothing else keeps it alive until it ticks. */
    private TickTimer timer;

    /** Returns how wide the picker becomes with MATCH_CONTENT. */
    private static int widthOf(Picker picker) {
        ComponentContainer root = root();
        place(root, picker, 0, 0, Component.MATCH_CONTENT);
        Events.traverse(root.getHandle());
        int width = picker.getWidth();
        root.removeComponent(picker);
        return width;
    }

    @Test
    public void pickerSettingsReadBack() throws Exception {
        onUiThread(() -> {
            Picker picker = new Picker();
            long handle = picker.getHandle();
            picker.setRange(2, 5);
            picker.setSelectorItemNum(3);
            picker.setSelectorItemNum(-1);  // ignored
            picker.setTextSize(11, 12);
            picker.setTextColor(0x80112233, 0xFF445566);
            picker.setShaderColor(0x01020304);

            assertEquals(2, picker.nativeGetMinValue(handle));
            assertEquals(5, picker.nativeGetMaxValue(handle));
            assertEquals(3, picker.nativeGetSelectorItemNum(handle));
            assertEquals(11, picker.nativeGetNormalTextSize(handle));
            assertEquals(12, picker.nativeGetSelectedTextSize(handle));
            assertEquals(0x80112233, picker.nativeGetNormalTextColor(handle));
            assertEquals(0xFF445566, picker.nativeGetSelectedTextColor(handle));
            assertEquals(0x01020304, picker.nativeGetShaderColor(handle));
        });
    }

    @Test
    public void pickerWrapsAroundOnlyWithMoreNumbersThanRows() throws Exception {
        onUiThread(() -> {
            Picker picker = new Picker();
            picker.setRange(2, 5);
            assertFalse("four numbers, five rows", picker.setWheelModeEnabled(true));
            picker.setSelectorItemNum(3);
            assertTrue("four numbers, three rows", picker.setWheelModeEnabled(true));

            picker.setValue(-1);  // three steps before 2: wraps around to 5, 4 and 3
            assertEquals(3, picker.getValue());
        });
    }

    @Test
    public void pickerReadsNullInDisplayedDataAsEmptyText() throws Exception {
        onUiThread(() -> {
            Picker picker = new Picker();
            long handle = picker.getHandle();
            picker.setDisplayedData("\u00e9", null);
            assertArrayEquals(new String[] {"\u00e9", ""}, picker.nativeGetDisplayedData(handle));

            picker.nativeSetDisplayedData(handle, null);  // removes the texts
            assertNull(picker.nativeGetDisplayedData(handle));
        });
    }

    @Test
    public void pickerKeepsFontsWhenRowCountChanges() throws Exception {
        onUiThread(() -> {
            Picker picker = new Picker();
            picker.setDisplayedData("wide", "wide");
            int usual = widthOf(picker);
            picker.setTextFont(null, Font.getDefaultBold());
            int bold = widthOf(picker);
            assertNotEquals(usual, bold);

            // The width stays that of the bold text.
            picker.setSelectorItemNum(3);
            assertEquals(bold, widthOf(picker));
            picker.applyStyle(new Style("rows").set("selector_item_num", 7));
            assertEquals(bold, widthOf(picker));
        });
    }

    @Test(timeout = 10_000)
    public void pickerWithTwoBillionNumbersMeasuresQuickly() throws Exception {
        onUiThread(() -> {
            Picker picker = new Picker();
            picker.setRange(0, 9);
            int digit = widthOf(picker);

            picker.setRange(0, Integer.MAX_VALUE);

            assertEquals(10 * digit, widthOf(picker), 10);  // the largest number has ten digits
        });
    }

    @Test
    public void formatterSuppliesTheTextsOfRows() throws Exception {
        onUiThread(() -> {
            Picker picker = new Picker() {
                @Override
                protected String formatNumber(int value) {
                    return "a long text";
                }
            };
            picker.setRange(-3, -1);
            int widthOfLongText = widthOf(picker);
            picker.setFormatter(value -> Integer.toString(value));
            int widthOfDigits = widthOf(picker);
            assertTrue(widthOfDigits + " against " + widthOfLongText,
                    widthOfDigits > 0 && widthOfDigits < widthOfLongText);

            picker.setFormatter(value -> null);  // null stands for the digits
            assertEquals(widthOfDigits, widthOf(picker));
        });
    }

    @Test
    public void elementFormatterAddsElementsBesideTheTexts() throws Exception {
        onUiThread(() -> {
            Picker picker = new Picker();
            picker.setRange(-3, -1);
            picker.setFormatter(value -> null);  // null stands for the digits
            int widthOfDigits = widthOf(picker);
            ShapeElement icon = new ShapeElement();
            icon.setBounds(0, 0, 7, 7);
            picker.setElementFormatter(new Picker.ElementFormatter() {
                @Override
                public Element leftElement(int value) {
                    return value < 0 ? icon : null;
                }

                @Override
                public Element rightElement(int value) {
                    return null;
                }
            });
            assertEquals(widthOfDigits + 7, widthOf(picker));
        });
    }

    @Test
    public void pickerListenersAreCalledDuringADrag() throws Exception {
        onUiThread(() -> {
            Picker picker = new Picker();
            ComponentContainer root = root();
            place(root, picker, 0, 0, 100);
            picker.setValueChangedListener((source, from, to) -> events.add(from + ">" + to));
            picker.setScrolledListener((source, state) -> events.add("state " + state));
            picker.subscribePlaySound();
            Picker.ON_PLAY_SOUND_LISTENER = source -> events.add("sound " + (source == picker));
            Events.traverse(root.getHandle());

            Events.fire(picker.getHandle(), "downward stroke", /*hostEvent=*/null,
                    /*onNativeThread=*/false);
            Picker.ON_PLAY_SOUND_LISTENER = null;
            picker.setValueChangedListener(null);
            picker.setValue(7);  // is not reported

            // The stroke turns a new picker from its value 1 back to 0. The state 1 is SCROLL_DRAGGING,
            // and 2 is SCROLL_FLINGING.
            assertEquals(List.of("state 1", "1>0", "sound true", "state 2"), events);
        });
    }

    @Test
    public void clockUpdatesItsTextBeforeCallingItsListener() throws Exception {
        onUiThread(() -> {
            Clock clock = new Clock();
            clock.setFormat24Hour("yyyy");
            clock.setTimeZone("100");  // one hour
            clock.setOnTimeChangedListener((source, time) -> events.add(source.getText() + " " + time));

            clock.setTime(5_000_000_000L);  // in the year 2128
            clock.setOnTimeChangedListener(null);

            // The listener's time includes the hour of the time zone. Both times are in seconds.
            assertEquals(List.of("2128 5000003600"), events);
            assertEquals("+0100", clock.nativeGetTimeZone(clock.getHandle()));
        });
    }

    @Test
    public void clockWithoutOwnFormatUsesThatOfTheSystem() throws Exception {
        onUiThread(() -> {
            Clock clock = new Clock();
            long handle = clock.getHandle();
            clock.nativeSetSystemTimeFormat12Hour(handle, "hh");
            clock.set24HourModeEnabled(false);
            assertEquals("hh", clock.nativeGetCurrentTimeFormat(handle));
        });
    }

    @Test
    public void hiddenClockRunsOnlyWithAListener() throws Exception {
        Clock[] clock = {null};
        onUiThread(() -> {
            clock[0] = new Clock();
            ComponentContainer root = root();
            place(root, clock[0], 0, 0, 50);
            Events.traverse(root.getHandle());
            clock[0].setVisibility(Component.HIDDEN);
        });
        TestEngine.tick();  // the frame that hides the clock
        assertFalse("a hidden clock asks for no frames", TestEngine.tick());

        onUiThread(() -> clock[0].setOnTimeChangedListener((source, time) -> {}));
        for (int frame = 0; frame < 3; frame++) {
            assertTrue(TestEngine.tick());
        }
        onUiThread(() -> clock[0].setOnTimeChangedListener(null));
    }

    @Test
    public void tickTimerLimitsItsBase() throws Exception {
        onUiThread(() -> {
            TickTimer stopped = new TickTimer();
            stopped.setBase(1500);
            assertEquals(1500, stopped.getBase());
            // The host counts milliseconds, but the engine counts microseconds.
            stopped.setBase(Long.MAX_VALUE);
            assertEquals(Long.MAX_VALUE / 1000, stopped.getBase());
        });
    }

    @Test
    public void nullRestoresTheDefaultFormatOfTickTimer() throws Exception {
        onUiThread(() -> {
            TickTimer stopped = new TickTimer();
            stopped.setFormat("%S");
            stopped.setFormat(null);
            assertEquals("%M:%S", stopped.nativeTickTimerGetFormat(stopped.getHandle()));
        });
    }

    @Test
    public void tickTimerCallsLocalizationBeforeItsTickListener() throws Exception {
        onUiThread(() -> {
            timer = new TickTimer();
            timer.setBase(1500);  // in milliseconds since 1970
            timer.setCountDown(true);
            timer.start();
            // The base is decades ago, so the time left is negative and does not fit into an int.
            timer.setLocalization(time -> events.add("past " + (time < Integer.MIN_VALUE)));
            timer.setTickListener(source -> {
                events.add("tick");
                source.stop();
            });
        });
        assertTrue(TestEngine.tick());
        onUiThread(() -> assertEquals(List.of("past true", "tick"), events));
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        // Calls all natives with the handle 0. None may log an error.
        onUiThread(() -> {
            ZeroHandles.of(Picker.class).on(new Picker()).assertAllAreSilent();
            ZeroHandles.of(Clock.class).on(new Clock()).assertAllAreSilent();
            ZeroHandles.of(TickTimer.class).on(new TickTimer()).assertAllAreSilent();
        });
    }
}
