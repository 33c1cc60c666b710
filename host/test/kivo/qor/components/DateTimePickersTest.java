package kivo.qor.components;

import static kivo.qor.components.ComponentTest.place;
import static kivo.qor.components.ComponentTest.root;
import static kivo.qor.components.ProgressBarsTest.assertReadBack;
import static kivo.qor.components.ProgressBarsTest.call;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.styles.Style;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.text.Font;
import org.junit.Test;

public class DateTimePickersTest {
    private final List<String> events = new ArrayList<>();

    /** Tests the properties that both pickers have. In their names, the class of the picker comes first. */
    private static void assertLookReadsBack(Component picker) throws Exception {
        String type = picker.getClass().getSimpleName();
        assertReadBack(picker, type + "NormalTextSize", 11, type + "SelectedTextSize", 12,
                type + "NormalTextColor", 0x80112233, type + "SelectedTextColor", 0xFF445566,
                type + "OperatedTextColor", 0xFF778899, type + "ShaderColor", 0x40AABBCC,
                type + "SelectedNormalTextMarginRatio", 1.5f, type + "SelectorItemNum", 3);
        call(picker, "Set" + type + "SelectorItemNum", -1);  // is ignored
        assertEquals(3, call(picker, "Get" + type + "SelectorItemNum"));
    }

    @Test
    public void datePickerPropertiesReadBack() throws Exception {
        onUiThread(() -> {
            DatePicker picker = new DatePicker();
            assertReadBack(picker, "DatePickerTextSize", 30, "DatePickerDateOrder", DatePicker.MDY,
                    "DatePickerMinDate", 1_000_000_000L, "DatePickerMaxDate", 5_000_000_000L,
                    "DatePickerYearFixed", true, "DatePickerMonthFixed", false,
                    "DatePickerDayFixed", false);
            // The year and the month are fixed separately.
            assertReadBack(picker, "DatePickerYearFixed", false, "DatePickerMonthFixed", true,
                    "DatePickerDayFixed", false);
            assertLookReadsBack(picker);
            // The setter returns whether the last wheel wraps, and the getter returns the setting.
            assertEquals(true, call(picker, "SetWheelModeEnabled", true));
            assertEquals(true, call(picker, "IsWheelModeEnabled"));
        });
    }

    @Test
    public void dateBeyondALimitBecomesTheLimit() throws Exception {
        onUiThread(() -> {
            DatePicker picker = new DatePicker();
            // By default, the limits are 5 November 2007 and 31 December 2037.
            assertEquals("2007-11-5", dateAfter(picker, 1900));
            assertEquals("2037-12-31", dateAfter(picker, 2100));

            picker.setMinDate(1950, 2, 28);
            picker.setMaxDate(1960, 12, 31);
            assertEquals("1950-2-28", dateAfter(picker, 1900));
            assertEquals("1960-12-31", dateAfter(picker, 2100));
        });
    }

    /** Sets the first day of the year, and returns the date that the picker then has. */
    private static String dateAfter(DatePicker picker, int year) {
        picker.updateDate(year, 1, 1);
        return picker.getYear() + "-" + picker.getMonth() + "-" + picker.getDayOfMonth();
    }

    @Test
    public void pickerHasTheFocusThroughItsWheels() throws Exception {
        onUiThread(() -> {
            for (Component picker : List.of(new DatePicker(), new TimePicker())) {
                ComponentContainer root = root();
                Component other = new Component();
                other.setTouchFocusable(true);
                place(root, picker, 0, 0, 60);
                place(root, other, 60, 0, 10);

                assertTrue(picker.requestFocus());
                assertNull(root.findFocus());  // not known before the root is in a window
                Events.traverse(root.getHandle());  // puts it into one
                assertSame(picker, root.findFocus());

                assertTrue(other.requestFocus());
                assertTrue(picker.requestFocus());
                assertFalse("a wheel has the focus", picker.isFocused());
                assertSame(picker, root.findFocus());
            }
        });
    }

    @Test
    public void removingAllComponentsKeepsTheWheels() throws Exception {
        onUiThread(() -> {
            for (ComponentContainer picker : List.of(new DatePicker(), new TimePicker())) {
                ComponentContainer root = root();
                place(root, picker, 0, 0, 60);
                picker.removeAllComponents();
                Events.traverse(root.getHandle());
                assertTrue("a wheel takes the focus", picker.requestFocus());
                assertSame(picker, root.findFocus());
            }
        });
    }

