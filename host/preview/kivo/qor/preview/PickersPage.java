package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import java.util.Locale;
import kivo.qor.components.Clock;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DatePicker;
import kivo.qor.components.Picker;
import kivo.qor.components.Text;
import kivo.qor.components.TickTimer;
import kivo.qor.components.TimePicker;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.desktop.Key;

/** Shows a clock, a stopwatch, and four pickers with which a table is booked. */
final class PickersPage implements Page {
    private static final String[] MEALS = {"Breakfast", "Brunch", "Lunch", "Tea", "Dinner"};

    private static final int INNER = FULL_WIDTH - 2 * PADDING;
    private static final int HALF_INNER = HALF_WIDTH - 2 * PADDING;
    /** The space on both sides of a pill, the background of the chosen row in a column. */
    private static final int PILL_MARGIN = 4;
    private static final int COLUMN_WIDTH = (INNER + 2 * PILL_MARGIN) / 3;
    private static final int PILL_WIDTH = COLUMN_WIDTH - 2 * PILL_MARGIN;
    private static final int PILL_HEIGHT = 32;
    private static final int WHEEL_HEIGHT = 140;  // for five rows
    private static final int SHORT_WHEEL_HEIGHT = 3 * PILL_HEIGHT;  // for three rows
    private static final int NORMAL_TEXT_SIZE = 14;
    private static final int SELECTED_TEXT_SIZE = 17;
    private static final int SETTLE_MS = 1200;

    private final ComponentContainer page = page("Pickers", "Drag them, tap them, use the arrows");
    private final ComponentContainer clockCard = card(page, "CLOCK", MARGIN, TOP, HALF_WIDTH, 76);
    private final Clock clock = new Clock();
    private final TickTimer stopwatch = new TickTimer();
    private final Picker guests = new Picker();
    private final Picker meal = new Picker();
    private final DatePicker date = new DatePicker();
    private final TimePicker time = new TimePicker();
    private final Text choice = label("", WHITE, 14);
    private boolean stopwatchRuns;
    /** How long the stopwatch had run when it was last stopped. */
    private long elapsedMs;

    @Override
    public ComponentContainer build() {
        addClock(clockCard);
        addStopwatch(card(page, "STOPWATCH, TAP IT", SECOND_COLUMN, TOP, HALF_WIDTH, 76));
        addGuests(card(page, "NUMBERS, WRAPPING", MARGIN, 196, HALF_WIDTH, 184));
        addMeal(card(page, "WORDS", SECOND_COLUMN, 196, HALF_WIDTH, 184));
        addDate(card(page, "DATE", MARGIN, 392, FULL_WIDTH, 144));
        addTime(card(page, "TIME", MARGIN, 548, FULL_WIDTH, 144));

        place(page, choice, MARGIN, 704, FULL_WIDTH, BOTTOM - 704);
        choice.setBackground(rounded(RADIUS, VIOLET, PINK));
        choice.setTextAlignment(Text.ALIGN_CENTER);
        showChoice();
        return page;
    }

    @Override
    public void stop() {
        stopwatch.stop();
    }

    @Override
    public void stopEndlessMotion() {
        stop();
        clockCard.removeComponent(clock);  // it changes each second while it is shown
    }

    private void showChoice() {
        choice.setText(String.format(Locale.ROOT, "%s for %d on %d-%02d-%02d at %02d:%02d",
                MEALS[meal.getValue()], guests.getValue(), date.getYear(), date.getMonth(),
                date.getDayOfMonth(), time.getHour(), time.getMinute()));
    }

    // The clocks. ---------------------------------------------------------------------------------

    private static void addFace(ComponentContainer card, Text face, int color) {
        place(card, face, PADDING, CARD_TOP, HALF_INNER, 36);
        face.setTextSize(vp(26));
        face.setTextColor(color);
    }

    private void addClock(ComponentContainer card) {
        addFace(card, clock, INK);
        clock.set24HourModeEnabled(true);
        clock.setFormat24Hour("HH:mm:ss");
    }

    private void addStopwatch(ComponentContainer card) {
        addFace(card, stopwatch, MUTED);
        stopwatch.setText("00:00");
        card.setClickedListener(self -> startOrStop());
    }

    private void startOrStop() {
        stopwatchRuns = !stopwatchRuns;
        stopwatch.setTextColor(stopwatchRuns ? TEAL : MUTED);
        if (stopwatchRuns) {
            stopwatch.setBase(EngineHooks.getTimeOfDay() - elapsedMs);
            stopwatch.start();
        } else {
            stopwatch.stop();
            elapsedMs = EngineHooks.getTimeOfDay() - stopwatch.getBase();
        }
    }

    // The pickers. --------------------------------------------------------------------------------

    /** Makes a background for the chosen row of a wheel. */
    private static Element pill(float width, int color) {
        ShapeElement pill = rounded(10, color);
        pill.setBounds(0, 0, vp(width), vp(PILL_HEIGHT));
        return pill;
    }

