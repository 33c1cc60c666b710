package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_CONTENT;
import static kivo.qor.preview.Kit.*;

import kivo.qor.components.Alignment;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.CornerMark;
import kivo.qor.components.EventBadge;
import kivo.qor.components.Image;
import kivo.qor.components.IndexBar;
import kivo.qor.components.SearchBar;
import kivo.qor.components.StackLayout;
import kivo.qor.components.Text;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.VectorElement;
import kivo.qor.desktop.Key;
import kivo.qor.preview.Script.Spot;
import kivo.qor.render.Paint;
import kivo.qor.render.PixelMapHolder;

/** A search bar, a picture in each scale mode, badges, and an index bar. */
final class WidgetsPage implements Page {
    // Paths in a square of 40.
    private static final String LENS = "M12.5 18.5a6 6 0 0 1 12 0a6 6 0 0 1-12 0zM23 23l4.5 4.5";
    private static final String CROSS = "M15 15l10 10M25 15l-10 10";
    private static final String ARROW = "M13 20h14M21 14l6 6l-6 6";

    /** The names of the scale modes, from SCALE_NONE on. */
    private static final String[] MODE_NAMES = {
        "None", "Fit centre", "Fit start", "Fit end", "Stretch", "Centre", "Inside", "Crop"};
    private static final String[] LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZ".split("");
    private static final String NO_QUERY = "Tap the lens, and type";

    private static final int INNER = FULL_WIDTH - 2 * PADDING;
    private static final float THIRD = (INNER - 2 * GAP) / 3f;
    private static final int BAR = 40;
    private static final int PICTURE_WIDTH = 70;
    private static final int PICTURE_HEIGHT = 52;
    private static final int INDEX_SIZE = 256;
    private static final int RING_RADIUS = 102;
    private static final int RING_WIDTH = 22;

    private final ComponentContainer page = page("Widgets", "Search, pictures, badges and an index");
    private final SearchBar search = new SearchBar(/*textSize=*/vp(15));
    private final Text echo = label(NO_QUERY, MUTED, 12);
    private final Image[] pictures = new Image[MODE_NAMES.length];
    private final EventBadge counter = badge(PINK, 8);
    private final IndexBar index = new IndexBar();
    private final Text chosen = boldLabel("", VIOLET, 72);

    @Override
    public ComponentContainer build() {
        addSearch(card(page, "SEARCH BAR", MARGIN, TOP, FULL_WIDTH, 102));
        addPictures(card(page, "SCALE MODES", MARGIN, 222, FULL_WIDTH, 178));
        addBadges(card(page, "BADGES", MARGIN, 412, FULL_WIDTH, 78));
        addIndex(card(page, "INDEX BAR", MARGIN, 502, FULL_WIDTH, BOTTOM - 502));
        return page;
    }

    @Override
    public void stopEndlessMotion() {
        page.clearFocus();  // a cursor blinks
    }

    private static VectorElement icon(String path, int color) {
        VectorElement icon = new VectorElement(BAR, BAR, vp(BAR), vp(BAR));
        icon.addPath(path, /*fillColor=*/0, color, /*strokeWidth=*/2);
        return icon;
    }

    private void addSearch(ComponentContainer card) {
        search.setElements(
                icon(LENS, VIOLET), icon(LENS, MUTED), icon(CROSS, MUTED), icon(ARROW, VIOLET));
        search.setBackground(rounded(10, MIST));
        search.setQueryHint("Search the hills");
        search.setSubmitButtonEnabled(true);
        search.field.setTextColor(INK);
        search.field.setPadding(vp(PADDING), 0, 0, 0);
        search.field.setCursorElement(new ShapeElement(PINK));
        search.setQueryListener(new SearchBar.QueryListener() {
            @Override
            public boolean onQueryChanged(String query) {
                echo.setText(query.isEmpty() ? NO_QUERY : "You typed: " + query);
                return true;
            }

            @Override
            public boolean onQuerySubmit(String query) {
                echo.setText("You searched for: " + query);
                return true;
            }
        });
        place(card, search, PADDING, CARD_TOP + 2, INNER, BAR);
        place(card, echo, PADDING, 76, INNER, 18);
    }

