package kivo.qor.preview;

import static kivo.qor.preview.Drawing.*;
import static kivo.qor.preview.Kit.*;

import java.util.HashMap;
import java.util.Map;
import java.util.function.Consumer;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.render.PixelMapHolder;

/** Shows each drawing of {@link Gallery} in a card of its own. */
final class CanvasPage implements Page {
    private static final float CARD_HEIGHT = (BOTTOM - TOP - 4 * GAP) / 5f;
    /** The length of 1 in a drawing, in vp. */
    private static final float UNIT = (HALF_WIDTH - 2f * PADDING) / Gallery.WIDTH;

    private final ComponentContainer page = page("Canvas", "Described in Java, drawn by the engine");
    private final PixelMapHolder landscape = new PixelMapHolder(Landscape.picture(480, 320));
    private final Map<String, Component> cards = new HashMap<>();

    @Override
    public ComponentContainer build() {
        add("TEXT", 0, MARGIN, FULL_WIDTH, Gallery::text);
        add("TEXT ON A PATH", 1, MARGIN, HALF_WIDTH, Gallery::textOnPath);
        add("GRADIENTS", 1, SECOND_COLUMN, HALF_WIDTH, Gallery::gradients);
        add("SHADOWS", 2, MARGIN, HALF_WIDTH, Gallery::shadows);
        add("DASHES", 2, SECOND_COLUMN, HALF_WIDTH, Gallery::dashes);
        add("CLIPS", 3, MARGIN, HALF_WIDTH, Gallery::clips);
        add("BLENDING", 3, SECOND_COLUMN, HALF_WIDTH, Gallery::blending);
        add("IMAGES", 4, MARGIN, HALF_WIDTH, Gallery::images);
        add("MESH", 4, SECOND_COLUMN, HALF_WIDTH, Gallery::mesh);
        return page;
    }

    private void add(String heading, int row, int x, int width, Consumer<Gallery> drawing) {
        Component card = card(page, heading, x, TOP + row * (CARD_HEIGHT + GAP), width, CARD_HEIGHT);
        card.setDrawTask((self, canvas) -> scaled(canvas, UNIT * DENSITY,
                () -> at(canvas, PADDING / UNIT, CARD_TOP / UNIT,
                        () -> drawing.accept(new Gallery(canvas, landscape)))));
        cards.put(heading, card);
    }

    @Override
    public void play(Script script) {
        expect(script, "SHADOWS", 180, 52, PINK);  // the second tile
        expect(script, "CLIPS", 292, 118, WHITE);  // the hole of the ring
        expect(script, "CLIPS", 96, 100, Landscape.SUN);
        expect(script, "BLENDING", 40, 110, AMBER);
        expect(script, "BLENDING", 131, 110, 0xFFE83C28);  // AMBER times PINK
        expect(script, "IMAGES", 140, 70, Landscape.SUN);
        expect(script, "IMAGES", 1, 1, WHITE);  // beside the round corner of the first image
    }

    /** Checks a pixel of a drawing. x and y are lengths of the drawing, as in `Gallery`. */
    private void expect(Script script, String heading, int x, int y, int color) {
        script.expectPixel(heading + " is drawn",
                script.pixelIn(cards.get(heading), PADDING + x * UNIT, CARD_TOP + y * UNIT), color);
    }
}
