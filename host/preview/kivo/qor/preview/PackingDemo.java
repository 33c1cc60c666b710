package kivo.qor.preview;

import static kivo.qor.components.Component.MATCH_PARENT;
import static kivo.qor.preview.Kit.*;

import java.util.ArrayList;
import java.util.List;
import kivo.multimodalinput.event.TouchEvent;
import kivo.qor.animation.Animator;
import kivo.qor.animation.AnimatorValue;
import kivo.qor.components.Alignment;
import kivo.qor.components.Button;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.DirectionalLayout.LayoutConfig;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.Text;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.components.element.VectorElement;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.DefaultItemAnimation;
import kivo.qor.components.listcomponent.ItemTouchExpand;
import kivo.qor.components.listcomponent.ItemTouchExpandCallback;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.Provider;
import kivo.qor.preview.Script.Spot;

/** A list that can be edited. Each change is made in `things` and then reported, so that the list animates it. */
final class PackingDemo extends ListDemo {
    private static final List<String> NAMES = List.of("Boots", "Map", "Tent", "Stove", "Compass",
            "Rain jacket", "Head torch", "Water bottle", "Sleeping bag", "First aid kit", "Pocket knife",
            "Sun hat", "Matches", "Chocolate");
    private static final int INITIAL_COUNT = 7;
    /** The path of an icon with two lines. It shows that a row can be dragged. */
    private static final String GRIP = "M5 9h14M5 15h14";

    private static final int ROW_HEIGHT = 52;
    private static final int ROW_GAP = 8;
    private static final int MARK_SIZE = 22;
    private static final int BUTTON_HEIGHT = 40;
    private static final int BUTTON_WIDTH = (FULL_WIDTH - 2 * PADDING - GAP) / 2;
    private static final int BUTTON_Y = HEIGHT - PADDING - BUTTON_HEIGHT;

    private record Thing(String name, boolean packed) {}

    private final List<Thing> things = new ArrayList<>();
    private int usedNameCount;
    private final ThingProvider provider = new ThingProvider();
    private final ListLinearLayoutManager manager = new ListLinearLayoutManager();
    private final Text status = label("", VIOLET, 10);
    private final Button add = button("Add a thing", VIOLET);
    private final Button pack = button("Pack the next", TEAL);
    private final Gestures gestures = new Gestures();
    /**
     * Runs while a dropped row moves to its place, and ends with `putDown`. The list does not report that the row has
     * arrived, so this takes as long as the list's animation.
     */
    private final AnimatorValue settling = new AnimatorValue();
    /** The row that is dragged, or moves to its place after that; null if there is none. */
    private Component lifted;

    private static final class Row extends ComponentOwner {
        private final Component mark = new Component();
        private final Text name = label("", INK, 14);

        Row(DirectionalLayout row) {
            super(row);
            row.setLayoutConfig(new ListLayoutConfig(MATCH_PARENT, vp(ROW_HEIGHT))
                    .margins(vp(PADDING), 0, vp(PADDING), vp(ROW_GAP)));
            ShapeElement draggedBackground = rounded(10, DUSK);
            draggedBackground.setStroke(vp(1.5f), VIOLET);
            row.setBackground(new StateElement(StateElement.SELECTED, draggedBackground, rounded(10, MIST)));
            row.setRoundedContour(vp(10));
            row.setAlignment(Alignment.VERTICAL_CENTER);
            row.setPadding(vp(RADIUS), 0, vp(RADIUS), 0);
            row.addComponent(mark, new LayoutConfig(vp(MARK_SIZE), vp(MARK_SIZE)).marginsRelative(0, 0, vp(GAP), 0));
            name.setTextAlignment(Text.ALIGN_START | Text.ALIGN_VERTICAL_CENTER);
            row.addComponent(name, new LayoutConfig(0, MATCH_PARENT).weight(1));
            row.addComponent(showing(icon(MARK_SIZE, GRIP, 0, PALE)), new LayoutConfig(vp(MARK_SIZE), vp(MARK_SIZE)));
        }

        void show(Thing thing) {
            VectorElement circle =
                    icon(MARK_SIZE, CIRCLE, thing.packed ? TEAL : WHITE, thing.packed ? TEAL : PALE);
            circle.addPath(CHECK_MARK, 0, WHITE, 2);  // can't be seen in a white circle
            mark.setBackground(circle);
            name.setText(thing.name);
            name.setTextColor(thing.packed ? MUTED : INK);
        }
    }

    private final class ThingProvider extends Provider<Row> {
        @Override
        public int getItemNumber() {
            return things.size();
        }