    private void addPictures(ComponentContainer card) {
        PixelMapHolder landscape = new PixelMapHolder(Landscape.picture(vp(48), vp(26)));
        for (int i = 0; i < MODE_NAMES.length; ++i) {
            int x = PADDING + i % 4 * (PICTURE_WIDTH + 8);
            int y = CARD_TOP + 2 + i / 4 * (PICTURE_HEIGHT + 20);
            pictures[i] = place(card, new Image(), x, y, PICTURE_WIDTH, PICTURE_HEIGHT);
            pictures[i].setBackground(new ShapeElement(MIST));
            pictures[i].setPixelMapHolder(landscape);
            pictures[i].setScaleMode(Image.SCALE_NONE + i);
            place(card, label(MODE_NAMES[i], MUTED, 9), x, y + PICTURE_HEIGHT, PICTURE_WIDTH, 16)
                    .setTextAlignment(Text.ALIGN_CENTER);
        }

        CornerMark mark = new CornerMark();
        mark.setElement(rounded(7, TEAL));
        mark.setSize(vp(28), vp(14));
        mark.setText("NEW", WHITE, vp(8));
        Image cropped = picture(Image.CENTER_CROP);
        cropped.setBackground(null);
        cropped.setCornerRadius(vp(10));
        cropped.setCornerMark(mark);
    }

    private Image picture(int scaleMode) {
        return pictures[scaleMode - Image.SCALE_NONE];
    }

    /** Makes a badge with a count, or a dot if the count is 0. */
    private static EventBadge badge(int color, int count) {
        EventBadge badge = new EventBadge();
        badge.setBackground(rounded(10, color));
        badge.setMinWidth(vp(10));
        badge.setMinHeight(vp(10));
        badge.setPadding(0, vp(4), 0, vp(4));
        badge.setLeftRightPadding(vp(5));  // only for several digits
        badge.setCountStyle(WHITE, vp(12));
        badge.setCount(count);
        badge.setMode(count > 0 ? EventBadge.MODE_COUNT : EventBadge.MODE_DOT);
        return badge;
    }

    private void addBadges(ComponentContainer card) {
        addBadge(card, 0, "News", badge(TEAL, 0));
        addBadge(card, 1, "Mail", badge(VIOLET, 120));
        counter.setMaxCount(9);
        addBadge(card, 2, "Tap me", counter)
                .setClickedListener(self -> counter.setCount(counter.getCount() + 1));
    }

    private static StackLayout addBadge(
            ComponentContainer card, int column, String name, EventBadge badge) {
        StackLayout chip = place(
                card, new StackLayout(), PADDING + column * (THIRD + GAP), CARD_TOP + 2, THIRD, 36);
        chip.setBackground(rounded(10, MIST));
        chip.setPadding(vp(10), 0, vp(9), 0);
        chip.addComponent(label(name, INK, 12), wrapped(Alignment.LEFT));
        chip.addComponent(badge, wrapped(Alignment.RIGHT));
        return chip;
    }

    private static StackLayout.LayoutConfig wrapped(int side) {
        return new StackLayout.LayoutConfig(MATCH_CONTENT, MATCH_CONTENT)
                .align(side | Alignment.VERTICAL_CENTER);
    }

    /** Returns a paint for the index bar. Its stroke gives the width of the dot below the chosen letter. */
    private static Paint paint(int color) {
        Paint paint = new Paint();
        paint.setColor(color);
        paint.setTextSize(vp(12));
        paint.setStrokeWidth(vp(RING_WIDTH - 2));
        return paint;
    }

