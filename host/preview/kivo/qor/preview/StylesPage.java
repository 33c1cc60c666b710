package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.colors.RgbColor;
import kivo.qor.components.Checkbox;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.Picker;
import kivo.qor.components.ProgressBar;
import kivo.qor.components.Rating;
import kivo.qor.components.Slider;
import kivo.qor.components.Switch;
import kivo.qor.components.TabList;
import kivo.qor.components.Text;
import kivo.qor.components.TextField;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.components.element.VectorElement;
import kivo.qor.desktop.Key;
import kivo.qor.styles.Style;

/**
 * Shows a form in two looks. A look is one style, merged from `base` and an accent. It is applied to all parts of the
 * form, and each part takes the properties that it knows. Parts that neither look changes are drawn in INK.
 */
final class StylesPage implements Page {
    private static final int FOAM = 0xFFDDF4F2;
    private static final int INNER = FULL_WIDTH - 2 * PADDING;
    private static final int HALF_INNER = HALF_WIDTH - 2 * PADDING;
    private static final int ROW_HEIGHT = 36;
    private static final int BOX_SIZE = 20;
    private static final int SWITCH_WIDTH = 92;
    private static final int STAR_SIZE = 26;
    private static final int WHEEL_HEIGHT = 150;
    private static final int SETTLE_MS = 1000;
    /** The y of the progress bar's middle in its component. Above the bar is a text. */
    private static final int BAR_MIDDLE = 37;
    /** A y that the thick bar covers, but not the thin one. */
    private static final int BESIDE_THIN_BAR = BAR_MIDDLE + 4;

    private final ComponentContainer page = page("Styles", "One form, two looks: tap a tab");
    private final List<Component> form = new ArrayList<>();
    private final TabList tabs = new TabList();
    private final TextField name = new TextField();
    private final Checkbox breakfast = new Checkbox();
    private final Switch balcony = new Switch();
    private final Slider slider = new Slider();
    private final ProgressBar bar = new ProgressBar();
    private final Picker nights = new Picker();
    private final Rating rating = new Rating();
    private final Text lookName = boldLabel("", INK, 15);

    @Override
    public ComponentContainer build() {
        addTabs(card(page, "", MARGIN, TOP, FULL_WIDTH, TAB_HEIGHT));
        addGuest(card(page, "LABEL AND TEXT FIELD", MARGIN, 164, FULL_WIDTH, 116));
        addChoices(card(page, "CHECK BOX AND SWITCH", MARGIN, 292, FULL_WIDTH, 84));
        addBudget(card(page, "SLIDER AND PROGRESS BAR", MARGIN, 388, FULL_WIDTH, 164));
        addNights(card(page, "PICKER", MARGIN, 564, HALF_WIDTH, 198));
        addRating(card(page, "RATING", SECOND_COLUMN, 564, HALF_WIDTH, 93));
        place(card(page, "MERGED STYLE", SECOND_COLUMN, 669, HALF_WIDTH, 93),
                lookName, PADDING, CARD_TOP + 8, HALF_INNER, ROW_HEIGHT);
        show(lagoon());
        return page;
    }

    @Override
    public void stopEndlessMotion() {
        page.clearFocus();  // the cursor of a field with the focus blinks
    }

    // The looks. ----------------------------------------------------------------------------------

    /**
     * Returns the style that both looks begin with. It has a value for each property that only one of them changes:
     * otherwise that look's value would stay when the other look is applied.
     */
    private static Style base() {
        return new Style("base")
                .set("text_size", vp(14))
                .set("letter_spacing", 0.0)
                .set("text_color_off", RgbColor.fromArgb(MUTED))
                .set("text_state_on", "On")
                .set("text_state_off", "Off")
                .set("progress_width", vp(4))
                .set("progress_hint_text_size", vp(13))
                .set("selector_item_num", 5)
                .set("normal_text_size", vp(14))
                .set("selected_text_size", vp(17))
                .set("normal_text_color", RgbColor.fromArgb(MUTED))
                .set("rating_items", 5)
                .set("selected_tab_indicator_height", vp(2));
    }

