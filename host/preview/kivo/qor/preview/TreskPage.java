package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;

import java.util.ArrayList;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;
import kivo.qor.components.Alignment;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DragInfo;
import kivo.qor.components.TreskLayout;
import kivo.qor.components.TreskLayout.LayoutConfig;
import kivo.qor.desktop.Key;
import kivo.qor.preview.Script.Spot;

/** Shows a row of tiles for each way in which a TreskLayout adapts to its width. A slider changes all widths. */
final class TreskPage implements Page {
    private static final int[] COLORS = {VIOLET, PINK, AMBER, TEAL};

    private static final int SLIDER_HEIGHT = 32;
    private static final int HANDLE_SIZE = 24;
    private static final int WIDEST = FULL_WIDTH - 2 * PADDING;
    private static final int NARROWEST = 160;
    /** By how much an arrow key changes the width, in vp. */
    private static final int STEP = 12;

    private static final int CARD_GAP = 8;
    private static final int ROW_HEIGHT = 40;
    private static final int FOLDED_ROW_HEIGHT = 134;
    /** The space around and between the tiles of a row. */
    private static final int INSET = 4;
    private static final int TILE_SIZE = ROW_HEIGHT - 2 * INSET;

    private final ComponentContainer page =
            page("Tresk", "Drag the handle: each row adapts its own way");
    private final Component handle = showing(rounded(HANDLE_SIZE / 2f, INK));
    private final Component filledTrack = showing(rounded(2, INK));
    private final List<TreskLayout> rows = new ArrayList<>();
    private int nextTop = TOP + SLIDER_HEIGHT + CARD_GAP;

    // `addRow` puts each row below the one before, so their order here is that on the page.
    private final TreskLayout weight = addRow("WEIGHT", ROW_HEIGHT);
    private final TreskLayout scale = addRow("SCALE", ROW_HEIGHT);
    private final TreskLayout hide = addRow("HIDE BY PRIORITY", ROW_HEIGHT);
    private final TreskLayout extend = addRow("EXTEND WITH REVEAL", ROW_HEIGHT);
    private final TreskLayout equalize = addRow("EQUALIZE", ROW_HEIGHT);
    private final TreskLayout fold = addRow("FOLD", FOLDED_ROW_HEIGHT);

    @Override
    public ComponentContainer build() {
        fillWeight();
        fillScale();
        fillHide();
        fillExtend();
        fillEqualize();
        fillFold();
        addSlider();
        return page;
    }

    private void fillWeight() {
        weight.setWeightEnabled(true);
        addTiles(weight, spaced(0, TILE_SIZE).proportion(0.5f), spaced(0, TILE_SIZE), spaced(0, TILE_SIZE));
    }

    private void fillScale() {
        scale.setScaleEnabled(true);
        addTiles(scale, spaced(40, TILE_SIZE), spaced(100, TILE_SIZE), spaced(40, TILE_SIZE), spaced(104, TILE_SIZE));
    }

    private void fillHide() {
        hide.setHideEnabled(true);
        for (int priority : new int[] {0, 4, 1, 5, 3, 2}) {
            addTiles(hide, spaced(46, TILE_SIZE).hidePriority(priority));
        }
    }

    private void fillExtend() {
        extend.extendWithReveal(/*margin=*/vp(8), /*reveal=*/vp(14));
        extend.setPaddingRelative(vp(INSET), 0, 0, 0);
        for (int i = 0; i < 8; ++i) {
            addTiles(extend, spaced(48, TILE_SIZE));
        }
    }

    private void fillEqualize() {
        equalize.setEqualizeEnabled(true);
        equalize.setPadding(0);
        for (int i = 0; i < 4; ++i) {
            addTiles(equalize, spaced(TILE_SIZE, TILE_SIZE));
        }
    }

    private void fillFold() {
        fold.setFoldEnabled(true);
        fold.setPadding(vp(INSET / 2f), vp(INSET / 2f), vp(INSET / 2f), vp(INSET / 2f));
        // At its narrowest, the row has four lines of tiles, which fill its height.
        float tileHeight = (FOLDED_ROW_HEIGHT - INSET) / 4f - INSET;
        for (int width : new int[] {84, 48, 96, 52, 72, 60, 104, 44}) {
            addTiles(fold, spaced(width, tileHeight).margins(vp(INSET / 2f)));
        }
    }

    /** Adds a row in a card of its own, below the card before. */
    private TreskLayout addRow(String title, int height) {
        int cardHeight = CARD_TOP + height + PADDING;
        ComponentContainer card = card(page, title, MARGIN, nextTop, FULL_WIDTH, cardHeight);
        nextTop += cardHeight + CARD_GAP;

        TreskLayout row = new TreskLayout(DirectionalLayout.HORIZONTAL);
        row.setBackground(rounded(0, MIST));
        row.setRoundedContour(vp(8 + INSET));
        row.setAlignment(Alignment.VERTICAL_CENTER);
        row.setPadding(vp(INSET / 2f), 0, vp(INSET / 2f), 0);
        rows.add(place(card, row, PADDING, CARD_TOP, WIDEST, height));
        return row;
    }