    private void addIndex(ComponentContainer card) {
        float x = (FULL_WIDTH - INDEX_SIZE) / 2f;
        place(card, chosen, x, 4, INDEX_SIZE, INDEX_SIZE).setTextAlignment(Text.ALIGN_CENTER);
        place(card, index, x, 4, INDEX_SIZE, INDEX_SIZE);
        Paint ring = paint(MIST);
        ring.setStroke(vp(RING_WIDTH));
        index.setPaints(ring, /*dot=*/paint(VIOLET), /*selectedString=*/paint(WHITE));
        index.setRadius(vp(RING_RADIUS));
        index.setIndexStrings(LETTERS, paint(INK));
        index.setOnSelectedListener(letter -> chosen.setText(LETTERS[letter]));
        index.select(2);
        chosen.setText(LETTERS[2]);  // `select` does not call the listener
        index.setExpanded(true);
        index.setBackground(disc(INDEX_SIZE, 0));  // transparent, but makes the focus border round
        Keys.stepWithArrows(index, Key.UP, Key.DOWN, step -> {
            int letter = Math.floorMod(chosen.getText().charAt(0) - 'A' + step, LETTERS.length);
            index.select(letter);
            chosen.setText(LETTERS[letter]);
        });
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    public void prepareForPicture(Script script) {
        // Letter 2 is selected, but a ring that still moves does not show that.
        script.tickUntilPixel("the ring has opened", slot(script, 2, 8), VIOLET);
    }

    @Override
    public void play(Script script) {
        playPictures(script);
        playBadge(script);
        playIndex(script);
        playSearch(script);
    }

    private void playPictures(Script script) {
        Image start = picture(Image.FIT_START);
        Image end = picture(Image.FIT_END);
        Image cropped = picture(Image.CENTER_CROP);
        script.expectOtherPixel("one picture is at the top", script.pixelIn(start, 35, 3), MIST);
        script.expectPixel("and leaves the bottom free", script.pixelIn(start, 35, 49), MIST);
        script.expectPixel("another leaves the top free", script.pixelIn(end, 35, 3), MIST);
        script.expectOtherPixel("and is at the bottom", script.pixelIn(end, 35, 49), MIST);
        script.expectPixel("the corner is round", script.pixelIn(cropped, 69, 51), WHITE);
        script.expectOtherPixel("the edge is not", script.pixelIn(cropped, 35, 51), WHITE);
        script.expectPixel("the mark lies on it", script.pixelIn(cropped, 14, 1.5f), TEAL);
    }

    private void playBadge(Script script) {
        Spot beside = script.pixelIn(counter, -2, 10);
        script.tap(counter);
        script.expect("nine is a circle",
                () -> counter.getCount() == 9 && counter.getWidth() == counter.getHeight());
        script.expectPixel("with room beside it", beside, MIST);
        script.tap(counter);
        script.tickUntilPixel("more than the maximum is a pill", beside, PINK);
    }

    /**
     * Returns a point in a slot of the index bar, `outside` vp further out than the middle of the ring. While the bar
     * is open, slot 0 shows A, slot 1 shows B, and so on.
     */
    private Spot slot(Script script, int slot, float outside) {
        double angle = Math.toRadians(90 + 12 * (slot - 2));  // 30 slots, clockwise; slot 2 is on the right
        float radius = RING_RADIUS + outside;
        return script.center(index)
                .plus(radius * (float) Math.sin(angle), -radius * (float) Math.cos(angle));
    }

    private void playIndex(Script script) {
        prepareForPicture(script);
        script.drag(slot(script, 10, 0), slot(script, 12, 0));
        script.expect("the finger chooses", () -> chosen.getText().equals("M"));
        script.expectPixel("the dot follows it", slot(script, 12, 8), VIOLET);

        // The button after the last letter closes the ring, which then shows four letters, and opens it again.
        script.tap(slot(script, LETTERS.length, 0));
        script.tickUntilPixel("closed, M is the last letter", slot(script, 3, 8), VIOLET);
        script.expectPixel("and the ring is short", slot(script, 12, 8), WHITE);
        script.tap(slot(script, 1, 0));
        script.expect("K is two before it", () -> chosen.getText().equals("K"));

        script.tap(slot(script, 4, 0));
        script.tickUntilPixel("the button opens the ring again", slot(script, 10, 8), VIOLET);
    }

    private void playSearch(Script script) {
        script.tap(search.searchButton);
        script.type("dawn");
        script.expect("the query is echoed", () -> echo.getText().equals("You typed: dawn"));
        script.tap(search.closeButton);
        script.expect("the cross clears it", () -> echo.getText().equals(NO_QUERY));
        script.type("sunset");
        script.tickUntilPixel("the arrow is there", script.pixelIn(search, INNER - 22, 20), VIOLET);
        script.tap(search.submitButton);
        script.expect("it submits", () -> echo.getText().equals("You searched for: sunset"));
        script.type("s");
        script.key(Key.ENTER);
        script.expect("and so does Enter", () -> echo.getText().equals("You searched for: sunsets"));
    }
}
