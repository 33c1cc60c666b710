package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import kivo.qor.components.AbsButton;
import kivo.qor.components.Button;
import kivo.qor.components.Checkbox;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.ProgressBar;
import kivo.qor.components.RadioButton;
import kivo.qor.components.RadioContainer;
import kivo.qor.components.Rating;
import kivo.qor.components.RoundProgressBar;
import kivo.qor.components.Slider;
import kivo.qor.components.Switch;
import kivo.qor.components.Text;
import kivo.qor.components.ToggleButton;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.components.element.VectorElement;
import kivo.qor.desktop.Key;

/** Shows buttons of each kind, a slider that sets a bar and a ring, a spinner and a rating. */
final class ControlsPage implements Page {
    private static final int INNER = FULL_WIDTH - 2 * PADDING;
    private static final float THIRD = (INNER - 2 * GAP) / 3f;
    private static final int BUTTON_HEIGHT = 40;
    private static final int CHOICE_HEIGHT = 32;
    private static final int BOX_SIZE = 20;
    private static final int THUMB_SIZE = 32;
    private static final int SLIDER_STEP = 5;
    /** The unused values at each end of the slider's range. They lie under its buttons. */
    private static final int SLIDER_SPARE = 20;
    private static final int RING_SIZE = 84;
    private static final int STAR_SIZE = 36;

    private final ComponentContainer page = page("Controls", "Tap them, drag them");
    private final Button counter = new Button();
    private final ToggleButton toggle = new ToggleButton();
    private final Switch power = new Switch();
    private final Checkbox[] extras = {new Checkbox(), new Checkbox(), new Checkbox()};
    private final RadioContainer sizes = new RadioContainer();
    private final Slider slider = new Slider();
    private final ProgressBar bar = new ProgressBar();
    private final RoundProgressBar ring = new RoundProgressBar();
    private final RoundProgressBar spinner = new RoundProgressBar();
    private final Slider verticalSlider = new Slider();
    private final Rating rating = new Rating();
    private final Text score = label("", MUTED, 12);
    private int taps;

    @Override
    public ComponentContainer build() {
        addButtons(card(page, "BUTTON, TOGGLE AND SWITCH", MARGIN, TOP, FULL_WIDTH, 82));
        addExtras(card(page, "CHECK BOXES", MARGIN, 202, HALF_WIDTH, 132));
        addSizes(card(page, "RADIO GROUP", SECOND_COLUMN, 202, HALF_WIDTH, 132));
        addSlider(card(page, "SLIDER, BAR AND RING", MARGIN, 346, FULL_WIDTH, 176));
        addSpinner(card(page, "SPINNER", MARGIN, 534, 226, 116));
        addRating(card(page, "RATING", MARGIN, 662, 226, 100));
        addVerticalSlider(card(page, "VERTICAL", MARGIN + 226 + GAP, 534, FULL_WIDTH - 226 - GAP, 228));
        return page;
    }

    @Override
    public void stopEndlessMotion() {
        spinner.setIndeterminate(false);
    }

    // Elements. -----------------------------------------------------------------------------------

    private static ShapeElement arc(int color) {
        ShapeElement arc = new ShapeElement(0);
        arc.setShape(ShapeElement.ARC);
        arc.setStroke(vp(8), color);
        return arc;
    }

    // Buttons. ------------------------------------------------------------------------------------