        @Override
        protected Row onCreateComponentOwner(ListComponent list, int viewType) {
            return new Row(new DirectionalLayout(DirectionalLayout.HORIZONTAL));
        }

        @Override
        protected void onBindComponentOwner(Row row, int position) {
            row.show(things.get(position));
        }
    }

    private final class Gestures extends ItemTouchExpandCallback {
        Gestures() {
            super(/*dragDirections=*/UP | DOWN, /*swipeDirections=*/LEFT | RIGHT);
        }

        @Override
        public void onSelectedItemUpdated(ComponentOwner owner, int state) {
            super.onSelectedItemUpdated(owner, state);
            if (state == STATE_DRAG) {
                lift(owner.getComponent());
            }
        }

        /** Runs `settling` for as long as the list moves a dropped row to its place. */
        void settle() {
            settling.setDuration(getAnimationDuration(list, RECOVER_DRAG));
            settling.start();
        }

        @Override
        public boolean onMove(ListComponent list, ComponentOwner dragged, ComponentOwner target) {
            int from = dragged.getBindingProviderPosition();
            int to = target.getBindingProviderPosition();
            if (from == ComponentOwner.NO_POSITION || to == ComponentOwner.NO_POSITION) {
                return false;
            }
            things.add(to, things.remove(from));
            provider.notifyItemMoved(from, to);
            status.setText("Moved " + things.get(to).name);
            return true;
        }

        @Override
        public void onSwipeDetected(ComponentOwner owner, int direction) {
            int position = owner.getBindingProviderPosition();
            if (position != ComponentOwner.NO_POSITION) {
                status.setText("Removed " + things.remove(position).name);
                provider.notifyItemRemoved(position);
            }
        }
    }

    PackingDemo() {
        super("Edit", "SWIPE AWAY, OR HOLD AND DRAG");
        // The first two things are packed.
        while (things.size() < INITIAL_COUNT) {
            things.add(new Thing(nextName(), things.size() < 2));
        }
    }

    @Override
    void build(ComponentContainer card) {
        place(card, status, FULL_WIDTH - PADDING - 130, 4, 130, CARD_TOP - 4)
                .setTextAlignment(Text.ALIGN_RIGHT | Text.ALIGN_VERTICAL_CENTER);
        place(card, list, 0, CARD_TOP, FULL_WIDTH, BUTTON_Y - PADDING - CARD_TOP);
        list.setListLayoutManager(manager);
        list.setItemAnimation(new DefaultItemAnimation());
        list.setItemTouchExpand(new ItemTouchExpand(gestures));
        settling.setStateChangedListener(new Animator.StateChangedListener() {
            @Override
            public void onEnd(Animator animator) {
                putDown();
            }
        });
        list.setProvider(provider);
        list.setForwardTouchListener((self, event, visibleLeft, visibleTop, action, pointers) -> {
            if (lifted != null && (action == TouchEvent.UP || action == TouchEvent.CANCEL)) {
                gestures.settle();  // the finger drops the row
            }
            return true;  // the rows still get the touch
        });
        place(card, add, PADDING, BUTTON_Y, BUTTON_WIDTH, BUTTON_HEIGHT).setClickedListener(self -> addThing());
        place(card, pack, FULL_WIDTH - PADDING - BUTTON_WIDTH, BUTTON_Y, BUTTON_WIDTH, BUTTON_HEIGHT)
                .setClickedListener(self -> packNext());
    }

    /** Marks a dragged row and draws it above the others. The list does not do that by itself. */
    private void lift(Component row) {
        settling.stop();
        putDown();  // the row before, which may still be moving to its place
        lifted = row;
        row.setSelected(true);
        row.setTranslationZ(1);
    }

    private void putDown() {
        if (lifted != null) {
            lifted.setSelected(false);
            lifted.setTranslationZ(0);
            lifted = null;
        }
    }

    private String nextName() {
        return NAMES.get(usedNameCount++ % NAMES.size());
    }

    /** Inserts a thing as the second row in view, where it is easily seen. */
    private void addThing() {
        int position = Math.min(manager.findFirstVisiblePosition() + 1, things.size());
        things.add(position, new Thing(nextName(), false));
        provider.notifyItemInserted(position);
        status.setText("Added " + things.get(position).name);
    }

    private void packNext() {
        for (int position = 0; position < things.size(); ++position) {
            Thing thing = things.get(position);
            if (!thing.packed) {
                things.set(position, new Thing(thing.name, true));
                provider.notifyItemChanged(position);
                status.setText("Packed " + thing.name);
                return;
            }
        }
        status.setText("All is packed");
    }

