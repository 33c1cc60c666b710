package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DragInfo;
import kivo.qor.components.Text;
import kivo.qor.components.element.Element;
import kivo.qor.render.Paint;
import kivo.qor.text.DateFormat;
import kivo.qor.text.Font;
import kivo.qor.text.LinkRecognizer;
import kivo.qor.text.RichText;
import kivo.qor.text.TextLayout;
import kivo.qor.text.richstyles.*;

/** Texts that the page lays out by itself, and draws in draw tasks. */
final class TypographyPage implements Page {
    private static final int WIDE = FULL_WIDTH - 2 * PADDING;
    private static final int NARROW = HALF_WIDTH - 2 * PADDING;
    private static final int TEXT_SIZE = 12;
    private static final int LINE_HEIGHT = 18;
    private static final long A_DAY_IN_JUNE = 1_750_507_200_000L;  // 21 June 2025, in ms since 1970

    private static final String PROSE = "Typography arranges letters so that reading becomes "
            + "effortless. A considerate composition distributes the remaining whitespace evenly, "
            + "and hyphenates extraordinarily uncooperative words. Tap anywhere to place the cursor.";
    private static final String HEBREW = "הטקסט הזה נכתב מימין לשמאל, וגם מספרים כמו 2025 "
            + "ומילים כמו Java מוצאים בו את מקומם.";
    private static final String LINKS =
            "Visit example.org, mail ann@example.org or call 555-010-4477 to hear more.";

    private final ComponentContainer page = page("Typography", "Paragraphs, rich text and fonts");
    private final Component cursor = showing(rounded(1, PINK));
    private float nextTop = TOP;
    private Component prose;
    private Component rich;
    private Component links;

    @Override
    public ComponentContainer build() {
        addProse(nextCard("JUSTIFIED AND HYPHENATED", 121));
        addHebrew(nextCard("RIGHT TO LEFT", 72));
        rich = show(nextCard("RICH TEXT", 113), CARD_TOP,
                new TextLayout(richText(), letters(INK), vp(WIDE)));
        addEllipses(nextCard("ELLIPSES", 91));
        addFonts(nextCard("FONTS", 91));
        float height = BOTTOM - nextTop;
        show(card(page, "DATE", MARGIN, nextTop, HALF_WIDTH, height), CARD_TOP,
                new TextLayout(date(), letters(MUTED), vp(NARROW)));
        links = show(card(page, "LINKS", SECOND_COLUMN, nextTop, HALF_WIDTH, height), CARD_TOP,
                new TextLayout(linked(LINKS), letters(INK), vp(NARROW)));
        return page;
    }

    private void addProse(ComponentContainer card) {
        Paint paint = letters(INK);
        paint.setFont(Font.getSerif());
        paint.setLocales("en-US");
        TextLayout layout = new TextLayout(PROSE, paint, vp(WIDE));
        layout.setStrategies(TextLayout.BREAK_HIGH_QUALITY, TextLayout.HYPHENATION_FULL,
                TextLayout.JUSTIFY_INTER_WORD);
        prose = show(card, CARD_TOP, layout);
        place(card, cursor, PADDING - 1, CARD_TOP, 2, 15).setAlpha(0);  // invisible until the first tap
        // A clicked listener would not get the position of the finger.
        prose.setDraggedListener(Component.DRAG_BOTH_WAYS, new Component.DraggedListener() {
            @Override
            public void onDragDown(Component self, DragInfo info) {
                float[] finger = info.downPoint().position;
                float[] place = layout.getCursorCoordinates(layout.getOffsetAt(finger[0], finger[1]));
                cursor.setTranslation(place[0], place[1]);
                cursor.setAlpha(1);
            }
        });
    }

    private static void addHebrew(ComponentContainer card) {
        RichText text = new RichText("");
        add(text, HEBREW, new AlignmentRichStyle(Text.ALIGN_RIGHT));
        show(card, CARD_TOP, new TextLayout(text, letters(INK), vp(WIDE)));
    }

    private static RichText richText() {
        Element swatch = rounded(3, TEAL);
        swatch.setBounds(0, 0, vp(12), vp(12));
        RichText text = new RichText("");
        // The image replaces the star.
        add(text, "*", new ImageRichStyle(swatch, ImageRichStyle.ALIGN_CENTER));
        add(text, " An image, ");
        add(text, "colours", new ForegroundColorRichStyle(PINK));
        add(text, ", ");
        add(text, "large", new FontSizeRichStyle(1.5f), new ForegroundColorRichStyle(VIOLET));
        add(text, " and ");
        add(text, "small", new FontSizeRichStyle(0.75f));
        add(text, " sizes,\nH");
        add(text, "2", new SubscriptRichStyle());
        add(text, "O and mc");
        add(text, "2", new SuperscriptRichStyle());
        add(text, ", an ");
        add(text, "underline", new UnderlineRichStyle(TEAL));
        add(text, " and a ");
        add(text, "marker", new BackgroundColorRichStyle(AMBER));
        add(text, ".\n");
        add(text, "This paragraph has a deep indent for its first line, and half of that for the next.",
                new IndentRichStyle(vp(32), vp(16)), new ForegroundColorRichStyle(MUTED));
        return text;
    }