    private void addButtons(ComponentContainer card) {
        counter.setText("Tap me");
        counter.setTextColor(WHITE);
        counter.setBackground(new StateElement(StateElement.PRESSED, rounded(10, INK), rounded(10, VIOLET)));
        counter.setClickedListener(self -> counter.setText("Taps: " + ++taps));

        toggle.setTexts("On", "Off");
        toggle.setTextColors(INK, MUTED);
        toggle.setBackground(rounded(10, MIST));
        toggle.setButtonElement(new StateElement(StateElement.CHECKED, rounded(2, PINK), rounded(2, PALE)));
        toggle.setPadding(0, vp(5), 0, vp(5));

        power.setTexts("On", "Off");
        power.setTextColors(WHITE, MUTED);
        power.setTrackElement(new StateElement(
                StateElement.CHECKED, rounded(BUTTON_HEIGHT / 2f, TEAL), rounded(BUTTON_HEIGHT / 2f, MIST)));
        power.setButtonElement(disc(THUMB_SIZE, WHITE));
        power.setThumbPadding(vp((BUTTON_HEIGHT - THUMB_SIZE) / 2f), 0);
        power.setChecked(true);

        Keys.roundFocusBorder(power, BUTTON_HEIGHT / 2f);

        float x = PADDING;
        for (Button button : new Button[] {counter, toggle, power}) {
            place(card, button, x, CARD_TOP + 2, THIRD, BUTTON_HEIGHT).setTextSize(vp(13));
            x += THIRD + GAP;
        }
    }

    /** Adds a check box or a radio button with this outline. The mark is visible while the button is checked. */
    private static void addChoice(DirectionalLayout column, AbsButton button, String text,
            String outline, String mark, int color) {
        VectorElement checked = icon(BOX_SIZE, outline, color, color);
        // Only a closed mark is filled.
        checked.addPath(mark, mark.endsWith("z") ? WHITE : 0, WHITE, 2);
        button.setButtonElement(new StateElement(StateElement.CHECKED, checked, icon(BOX_SIZE, outline, 0, PALE)));
        button.setText(text);
        button.setTextSize(vp(13));
        button.setTextColors(INK, MUTED);
        button.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
        column.addComponent(button, new DirectionalLayout.LayoutConfig(MATCH_PARENT, vp(CHOICE_HEIGHT)));
    }

    private static <T extends DirectionalLayout> T addColumn(ComponentContainer card, T column) {
        float spaceBeforeBox = BOX_SIZE / 2f;  // which each button leaves free
        float x = PADDING - spaceBeforeBox;  // the boxes stand below the start of the heading
        return place(card, column, x, CARD_TOP, HALF_WIDTH - 2 * x, 3 * CHOICE_HEIGHT);
    }

    private void addExtras(ComponentContainer card) {
        DirectionalLayout column = addColumn(card, new DirectionalLayout());
        String[] names = {"Oat milk", "Extra shot", "Cinnamon"};
        for (int i = 0; i < names.length; ++i) {
            addChoice(column, extras[i], names[i], SQUARE, CHECK_MARK, VIOLET);
            extras[i].setChecked(i != 1);
        }
    }

    private void addSizes(ComponentContainer card) {
        for (String name : new String[] {"Small", "Medium", "Large"}) {
            addChoice(sizes, new RadioButton(), name, CIRCLE, DOT, PINK);
        }
        addColumn(card, sizes).mark(/*index=*/1);
    }

    // Progress. -----------------------------------------------------------------------------------

    private static void styleBar(ProgressBar line, int color, float thickness) {
        line.setProgressBackgroundElement(rounded(thickness / 2, MIST));
        line.setProgressWidth(vp(thickness));
        line.setProgressColor(color);
    }

    private static Element stepButton(String sign) {
        VectorElement button = icon(24, "M0 12a12 12 0 0 1 24 0a12 12 0 0 1-24 0z", INK, 0);
        button.addPath(sign, 0, WHITE, 1.6f);
        return button;
    }