    /** Makes an accent with these colours. `radius` rounds the chosen row of the picker and the slider's thumb. */
    private Style accent(String name, int strong, int pale, float radius) {
        ShapeElement pill = rounded(radius, pale);
        pill.setBounds(0, 0, vp(HALF_INNER), vp(30));
        return new Style(name)
                .set("text_color_on", RgbColor.fromArgb(strong))
                .set("selection_color", RgbColor.fromArgb(strong & 0x40FFFFFF))  // a quarter opaque
                .set("progress_color", RgbColor.fromArgb(strong))
                .set("progress_hint_text_color", RgbColor.fromArgb(strong))
                .set("thumb_element", Keys.thumb(24, Math.min(radius, 12), strong, strong))
                .set("selected_text_color", RgbColor.fromArgb(strong))
                .set("selected_text_background", pill)
                .set("selected_tab_indicator_color", RgbColor.fromArgb(strong));
    }

    private Style lagoon() {
        return accent("lagoon", TEAL, FOAM, 15);
    }

    private Style blossom() {
        return accent("blossom", PINK, BLUSH, 5)
                .set("text_size", vp(17))
                .set("letter_spacing", 0.04)
                .set("text_state_on", "Yes")
                .set("text_state_off", "No")
                .set("progress_width", vp(12))
                .set("selected_text_size", vp(22))
                .set("rating_items", 4)
                .set("selected_tab_indicator_height", vp(5));
    }

    /** Shows the look with this accent, whose values replace those of `base`. */
    private void show(Style accent) {
        Style look = base().merge(accent);
        form.forEach(part -> part.applyStyle(look));
        lookName.setText(look.getName());
    }

    // The form. -----------------------------------------------------------------------------------

    private void add(ComponentContainer card, Component part, float x, float y, float width,
            float height) {
        form.add(place(card, part, x, y, width, height));
    }

    private void addTabs(ComponentContainer card) {
        add(card, tabs, RADIUS, 0, FULL_WIDTH - 2 * RADIUS, TAB_HEIGHT);
        tabs.setTabText(vp(14), Text.ALIGN_CENTER, MUTED, INK);
        tabs.setIndicator(TabList.INDICATOR_BOTTOM_LINE, vp(2), INK);
        tabs.setFixedMode(true);
        tabs.addTab("Lagoon");
        tabs.addTab("Blossom");
        tabs.selectTab(0);
        tabs.setSelectionHandler((position, previous) -> show(position == 0 ? lagoon() : blossom()));
    }

    private void addGuest(ComponentContainer card) {
        add(card, boldLabel("Who is coming to stay?", INK, 14), PADDING, CARD_TOP, INNER, ROW_HEIGHT);
        name.setText("Ada");
        name.setTextColor(INK);
        name.setHint("Your name", MUTED);
        name.setCursorElement(new ShapeElement(INK));
        name.setBasement(new ShapeElement(PALE));
        add(card, name, PADDING, CARD_TOP + ROW_HEIGHT, INNER, ROW_HEIGHT);
    }

    private void addChoices(ComponentContainer card) {
        VectorElement checked = icon(BOX_SIZE, SQUARE, INK, INK);
        checked.addPath(CHECK_MARK, 0, WHITE, 2);
        breakfast.setButtonElement(new StateElement(StateElement.CHECKED, checked, icon(BOX_SIZE, SQUARE, 0, PALE)));
        breakfast.setText("With breakfast");
        breakfast.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
        breakfast.setChecked(true);
        // A check box leaves half of the width of its box free before it.
        add(card, breakfast, PADDING - BOX_SIZE / 2f, CARD_TOP + 4, INNER - SWITCH_WIDTH, ROW_HEIGHT);

        Keys.roundFocusBorder(balcony, ROW_HEIGHT / 2f);
        balcony.setTrackElement(rounded(ROW_HEIGHT / 2f, MIST));
        balcony.setButtonElement(disc(ROW_HEIGHT - 8, INK));
        balcony.setThumbPadding(vp(4), 0);
        balcony.setChecked(true);
        add(card, balcony, FULL_WIDTH - PADDING - SWITCH_WIDTH, CARD_TOP + 4, SWITCH_WIDTH, ROW_HEIGHT);
    }

