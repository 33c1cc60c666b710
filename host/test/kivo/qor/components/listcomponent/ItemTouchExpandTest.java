package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.lang.ref.WeakReference;
import java.util.AbstractList;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.function.Supplier;
import java.util.stream.Collectors;
import kivo.qor.components.Component;
import kivo.qor.components.DragInfo;
import kivo.qor.components.ListComponent;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Before;
import org.junit.Test;

/**
 * Tests swiping and dragging of rows. Only the list refers to the ItemTouchExpand, and only that to its callback: both
 * have to stay alive.
 */
public class ItemTouchExpandTest extends RowsFixture {
    private Numbers numbers;
    private WeakReference<ItemTouchExpand> expand;
    private int fingerX;
    private int fingerY;

    /**
     * Lets rows be dragged up and down, and swiped to the right. Records the calls, with the numbers of the rows, and
     * changes the data accordingly.
     */
    private class Rules extends ItemTouchExpandCallback {
        Rules() {
            this(RIGHT);
        }

        Rules(int swipeDirections) {
            super(UP | DOWN, swipeDirections);
        }

        @Override
        public void onSelectedItemUpdated(ComponentOwner owner, int state) {
            super.onSelectedItemUpdated(owner, state);
            events.add((state == STATE_DRAG ? "drag " : state == STATE_SWIPE ? "swipe " : "? ") + number(owner));
        }

        @Override
        public void onSwipeDetected(ComponentOwner owner, int direction) {
            events.add("swiped " + number(owner) + " to " + direction);
            int position = owner.getBindingProviderPosition();
            numbers.data.remove(position);
            numbers.notifyItemRemoved(position);
        }

        @Override
        public boolean onMove(ListComponent source, ComponentOwner dragged, ComponentOwner target) {
            assertSame(list, source);
            events.add("move " + number(dragged) + " to " + number(target));
            int from = dragged.getBindingProviderPosition();
            int to = target.getBindingProviderPosition();
            numbers.data.add(to, numbers.data.remove(from));
            numbers.notifyItemMoved(from, to);
            return true;
        }
    }

    @Before
    public void showRows() throws Exception {
        settleAfter(() -> {
            list.setProvider(numbers = new Numbers(0, 4));
            list.setItemAnimation(new DefaultItemAnimation());
        });
        setRules(Rules::new);
    }

    /** Gives the list a new ItemTouchExpand with new rules, which nothing else keeps alive. */
    private void setRules(Supplier<Rules> rules) throws Exception {
        settleAfter(() -> {
            ItemTouchExpand made = new ItemTouchExpand(rules.get());
            list.setItemTouchExpand(made);
            expand = new WeakReference<>(made);
        });
    }

    private ComponentOwner owner(int position) {
        return list.findComponentOwnerForProviderPosition(position);
    }

    /** Sends the place of the finger, and runs a frame and a garbage collection. */
    private void sendTouch(int action) throws Exception {
        touch(action, fingerX, fingerY);
        frame();
        collectGarbage();
    }

    /** Puts the finger on the middle of the row that is at this position before any scrolling. */
    private void press(int position) throws Exception {
        fingerX = 10;
        fingerY = position * ROW + ROW / 2;
        sendTouch(FINGER_DOWN);
    }

    /** Moves the finger, and then holds it, so that the distance counts and not the speed. */
    private void moveAndHold(int dx, int dy) throws Exception {
        for (int i = 0; i < 5; ++i) {
            fingerX += dx / 5;
            fingerY += dy / 5;
            sendTouch(FINGER_MOVE);
        }
        for (int i = 0; i < 12; ++i) {
            touch(FINGER_MOVE, fingerX, fingerY);
            frame();
        }
    }

    /** Lifts the finger. Returns the rows in view when everything has come to rest. */
    private String release() throws Exception {
        sendTouch(FINGER_UP);
        return shownAfter(() -> {});
    }