    private void addSlider(ComponentContainer card) {
        // The track ends half a thumb before each end of the slider.
        place(card, slider, PADDING - THUMB_SIZE / 2f, CARD_TOP, INNER + THUMB_SIZE, BUTTON_HEIGHT);
        styleBar(slider, VIOLET, 6);
        slider.setThumbElement(Keys.thumb(THUMB_SIZE, THUMB_SIZE / 2f, WHITE, VIOLET));
        slider.setFocusedEffect(false);
        Keys.stepWithArrows(slider, Key.LEFT, Key.RIGHT,
                step -> slider.setProgress(slider.getProgress() + step * SLIDER_STEP));
        slider.setRange(-SLIDER_SPARE, 100 + SLIDER_SPARE);
        slider.setStep(SLIDER_STEP);
        slider.setFormatter(String::valueOf);
        slider.setDecreaseButton(stepButton("M8 12h8"), /*listener=*/null);
        slider.setIncreaseButton(stepButton("M8 12h8M12 8v8"), /*listener=*/null);

        addBarAndRing(card);
        slider.setValueChangedListener((self, progress, fromUser) -> {
            // Keeps the thumb off the unused values at both ends.
            int allowed = Math.max(0, Math.min(progress, 100));
            if (allowed != progress) {
                slider.setProgress(allowed);
            }
            showProgress(allowed);
        });
        slider.setProgress(65);
    }

    private void addBarAndRing(ComponentContainer card) {
        place(card, bar, PADDING, 96, INNER - RING_SIZE - 2 * GAP, 44);
        styleBar(bar, TEAL, 10);
        bar.setDividerLines(9, vp(2), WHITE);
        bar.setHintTextAlignment(Text.ALIGN_LEFT | Text.ALIGN_TOP);

        place(card, ring, FULL_WIDTH - PADDING - RING_SIZE, 78, RING_SIZE, RING_SIZE);
        ring.setProgressBackgroundElement(arc(MIST));
        ring.setProgressElement(arc(PINK));

        for (ProgressBar follower : new ProgressBar[] {bar, ring}) {
            follower.setHintTextSize(vp(follower == ring ? 16 : 13));
            follower.setHintTextColor(INK);
        }
    }

    /** Shows the progress of the slider in the bar and the ring. */
    private void showProgress(int progress) {
        bar.setProgress(progress);
        bar.setHintText(progress + " of 100 cups");
        ring.setProgress(progress);
        ring.setHintText(progress + "%");
    }

    private void addSpinner(ComponentContainer card) {
        place(card, spinner, PADDING, CARD_TOP + 6, 68, 68);
        spinner.setIndeterminateElement(arc(VIOLET));
        spinner.setIndeterminate(true);
        place(card, boldLabel("Brewing", INK, 15), 96, 48, 120, 22);
        place(card, label("It takes a while", MUTED, 12), 96, 70, 120, 18);
    }

    private void addVerticalSlider(ComponentContainer card) {
        verticalSlider.setOrientation(ProgressBar.VERTICAL);
        place(card, verticalSlider, 25, CARD_TOP + 2, BUTTON_HEIGHT, 186);
        styleBar(verticalSlider, TEAL, 6);
        verticalSlider.setThumbElement(Keys.thumb(24, 12, TEAL, TEAL));
        verticalSlider.setFocusedEffect(false);
        Keys.stepWithArrows(verticalSlider, Key.DOWN, Key.UP,
                step -> verticalSlider.setProgress(verticalSlider.getProgress() + step * SLIDER_STEP));
        verticalSlider.setProgress(60);
    }