    @Test
    public void disabledPickerRefusesTheFocus() throws Exception {
        onUiThread(() -> {
            for (Component picker : List.of(new DatePicker(), new TimePicker())) {
                ComponentContainer root = root();
                place(root, picker, 0, 0, 60);
                Events.traverse(root.getHandle());
                assertTrue(picker.requestFocus());

                picker.setEnabled(false);
                assertFalse(picker.requestFocus());
            }
        });
    }

    @Test
    public void timePickerPropertiesReadBack() throws Exception {
        onUiThread(() -> {
            TimePicker picker = new TimePicker();
            long handle = picker.getHandle();
            assertReadBack(picker, "TimePickerHour", 15, "TimePickerMinute", 7, "TimePickerSecond",
                    59, "TimePickerAmPmOrder", TimePicker.RIGHT);
            assertLookReadsBack(picker);
            // The setter returns whether the last wheel wraps, and the getter returns the setting.
            assertFalse("the last wheel has too few values to wrap",
                    picker.nativeSetWheelModeEnabled(handle, true));
            assertTrue(picker.nativeIsWheelModeEnabled(handle));
        });
    }

    @Test
    public void missingAmStringIsEmpty() throws Exception {
        onUiThread(() -> {
            TimePicker picker = new TimePicker();
            long handle = picker.getHandle();
            picker.nativeSetTimePickerAmPmStrings(handle, /*am=*/null, "late");
            assertArrayEquals(
                    new String[] {"", "late"}, picker.nativeGetTimePickerAmPmStrings(handle));
        });
    }

    @Test
    public void timePickerIgnoresInvalidRanges() throws Exception {
        onUiThread(() -> {
            TimePicker picker = new TimePicker();
            long handle = picker.getHandle();
            // Only the first range is valid: from 1:02:03 to 20:21:22.
            int[] range = {1, 2, 3, 20, 21, 22};
            int[] read = new int[6];
            for (int[] given : new int[][] {range, null, new int[5], {24, 0, 0, 23, 0, 0}}) {
                picker.nativeSetTimePickerRange(handle, given);
                picker.nativeGetTimePickerRange(handle, null);  // does nothing
                picker.nativeGetTimePickerRange(handle, read);
                assertArrayEquals(range, read);
            }
        });
    }

    @Test
    public void timePickerWheelsAreEnabledAndShownSeparately() throws Exception {
        onUiThread(() -> {
            ComponentContainer root = root();
            TimePicker picker = new TimePicker();
            place(root, picker, 0, 0, 60);
            List<String> wheels = List.of("Hour", "Minute", "Second");
            // In each round, one wheel is shown but disabled, and the two others are enabled but hidden.
            for (String off : wheels) {
                for (String wheel : wheels) {
                    call(picker, "TimePickerEnable" + wheel, !wheel.equals(off));
                    call(picker, "TimePickerShow" + wheel, wheel.equals(off));
                }
                Events.traverse(root.getHandle());
                for (String wheel : wheels) {
                    assertEquals(!wheel.equals(off), call(picker, "IsTimePicker" + wheel + "Enabled"));
                    assertEquals(wheel.equals(off), call(picker, "IsTimePicker" + wheel + "Shown"));
                }
            }
        });
    }

    /** Returns how wide the picker becomes with MATCH_CONTENT. */
    private static int widthOf(Component picker) {
        ComponentContainer root = root();
        place(root, picker, 0, 0, Component.MATCH_CONTENT);
        Events.traverse(root.getHandle());
        int width = picker.getWidth();
        root.removeComponent(picker);
        return width;
    }

    @Test
    public void newRowsHaveTheFontsOfThePicker() throws Exception {
        onUiThread(() -> {
            DatePicker date = new DatePicker();
            TimePicker time = new TimePicker() {
                @Override
                protected String formatNumber(int value) {
                    return "wide";  // bold digits are as wide as others
                }
            };
            int usualDate = widthOf(date);
            int usualTime = widthOf(time);
            date.setTextFont(/*normal=*/null, Font.getDefaultBold());
            time.setTextFont(/*normal=*/null, Font.getDefaultBold());
            int boldDate = widthOf(date);
            int boldTime = widthOf(time);
            assertTrue(boldDate > usualDate && boldTime > usualTime);

            date.setSelectorItemNum(3);
            time.setSelectorItemNum(3);
            assertEquals(List.of(boldDate, boldTime), List.of(widthOf(date), widthOf(time)));
            Style rows = new Style("rows").set("selector_item_num", 7);
            date.applyStyle(rows);
            time.applyStyle(rows);
            assertEquals(List.of(boldDate, boldTime), List.of(widthOf(date), widthOf(time)));
        });
    }