    /** Drags row 0 without a long press. Returns the rows in view when everything has come to rest. */
    private String dragFirstRowDownBy(int dy) throws Exception {
        press(0);
        onUiThread(() -> expand.get().startDrag(owner(0)));
        moveAndHold(0, dy);
        return release();
    }

    @Test
    public void swipedRowFollowsTheFingerAndIsRemoved() throws Exception {
        press(1);
        moveAndHold(70, 0);  // more than half the width of the list
        onUiThread(() -> assertEquals(70, row(1).getTranslationX(), 0));
        assertEquals("0 2 3", release());
        assertEquals(List.of("swipe 1", "swiped 1 to " + Rules.RIGHT), takeEvents());
    }

    @Test
    public void rowReturnsAfterShortSwipe() throws Exception {
        onUiThread(() -> expand.get().startSwipe(owner(2)));  // with the next finger
        assertEquals(List.of("swipe 2"), takeEvents());
        press(2);
        moveAndHold(40, 0);  // less than half the width of the list
        // The row starts after the finger, and catches up by 1 pixel at each move.
        onUiThread(() -> assertEquals(40, row(2).getTranslationX(), 3));
        assertEquals("0 1 2 3", release());
        onUiThread(() -> assertEquals(0, row(2).getTranslationX(), 0));
        assertEquals(List.of(), takeEvents());
    }

    @Test
    public void longPressStartsDraggingRow() throws Exception {
        press(3);
        // The long press is over when a timer on another thread says so. Wait for that, but at most 20 seconds.
        for (long start = System.nanoTime(); !takeEvents().contains("drag 3"); frame()) {
            assertTrue("the timer's thread has its turn", System.nanoTime() - start < 20e9);
        }
        moveAndHold(0, -60);
        assertEquals("0 3 1 2", release());
        assertEquals(List.of("move 3 to 2", "move 3 to 1"), takeEvents());
    }

    @Test
    public void hostDecidesWhereRowCanBeDropped() throws Exception {
        List<String> offers = new ArrayList<>();
        setRules(() -> new Rules() {
            /** Excludes row 1. */
            @Override
            public boolean getCanPutOnTop(ListComponent source, ComponentOwner dragged, ComponentOwner target) {
                return source == list && number(dragged) == 0 && number(target) != 1;
            }

            /** Waits until row 0 has been dragged by 60 pixels, and then chooses the second target, once. */
            @Override
            public ComponentOwner selectDropObjective(
                    ComponentOwner dragged, List<ComponentOwner> targets, int x, int y) {
                offers.add(number(dragged) + " at " + x + "," + y + ": "
                        + targets.stream().map(RowsFixture::number).collect(Collectors.toList()));
                return y == 60 && !events.contains("move 0 to 3") ? targets.get(1) : null;
            }
        });

        assertEquals("1 2 3 0", dragFirstRowDownBy(60));
        // The targets are the rows that row 0 touches, but not row 1.
        assertTrue(offers.get(0), offers.get(0).endsWith(": [2]"));
        assertTrue(offers.toString(), offers.contains("0 at 0,60: [2, 3]"));
    }

    @Test
    public void rowWithoutHostObjectIsNoDropTarget() throws Exception {
        // The engine does not find the host object of row 1 any more.
        onUiThread(() -> CallbackHelper.removeFromNative(owner(1).getHandle()));
        assertEquals("1 2 0 3", dragFirstRowDownBy(60));
        assertEquals(List.of("drag 0", "move 0 to 2"), takeEvents());
    }

