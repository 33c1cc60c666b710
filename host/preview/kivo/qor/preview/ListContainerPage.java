package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.Alignment;
import kivo.qor.components.BaseItemProvider;
import kivo.qor.components.Button;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DirectionalLayout.LayoutConfig;
import kivo.qor.components.ListContainer;
import kivo.qor.components.Text;
import kivo.qor.components.element.StateElement;
import kivo.qor.preview.Script.Spot;

/** Shows a long list whose rows can be selected, dragged, inserted and removed, and a strip of cards. */
final class ListContainerPage implements Page {
    private static final int ROWS = 10_000;
    private static final int[] COLORS = {VIOLET, PINK, AMBER, TEAL};
    private static final int[] ROW_HEIGHTS = {52, 76, 60};
    private static final String[] NAMES = {"Alder", "Birch", "Cedar", "Elm", "Hazel", "Ivy",
        "Larch", "Maple", "Oak", "Rowan", "Willow"};
    private static final String[] MONTHS = {
        "Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    private static final int FADE_COLOR = 0x70FFFFFF;
    private static final int INSERT_ID = 1;

    private static final int LIST_HEIGHT = 396;
    private static final int BUTTON_HEIGHT = 40;
    private static final int BUTTON_WIDTH = (FULL_WIDTH - 2 * PADDING - GAP) / 2;
    private static final int LIST_CARD_HEIGHT = CARD_TOP + LIST_HEIGHT + BUTTON_HEIGHT + 2 * PADDING;
    private static final int STRIP_Y = TOP + LIST_CARD_HEIGHT + GAP;
    private static final int STRIP_HEIGHT = BOTTOM - STRIP_Y - CARD_TOP - PADDING;
    private static final int TILE_SIZE = 36;
    private static final int MONTH_WIDTH = 92;
    private static final int SETTLE_MS = 1000;

    /** The number of each row, by position. It decides the row's name, colour and height, also after a move. */
    private final List<Integer> numbers = new ArrayList<>();
    private int lastNumber;
    private final Rows rows = new Rows();
    private final ListContainer list = new ListContainer();
    private final ListContainer strip = new ListContainer();
    private final Text status = label("", VIOLET, 10);
    private final Button insert = button("Insert a row", VIOLET);
    private final Button remove = button("Remove a row", PINK);

    private static final class Row extends DirectionalLayout {
        private final Text initial = boldLabel("", WHITE, 15);
        private final Text name = label("", INK, 14);
        private final Text number = label("", MUTED, 11);

        Row() {
            super(HORIZONTAL);
            StateElement background = new StateElement();
            background.addState(new int[] {StateElement.SELECTED}, rounded(0, DUSK));
            background.addState(null, rounded(0, WHITE));
            setBackground(background);
            setAlignment(Alignment.VERTICAL_CENTER);
            setPadding(vp(PADDING), 0, vp(PADDING), 0);
            setNextFocus(FOCUS_NEXT, INSERT_ID);  // otherwise Tab would go through all rows, like the arrows
            initial.setTextAlignment(Text.ALIGN_CENTER);
            name.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
            number.setTextAlignment(Text.ALIGN_END | Text.ALIGN_VERTICAL_CENTER);
            addComponent(initial, new LayoutConfig(vp(TILE_SIZE), vp(TILE_SIZE)).marginsRelative(0, 0, vp(GAP), 0));
            addComponent(name, new LayoutConfig(0, vp(TILE_SIZE)).weight(1));
            addComponent(number, new LayoutConfig(vp(80), vp(TILE_SIZE)));
        }

        void show(int rowNumber) {
            name.setText(NAMES[(rowNumber - 1) % NAMES.length]);
            initial.setText(name.getText().substring(0, 1));
            initial.setBackground(rounded(8, colorOf(rowNumber)));
            number.setText("No. " + rowNumber);
            setLayoutConfig(new LayoutConfig(MATCH_PARENT, vp(ROW_HEIGHTS[rowNumber % ROW_HEIGHTS.length])));
        }
    }

    private final class Rows extends BaseItemProvider {
        @Override
        public int getCount() {
            return numbers.size();
        }

        @Override
        public Component getComponent(int position, Component convert, ListContainer parent) {
            Row row = convert instanceof Row recycled ? recycled : new Row();
            row.show(numbers.get(position));
            return row;
        }

        @Override
        public void onItemMoved(int from, int to) {
            numbers.add(to, numbers.remove(from));
            showStatus("Moved", to);
        }
    }

    private static final class Months extends BaseItemProvider {
        @Override
        public int getCount() {
            return MONTHS.length;
        }

        @Override
        public Component getComponent(int position, Component convert, ListContainer parent) {
            Text card = convert instanceof Text recycled ? recycled : boldLabel("", WHITE, 20);
            card.setText(MONTHS[position]);
            card.setTextAlignment(Text.ALIGN_CENTER);
            card.setBackground(rounded(RADIUS, colorOf(position + 1)));
            card.setLayoutConfig(new LayoutConfig(vp(MONTH_WIDTH), MATCH_PARENT));
            card.setFocusable(true);  // getCenterFocusablePosition skips other items
            return card;
        }
    }

    private static int colorOf(int number) {
        return COLORS[(number - 1) % COLORS.length];
    }

    @Override
    public ComponentContainer build() {
        ComponentContainer page = page("List container", "Fling, tap, or hold a row and drag it");
        ComponentContainer listCard = card(page, "TEN THOUSAND ROWS", MARGIN, TOP, FULL_WIDTH, LIST_CARD_HEIGHT);
        addList(listCard);
        addButtons(listCard);
        addStrip(card(page, "CENTRAL SCROLL MODE", MARGIN, STRIP_Y, FULL_WIDTH, BOTTOM - STRIP_Y));
        return page;
    }

    private void addList(ComponentContainer card) {
        while (lastNumber < ROWS) {
            numbers.add(++lastNumber);
        }
        place(card, status, FULL_WIDTH - PADDING - HALF_WIDTH, 4, HALF_WIDTH, CARD_TOP - 4)
                .setTextAlignment(Text.ALIGN_RIGHT | Text.ALIGN_VERTICAL_CENTER);
        place(card, list, 0, CARD_TOP, FULL_WIDTH, LIST_HEIGHT);
        list.setBoundaryLines(vp(1), MIST);
        list.setShaderColor(FADE_COLOR);
        list.setReboundEffect(true);
        list.setItemProvider(rows);
        list.setItemSelectedListener((self, row, position, id) -> showStatus("Selected", position));
        list.setItemLongClickedListener((self, row, position, id) -> {
            list.setSelectedItemIndex(position);  // marks it while it is dragged past others
            showStatus("Holding", position);
            return true;
        });
    }

    /** Adds the buttons below the list that insert and remove a row. */
    private void addButtons(ComponentContainer card) {
        int y = CARD_TOP + LIST_HEIGHT + PADDING;
        insert.setId(INSERT_ID);
        place(card, insert, PADDING, y, BUTTON_WIDTH, BUTTON_HEIGHT).setClickedListener(self -> {
            int position = Math.min(positionToEdit(), numbers.size());
            numbers.add(position, ++lastNumber);
            rows.notifyItemInserted(position);
            showStatus("Inserted", position);
        });
        place(card, remove, FULL_WIDTH - PADDING - BUTTON_WIDTH, y, BUTTON_WIDTH, BUTTON_HEIGHT);
        remove.setClickedListener(self -> {
            int position = positionToEdit();
            if (position < numbers.size()) {
                showStatus("Removed", position);  // needs the number of the row, so it comes first
                numbers.remove(position);
                rows.notifyItemRemoved(position);
            }
        });
    }

    /** Returns the position of the second row in view, where a change is well seen. */
    private int positionToEdit() {
        return list.getFirstVisiblePosition() + 1;
    }

    private void showStatus(String action, int position) {
        status.setText(action + " no. " + numbers.get(position));
    }

    private void addStrip(ComponentContainer card) {
        place(card, strip, 0, CARD_TOP, FULL_WIDTH, STRIP_HEIGHT);
        strip.setOrientation(ListContainer.HORIZONTAL);
        strip.setCentralScrollMode(/*zoom=*/1.3f);
        strip.setItemProvider(new Months());
        strip.scrollTo(/*position=*/2);
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    public void play(Script script) {
        script.tick(SETTLE_MS);
        expectRow(script, "the list begins with its first row", /*position=*/0, /*number=*/1);
        playPull(script);
        playDrag(script);
        playButtons(script);
        playFling(script);
        playStrip(script);
    }

    private void playPull(Script script) {
        Spot middle = script.center(list);
        // The coloured tile of the first row, no. 1, covers this point until the list is pulled down.
        Spot top = script.pixelIn(list, PADDING + 4, ROW_HEIGHTS[1] / 2f);
        script.press(middle);
        script.moveTo(middle.plus(0, 150));
        script.expectPixel("it is pulled beyond its start", top, WHITE);
        script.release();
        script.tick(SETTLE_MS);
        script.expectOtherPixel("and springs back", top, WHITE);
    }

    /** Selects the third row, and drags it down by two rows. */
    private void playDrag(Script script) {
        Spot third = script.center(script.ask(() -> list.getComponentAt(2)));
        script.tap(third);
        script.expectPixel("a tap selects", third, faded(script, third, DUSK));

        script.press(third);
        script.tick(Script.LONG_PRESS_MS);
        script.expect("a long press lifts the row", () -> status.getText().equals("Holding no. 3"));
        script.moveTo(third.plus(0, 150));
        script.release();
        script.tick(SETTLE_MS);
        expectRow(script, "it is dropped two rows down", /*position=*/4, /*number=*/3);
        expectRow(script, "the two rows that it has passed have moved up", /*position=*/2, /*number=*/4);
        script.expect("the selection went with it", () -> list.getSelectedItemIndex() == 4);
    }

    private void playButtons(Script script) {
        script.tap(remove);
        expectRow(script, "the second row is removed", /*position=*/1, /*number=*/4);
        script.tap(insert);
        expectRow(script, "a new one takes its place", /*position=*/1, /*number=*/ROWS + 1);
    }

    private void playFling(Script script) {
        Spot middle = script.center(list);
        script.fling(middle.plus(0, 150), middle.plus(0, -150));
        script.tick(4 * SETTLE_MS);
        int far = script.ask(list::getFirstVisiblePosition) + 2;
        script.expect("a fling goes further than the finger", () -> far > 10);
        expectRow(script, "and its rows are the provider's", /*position=*/far, /*number=*/far + 1);
    }

    private void playStrip(Script script) {
        Spot middle = script.center(strip);
        Spot topOfCard = middle.plus(0, 4 - STRIP_HEIGHT / 2f);
        script.expectPixel("the third card is in the middle", topOfCard, colorOf(3));
        script.expectPixel("its neighbour is smaller", topOfCard.plus(MONTH_WIDTH, 0), WHITE);
        script.fling(middle, middle.plus(-MONTH_WIDTH, 0));
        script.tick(3 * SETTLE_MS);
        int month = script.ask(strip::getCenterFocusablePosition);
        Spot card = script.center(script.ask(() -> strip.getComponentAt(month)));
        script.expect("a fling ends on the centre of a later card",
                () -> month > 2 && Math.abs(card.x() - middle.x()) <= 1);
        script.expectPixel("which has grown", topOfCard, colorOf(month + 1));
    }

    private void expectRow(Script script, String claim, int position, int number) {
        script.tick(Script.FRAME_MS);
        Row row = (Row) script.ask(() -> list.getComponentAt(position));
        script.expect(claim, () -> row != null && row.number.getText().equals("No. " + number));
        Spot tile = script.pixelIn(row.initial, 4, TILE_SIZE / 2f);
        script.expectPixel(claim, tile, faded(script, tile, colorOf(number)));
    }

    /** Returns the colour that `color` has at this pixel of the list, which fades to white at its edges. */
    private int faded(Script script, Spot spot, int color) {
        float distance = Math.abs(spot.y() - script.center(list).y()) / (vp(LIST_HEIGHT) / 2f);
        float white = distance * (FADE_COLOR >>> 24) / 255;
        for (int shift = 0; shift < 24; shift += 8) {
            color += Math.round(white * (255 - (color >> shift & 0xFF))) << shift;
        }
        return color;
    }
}
