package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Drawing.*;
import static kivo.qor.preview.Kit.*;

import java.util.Locale;
import kivo.qor.components.Alignment;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DirectionalLayout.LayoutConfig;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.Text;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ListAdornment;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.ListState;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.preview.Script.Spot;
import kivo.qor.render.Canvas;
import kivo.qor.utils.Rect;

/** A plain list: a provider, a linear layout manager, and an adornment that draws the dividers. */
final class RowsDemo extends ListDemo {
    private static final int COUNT = 100_000;
    private static final int ROW_HEIGHT = 62;
    private static final int PHOTO_SIZE = 44;
    private static final int DIVIDER_HEIGHT = 1;
    private static final int TEXT_X = PADDING + PHOTO_SIZE + GAP;

    private final ListLinearLayoutManager manager = new ListLinearLayoutManager();

    private static final class Row extends ComponentOwner {
        private final Photo photo = new Photo(/*radius=*/10, /*sunSize=*/9);
        private final Text name = label("", INK, 14);
        private final Text walk = label("", MUTED, 11);
        private final Text number = label("", VIOLET, 12);

        Row(DirectionalLayout row) {
            super(row);
            DirectionalLayout lines = new DirectionalLayout();
            lines.addComponent(name, new LayoutConfig(MATCH_PARENT, vp(22)));
            lines.addComponent(walk, new LayoutConfig(MATCH_PARENT, vp(18)));
            name.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
            walk.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
            number.setTextAlignment(Text.ALIGN_END | Text.ALIGN_VERTICAL_CENTER);
            row.setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, vp(ROW_HEIGHT)));
            row.setAlignment(Alignment.VERTICAL_CENTER);
            row.setPadding(vp(PADDING), 0, vp(PADDING), 0);
            row.addComponent(photo, new LayoutConfig(vp(PHOTO_SIZE), vp(PHOTO_SIZE)).marginsRelative(0, 0, vp(GAP), 0));
            row.addComponent(lines, new LayoutConfig(0, vp(40)).weight(1));
            row.addComponent(number, new LayoutConfig(vp(84), vp(40)));
        }
    }

    private static final class Trails extends Provider<Row> {
        @Override
        public int getItemNumber() {
            return COUNT;
        }

        @Override
        protected Row onCreateComponentOwner(ListComponent list, int viewType) {
            return new Row(new DirectionalLayout(DirectionalLayout.HORIZONTAL));
        }

        @Override
        protected void onBindComponentOwner(Row row, int position) {
            row.photo.show(position);
            row.name.setText(Photo.nameOf(position));
            row.walk.setText(Photo.describeWalk(position));
            row.number.setText(numberOf(position));
        }
    }

    /** Draws a line between two rows. It begins at their text, not at their photo. */
    private static final class Dividers extends ListAdornment {
        @Override
        protected void getItemDeltas(Rect deltas, Component item, ListComponent list, ListState state) {
            deltas.top = vp(DIVIDER_HEIGHT);
        }

        @Override
        protected void beforeDrawCallback(Canvas canvas, ListComponent list, ListState state) {
            scaled(canvas, DENSITY, () -> {
                for (int i = 0; i < list.getChildCount(); ++i) {
                    Component row = list.getComponentAt(i);
                    if (list.getChildProviderPosition(row) > 0) {
                        float y = (float) row.getTop() / DENSITY - DIVIDER_HEIGHT;
                        float x = list.isRightToLeft() ? PADDING : TEXT_X;
                        canvas.drawRect(box(x, y, FULL_WIDTH - TEXT_X - PADDING, DIVIDER_HEIGHT), fill(MIST));
                    }
                }
            });
        }
    }

    RowsDemo() {
        super("Rows", "ONE HUNDRED THOUSAND TRAILS");
    }

    @Override
    void build(ComponentContainer card) {
        place(card, list, 0, CARD_TOP, FULL_WIDTH, HEIGHT - CARD_TOP);
        list.setListLayoutManager(manager);
        list.addListAdornment(new Dividers());
        list.setReboundEffect(true);
        list.setProvider(new Trails());
    }

    private static String numberOf(int position) {
        return String.format(Locale.US, "No. %,d", position + 1);
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    void play(Script script) {
        expectRows(script, "the list begins with its first rows", 0);
        Spot middle = script.center(list);
        Spot first = script.pixelIn(list, PADDING + PHOTO_SIZE / 2f, ROW_HEIGHT / 2f);
        script.press(middle);
        script.moveTo(middle.plus(0, 220));
        script.expectPixel("it is pulled beyond its start", first, WHITE);
        expectRows(script, "and the dividers go with the rows", 0);
        script.release();
        script.tick(SETTLE_MS);
        script.expectOtherPixel("it bounces back", first, WHITE);

        flingTowardsEnd(script);
        int far = script.ask(manager::findFirstVisiblePosition);
        // The finger itself moves the list by 6 rows.
        script.expect("a fling goes further than the finger", () -> far > 10);
        expectRows(script, "and leaves the rows in order", far + 1);

        jumpTo(script, COUNT - 10);
        flingTowardsEnd(script);
        expectEnd(script, "a fling comes to rest at the end");
    }

    /** Checks that the list has been scrolled to its end. */
    void expectEnd(Script script, String claim) {
        expectRows(script, claim, COUNT - 5);
        Component last = item(script, COUNT - 1);
        script.expect(claim, () -> last.getTop() + last.getHeight() == list.getHeight());
    }

    /** Checks the five rows from position `first` on, and the line above each. */
    private void expectRows(Script script, String claim, int first) {
        for (int position = first; position < first + 5; ++position) {
            Row row = (Row) owner(script, position);
            String number = numberOf(position);
            script.expect(claim, () -> row.number.getText().equals(number));
            row.photo.expectPlace(script, claim, position);
            Spot above = script.pixelIn(row.getComponent(), FULL_WIDTH / 2f, -DIVIDER_HEIGHT / 2f);
            script.expectPixel(claim, above, position > 0 ? MIST : WHITE);
        }
    }
}