    private void addRating(ComponentContainer card) {
        VectorElement half = icon(STAR_SIZE, STAR, MIST, 0);
        half.addPath(HALF_STAR + "z", AMBER, 0, 0);
        rating.setStarElements(icon(STAR_SIZE, STAR, AMBER, 0), half, icon(STAR_SIZE, STAR, MIST, 0));
        rating.setGrainSize(0.5f);
        rating.setRatingChangedListener(
                (self, progress, fromUser) -> score.setText(rating.getScore() + " of 5 stars"));
        rating.setScore(3.5f);
        Keys.stepWithArrows(rating, Key.LEFT, Key.RIGHT, step -> rating.setScore(rating.getScore() + step / 2f));
        place(card, rating, PADDING - 3, CARD_TOP + 2, 5 * STAR_SIZE, STAR_SIZE);
        place(card, score, PADDING, 70, 150, 18);
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    public void play(Script script) {
        playButtons(script);
        playSlider(script);
        playRating(script);
        playVerticalSlider(script);

        Script.Spot bottomOfRing = script.pixelIn(spinner, 34, 64);
        script.tickUntilPixel("the spinner comes by", bottomOfRing, VIOLET);
        script.tickUntilPixel("and goes on", bottomOfRing, WHITE);
    }

    private void playButtons(Script script) {
        script.tap(counter);
        script.tap(counter);
        script.expect("the button counts", () -> counter.getText().equals("Taps: 2"));

        script.tap(toggle);
        script.tickUntilPixel("the indicator is lit", script.pixelIn(toggle, THIRD / 2f, 33.5f), PINK);

        script.expectPixel("the switch is on", script.pixelIn(power, 10, 20), TEAL);
        script.drag(script.pixelIn(power, THIRD - 10, 20), script.pixelIn(power, 10, 20));
        script.tickUntilPixel("the track is off", script.pixelIn(power, THIRD - 8, 20), MIST);
        script.expectPixel("the thumb is at the start", script.pixelIn(power, 10, 20), WHITE);

        // The pixels of the check boxes and radio buttons lie inside their outlines, beside the marks.
        script.tap(extras[0]);
        script.tap(extras[1]);
        script.tickUntilPixel("the second box is checked", script.pixelIn(extras[1], 16, 11), VIOLET);
        script.expectPixel("the first no longer", script.pixelIn(extras[0], 16, 11), WHITE);

        script.expectPixel("the second size is chosen", script.pixelIn(sizes, 20, CHOICE_HEIGHT + 10), PINK);
        script.tap(script.pixelIn(sizes, 60, 2.5f * CHOICE_HEIGHT));
        script.tickUntilPixel("the third is chosen", script.pixelIn(sizes, 20, 2 * CHOICE_HEIGHT + 10), PINK);
        script.expectPixel("the second is free", script.pixelIn(sizes, 20, CHOICE_HEIGHT + 10), WHITE);
    }

    private void playSlider(Script script) {
        script.expectPixel("the bar is past its half", script.pixelIn(bar, 108, 30), TEAL);
        script.expectPixel("so is the ring", script.pixelIn(ring, RING_SIZE / 2f, RING_SIZE - 4), PINK);
        // Drags the thumb from 65 to near 30.
        script.drag(script.pixelIn(slider, 201, 20), script.pixelIn(slider, 124, 20));
        script.expect("the slider snaps", () -> slider.getProgress() == 30);
        script.tickUntilPixel("the bar follows", script.pixelIn(bar, 108, 30), MIST);
        script.expectPixel("and the ring", script.pixelIn(ring, RING_SIZE / 2f, RING_SIZE - 4), MIST);

        script.tap(script.pixelIn(slider, INNER + THUMB_SIZE - 28, 20));
        script.expect("a button steps up", () -> bar.getProgress() == 35);
        script.tap(script.pixelIn(slider, 28, 20));
        script.expect("the other steps down", () -> ring.getProgress() == 30);
    }

    private void playRating(Script script) {
        // The rating shows 3.5 stars.
        float middleOfFourthStar = 3.5f * STAR_SIZE;
        script.expectPixel("the fourth star is half filled", script.pixelIn(rating, middleOfFourthStar - 4, 19), AMBER);
        script.expectPixel("and half empty", script.pixelIn(rating, middleOfFourthStar + 4, 19), MIST);
        script.tap(script.pixelIn(rating, STAR_SIZE + 12, 18));  // the left half of the second star
        script.expect("a half star is taken", () -> score.getText().equals("1.5 of 5 stars"));
        script.tickUntilPixel("the third star is empty", script.pixelIn(rating, 2.5f * STAR_SIZE, 19), MIST);
    }

    private void playVerticalSlider(Script script) {
        // The slider has the progress 60, at which its thumb covers y = 80.
        script.expectPixel("the slider is empty at its top", script.pixelIn(verticalSlider, 20, 45), MIST);
        script.drag(script.pixelIn(verticalSlider, 20, 80), script.pixelIn(verticalSlider, 20, 1));
        script.tickUntilPixel("it has filled upwards", script.pixelIn(verticalSlider, 20, 45), TEAL);
    }
}