    @Test
    public void throwingHookPreventsTheMove() throws Exception {
        // Each of the three methods throws once, in the order in which the engine calls them.
        for (String hook : List.of("over", "choose", "move")) {
            setRules(() -> new Rules() {
                private void throwIfTested(String name) {
                    if (name.equals(hook)) {
                        events.add("threw");
                        throw new IllegalStateException("on purpose");
                    }
                }

                @Override
                public boolean getCanPutOnTop(ListComponent source, ComponentOwner dragged, ComponentOwner target) {
                    throwIfTested("over");
                    return true;
                }

                @Override
                public ComponentOwner selectDropObjective(
                        ComponentOwner dragged, List<ComponentOwner> targets, int x, int y) {
                    throwIfTested("choose");
                    return targets.get(0);
                }

                @Override
                public boolean onMove(ListComponent source, ComponentOwner dragged, ComponentOwner target) {
                    throwIfTested("move");
                    return super.onMove(source, dragged, target);
                }
            });
            assertEquals(hook, "0 1 2 3", dragFirstRowDownBy(60));
            assertTrue(hook, takeEvents().contains("threw"));
        }
    }

    @Test
    public void replacedExpansionIsReleased() throws Exception {
        WeakReference<ItemTouchExpand> replaced = expand;
        setRules(Rules::new);
        collectGarbage();
        assertNull(replaced.get());
        assertEquals("1 0 2 3", dragFirstRowDownBy(35));  // the new one works
    }

    @Test
    public void expansionLeavesListWhenAnotherListGetsIt() throws Exception {
        settleAfter(() -> new ListComponent().setItemTouchExpand(expand.get()));  // takes it away from the list
        press(1);
        moveAndHold(70, 0);
        assertEquals("0 1 2 3", release());
        assertEquals(List.of(), takeEvents());
        assertNull(expand.get());
    }

    @Test
    public void defaultDropTargetIsChosenAmongExistingRows() throws Exception {
        onUiThread(() -> {
            Rules rules = new Rules();
            // Of these targets, only the last exists. Row 0 is dragged 55 pixels down; row 2 begins at 50.
            List<ComponentOwner> targets = Arrays.asList(null, new ComponentOwner(null), owner(2));
            int x = 0;
            int y = 55;
            assertSame(owner(2), rules.selectDropObjective(owner(0), targets, x, y));

            assertNull("dragged sideways", rules.selectDropObjective(owner(0), targets, /*x=*/55, /*y=*/0));
        });
    }

    @Test
    public void defaultDropTargetIsNullForInvalidArguments() throws Exception {
        onUiThread(() -> {
            Rules rules = new Rules();
            List<ComponentOwner> targets = List.of(owner(2));
            int x = 0;
            int y = 55;
            assertSame(owner(2), rules.selectDropObjective(owner(0), targets, x, y));

            assertNull(rules.selectDropObjective(/*dragged=*/null, targets, x, y));
            assertNull(rules.selectDropObjective(owner(0), /*targets=*/null, x, y));
            assertEquals(0, rules.nativeChooseDropTarget(/*handle=*/0, owner(0), targets, x, y));
            assertNull(rules.selectDropObjective(owner(0), new AbstractList<>() {
                @Override
                public int size() {
                    return targets.size() + 2;
                }

                @Override
                public ComponentOwner get(int index) {
                    return targets.get(index);  // throws for the last two
                }
            }, x, y));
        });
    }

    @Test
    public void listWithoutSwipesScrollsBeforeItsPage() throws Exception {
        setRules(() -> new Rules(/*swipeDirections=*/0));
        settleAfter(() -> {
            list.setProvider(numbers = new Numbers(0, 12));  // enough rows to scroll
            root.setDraggedListener(Component.DRAG_VERTICAL, new Component.DraggedListener() {
                @Override
                public void onDragStart(Component page, DragInfo info) {
                    events.add("page");
                }
            });
        });
        press(3);
        moveAndHold(0, -50);
        onUiThread(() -> assertTrue("row 3 is at " + row(3).getTop(), row(3).getTop() < 2 * ROW));
        release();
        assertEquals("the page is not dragged", List.of(), takeEvents());
    }

