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

    /** Lets rows be dragged up and down, and swiped to the right. Records that, and changes the data accordingly. */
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
        shownAfter(() -> {
            list.setProvider(numbers = new Numbers(0, 4));
            list.setItemAnimation(new DefaultItemAnimation());
        });
        setRules(Rules::new);
    }

    private void setRules(Supplier<Rules> rules) throws Exception {
        shownAfter(() -> {
            ItemTouchExpand made = new ItemTouchExpand(rules.get());
            list.setItemTouchExpand(made);
            expand = new WeakReference<>(made);
        });
    }

    private ComponentOwner owner(int position) {
        return list.findComponentOwnerForProviderPosition(position);
    }

    private void sendTouch(int action) throws Exception {
        touch(action, fingerX, fingerY);
        frame();
        collectGarbage();
    }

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

    private String dragFirstRowDownBy(int dy) throws Exception {
        press(0);
        onUiThread(() -> expand.get().startDrag(owner(0)));
        moveAndHold(0, dy);
        return release();
    }

    @Test
    public void swipedRowFollowsTheFingerAndIsRemoved() throws Exception {
        press(1);
        moveAndHold(70, 0);
        onUiThread(() -> assertEquals(70, row(1).getTranslationX(), 0));
        assertEquals("0 2 3", release());
        assertEquals(List.of("swipe 1", "swiped 1 to " + Rules.RIGHT), takeEvents());
    }

    @Test
    public void rowReturnsAfterAShortSwipe() throws Exception {
        onUiThread(() -> expand.get().startSwipe(owner(2)));
        assertEquals(List.of("swipe 2"), takeEvents());
        press(2);
        moveAndHold(40, 0);  // after such a short way, the row is still some pixels behind the finger
        onUiThread(() -> assertEquals(40, row(2).getTranslationX(), 3));
        assertEquals("0 1 2 3", release());
        onUiThread(() -> assertEquals(0, row(2).getTranslationX(), 0));
        assertEquals(List.of(), takeEvents());
    }

    @Test
    public void longPressStartsDraggingARow() throws Exception {
        press(3);
        for (long start = System.nanoTime(); !takeEvents().contains("drag 3"); frame()) {
            assertTrue("the timer's thread has its turn", System.nanoTime() - start < 20e9);
        }
        moveAndHold(0, -60);
        assertEquals("0 3 1 2", release());
        assertEquals(List.of("move 3 to 2", "move 3 to 1"), takeEvents());
    }

    @Test
    public void hostDecidesWhereARowCanBeDropped() throws Exception {
        List<String> offers = new ArrayList<>();
        setRules(() -> new Rules() {
            @Override
            public boolean getCanPutOnTop(ListComponent source, ComponentOwner dragged, ComponentOwner target) {
                return source == list && number(dragged) == 0 && number(target) != 1;
            }

            @Override
            public ComponentOwner selectDropObjective(
                    ComponentOwner dragged, List<ComponentOwner> targets, int x, int y) {
                offers.add(number(dragged) + " at " + x + "," + y + ": "
                        + targets.stream().map(RowsFixture::number).collect(Collectors.toList()));
                // By default, the engine would choose the nearest row, and sooner.
                return y == 60 && !events.contains("move 0 to 3") ? targets.get(1) : null;
            }
        });
        assertEquals("1 2 3 0", dragFirstRowDownBy(60));
        assertTrue(offers.get(0), offers.get(0).endsWith(": [2]"));
        assertTrue(offers.toString(), offers.contains("0 at 0,60: [2, 3]"));
    }

    @Test
    public void rowWithoutHostObjectIsNoDropTarget() throws Exception {
        onUiThread(() -> CallbackHelper.removeFromNative(owner(1).getHandle()));
        assertEquals("1 2 0 3", dragFirstRowDownBy(60));
        assertEquals(List.of("drag 0", "move 0 to 2"), takeEvents());
    }

    @Test
    public void throwingHookPreventsTheMove() throws Exception {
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
    public void replacedOrRemovedExpansionIsReleased() throws Exception {
        WeakReference<ItemTouchExpand> first = expand;
        setRules(Rules::new);
        collectGarbage();
        assertNull(first.get());
        assertEquals("1 0 2 3", dragFirstRowDownBy(35));

        takeEvents();
        shownAfter(() -> new ListComponent().setItemTouchExpand(expand.get()));  // takes it away from the list
        press(1);
        moveAndHold(70, 0);
        assertEquals("1 0 2 3", release());
        assertEquals(List.of(), takeEvents());
        assertNull(expand.get());
    }

    @Test
    public void defaultDropTargetIsChosenAmongExistingRows() throws Exception {
        onUiThread(() -> {
            Rules rules = new Rules();
            List<ComponentOwner> targets = Arrays.asList(null, new ComponentOwner(null), owner(2));
            assertSame(owner(2), rules.selectDropObjective(owner(0), targets, 0, 55));
            assertNull(rules.selectDropObjective(owner(0), targets, 55, 0));
            assertNull(rules.selectDropObjective(null, targets, 0, 55));
            assertNull(rules.selectDropObjective(owner(0), null, 0, 55));
            assertEquals(0, rules.nativeChooseDropTarget(0, owner(0), targets, 0, 55));
            assertNull(rules.selectDropObjective(owner(0), new AbstractList<>() {
                @Override
                public int size() {
                    return 5;
                }

                @Override
                public ComponentOwner get(int index) {
                    return targets.get(index);  // throws
                }
            }, 0, 55));
        });
    }

    @Test
    public void listWithoutSwipesScrollsBeforeItsPage() throws Exception {
        setRules(() -> new Rules(0));
        shownAfter(() -> {
            list.setProvider(numbers = new Numbers(0, 12));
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
        assertEquals(List.of(), takeEvents());
    }

    private List<Object> settingsOf(Rules rules, ComponentOwner owner) {
        long h = rules.getHandle();
        long ownerHandle = owner == null ? 0 : owner.getHandle();
        return List.of(rules.nativeGetDragDirs(h, list, owner), rules.nativeGetSwipeDirs(h, list, owner),
                rules.nativeGetSwipeThreshold(h, ownerHandle), rules.nativeGetMoveThreshold(h, ownerHandle),
                rules.nativeGetLongPressDragEnabled(h), rules.nativeGetItemViewSwipeEnabled(h),
                rules.nativeGetMarginOfBoundingBox(h));
    }

    @Test
    public void settingsAreReadBack() throws Exception {
        onUiThread(() -> {
            Rules rules = new Rules();
            long h = rules.getHandle();
            // The directions are bits: 3 is UP and DOWN, 8 is RIGHT, 16 is START and 32 is END.
            assertEquals(List.of(3, 8, 0.5f, 0.5f, true, true, 0), settingsOf(rules, owner(0)));
            rules.nativeSetDefaultDragDirs(h, Rules.START);
            rules.nativeSetDefaultSwipeDirs(h, Rules.END);
            rules.nativeSetSwipeThreshold(h, owner(1).getHandle(), 0.25f);
            rules.nativeSetMoveThreshold(h, owner(1).getHandle(), 0.75f);
            rules.nativeSetSwipeThreshold(h, 0, 9);
            rules.nativeSetMoveThreshold(h, 0, 9);
            rules.nativeSetLongPressDragEnabled(h, false);
            rules.nativeSetMarginOfBoundingBox(h, 7);
            assertEquals(List.of(16, 32, 0.25f, 0.75f, false, true, 7), settingsOf(rules, owner(0)));
            rules.nativeSetItemViewSwipeEnabled(h, false);
            assertEquals(List.of(0, 0, 0f, 0f, false, false, 7), settingsOf(rules, null));
            assertEquals(0, rules.nativeGetDragDirs(h, null, owner(0)));

            assertEquals(250, rules.nativeGetAnimationDuration(h, list, Rules.RECOVER_DRAG, 0, 0));
            assertEquals(120, rules.nativeGetAnimationDuration(h, list, Rules.RECOVER_SWIPED, 0, 0));
            assertEquals(0, rules.nativeGetAnimationDuration(h, null, Rules.RECOVER_DRAG, 0, 0));

            ItemTouchExpand bound = expand.get();
            assertEquals(120, bound.nativeGetSwipeEscapeSpeed(bound.getHandle()), 0);
            bound.nativeSetSwipeEscapeSpeed(bound.getHandle(), 2.5f);
            assertEquals(2.5f, bound.nativeGetSwipeEscapeSpeed(bound.getHandle()), 0);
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
            assertEquals(0, new ItemTouchExpand(new Rules() {
                @Override
                public long getNativePtr() {
                    return 0;
                }
            }).getHandle());
            ItemTouchExpand empty = new ItemTouchExpand(null);
            list.setItemTouchExpand(empty);
            empty.startDrag(owner(0));
            ZeroHandles.of(ItemTouchExpand.class).on(empty).assertTheRestIsSilent();
            ZeroHandles.of(ItemTouchExpandCallback.class).on(new Rules()).assertTheRestIsSilent();
        });
    }
}
