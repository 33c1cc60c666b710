package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.Text;
import kivo.qor.components.element.VectorElement;
import kivo.qor.preview.Script.Spot;

/** Labels: how they set, shorten, move and size their text, and what may stand around it. */
final class LabelsPage implements Page {
    private static final int INNER = FULL - 2 * PADDING;
    private static final int LINE = 22;
    private static final int CAPTION = 62;

    private static final String LONG_LINE =
            "The quick brown fox jumps over the lazy dog and runs off into the woods";
    private static final String[] GREETINGS = {
        "Click me", "Thank you. Once more?", "A label is as wide as what it has to say"
    };

    private final ComponentContainer page = page("Labels", "Text that fits its place");
    private final Text marquee = label(LONG_LINE, VIOLET, 12);
    private final Text[] sized = new Text[3];
    private final Text framed = boldLabel("Centre", INK, 13);
    private final Text rightToLeft = label("שלום עולם!", INK, 12);
    private final Text hinted = label("", INK, 12);
    private final Text greeting = label(GREETINGS[0], WHITE, 12);
    private int clicks;
    private int nextRow = TOP;

    @Override
    public ComponentContainer build() {
        addHeading(row(64));
        addParagraph(wideCard("JUSTIFIED", 108));
        addLongLines(wideCard("TOO LONG", 126));
        addSizes(wideCard("AUTOMATIC SIZE", 104));
        int halves = row(126);
        addIcons(card(page, "ELEMENTS", MARGIN, halves, HALF, 126));
        addKinds(card(page, "KINDS", SECOND_COLUMN, halves, HALF, 126));
        addGreeting(wideCard("GROWING", BOTTOM - nextRow));
        return page;
    }

    @Override
    public void stop() {
        marquee.stopAutoScroll();
    }

    /** The top of a new row of that height. */
    private int row(int height) {
        int top = nextRow;
        nextRow += height + GAP;
        return top;
    }

    private ComponentContainer wideCard(String heading, int height) {
        return card(page, heading, MARGIN, row(height), FULL, height);
    }

    private void addHeading(int top) {
        Text heading = place(page, boldLabel("Words with depth", WHITE, 26), MARGIN, top, FULL, 64);
        heading.setBackground(gradient(RADIUS, VIOLET, PINK));
        heading.setTextAlignment(Text.ALIGN_CENTER);
        heading.setTextShadow(0, dp(2), dp(2), 0xA0231A4D);
        raise(heading, 4);
    }

    private static void addParagraph(ComponentContainer card) {
        Text paragraph = label("A paragraph breaks into as many lines as it needs. When it is "
                + "justified, the spaces of each line widen until both of its edges stand "
                + "straight. Only the last line keeps the width that it has by nature.", INK, 11.5f);
        paragraph.setMultipleLine(true);
        paragraph.setJustified(true);
        paragraph.setLineSpacing(dp(1.5f), 1);
        place(card, paragraph, PADDING, CARD_TOP, INNER, 69);
    }

    /** A caption, and the text beside it. */
    private static Text addLine(
            ComponentContainer card, int width, int line, String caption, Text text) {
        int top = CARD_TOP + line * LINE;
        place(card, label(caption, MUTED, 10), PADDING, top, CAPTION, LINE);
        return place(card, text, PADDING + CAPTION, top, width - 2 * PADDING - CAPTION, LINE);
    }

    private void addLongLines(ComponentContainer card) {
        String[] captions = {"start", "middle", "end"};
        int[] modes = {Text.ELLIPSIS_AT_START, Text.ELLIPSIS_IN_MIDDLE, Text.ELLIPSIS_AT_END};
        for (int i = 0; i < modes.length; ++i) {
            addLine(card, FULL, i, captions[i], label(LONG_LINE, INK, 12)).setEllipsize(modes[i]);
        }
        addLine(card, FULL, modes.length, "marquee", marquee).setEllipsize(Text.MARQUEE);
        marquee.startAutoScroll(Text.FOREVER, dp(14));
    }

