package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.Text;
import kivo.qor.components.element.VectorElement;
import kivo.qor.preview.Script.Spot;

/** Shows how a Text breaks, shortens, moves and sizes its words, and what can stand around them. */
final class LabelsPage implements Page {
    private static final int INNER = FULL_WIDTH - 2 * PADDING;
    private static final int LINE_HEIGHT = 22;
    private static final int CAPTION_WIDTH = 62;

    private static final String LONG_LINE =
            "The quick brown fox jumps over the lazy dog and runs off into the woods";
    private static final String[] GREETINGS = {
        "Click me", "Thank you. Once more?", "A label is as wide as what it has to say"
    };

    private final ComponentContainer page = page("Labels", "Text that fits its place");
    private final Text marquee = label(LONG_LINE, VIOLET, 12);
    private final Text[] resizedTexts = new Text[3];
    private final Text textWithIcons = boldLabel("Centre", INK, 13);
    private final Text rightToLeft = label("שלום עולם!", INK, 12);
    private final Text hinted = label("", INK, 12);
    private final Text greeting = label(GREETINGS[0], WHITE, 12);
    private int clicks;
    private int nextTop = TOP;

    @Override
    public ComponentContainer build() {
        addHeading(reserveRow(64));
        addParagraph(wideCard("JUSTIFIED", 108));
        addLongLines(wideCard("TOO LONG", 126));
        addSizes(wideCard("AUTOMATIC SIZE", 104));
        int top = reserveRow(126);
        addIcons(card(page, "ELEMENTS", MARGIN, top, HALF_WIDTH, 126));
        addKinds(card(page, "KINDS", SECOND_COLUMN, top, HALF_WIDTH, 126));
        addGreeting(wideCard("GROWING", BOTTOM - nextTop));
        return page;
    }

    @Override
    public void stop() {
        marquee.stopAutoScroll();
    }

    /** Reserves a new row of this height, and returns its top. */
    private int reserveRow(int height) {
        int top = nextTop;
        nextTop += height + GAP;
        return top;
    }

    private ComponentContainer wideCard(String heading, int height) {
        return card(page, heading, MARGIN, reserveRow(height), FULL_WIDTH, height);
    }

    private void addHeading(int top) {
        Text heading = place(page, boldLabel("Words with depth", WHITE, 26), MARGIN, top, FULL_WIDTH, 64);
        heading.setBackground(rounded(RADIUS, VIOLET, PINK));
        heading.setTextAlignment(Text.ALIGN_CENTER);
        heading.setTextShadow(0, vp(2), vp(2), 0xA0231A4D);
        raise(heading, 4);
    }

    private static void addParagraph(ComponentContainer card) {
        Text paragraph = label("A paragraph breaks into as many lines as it needs. When it is "
                + "justified, the spaces of each line widen until both of its edges stand "
                + "straight. Only the last line keeps the width that it has by nature.", INK, 11.5f);
        paragraph.setMultipleLine(true);
        paragraph.setJustified(true);
        paragraph.setLineSpacing(vp(1.5f), 1);
        place(card, paragraph, PADDING, CARD_TOP, INNER, 69);
    }

    /** Adds a caption, and the text beside it. */
    private static Text addLine(
            ComponentContainer card, int cardWidth, int line, String caption, Text text) {
        int top = CARD_TOP + line * LINE_HEIGHT;
        place(card, label(caption, MUTED, 10), PADDING, top, CAPTION_WIDTH, LINE_HEIGHT);
        return place(card, text, PADDING + CAPTION_WIDTH, top, cardWidth - 2 * PADDING - CAPTION_WIDTH,
                LINE_HEIGHT);
    }

    private void addLongLines(ComponentContainer card) {
        String[] captions = {"start", "middle", "end"};
        int[] modes = {Text.ELLIPSIS_AT_START, Text.ELLIPSIS_IN_MIDDLE, Text.ELLIPSIS_AT_END};
        for (int i = 0; i < modes.length; ++i) {
            addLine(card, FULL_WIDTH, i, captions[i], label(LONG_LINE, INK, 12)).setEllipsize(modes[i]);
        }
        addLine(card, FULL_WIDTH, modes.length, "marquee", marquee).setEllipsize(Text.MARQUEE);
        marquee.startAutoScroll(Text.FOREVER, /*fadeWidth=*/vp(14));
    }

