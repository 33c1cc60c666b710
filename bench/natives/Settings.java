import static kivo.qor.components.Component.MATCH_CONTENT;
import static kivo.qor.components.Component.MATCH_PARENT;

import java.util.BitSet;
import kivo.media.image.PixelMap;
import kivo.qor.components.Alignment;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DirectionalLayout.LayoutConfig;
import kivo.qor.components.Image;
import kivo.qor.components.ListComponent;
import kivo.qor.components.Switch;
import kivo.qor.components.Text;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.render.PixelMapHolder;

/**
 * Fills a list with the rows of a settings screen. For comparison, {@link #addRowToSkia} gives the same rows to
 * {@link SkiaAlone}, which draws them without the engine.
 */
final class Settings extends Provider<Settings.Row> {
    static final int ROWS = 1_000;
    /** The height with the margins, in pixels. */
    static final int ROW_HEIGHT = 200;

    private static final int MARGIN_X = 36;
    private static final int MARGIN_Y = 12;
    private static final int CARD_HEIGHT = ROW_HEIGHT - 2 * MARGIN_Y;
    private static final int RADIUS = 36;
    private static final int PADDING = 40;
    private static final int PICTURE_SIZE = 96;
    private static final int TITLE_SIZE = 48;
    private static final int SUBTITLE_SIZE = 36;
    private static final int TRACK_WIDTH = 144;
    private static final int TRACK_HEIGHT = 80;
    private static final int THUMB_SIZE = 64;
    private static final int THUMB_INSET = (TRACK_HEIGHT - THUMB_SIZE) / 2;

    private static final int WHITE = 0xFFFFFFFF;
    private static final int TITLE_COLOR = 0xFF231A4D;
    private static final int SUBTITLE_COLOR = 0xFF7C7899;
    private static final int TRACK_ON_COLOR = 0xFF19B5A5;
    private static final int TRACK_OFF_COLOR = 0xFFCFCBE3;

    private static final String[] TOPICS = {
        "Network", "Display", "Sound", "Battery", "Storage", "Privacy", "Location"};

    static final class Row extends ComponentOwner {
        final Image picture = new Image();
        final Text title = newLabel(TITLE_SIZE, TITLE_COLOR);
        final Text subtitle = newLabel(SUBTITLE_SIZE, SUBTITLE_COLOR);
        final Switch toggle = newSwitch();

        Row(DirectionalLayout card) {
            super(card);
            DirectionalLayout texts = new DirectionalLayout(DirectionalLayout.VERTICAL);
            texts.addComponent(title, new LayoutConfig(MATCH_PARENT, MATCH_CONTENT));
            texts.addComponent(subtitle, new LayoutConfig(MATCH_PARENT, MATCH_CONTENT));

            card.setLayoutConfig(new ListComponent.ListLayoutConfig(MATCH_PARENT, CARD_HEIGHT)
                    .margins(MARGIN_X, MARGIN_Y, MARGIN_X, MARGIN_Y));
            card.setBackground(newRoundedShape(RADIUS, WHITE));
            card.setPadding(PADDING, 0, PADDING, 0);
            card.setAlignment(Alignment.VERTICAL_CENTER);
            card.addComponent(picture, new LayoutConfig(PICTURE_SIZE, PICTURE_SIZE));
            card.addComponent(texts,
                    new LayoutConfig(0, MATCH_CONTENT).weight(1).margins(PADDING, 0, PADDING, 0));
            card.addComponent(toggle, new LayoutConfig(TRACK_WIDTH, TRACK_HEIGHT));
        }
    }

    private final PixelMapHolder[] pictures = new PixelMapHolder[TOPICS.length];
    private final BitSet switchedOn = new BitSet();

    Settings() {
        for (int i = 0; i < TOPICS.length; ++i) {
            pictures[i] = new PixelMapHolder(newPicture(i));
        }
        for (int i = 0; i < ROWS; ++i) {
            switchedOn.set(i, i % 3 == 0);
        }
    }

    @Override
    public int getItemNumber() {
        return ROWS;
    }

    @Override
    protected Row onCreateComponentOwner(ListComponent list, int viewType) {
        return new Row(new DirectionalLayout(DirectionalLayout.HORIZONTAL));
    }