    private void addSizes(ComponentContainer card) {
        int[] widths = {148, 88, 52};
        int left = PADDING;
        for (int i = 0; i < sized.length; ++i) {
            sized[i] = label("One size never fits all", INK, 12);
            sized[i].setBackground(gradient(8, MIST));
            sized[i].setPadding(dp(6));
            sized[i].setMultipleLine(true);
            sized[i].setTextAlignment(Text.ALIGN_CENTER);
            sized[i].setAutoFontSize(true);
            place(card, sized[i], left, CARD_TOP + 2, widths[i], 62);
            left += widths[i] + 8;
        }
    }

    private void addIcons(ComponentContainer card) {
        framed.setTextAlignment(Text.ALIGN_CENTER);
        framed.setAroundElements(arrow(TEAL, "M11 7L6 12L11 17M6 12H18"),
                arrow(VIOLET, "M7 11L12 6L17 11M12 6V18"), arrow(PINK, "M13 7L18 12L13 17M6 12H18"),
                arrow(AMBER, "M7 13L12 18L17 13M12 6V18"));
        framed.setAroundElementsPadding(dp(4));
        place(card, framed, (HALF - 120) / 2f, CARD_TOP + 2, 120, 84);
    }

    private static VectorElement arrow(int color, String path) {
        VectorElement arrow = new VectorElement(24, 24, dp(24), dp(24));
        arrow.addPath("M12 0A12 12 0 1 1 12 24A12 12 0 1 1 12 0Z", color, 0, 0);
        arrow.addPath(path, 0, WHITE, 2);
        return arrow;
    }

    private void addKinds(ComponentContainer card) {
        addLine(card, HALF, 0, "Hebrew", rightToLeft);
        addLine(card, HALF, 1, "hint", hinted).setHint("Your name", TEAL);
        addLine(card, HALF, 2, "password", label("unspoken", INK, 12))
                .setTextInputType(Text.INPUT_PASSWORD);

        Text disabled = new Text();  // the default colours have one for this state
        disabled.setText("Not now");
        disabled.setTextSize(dp(12));
        addLine(card, HALF, 3, "disabled", disabled).setEnabled(false);
    }

    private void addGreeting(ComponentContainer card) {
        place(card, greeting, PADDING, CARD_TOP, 0, 0);
        greeting.setSize(Component.MATCH_CONTENT, dp(26));
        greeting.setPadding(dp(14), 0, dp(14), 0);
        greeting.setBackground(gradient(13, VIOLET));
        greeting.setClickedListener(self -> greeting.setText(GREETINGS[++clicks % GREETINGS.length]));
    }

    @Override
    public void play(Script script) {
        script.expect("a smaller box gets smaller letters",
                () -> sized[0].getTextSize() > sized[1].getTextSize()
                        && sized[1].getTextSize() > sized[2].getTextSize());
        script.expectPixel("an icon stands on the left", script.in(framed, 12, 33), TEAL);
        script.expectPixel("one on the right", script.in(framed, 108, 33), PINK);
        script.expectPixel("one above", script.in(framed, 51, 12), VIOLET);
        script.expectPixel("one below", script.in(framed, 51, 72), AMBER);
        script.expectPixel("Hebrew begins on the right", script.in(rightToLeft, 2, 11), WHITE);

        Spot passed = script.in(marquee, 100, 11);
        for (int color : new int[] {VIOLET, WHITE, VIOLET}) {
            script.tickUntilPixel("letters pass by", passed, color);
        }

        Spot beyond = script.in(greeting, 140, 3);
        script.expectPixel("the label is short", beyond, WHITE);
        script.tap(greeting);
        script.tickUntilPixel("it grows with its text", beyond, VIOLET);
        script.tap(greeting);
        script.tick(500);
        script.tap(greeting);
        script.tickUntilPixel("and shrinks with it", beyond, WHITE);
    }
}
