package kivo.qor.search;

import java.util.LinkedHashMap;
import java.util.Map;
import java.util.function.Consumer;
import kivo.qor.components.AbsButton;
import kivo.qor.components.Button;
import kivo.qor.components.Checkbox;
import kivo.qor.components.Component;
import kivo.qor.components.DatePicker;
import kivo.qor.components.Picker;
import kivo.qor.components.Rating;
import kivo.qor.components.SearchBar;
import kivo.qor.components.Slider;
import kivo.qor.components.Switch;
import kivo.qor.components.TabList;
import kivo.qor.components.Text;
import kivo.qor.components.TextField;
import kivo.qor.components.element.ShapeElement;

/** A control that shows the value of an item, and stores in the item what the user changes. */
final class Control {
    static final int TEXT_SIZE = 40;

    private static final int DARK = 0xFF404060;
    private static final int BRIGHT = 0xFFE08040;
    private static final int TAB_COUNT = 9;

    final Component component;
    /** Calls that change nothing when they are made again, by their names. */
    final Map<String, Runnable> repeatableCalls = new LinkedHashMap<>();

    private final Stage stage;
    private Consumer<Item> showValue = shown -> {};
    /** The item that the control shows; null until the first `show`. */
    private Item item;
    /** Set while `show` changes the control, which calls its listeners too. */
    private boolean isShowing;

    Control(Stage stage, Part.Kind kind) {
        this.stage = stage;
        component = make(kind);
    }

    /** Shows the item. From now on, `name` is the component's name in snapshots. */
    void show(Item shown, String name) {
        item = shown;
        stage.name(component, name);
        isShowing = true;
        showValue.accept(shown);
        isShowing = false;
    }

    private Component make(Part.Kind kind) {
        return switch (kind) {
            case BOX -> box();
            case LABEL -> clickable(new Text());
            case PLAIN -> plain();
            case BUTTON -> clickable(new Button());
            case CHECK -> checkable(style(new Checkbox()));
            case SWITCH -> checkable(new Switch());
            case FIELD -> field(new TextField(), /*isMultiline=*/false);
            case NOTE -> field(new TextField(), /*isMultiline=*/true);
            case PROSE -> prose();
            case SEARCH -> search();
            case SLIDER -> slider();
            case RATING -> rating();
            case PICKER -> picker();
            case DATE -> date();
            case TABS -> tabs();
            default -> throw new IllegalArgumentException(kind + " is no control");
        };
    }

    /** Calls the setter, and adds it to the repeatable calls. */
    private void set(String name, Runnable setter) {
        setter.run();
        repeatableCalls.put(name, setter);
    }

    /** Called by all listeners. If the user has caused the call, stores the new value and records the report. */
    private void report(String what, Runnable storeValue) {
        if (!isShowing && item != null) {
            storeValue.run();
            stage.recordReport(component, what);
        }
    }

    private <T extends Text> T style(T text) {
        set("setTextSize", () -> text.setTextSize(TEXT_SIZE));
        set("setTextColor", () -> text.setTextColor(DARK));
        return text;
    }

    private Component box() {
        Component box = new Component();
        box.setFocusable(true);
        box.setClickedListener(self -> report("clicked", () -> {}));
        showValue = shown -> box.setBackground(new ShapeElement(Row.colorOf(shown)));
        return box;
    }

    private Component plain() {
        Text text = style(new Text());
        showValue = shown -> text.setText("Item " + shown.id);
        return text;
    }

    private Component clickable(Text text) {
        style(text).setClickedListener(self -> report("clicked", () -> {}));
        showValue = shown -> text.setText("Item " + shown.id);
        set("setMultipleLine", () -> text.setMultipleLine(false));
        return text;
    }

    private Component checkable(AbsButton button) {
        button.setCheckedStateChangedListener((self, on) -> report("checked " + on, () -> item.checked = on));
        showValue = shown -> button.setChecked(shown.checked);
        repeatableCalls.put("setChecked", () -> button.setChecked(button.isChecked()));
        return button;
    }