    /**
     * Returns the directions for dragging and for swiping, both thresholds, whether both are enabled, and the margin.
     * The settings are the same for all owners, but 0 without an owner.
     */
    private List<Object> settingsOf(Rules rules, ComponentOwner owner) {
        long h = rules.getHandle();
        long ownerHandle = owner == null ? 0 : owner.getHandle();
        return List.of(rules.nativeGetDragDirs(h, list, owner), rules.nativeGetSwipeDirs(h, list, owner),
                rules.nativeGetSwipeThreshold(h, ownerHandle), rules.nativeGetMoveThreshold(h, ownerHandle),
                rules.isLongPressDragEnabled(), rules.isSwipeEnabled(), rules.getBoundingBoxMargin());
    }

    @Test
    public void settingsOfRulesReadBack() throws Exception {
        onUiThread(() -> {
            Rules rules = new Rules();
            long h = rules.getHandle();
            assertEquals(List.of(Rules.UP | Rules.DOWN, Rules.RIGHT, 0.5f, 0.5f, true, true, 0),
                    settingsOf(rules, owner(0)));

            rules.setDragDirections(Rules.START);
            rules.setSwipeDirections(Rules.END);
            rules.setSwipeThreshold(0.25f);
            rules.setMoveThreshold(0.75f);
            rules.nativeSetSwipeThreshold(h, /*owner=*/0, 9);  // changes nothing
            rules.nativeSetMoveThreshold(h, /*owner=*/0, 9);  // changes nothing
            rules.setLongPressDragEnabled(false);
            rules.setBoundingBoxMargin(7);
            assertEquals(List.of(Rules.START, Rules.END, 0.25f, 0.75f, false, true, 7),
                    settingsOf(rules, owner(0)));

            rules.setSwipeEnabled(false);
            assertEquals(List.of(0, 0, 0f, 0f, false, false, 7), settingsOf(rules, /*owner=*/null));
            assertEquals(0, rules.nativeGetDragDirs(h, /*list=*/null, owner(0)));
        });
    }

    @Test
    public void rowsRecoverAsLongAsItemAnimationsTake() throws Exception {
        onUiThread(() -> {
            Rules rules = new Rules();
            long h = rules.getHandle();
            int millisecondsToMove = 250;  // the defaults of the item animation
            int millisecondsToRemove = 120;
            assertEquals(millisecondsToMove,
                    rules.nativeGetAnimationDuration(h, list, Rules.RECOVER_DRAG, /*dx=*/0, /*dy=*/0));
            assertEquals(millisecondsToRemove,
                    rules.nativeGetAnimationDuration(h, list, Rules.RECOVER_SWIPED, /*dx=*/0, /*dy=*/0));
            assertEquals(0, rules.nativeGetAnimationDuration(
                    h, /*list=*/null, Rules.RECOVER_DRAG, /*dx=*/0, /*dy=*/0));
        });
    }

    @Test
    public void swipeEscapeSpeedReadsBack() throws Exception {
        onUiThread(() -> {
            ItemTouchExpand current = expand.get();
            assertEquals(120, current.getSwipeEscapeSpeed(), 0);
            current.setSwipeEscapeSpeed(2.5f);
            assertEquals(2.5f, current.getSwipeEscapeSpeed(), 0);
        });
    }

    @Test
    public void nullAndHandleZeroChangeNothing() throws Exception {
        onUiThread(() -> {
            for (ComponentOwner none : Arrays.asList(null, new ComponentOwner(null))) {
                expand.get().startDrag(none);
                expand.get().startSwipe(none);
            }
            assertEquals(List.of(), takeEvents());

            // Rules with the handle 0.
            assertEquals(0, new ItemTouchExpand(new Rules() {
                @Override
                public long getNativePtr() {
                    return 0;
                }
            }).getHandle());

            ItemTouchExpand empty = new ItemTouchExpand(/*callback=*/null);
            list.setItemTouchExpand(empty);
            empty.startDrag(owner(0));
            ZeroHandles.of(ItemTouchExpand.class).on(empty).assertAllAreSilent();
            ZeroHandles.of(ItemTouchExpandCallback.class).on(new Rules()).assertAllAreSilent();
        });
    }
}