    // The script. ---------------------------------------------------------------------------------

    @Override
    void play(Script script) {
        expectThings(script, "two things are packed", "+Boots +Map Tent Stove Compass");
        Spot second = script.center(item(script, 1));
        script.drag(second, second.plus(60, 0));
        expectThings(script, "a short swipe comes back", "+Boots +Map Tent Stove Compass");
        playSwipe(script, second);
        playDrag(script, second);
        playButtons(script);
    }

    /** Swipes the second row away. `second` is the middle of that row, also in `playDrag`. */
    private void playSwipe(Script script, Spot second) {
        Component tent = item(script, 2);
        script.press(second.plus(-100, 0));
        script.moveTo(second.plus(130, 0));
        script.expectPixel("a swiped row follows the finger", second, WHITE);
        script.release();
        // While the tent slides, it is seen below the place that the layout has given it.
        script.tickUntil("the rows below slide up", () -> tent.getLocationOnScreen()[1]
                > list.getLocationOnScreen()[1] + tent.getTop());
        expectThings(script, "the swiped row is gone", "+Boots Tent Stove Compass");
    }

    /** Drags the second row down by two rows. */
    private void playDrag(Script script, Spot second) {
        script.press(second);
        script.tick(Script.LONG_PRESS_MS);
        script.tickUntilPixel("a long press lifts a row", second, DUSK);
        // Half a row too far, so that the lifted row covers a part of the next one.
        Spot lower = second.plus(0, 2.5f * (ROW_HEIGHT + ROW_GAP));
        script.moveTo(lower);
        script.expectPixel("the lifted row lies on top of those that it passes", lower.plus(0, ROW_HEIGHT / 3f), DUSK);
        script.release();
        expectThings(script, "the row is dropped two rows down", "+Boots Stove Compass Tent");
    }

    /** Adds a thing, and packs the next one. */
    private void playButtons(Script script) {
        script.tap(add);
        script.tickUntilPixel("a new row gets its room, and fades in", pixelInRow(script, 1, 5, 0), WHITE);
        expectThings(script, "the new row is the second", "+Boots Water Stove Compass Tent");
        script.tap(pack);
        script.tick(Script.FRAME_MS);
        // While a row is cross-faded, its old component is still a child.
        script.expect("a changed row is cross-faded", () -> list.getChildCount() > things.size());
        expectThings(script, "the changed row has its tick", "+Boots +Water Stove Compass Tent");
    }

    @Override
    void expectAtRest(Script script) {
        super.expectAtRest(script);
        script.expect("the rows show the things in their order", this::areRowsInOrder);
        script.expect("no row is left marked", () -> lifted == null);
    }

    private boolean areRowsInOrder() {
        List<Component> rows = children();
        for (int i = 0; i < rows.size(); ++i) {
            Row row = (Row) list.findContainingComponentOwner(rows.get(i));
            Thing thing = things.get(list.getChildProviderPosition(rows.get(0)) + i);
            if (!row.name.getText().equals(thing.name)
                    || rows.get(i).getTop() != rows.get(0).getTop() + i * vp(ROW_HEIGHT + ROW_GAP)) {
                return false;
            }
        }
        return rows.isEmpty() == things.isEmpty();
    }

    /** Returns the pixel x vp from the left edge of the row, and y vp below its middle. */
    private Spot pixelInRow(Script script, int position, float x, float y) {
        return script.pixelIn(list, PADDING + x, position * (ROW_HEIGHT + ROW_GAP) + ROW_HEIGHT / 2f + y);
    }

    /**
     * Checks the first rows, once nothing moves. `expected` has the first word of each name, with a plus if the thing
     * is packed.
     */
    private void expectThings(Script script, String claim, String expected) {
        script.tick(SETTLE_MS);
        script.expect(claim, () -> list.getChildCount() == things.size());
        String[] words = expected.split(" ");
        for (int position = 0; position < words.length; ++position) {
            boolean packed = words[position].startsWith("+");
            String word = words[position].substring(packed ? 1 : 0);
            int index = position;
            Row row = (Row) owner(script, position);
            script.expect(claim, () -> things.get(index).name.startsWith(word)
                    && row.name.getText().equals(things.get(index).name));
            Spot circle = pixelInRow(script, position, RADIUS + MARK_SIZE / 2f, -6);  // above the check mark
            script.expectPixel(claim, circle, packed ? TEAL : WHITE);
            script.expectPixel(claim, pixelInRow(script, position, 5, 0), MIST);
        }
    }
}
