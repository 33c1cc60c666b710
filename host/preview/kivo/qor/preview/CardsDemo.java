package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Drawing.*;
import static kivo.qor.preview.Kit.*;

import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.StackLayout.LayoutConfig;
import kivo.qor.components.Text;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ListAdornment;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.ListState;
import kivo.qor.components.listcomponent.PagerStickHelper;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.desktop.Key;
import kivo.qor.preview.Script.Spot;
import kivo.qor.render.Canvas;

/** A horizontal list of cards. A stick helper lets it come to rest only with a card in the middle. */
final class CardsDemo extends ListDemo {
    private static final int DAYS = 12;
    private static final int TYPE_CARD = 0;
    private static final int TYPE_SPACER = 1;

    private static final int CARD_WIDTH = 248;
    /** The left edge of a card in the middle of the list. */
    private static final int MIDDLE_X = (FULL_WIDTH - CARD_WIDTH) / 2;
    /** The distance from one card to the next. */
    private static final int STEP = CARD_WIDTH + GAP;
    private static final int LIST_HEIGHT = HEIGHT - CARD_TOP;
    private static final int CARD_HEIGHT = LIST_HEIGHT - 52;  // leaves room for the dots
    /** The space on both sides of a card's texts. */
    private static final int INSET = 20;

    private static final int DOT_SIZE = 7;
    private static final int DOT_STEP = 15;
    private static final int DOT_Y = CARD_HEIGHT + 22;

    private final ListLinearLayoutManager manager = new ListLinearLayoutManager();

    private static final class Card extends ComponentOwner {
        private final Photo photo;
        private final Text day = boldLabel("", WHITE, 11);
        private final Text name = boldLabel("", WHITE, 22);
        private final Text walk = label("", WHITE, 12);

        Card(Photo photo) {
            super(photo);
            this.photo = photo;
            photo.setLayoutConfig(new ListLayoutConfig(vp(CARD_WIDTH), vp(CARD_HEIGHT))
                    .margins(vp(GAP / 2f), 0, vp(GAP / 2f), 0));
            addLine(day, 16, 18);
            addLine(name, 34, 32);
            addLine(walk, 66, 18);
        }

        private void addLine(Text line, int y, int height) {
            photo.addComponent(line,
                    new LayoutConfig(MATCH_PARENT, vp(height)).margins(vp(INSET), vp(y), vp(INSET), 0));
        }
    }

    /** The position of a card is its day, from 1 on. A spacer at each end lets all cards reach the middle. */
    private static final class Days extends Provider<ComponentOwner> {
        @Override
        public int getItemNumber() {
            return DAYS + 2;  // with the two spacers
        }

        @Override
        public int getItemComponentType(int position) {
            return position >= 1 && position <= DAYS ? TYPE_CARD : TYPE_SPACER;
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
            if (viewType == TYPE_CARD) {
                return new Card(new Photo(/*radius=*/18, /*sunSize=*/54));
            }
            Component spacer = new Component();
            spacer.setLayoutConfig(new ListLayoutConfig(vp((FULL_WIDTH - STEP) / 2f), MATCH_PARENT));
            return new ComponentOwner(spacer);
        }

        @Override
        protected void onBindComponentOwner(ComponentOwner owner, int day) {
            if (owner instanceof Card card) {
                card.photo.show(day - 1);
                card.day.setText("DAY " + day);
                card.name.setText(Photo.nameOf(day - 1));
                card.walk.setText(Photo.describeWalk(day - 1));
            }
        }
    }

    /** Draws a dot for each card, and a violet one that moves along them while the list scrolls. */
    private static final class Dots extends ListAdornment {
        @Override
        protected void afterDrawCallback(Canvas canvas, ListComponent list, ListState state) {
            scaled(canvas, DENSITY, () -> {
                for (int day = 1; day <= DAYS; ++day) {
                    drawDot(canvas, day, PALE);
                }
                Component card = list.getComponentAt(1);  // child 0 may be the first spacer, which is narrower
                if (card != null) {
                    float day = Math.max(1, Math.min(dayInMiddle(list, card), DAYS));
                    // From right to left, the first day has the last dot.
                    drawDot(canvas, list.isRightToLeft() ? DAYS + 1 - day : day, VIOLET);
                }
            });
        }

        /** Returns the day in the middle of the list, as a fraction between two cards. `card` is any of the cards. */
        private static float dayInMiddle(ListComponent list, Component card) {
            // The distance from this card to the middle of the list, in cards to the right.
            float cardsToMiddle = (MIDDLE_X - (float) card.getLeft() / DENSITY) / STEP;
            return list.getChildProviderPosition(card) + (list.isRightToLeft() ? -cardsToMiddle : cardsToMiddle);
        }

        private static void drawDot(Canvas canvas, float day, int color) {
            canvas.drawCircle(dotX(day), DOT_Y + DOT_SIZE / 2f, DOT_SIZE / 2f, fill(color));
        }
    }

    CardsDemo() {
        super("Cards", "TWELVE DAYS ON FOOT");
    }

    @Override
    void build(ComponentContainer container) {
        place(container, list, 0, CARD_TOP, FULL_WIDTH, LIST_HEIGHT);
        list.setListLayoutManager(manager);
        manager.setOrientation(ListLinearLayoutManager.HORIZONTAL);
        list.addListAdornment(new Dots());
        list.setStickHelper(new PagerStickHelper());
        list.setProvider(new Days());
        Keys.stepWithArrows(list, Key.LEFT, Key.RIGHT, step -> list.smoothScrollBy(step * vp(STEP), 0));
    }

    private static float dotX(float day) {
        return FULL_WIDTH / 2f + DOT_STEP * (day - (DAYS + 1) / 2f);
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    void play(Script script) {
        Spot middle = script.center(list);
        expectInMiddle(script, "the first card is in the middle", 1);
        script.drag(middle, middle.plus(-STEP / 4f, 0));
        expectInMiddle(script, "a short drag snaps back", 1);
        script.drag(middle.plus(100, 0), middle.plus(-100, 0));
        expectInMiddle(script, "a longer one snaps on", 2);

        script.fling(middle, middle.plus(-STEP / 4f, 0));
        expectInMiddle(script, "a fling turns to the next card, however short it is", 3);
        jumpTo(script, DAYS - 1);
        for (int i = 0; i < 2; ++i) {  // the second fling leads towards the spacer
            script.fling(middle.plus(100, 0), middle.plus(-100, 0));
            script.tick(SETTLE_MS / 4);
        }
        expectInMiddle(script, "the last card comes to the middle too", DAYS);
    }

    @Override
    void expectAtRest(Script script) {
        super.expectAtRest(script);
        script.expect("a card is in the middle", () -> children().stream().anyMatch(CardsDemo::isInMiddle));
    }

    private static boolean isInMiddle(Component card) {
        return card.getLeft() == vp(MIDDLE_X);
    }

    private void expectInMiddle(Script script, String claim, int day) {
        script.tick(2 * SETTLE_MS);
        Card card = (Card) owner(script, day);
        script.expect(claim, () -> isInMiddle(card.photo));
        card.photo.expectPlace(script, claim, day - 1);
        script.expectPixel(claim, script.pixelIn(list, dotX(day), DOT_Y + DOT_SIZE / 2f), VIOLET);
    }
}