    private void addWheel(ComponentContainer card, Picker wheel, int selectedColor) {
        place(card, wheel, PADDING, CARD_TOP + 4, HALF_INNER, WHEEL_HEIGHT);
        wheel.setTextSize(vp(NORMAL_TEXT_SIZE), vp(SELECTED_TEXT_SIZE));
        wheel.setTextColor(MUTED, selectedColor);
        wheel.setValueChangedListener((self, from, to) -> showChoice());
    }

    private void addGuests(ComponentContainer card) {
        guests.setRange(1, 12);
        guests.setValue(2);
        guests.setWheelModeEnabled(true);
        guests.setShaderColor(0xE0FFFFFF);
        guests.setDisplayedLinesElements(new ShapeElement(VIOLET), new ShapeElement(VIOLET));
        addWheel(card, guests, VIOLET);
    }

    private void addMeal(ComponentContainer card) {
        meal.setRange(0, MEALS.length - 1);
        meal.setDisplayedData(MEALS);
        meal.setValue(2);
        meal.setSelectedTextBackground(pill(HALF_INNER, TEAL));
        addWheel(card, meal, WHITE);
    }

    private void addDate(ComponentContainer card) {
        date.setSelectorItemNum(3);
        date.setDateOrder(DatePicker.DMY);
        date.updateDate(2028, 1, 30);
        date.setWheelModeEnabled(true);
        date.setTextSizes(vp(NORMAL_TEXT_SIZE), vp(SELECTED_TEXT_SIZE));
        date.setTextColors(MUTED, INK, PINK);
        date.setTextBackgrounds(pill(PILL_WIDTH, MIST), pill(PILL_WIDTH, BLUSH));
        date.setValueChangedListener((self, year, month, day) -> showChoice());
        place(card, date, PADDING - PILL_MARGIN, CARD_TOP + 4, 3 * COLUMN_WIDTH, SHORT_WHEEL_HEIGHT);
    }

    private void addTime(ComponentContainer card) {
        time.setSelectorItemNum(3);
        time.showSecond(false);
        time.set24Hour(false);
        time.setAmPmOrder(TimePicker.END);
        time.setTime(12, 59, 0);
        time.setWheelModeEnabled(true);
        time.setTextSizes(vp(NORMAL_TEXT_SIZE), vp(SELECTED_TEXT_SIZE));
        time.setTextColors(MUTED, INK, PINK);
        time.setTextBackgrounds(pill(PILL_WIDTH, MIST), pill(PILL_WIDTH, BLUSH));
        time.setTimeChangedListener((self, hour, minute, second) -> showChoice());
        place(card, time, PADDING - PILL_MARGIN, CARD_TOP + 4, 3 * COLUMN_WIDTH, SHORT_WHEEL_HEIGHT);
    }

    // The script. ---------------------------------------------------------------------------------

    private void expectChoice(Script script, String text) {
        script.tick(SETTLE_MS);
        script.expect("the label tells " + text, () -> choice.getText().equals(text));
    }

    @Override
    public void play(Script script) {
        script.expect("the clock tells a time", () -> clock.getText().matches("\\d\\d(:\\d\\d){2}"));
        script.tap(stopwatch);
        script.tickUntil("the stopwatch runs", () -> !stopwatch.getText().equals("00:00"));
        script.tap(stopwatch);
        script.expect("and stops", () -> !stopwatchRuns && elapsedMs >= 1000);

        script.expectPixel("a word is chosen", script.pixelIn(meal, 12, WHEEL_HEIGHT / 2f), TEAL);
        // The drag turns back by two rows: from 2 guests to 1, and on to 12. A tap near the lower end turns on by one
        // row: from lunch to tea.
        script.drag(script.pixelIn(guests, 60, 20), script.pixelIn(guests, 60, 84));
        script.tap(script.pixelIn(meal, 60, WHEEL_HEIGHT - 10));
        expectChoice(script, "Tea for 12 on 2028-01-30 at 12:59");

        Script.Spot minute = script.pixelIn(time, COLUMN_WIDTH + 14, SHORT_WHEEL_HEIGHT / 2f);
        script.expectPixel("the minute was not used last", minute, MIST);
        script.tap(minute.plus(30, PILL_HEIGHT));  // the row below 59 is 00, which also turns the hour
        expectChoice(script, "Tea for 12 on 2028-01-30 at 13:00");
        script.expectPixel("now it was", minute, BLUSH);

        // Tab leads past the stopwatch, guests and meal to the day, and the right arrow to the month.
        for (Key key : new Key[] {Key.TAB, Key.TAB, Key.TAB, Key.TAB, Key.RIGHT, Key.DOWN}) {
            script.key(key);
        }
        expectChoice(script, "Tea for 12 on 2028-02-29 at 13:00");  // February has no 30th day
        Script.Spot day = script.pixelIn(date, 14, SHORT_WHEEL_HEIGHT / 2f);
        script.expectPixel("the month was used last", day.plus(COLUMN_WIDTH, 0), BLUSH);
        script.expectPixel("the day was not", day, MIST);
    }
}