    private void addBudget(ComponentContainer card) {
        // The track of a slider ends half a thumb before each end of the slider. So it is as wide as the bar below.
        add(card, slider, 0, CARD_TOP + 12, FULL_WIDTH, ROW_HEIGHT);
        add(card, bar, PADDING, 94, INNER, 56);
        slider.setProgressBackgroundElement(rounded(6, MIST));
        bar.setProgressBackgroundElement(rounded(6, MIST));
        bar.setHintTextAlignment(Text.ALIGN_LEFT | Text.ALIGN_TOP);
        slider.setValueChangedListener((self, progress, fromUser) -> {
            bar.setProgress(progress);
            bar.setHintText(progress + "% paid in advance");
        });
        slider.setProgress(60);
        slider.setFocusedEffect(false);  // no border: the thumb shows the focus
        Keys.stepWithArrows(slider, Key.LEFT, Key.RIGHT, step -> slider.setProgress(slider.getProgress() + 5 * step));
    }

    private void addNights(ComponentContainer card) {
        add(card, nights, PADDING, CARD_TOP + 6, HALF_INNER, WHEEL_HEIGHT);
        nights.setRange(2, 14);
        nights.setValue(7);
        nights.setFormatter(count -> count + " nights");
    }

    private void addRating(ComponentContainer card) {
        rating.setStarElements(icon(STAR_SIZE, STAR, INK, 0), /*half=*/null, icon(STAR_SIZE, STAR, MIST, 0));
        rating.setScore(3);
        Keys.stepWithArrows(rating, Key.LEFT, Key.RIGHT, step -> rating.setScore(rating.getScore() + step));
        add(card, rating, PADDING - 2, CARD_TOP + 13, 5 * STAR_SIZE, STAR_SIZE);
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    public void prepareForPicture(Script script) {
        script.tap(tab(script, 1));
        script.tick(SETTLE_MS);
    }

    @Override
    public void play(Script script) {
        expectLook(script, 0, "lagoon.base", TEAL, FOAM);
        script.expectPixel("the bar is thin", barPixel(script, BESIDE_THIN_BAR), WHITE);

        script.tap(tab(script, 1));
        expectLook(script, 1, "blossom.base", PINK, BLUSH);
        script.expectPixel("the accent wins: the bar is thick", barPixel(script, BESIDE_THIN_BAR), PINK);
        script.expect("and the text large", () -> name.getTextSize() == vp(17));
        Script.Spot fifthStar = script.pixelIn(rating, 4.5f * STAR_SIZE, STAR_SIZE / 2f);
        script.expectPixel("there are four stars", fifthStar, WHITE);

        script.tap(tab(script, 0));
        expectLook(script, 0, "lagoon.base", TEAL, FOAM);
        script.expectPixel("the bar is thin again", barPixel(script, BESIDE_THIN_BAR), WHITE);
        script.expectPixel("the fifth star is back", fifthStar, MIST);
        script.expect("the form keeps its values", () -> name.getText().equals("Ada")
                && breakfast.isChecked() && bar.getProgress() == 60 && nights.getValue() == 7
                && rating.getScore() == 3);
    }

    private Script.Spot tab(Script script, int position) {
        int halfTab = (FULL_WIDTH - 2 * RADIUS) / 4;  // two tabs share the width
        return script.center(tabs).plus(position == 0 ? -halfTab : halfTab, 0);
    }

    /** Returns a pixel of the progress bar at this height, near its left end, so that progress covers it. */
    private Script.Spot barPixel(Script script, int y) {
        return script.pixelIn(bar, 40, y);
    }

    /** `merged` is the name that `Style.merge` makes of the names of the accent and of `base`. */
    private void expectLook(Script script, int position, String merged, int strong, int pale) {
        script.expect("the look is " + merged, () -> lookName.getText().equals(merged));
        script.tickUntilPixel("the tab is marked",
                tab(script, position).plus(0, TAB_HEIGHT / 2f - 1), strong);
        script.expectPixel("the bar has the colour", barPixel(script, BAR_MIDDLE), strong);
        float thumbMiddle = PADDING + 0.6f * INNER;  // the track is INNER long, and the progress 60 %
        // The pixel is 9 vp above the middle of the thumb, where no track can be behind it.
        script.expectPixel("so has the thumb", script.pixelIn(slider, thumbMiddle, ROW_HEIGHT / 2f - 9), strong);
        script.expectPixel("the picker has its pill", script.pixelIn(nights, 10, WHEEL_HEIGHT / 2f), pale);
    }
}