    private void addSizes(ComponentContainer card) {
        int[] widths = {148, 88, 52};
        int left = PADDING;
        for (int i = 0; i < resizedTexts.length; ++i) {
            resizedTexts[i] = label("One size never fits all", INK, 12);
            resizedTexts[i].setBackground(rounded(8, MIST));
            resizedTexts[i].setPadding(vp(6));
            resizedTexts[i].setMultipleLine(true);
            resizedTexts[i].setTextAlignment(Text.ALIGN_CENTER);
            resizedTexts[i].setAutoFontSize(true);
            place(card, resizedTexts[i], left, CARD_TOP + 2, widths[i], 62);
            left += widths[i] + 8;
        }
    }

    private void addIcons(ComponentContainer card) {
        textWithIcons.setTextAlignment(Text.ALIGN_CENTER);
        textWithIcons.setAroundElements(arrow(TEAL, "M11 7L6 12L11 17M6 12H18"),
                arrow(VIOLET, "M7 11L12 6L17 11M12 6V18"), arrow(PINK, "M13 7L18 12L13 17M6 12H18"),
                arrow(AMBER, "M7 13L12 18L17 13M12 6V18"));
        textWithIcons.setAroundElementsPadding(vp(4));
        place(card, textWithIcons, (HALF_WIDTH - 120) / 2f, CARD_TOP + 2, 120, 84);
    }

    private static VectorElement arrow(int color, String path) {
        VectorElement arrow = new VectorElement(24, 24, vp(24), vp(24));
        arrow.addPath("M12 0A12 12 0 1 1 12 24A12 12 0 1 1 12 0Z", color, 0, 0);
        arrow.addPath(path, 0, WHITE, 2);
        return arrow;
    }

    private void addKinds(ComponentContainer card) {
        addLine(card, HALF_WIDTH, 0, "Hebrew", rightToLeft);
        addLine(card, HALF_WIDTH, 1, "hint", hinted).setHint("Your name", TEAL);
        addLine(card, HALF_WIDTH, 2, "password", label("unspoken", INK, 12))
                .setTextInputType(Text.INPUT_PASSWORD);

        Text disabled = new Text();  // the default colours include one for disabled texts
        disabled.setText("Not now");
        disabled.setTextSize(vp(12));
        addLine(card, HALF_WIDTH, 3, "disabled", disabled).setEnabled(false);
    }

    private void addGreeting(ComponentContainer card) {
        place(card, greeting, PADDING, CARD_TOP, 0, 0);
        greeting.setSize(Component.MATCH_CONTENT, vp(26));  // place takes only fixed sizes
        greeting.setPadding(vp(14), 0, vp(14), 0);
        greeting.setBackground(rounded(13, VIOLET));
        greeting.setClickedListener(self -> greeting.setText(GREETINGS[++clicks % GREETINGS.length]));
    }

    @Override
    public void play(Script script) {
        script.expect("a smaller box gets smaller letters",
                () -> resizedTexts[0].getTextSize() > resizedTexts[1].getTextSize()
                        && resizedTexts[1].getTextSize() > resizedTexts[2].getTextSize());
        // Each icon is a circle with a white arrow. These pixels lie in the circles, beside the arrows.
        script.expectPixel("an icon stands on the left", script.pixelIn(textWithIcons, 12, 33), TEAL);
        script.expectPixel("one on the right", script.pixelIn(textWithIcons, 108, 33), PINK);
        script.expectPixel("one above", script.pixelIn(textWithIcons, 51, 12), VIOLET);
        script.expectPixel("one below", script.pixelIn(textWithIcons, 51, 72), AMBER);
        script.expectPixel("Hebrew begins on the right", script.pixelIn(rightToLeft, 2, 11), WHITE);

        Spot spot = script.pixelIn(marquee, 100, 11);
        for (int color : new int[] {VIOLET, WHITE, VIOLET}) {
            script.tickUntilPixel("letters pass by", spot, color);
        }

        Spot besideText = script.pixelIn(greeting, 140, 3);
        script.expectPixel("the label is short", besideText, WHITE);
        script.tap(greeting);
        script.tickUntilPixel("it grows with its text", besideText, VIOLET);
        // The third greeting is long too. The first one follows it.
        script.tap(greeting);
        script.tick(500);
        script.tap(greeting);
        script.tickUntilPixel("and shrinks with it", besideText, WHITE);
    }
}
