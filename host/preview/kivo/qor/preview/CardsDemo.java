package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.StackLayout.LayoutConfig;
import kivo.qor.components.Text;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.LinearStickHelper;
import kivo.qor.components.listcomponent.ListAdornment;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.ListState;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.components.listcomponent.StickHelper;
import kivo.qor.preview.Script.Spot;
import kivo.qor.render.Canvas;

/** A horizontal list that a stick helper brings to rest with a card in its middle. */
final class CardsDemo extends ListDemo {
    private static final int COUNT = 12;
    private static final int CARD = 248;
    /** From one card to the next. */
    private static final int STEP = CARD + GAP;
    private static final int CARD_HEIGHT = HEIGHT - CARD_TOP - 52;
    private static final int INSET = 20;

    private static final int DOT_SIZE = 7;
    private static final int DOT_STEP = 15;
    private static final int DOT_Y = CARD_HEIGHT + 22;

    private final ListLinearLayoutManager manager = new ListLinearLayoutManager();
    private final StickHelper stickHelper = new LinearStickHelper();

    private static final class Card extends ComponentOwner {
        private final Photo photo;
        private final Text day = boldLabel("", WHITE, 11);
        private final Text name = boldLabel("", WHITE, 22);
        private final Text walk = label("", WHITE, 12);

        Card(Photo photo) {
            super(photo);
            this.photo = photo;
            photo.setLayoutConfig(
                    new ListLayoutConfig(dp(CARD), dp(CARD_HEIGHT)).margins(dp(GAP / 2f), 0, dp(GAP / 2f), 0));
            addLine(day, 16, 18);
            addLine(name, 34, 32);
            addLine(walk, 66, 18);
        }

        private void addLine(Text line, int y, int height) {
            photo.addComponent(line,
                    new LayoutConfig(MATCH_PARENT, dp(height)).margins(dp(INSET), dp(y), dp(INSET), 0));
        }
    }

    private static final class Days extends Provider<Card> {
        @Override
        public int getItemNumber() {
            return COUNT;
        }

        @Override
        protected Card onCreateComponentOwner(ListComponent list, int viewType) {
            return new Card(new Photo(18, 54));
        }

        @Override
        protected void onBindComponentOwner(Card card, int position) {
            card.photo.show(position);
            card.day.setText("DAY " + (position + 1));
            card.name.setText(Photo.nameOf(position));
            card.walk.setText(Photo.walkTo(position));
        }
    }

    /** One for each card, and a mark that moves along them with the strip. */
    private static final class Dots extends ListAdornment {
        @Override
        protected void afterDrawCallback(Canvas canvas, ListComponent list, ListState state) {
            Sheet.draw(canvas, DENSITY, sheet -> {
                for (int position = 0; position < COUNT; ++position) {
                    drawDot(sheet, position, PALE);
                }
                Component card = list.getComponentAt(0);
                if (card != null) {
                    float passed = (FULL - CARD) / 2f - (float) card.getLeft() / DENSITY;
                    float middle = list.getChildProviderPosition(card) + passed / STEP;
                    drawDot(sheet, Math.max(0, Math.min(middle, COUNT - 1)), VIOLET);
                }
            });
        }

        private static void drawDot(Sheet sheet, float position, int color) {
            sheet.rectangle(dotX(position) - DOT_SIZE / 2f, DOT_Y, DOT_SIZE, DOT_SIZE, DOT_SIZE / 2f, color);
        }
    }

    CardsDemo() {
        super("Cards", "TWELVE DAYS ON FOOT");
    }

    @Override
    void build(ComponentContainer card) {
        place(card, list, 0, CARD_TOP, FULL, HEIGHT - CARD_TOP);
        list.setListLayoutManager(manager);
        manager.setOrientation(ListLinearLayoutManager.HORIZONTAL);
        list.addListAdornment(new Dots());
        list.setProvider(new Days());
        // The helper takes the middle from the size that the list has when it is bound.
        list.setLayoutRefreshedListener(self -> list.setStickHelper(stickHelper));
    }

    private static float dotX(float position) {
        return FULL / 2f + DOT_STEP * (position - (COUNT - 1) / 2f);
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    void play(Script script) {
        Spot middle = script.center(list);
        expectInMiddle(script, "the first card is in the middle", 0);
        script.drag(middle, middle.plus(-STEP / 4f, 0));
        expectInMiddle(script, "a short drag snaps back", 0);
        script.drag(middle.plus(100, 0), middle.plus(-100, 0));
        expectInMiddle(script, "a longer one snaps on", 1);

        script.fling(middle.plus(150, 0), middle.plus(-150, 0));
        script.tick(3 * SETTLE_MS);
        int far = script.ask(() -> list.getChildProviderPosition(
                list.findChildViewUnder(list.getWidth() / 2f, list.getHeight() / 2f)));
        script.expect("a fling passes several cards", () -> far > 2);
        expectInMiddle(script, "and ends on one", far);
        for (int i = far; i < COUNT; ++i) {
            script.fling(middle.plus(150, 0), middle.plus(-150, 0));
        }
        expectInMiddle(script, "the last card comes to the middle too", COUNT - 1);
    }

    private void expectInMiddle(Script script, String what, int position) {
        script.tick(2 * SETTLE_MS);
        Card card = (Card) owner(script, position);
        script.expect(what, () -> card.photo.getLeft() == dp((FULL - CARD) / 2f));
        card.photo.expectPlace(script, what, position);
        script.expectPixel(what, script.in(list, dotX(position), DOT_Y + DOT_SIZE / 2f), VIOLET);
    }
}
