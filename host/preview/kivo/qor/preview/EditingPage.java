package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import kivo.qor.components.ComponentContainer;
import kivo.qor.components.Text;
import kivo.qor.components.TextField;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.desktop.Key;
import kivo.qor.preview.Script.Spot;

/** Shows text fields and a selectable paragraph. */
final class EditingPage implements Page {
    private static final int INNER = FULL_WIDTH - 2 * PADDING;
    /** The space between the paragraph and its focus border. */
    private static final int INSET = 7;
    private static final int FIELD_CARD_HEIGHT = 76;
    private static final int FIELD_HEIGHT = 36;
    private static final int SELECTION_COLOR = VIOLET & 0x40FFFFFF;
    /** The colour that the engine gives to the handles of a selection. */
    private static final int HANDLE_COLOR = 0xFF0A59F7;

    private static final String NOTE = "For the trip\nTent, pegs and the small stove\n"
            + "Two maps, one of them dry\nA torch, and batteries that fit it\n"
            + "Coffee for three mornings\nThe book that is half read\nWool socks\n"
            + "A pencil and this list\nTickets for the early ferry\nThe key for the hut\n"
            + "Plasters, just in case\nWater the basil before leaving";
    private static final String PARAGRAPH = "Letters can be taken from here, though not changed. "
            + "Press a word until it is selected, and drag the handles to take in more. Copy it "
            + "with Ctrl+C, or press it once more and carry it into one of the fields.";

    private final ComponentContainer page = page("Editing", "Type, select, copy and paste");
    private final TextField name = field("Your name");
    private final TextField password = field("At least eight letters");
    private final TextField note = field("");
    private final Text paragraph = label(PARAGRAPH, INK, 13);
    private final TextField pasteField = field("Paste what another program has copied");
    private int nextTop = TOP;

    @Override
    public ComponentContainer build() {
        addSingleLineField(wideCard("NAME", FIELD_CARD_HEIGHT), name, VIOLET);
        addSingleLineField(wideCard("PASSWORD", FIELD_CARD_HEIGHT), password, TEAL);
        password.setTextInputType(Text.INPUT_PASSWORD);
        addNote(wideCard("NOTE", 224));
        addParagraph(wideCard("SELECTABLE", 154));
        addSingleLineField(wideCard("FROM ELSEWHERE", FIELD_CARD_HEIGHT), pasteField, AMBER);
        return page;
    }

    @Override
    public void stopEndlessMotion() {
        page.clearFocus();  // the cursor of a field with the focus blinks
    }

    private ComponentContainer wideCard(String heading, int height) {
        ComponentContainer card = card(page, heading, MARGIN, nextTop, FULL_WIDTH, height);
        nextTop += height + GAP;
        return card;
    }

    private TextField field(String hint) {
        TextField field = new TextField();
        field.setTextSize(vp(16));
        field.setTextColor(INK);
        field.setHint(hint, MUTED);
        field.setCursorElement(new ShapeElement(PINK));
        field.setSelectionColor(SELECTION_COLOR);
        return field;
    }

    private static void addSingleLineField(ComponentContainer card, TextField field, int underline) {
        field.setBasement(new ShapeElement(underline));
        place(card, field, PADDING, CARD_TOP, INNER, FIELD_HEIGHT);
    }

    private void addNote(ComponentContainer card) {
        note.setMultipleLine(true);
        note.setTextSize(vp(13));
        note.setLineSpacing(vp(2.3f), 1);
        note.setTextAlignment(Text.ALIGN_LEFT | Text.ALIGN_TOP);
        note.setPadding(vp(10));
        note.setBackground(rounded(8, MIST));
        note.setText(NOTE);
        place(card, note, PADDING, CARD_TOP + 2, INNER, 182);
    }

    private void addParagraph(ComponentContainer card) {
        paragraph.setMultipleLine(true);
        paragraph.setLineSpacing(vp(2.3f), 1);
        paragraph.setTextAlignment(Text.ALIGN_LEFT | Text.ALIGN_TOP);
        paragraph.setTextSelectable(true);
        paragraph.setSelectionColor(SELECTION_COLOR);
        paragraph.setPadding(vp(INSET));
        place(card, paragraph, PADDING - INSET, CARD_TOP + 8 - INSET, INNER + 2 * INSET, 106 + 2 * INSET);
    }

    @Override
    public void play(Script script) {
        playFields(script);
        playNote(script);
        playClipboard(script);
    }

    private void playFields(Script script) {
        script.tap(name);
        Spot cursor = script.pixelIn(name, 1, 16);
        for (int color : new int[] {PINK, WHITE, PINK}) {
            script.tickUntilPixel("the cursor blinks", cursor, color);
        }
        script.type("Adaa");
        script.key(Key.BACKSPACE);
        script.expect("the name is typed", () -> name.getText().equals("Ada"));

        script.key(Key.ENTER);
        script.type("unspoken");
        script.expect("Enter leads to the next field", () -> password.getText().equals("unspoken"));
    }

    private void playNote(Script script) {
        // Scrolls to the end of the note, and puts the cursor behind its last word.
        script.drag(script.pixelIn(note, 250, 160), script.pixelIn(note, 250, 20));
        script.tap(script.pixelIn(note, 280, 164));
        script.key(Key.ENTER);
        script.type("Lock up");
        script.expect("the note has scrolled to its end, and Enter breaks its line",
                () -> note.getText().equals(NOTE + "\nLock up"));
    }

    private void playClipboard(Script script) {
        Spot word = script.pixelIn(paragraph, INSET + 20, INSET + 8);  // the first, "Letters"
        selectWord(script, word);
        script.key(Key.of('c').withCtrl());
        script.tap(script.pixelIn(name, 250, 16));
        script.type(" ");
        script.key(Key.of('v').withCtrl());
        script.expect("the word is pasted", () -> name.getText().equals("Ada Letters"));

        selectWord(script, word);
        // The knob of the handle at the end of the selection lies below the line.
        Spot handle = script.pixelIn(paragraph, INSET + 46, INSET + 27);
        script.drag(handle, handle.plus(84, 0));
        script.expect("the handle takes in more", () -> paragraph.getSelectionEnd() > "Letters can be ".length());
        // The handle at the start has a stem along the line.
        script.expectPixel("the other one stays", script.pixelIn(paragraph, INSET + 1, INSET + 8), HANDLE_COLOR);
    }

    private void selectWord(Script script, Spot word) {
        script.press(word);
        script.tick(Script.LONG_PRESS_MS);
        script.expect("a long press selects a word",
                () -> paragraph.getSelectionStart() == 0 && paragraph.getSelectionEnd() == "Letters".length());
        script.release();
    }
}