    private Component field(TextField field, boolean isMultiline) {
        style(field).addTextObserver((text, start, before, count) ->
                report("reads " + text, () -> item.text = text));
        set("setMultipleLine", () -> field.setMultipleLine(isMultiline));
        set("setHint", () -> field.setHint("Hint", DARK));
        // A multiline field gets more lines than fit, so that it scrolls.
        showValue = shown -> field.setText(isMultiline ? (shown.text + "\n").repeat(14) : shown.text);
        return field;
    }

    private Component prose() {
        Text prose = style(new Text());
        set("setMultipleLine", () -> prose.setMultipleLine(true));
        set("setTextSelectable", () -> prose.setTextSelectable(true));
        showValue = shown -> prose.setText(("Over the hills and far away, " + shown.id + ". ").repeat(20));
        return prose;
    }

    private Component search() {
        SearchBar bar = new SearchBar(TEXT_SIZE);
        bar.field.addTextObserver((text, start, before, count) ->
                report("asks " + text, () -> item.text = text));
        set("setQueryHint", () -> bar.setQueryHint("Search"));
        showValue = shown -> bar.setQuery(shown.text, /*submit=*/false);
        return bar;
    }

    private Component slider() {
        Slider slider = new Slider();
        set("setProgressWidth", () -> slider.setProgressWidth(20));
        set("setProgressColor", () -> slider.setProgressColor(BRIGHT));
        set("setRange", () -> slider.setRange(0, 100));
        slider.setValueChangedListener((self, value, byUser) ->
                report("is at " + value, () -> item.value = value));
        showValue = shown -> slider.setProgress(shown.value);
        repeatableCalls.put("setProgress", () -> slider.setProgress(slider.getProgress()));
        return slider;
    }

    private Component rating() {
        Rating rating = new Rating();
        rating.setStarElements(/*filled=*/star(BRIGHT), /*half=*/star(BRIGHT), /*unfilled=*/star(DARK));
        rating.setRatingChangedListener((self, score, byUser) ->
                report("is at " + score, () -> item.value = score));
        showValue = shown -> rating.setScore(shown.value % 5);
        repeatableCalls.put("setScore", () -> rating.setScore(rating.getScore()));
        return rating;
    }

    private static ShapeElement star(int color) {
        ShapeElement star = new ShapeElement(color);
        star.setBounds(0, 0, 80, 80);
        return star;
    }

    private Component picker() {
        Picker picker = new Picker();
        set("setRange", () -> picker.setRange(0, 40));
        set("setTextSize", () -> picker.setTextSize(TEXT_SIZE, TEXT_SIZE));
        picker.setValueChangedListener((self, old, value) ->
                report("is at " + value, () -> item.value = value));
        showValue = shown -> picker.setValue(shown.value);
        repeatableCalls.put("setValue", () -> picker.setValue(picker.getValue()));
        return picker;
    }

    private Component date() {
        DatePicker date = new DatePicker();
        set("setTextSizes", () -> date.setTextSizes(TEXT_SIZE, TEXT_SIZE));
        set("setDateOrder", () -> date.setDateOrder(DatePicker.DMY));
        // An item stores no date.
        date.setValueChangedListener((self, year, month, day) ->
                report("is at " + year + "-" + month + "-" + day, () -> {}));
        showValue = shown -> date.updateDate(2020, 1 + shown.value % 12, 15);
        repeatableCalls.put("updateDate", () ->
                date.updateDate(date.getYear(), date.getMonth(), date.getDayOfMonth()));
        return date;
    }

    private Component tabs() {
        TabList tabs = new TabList();
        set("setTabText", () -> tabs.setTabText(TEXT_SIZE, Text.ALIGN_CENTER, DARK, BRIGHT));
        set("setFixedMode", () -> tabs.setFixedMode(false));
        for (int i = 0; i < TAB_COUNT; ++i) {
            tabs.addTab("Tab number " + i);
        }
        tabs.setSelectionHandler((position, previous) ->
                report("shows " + position, () -> item.value = position));
        showValue = shown -> tabs.selectTab(shown.value % TAB_COUNT);
        return tabs;
    }
}