    private static void addEllipses(ComponentContainer card) {
        float y = CARD_TOP;
        for (int mode : new int[] {Text.ELLIPSIS_AT_START, Text.ELLIPSIS_IN_MIDDLE, Text.ELLIPSIS_AT_END}) {
            Paint paint = letters(INK);
            paint.setMultipleLine(false);
            paint.setTruncationMode(mode);
            show(card, y, new TextLayout(
                    "A line that is too long gives way at its start, in its middle or at its end",
                    paint, vp(WIDE)));
            y += LINE_HEIGHT;
        }
    }

    private static void addFonts(ComponentContainer card) {
        Font[] fonts = {Font.getSansSerif(), Font.getSerif(), Font.getMonospace()};
        String[] names = {"Sans", "Serif", "Mono"};
        for (int row = 0; row < fonts.length; ++row) {
            Font font = fonts[row];
            RichText text = new RichText("");
            add(text, names[row] + "\t", new FontRichStyle(font),
                    new ForegroundColorRichStyle(MUTED));
            add(text, "Regular\t", new FontRichStyle(font));
            add(text, "Italic\t", new FontRichStyle(font.withStyle(Font.REGULAR, /*italic=*/true)));
            add(text, "Bold", new FontRichStyle(font.withStyle(Font.BOLD, /*italic=*/false)));
            // Tab stops count for the whole paragraph, even if only its first character has them.
            text.setRichStyle(new TabStopsRichStyle(vp(WIDE / 4f)), 0, 1);
            show(card, CARD_TOP + row * LINE_HEIGHT, new TextLayout(text, letters(INK), vp(WIDE)));
        }
    }

    /** Formats a pattern with styles. The date has the styles of the pattern. */
    private static RichText date() {
        RichText text = new RichText("");
        add(text, "EEEE\n");
        add(text, "d MMMM", new FontSizeRichStyle(2.2f), new FontRichStyle(Font.getDefaultBold()),
                new ForegroundColorRichStyle(VIOLET));
        add(text, "\ny, 'week' w");
        DateFormat.format(A_DAY_IN_JUNE, text, "en-GB");  // replaces the pattern in the text
        return text;
    }

    private static RichText linked(String plain) {
        RichText text = new RichText(plain);
        int kinds = LinkRecognizer.WEB_URL | LinkRecognizer.EMAIL_ADDRESS | LinkRecognizer.PHONE_NUMBER;
        for (LinkRecognizer.Link link : LinkRecognizer.recognizeLinks(plain, kinds)) {
            UrlRichStyle style = new UrlRichStyle(link.target());
            style.setColor(VIOLET);
            text.setRichStyle(style, link.start(), link.end());
        }
        return text;
    }

    private static void add(RichText text, String words, RichStyle... styles) {
        RichText piece = new RichText(words);
        for (RichStyle style : styles) {
            piece.setRichStyle(style, 0, words.length());
        }
        text.append(piece);
    }

    private static Paint letters(int color) {
        Paint paint = new Paint();
        paint.setColor(color);
        paint.setTextSize(vp(TEXT_SIZE));
        paint.setMultipleLine(true);
        return paint;
    }

    /** Adds a card below the one before. */
    private ComponentContainer nextCard(String heading, float height) {
        ComponentContainer card = card(page, heading, MARGIN, nextTop, FULL_WIDTH, height);
        nextTop += height + GAP;
        return card;
    }

    /** Lays out the text, and adds a component that draws it. */
    private static Component show(ComponentContainer card, float y, TextLayout layout) {
        layout.doLayout();
        Component text = place(card, new Component(), PADDING, y, WIDE, layout.getHeight() / DENSITY);
        text.setDrawTask((self, canvas) -> layout.draw(canvas));
        return text;
    }

    @Override
    public void play(Script script) {
        // The points are in vp, from the upper left corner of the text.
        script.expectPixel("the image is drawn", script.pixelIn(rich, 6, 14), TEAL);
        script.expectPixel("the marker is drawn", script.pixelIn(rich, 200, 25), AMBER);
        script.expectPixel("the first link is underlined", script.pixelIn(links, 50, 14), VIOLET);
        Script.Spot secondLine = script.pixelIn(prose, 0, 23);
        script.expectOtherPixel("there is no cursor yet", script.pixelIn(prose, 0, 2), PINK);
        script.tap(secondLine.plus(1, 0));
        script.expectPixel("the cursor stands before the second line", secondLine, PINK);
        script.tap(script.pixelIn(prose, WIDE / 2f, 6));
        script.expectOtherPixel("the cursor has left", secondLine, PINK);
        script.expect("the cursor is at the tap", () -> cursor.getTranslationY() == 0
                && Math.abs(cursor.getTranslationX() - vp(WIDE / 2f)) < vp(TEXT_SIZE / 2f));
    }
}