    @Test
    public void listenersAreCalledUntilTheyAreRemoved() throws Exception {
        onUiThread(() -> {
            DatePicker date = new DatePicker();
            TimePicker time = new TimePicker();
            time.setTime(1, 2, 3);
            date.setValueChangedListener((self, year, month, day) -> {
                events.add((self == date) + " " + year + "-" + month + "-" + day);
                self.setValueChangedListener(null);
            });
            time.setTimeChangedListener((self, hour, minute, second) -> {
                events.add((self == time) + " " + hour + ":" + minute + ":" + second);
                self.setTimeChangedListener(null);
            });

            date.updateDate(2020, 2, 29);
            date.updateDate(2011, 3, 4);
            time.setTime(4, 5, 6);

            // `setTime` changes the hour first. That calls the listener, which removes itself.
            assertEquals(List.of("true 2020-2-29", "true 4:2:3"), events);
        });
    }

    @Test
    public void crownStepsCallTheSoundListeners() throws Exception {
        onUiThread(() -> {
            DatePicker date = new DatePicker();
            TimePicker time = new TimePicker();
            date.updateDate(2020, 2, 20);
            time.setTime(12, 0, 0);
            List<Component> sounded = new ArrayList<>();
            DatePicker.ON_PLAY_SOUND_LISTENER = sounded::add;
            TimePicker.ON_PLAY_SOUND_LISTENER = sounded::add;
            ComponentContainer root = root();
            date.subscribePlaySound();
            time.subscribePlaySound();
            for (Component picker : List.of(date, time)) {
                call(picker, "SetRotationSensitivity", 5f);
                place(root, picker, 0, 0, 60);
                Events.traverse(root.getHandle());
                call(picker, "SetTouchFocusable", true);
                call(picker, "RequestFocus");
                for (int turn = 0; turn < 2; ++turn) {
                    Events.fire(picker.getHandle(), "rotation", /*hostEvent=*/null, /*onNativeThread=*/false);
                }
            }
            // Each step of a wheel calls the listener, so look at each picker only once.
            assertEquals(List.of(date, time), sounded.stream().distinct().toList());
        });
    }

    @Test
    public void hostFormatsTheRows() throws Exception {
        onUiThread(() -> {
            DatePicker date = new DatePicker() {
                @Override
                protected String formatNumber(int value) {
                    events.add("number " + value);
                    return null;
                }

                @Override
                protected String formatMonth(int month) {
                    events.add("month " + month);
                    return "m";
                }
            };
            TimePicker time = new TimePicker() {
                @Override
                protected String formatNumber(int value) {
                    events.add("time " + value);
                    return null;
                }
            };
            time.setTime(17, 40, 40);
            events.clear();  // unlike a DatePicker, a TimePicker calls `formatNumber` from the beginning
            date.updateDate(2020, 2, 20);
            assertEquals("not before `subscribeFormatters`", List.of(), events);

            date.subscribeFormatters();
            time.set24Hour(false);
            // With 12 hours, 17 is 5. Months have a formatter of their own.
            assertTrue(events.containsAll(List.of("number 2020", "number 20", "month 2", "time 5")));
            assertFalse(events.contains("number 2") || events.contains("time 17"));
        });
    }

    @Test
    public void rowFormatterGetsTheMonth() throws Exception {
        onUiThread(() -> {
            DatePicker picker = new DatePicker();
            picker.updateDate(2020, 2, 20);
            picker.setRowFormatters(month -> {
                events.add("month " + month);
                return "m";
            }, /*numbers=*/null);
            assertTrue(events.contains("month 2"));
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(DatePicker.class).on(new DatePicker()).assertAllAreSilent();
            ZeroHandles.of(TimePicker.class).on(new TimePicker()).assertAllAreSilent();
        });
    }
}