    @Override
    protected void onBindComponentOwner(Row row, int position) {
        row.picture.setPixelMapHolder(pictures[position % TOPICS.length]);
        row.title.setText(title(position));
        row.subtitle.setText(subtitle(position));
        row.toggle.setChecked(switchedOn.get(position));
    }

    void flipSwitch(Row row, int position) {
        switchedOn.flip(position);
        row.toggle.setChecked(switchedOn.get(position));
    }

    /** Adds the row to what SkiaAlone draws, from `top` down. Its texts are as high as those of `rowInView`. */
    void addRowToSkia(int position, int top, int width, Row rowInView) {
        int middle = top + ROW_HEIGHT / 2;
        SkiaAlone.addRoundRect(
                MARGIN_X, top + MARGIN_Y, width - 2 * MARGIN_X, CARD_HEIGHT, RADIUS, WHITE);
        int x = MARGIN_X + PADDING;
        SkiaAlone.addPicture(x, middle - PICTURE_SIZE / 2, pictures[position % TOPICS.length].getHandle());

        x += PICTURE_SIZE + PADDING;
        int titleHeight = rowInView.title.getHeight();
        int subtitleHeight = rowInView.subtitle.getHeight();
        int y = top + (ROW_HEIGHT - titleHeight - subtitleHeight) / 2;
        SkiaAlone.addText(x, y, titleHeight, title(position), TITLE_SIZE, TITLE_COLOR);
        SkiaAlone.addText(
                x, y + titleHeight, subtitleHeight, subtitle(position), SUBTITLE_SIZE, SUBTITLE_COLOR);

        boolean on = switchedOn.get(position);
        x = width - MARGIN_X - PADDING - TRACK_WIDTH;
        SkiaAlone.addRoundRect(x, middle - TRACK_HEIGHT / 2, TRACK_WIDTH, TRACK_HEIGHT,
                TRACK_HEIGHT / 2f, on ? TRACK_ON_COLOR : TRACK_OFF_COLOR);
        x += on ? TRACK_WIDTH - THUMB_INSET - THUMB_SIZE : THUMB_INSET;
        SkiaAlone.addDisc(x, middle - THUMB_SIZE / 2, THUMB_SIZE, WHITE);
    }

    // Each text has a number that no other row has, so that a new row always has words to shape.

    private static String title(int position) {
        return TOPICS[position % TOPICS.length] + " " + (position + 1);
    }

    private static String subtitle(int position) {
        return "Used " + (1_000 + 7 * position) + " times this year";
    }

    private static Text newLabel(int size, int color) {
        Text label = new Text();
        label.setTextSize(size);
        label.setTextColor(color);
        return label;
    }

    private static Switch newSwitch() {
        StateElement track = new StateElement();
        track.addState(new int[] {StateElement.CHECKED}, newRoundedShape(TRACK_HEIGHT / 2f, TRACK_ON_COLOR));
        track.addState(null, newRoundedShape(TRACK_HEIGHT / 2f, TRACK_OFF_COLOR));
        ShapeElement thumb = new ShapeElement(WHITE);
        thumb.setShape(ShapeElement.OVAL);
        thumb.setBounds(0, 0, THUMB_SIZE, THUMB_SIZE);

        Switch toggle = new Switch();
        toggle.setTrackElement(track);
        toggle.setButtonElement(thumb);
        toggle.setThumbPadding(THUMB_INSET, 0);
        return toggle;
    }

    private static ShapeElement newRoundedShape(float radius, int color) {
        ShapeElement shape = new ShapeElement(color);
        shape.setCornerRadius(radius);
        return shape;
    }

    /** Makes a colour gradient. Its red part depends on the number. */
    private static PixelMap newPicture(int number) {
        int[] pixels = new int[PICTURE_SIZE * PICTURE_SIZE];
        for (int i = 0; i < pixels.length; ++i) {
            pixels[i] = 0xFF000000 | 40 * number << 16 | 2 * (i / PICTURE_SIZE) << 8 | 255 - i % PICTURE_SIZE;
        }
        PixelMap picture = new PixelMap(PICTURE_SIZE, PICTURE_SIZE);
        picture.setPixels(pixels);
        return picture;
    }
}