    /** Returns a config with this size, and half of the space between two tiles on either side. */
    private static LayoutConfig spaced(float width, float height) {
        return new LayoutConfig(vp(width), vp(height))
                .margins(vp(INSET / 2f), 0, vp(INSET / 2f), 0);
    }

    /** Adds a tile for each config. The colours take turns. */
    private static void addTiles(TreskLayout row, LayoutConfig... configs) {
        for (LayoutConfig config : configs) {
            int index = 0;  // the number of tiles that the row has already
            while (row.getComponentAt(index) != null) {
                ++index;
            }
            row.addComponent(tile(COLORS[index % COLORS.length]), config);
        }
    }

    /** Adds the slider. Its handle stands above the right end of the rows. */
    private void addSlider() {
        ComponentContainer slider =
                place(page, new ComponentContainer(), MARGIN, TOP, FULL_WIDTH, SLIDER_HEIGHT);
        place(slider, showing(rounded(2, WHITE)), PADDING, SLIDER_HEIGHT / 2f - 2, WIDEST, 4);
        place(slider, filledTrack, PADDING, SLIDER_HEIGHT / 2f - 2, WIDEST, 4);
        place(slider, handle, PADDING + WIDEST - HANDLE_SIZE / 2f, (SLIDER_HEIGHT - HANDLE_SIZE) / 2f,
                HANDLE_SIZE, HANDLE_SIZE);
        Keys.roundFocusBorder(slider, SLIDER_HEIGHT / 2f);
        Keys.stepWithArrows(slider, Key.LEFT, Key.RIGHT, step -> setWidth(filledTrack.getWidth() + step * vp(STEP)));
        slider.setDraggedListener(Component.DRAG_HORIZONTAL, new Component.DraggedListener() {
            @Override
            public void onDragUpdate(Component self, DragInfo info) {
                setWidth(Math.round(info.updatePoint().getX()) - vp(PADDING));
            }
        });
    }

    private void setWidth(int wanted) {
        int width = Math.max(vp(NARROWEST), Math.min(wanted, vp(WIDEST)));
        handle.setTranslation(width - vp(WIDEST), 0);
        filledTrack.setSize(width, filledTrack.getHeight());
        rows.forEach(row -> row.setSize(width, row.getHeight()));
    }

    @Override
    public void play(Script script) {
        expectWideRows(script);
        Map<Spot, Integer> pixelsBefore = samplePixels(script);
        Spot wide = script.center(handle);
        Spot narrow = wide.plus(NARROWEST - WIDEST, 0);
        script.drag(wide, narrow);
        expectNarrowRows(script);

        script.drag(narrow, wide);
        script.tickUntilPixel("the rows are wide again", script.pixelIn(hide, 277, 20), PINK);
        pixelsBefore.forEach((spot, color) -> script.expectPixel("they end as they began", spot, color));
    }

    // In these checks, each pixel is given by its distance from the upper left corner of a row, in vp.

    private void expectWideRows(Script script) {
        script.expectPixel("the first tile takes half", script.pixelIn(weight, 140, 20), VIOLET);
        script.expectPixel("the last is at its own size", script.pixelIn(scale, 290, 8), TEAL);
        script.expectPixel("all six are shown", script.pixelIn(hide, 277, 20), PINK);
        script.expectPixel("the sixth peeks in", script.pixelIn(extend, WIDEST - 7, 20), PINK);
        script.expectPixel("the row begins with a gap", script.pixelIn(equalize, 30, 20), MIST);
        script.expectPixel("the fifth begins a line", script.pixelIn(fold, 30, 83), VIOLET);
    }

    /** Returns the colours of some pixels of each row. */
    private Map<Spot, Integer> samplePixels(Script script) {
        Map<Spot, Integer> pixels = new LinkedHashMap<>();
        for (TreskLayout row : rows) {
            Spot corner = script.pixelIn(row, 0, 0);
            for (int x = 1; x < WIDEST; x += 3) {
                for (int y : new int[] {6, 20, 34}) {
                    pixels.put(corner.plus(x, y), script.pixel(corner.plus(x, y)));
                }
            }
        }
        return pixels;
    }

    private void expectNarrowRows(Script script) {
        script.tickUntilPixel("the shares have shrunk", script.pixelIn(weight, 140, 20), AMBER);
        script.expectPixel("the tiles have shrunk", script.pixelIn(scale, 145, 20), TEAL);
        script.expectPixel("in height too", script.pixelIn(scale, 145, 8), MIST);
        script.expectPixel("the third follows the first, as the second is hidden",
                script.pixelIn(hide, 77, 20), AMBER);
        script.expectPixel("the third peeks in", script.pixelIn(extend, NARROWEST - 7, 20), AMBER);
        script.expectPixel("the gaps have shrunk", script.pixelIn(equalize, 15, 20), VIOLET);
        script.expectPixel("the third begins a line", script.pixelIn(fold, 30, 50), AMBER);
    }
}
