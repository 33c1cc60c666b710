package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.lang.reflect.Field;
import java.lang.reflect.Modifier;
import java.util.List;
import java.util.StringJoiner;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListNatives;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.render.Canvas;
import kivo.qor.render.Paint;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.TestOutput;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.Rect;
import org.junit.Before;
import org.junit.Test;

public class ListAdornmentTest extends RowsFixture {
    private static final int RED = 0xFFFF0000;
    private static final int GREEN = 0xFF00FF00;
    private static final int BLUE = 0xFF0000FF;

    private Numbers numbers;

    /**
     * Leaves `size` pixels on the left of row 0, and 2, 3 and 4 times as much above, on the right and below. Records
     * `size` and the space that it was given.
     */
    private class SpaceAroundFirstRow extends ListAdornment {
        final int size;

        SpaceAroundFirstRow(int size) {
            this.size = size;
        }

        @Override
        protected void getItemDeltas(Rect deltas, Component item, ListComponent from, ListState state) {
            if (from == list && ((Row) item).number == 0) {
                events.add(size + " " + deltas);
                deltas.set(size, 2 * size, 3 * size, 4 * size);
            }
        }
    }

    @Before
    public void fillTheList() throws Exception {
        settleAfter(() -> {
            numbers = new Numbers(0, 100);
            numbers.setHasUniqueIdentifier(true);
            list.setProvider(numbers);
        });
    }

    /** Checks the left and the top of the first row, and the top of the next. */
    private void assertRowPositions(List<Integer> expected) throws Exception {
        onUiThread(() -> assertEquals(expected, List.of(row(0).getLeft(), top(row(0)), top(row(1)))));
    }

    @Test
    public void spacesOfAdornmentsAddUpInTheirOrder() throws Exception {
        settleAfter(() -> {
            list.addListAdornment(new SpaceAroundFirstRow(1));
            list.addListAdornment(new SpaceAroundFirstRow(2), /*index=*/0);
            list.addListAdornment(null);  // does nothing
            ListNatives.removeListAdornmentAt(list, /*index=*/-1);  // does nothing
        });
        assertEquals(List.of("2 Rect(0, 0, 0, 0)", "1 Rect(0, 0, 0, 0)"), takeEvents());
        // Row 0 is 100 x 25 pixels large. It has 3 pixels on its left, 6 above it, 9 on its right and 12 below it.
        assertRowPositions(List.of(3, 6, 6 + ROW + 12));
        onUiThread(() -> assertEquals(
                "Rect(0, 0, 112, 43)", list.getAdornedBoundsWithMargins(row(0)).toString()));

        collectGarbage();  // only the list refers to the adornments
        settleAfter(list::invalidateListAdornments);
        assertEquals(List.of("2 Rect(0, 0, 0, 0)", "1 Rect(0, 0, 0, 0)"), takeEvents());

        settleAfter(() -> ListNatives.removeListAdornmentAt(list, /*index=*/0));
        assertRowPositions(List.of(1, 2, 2 + ROW + 4));
    }

    @Test
    public void throwingRemovedOrLostAdornmentTakesNoSpace() throws Exception {
        settleAfter(() -> {
            SpaceAroundFirstRow lost = new SpaceAroundFirstRow(1);
            SpaceAroundFirstRow removed = new SpaceAroundFirstRow(2);
            list.addListAdornment(lost);
            list.addListAdornment(removed);
            list.addListAdornment(new SpaceAroundFirstRow(3) {
                @Override
                protected void getItemDeltas(Rect deltas, Component item, ListComponent l, ListState s) {
                    super.getItemDeltas(deltas, item, l, s);
                    throw new IllegalStateException("thrown by the test");
                }
            });
            CallbackHelper.removeFromNative(lost.getHandle());  // the engine does not find the host object any more
            list.removeListAdornment(removed);
        });
        assertEquals(List.of("3 Rect(0, 0, 0, 0)"), takeEvents());
        assertRowPositions(List.of(0, 0, ROW));
    }

    @Test
    public void adornmentsDrawBelowAndAboveTheItems() throws Exception {
        Canvas[] canvases = new Canvas[2];
        // Red below the rows, which show nothing yet, then a green row, and blue above all.
        assertCornerAfter(RED, () -> list.addListAdornment(new ListAdornment() {
            @Override
            protected void beforeDrawCallback(Canvas canvas, ListComponent from, ListState state) {
                fill(canvases[0] = canvas, RED);
            }
        }));
        assertCornerAfter(GREEN, () -> row(0).setBackground(new ShapeElement(GREEN)));
        assertCornerAfter(BLUE, () -> list.addListAdornment(new ListAdornment() {
            @Override
            protected void afterDrawCallback(Canvas canvas, ListComponent from, ListState state) {
                fill(canvases[1] = canvas, BLUE);
            }
        }, /*index=*/0));

        // The adornments draw on the canvases of the list, also after these were replaced.
        Canvas under = new Canvas();
        Canvas over = new Canvas();
        settleAfter(() -> {
            ListNatives.setCanvas(list, over.getHandle(), under.getHandle());
            list.invalidateListAdornments();
        });
        assertEquals(List.of(under, over), List.of(canvases));
    }

    /** Checks the colour of the upper left pixel in the frame after the task. */
    private void assertCornerAfter(int color, TestEngine.Task task) throws Exception {
        collectGarbage();
        settleAfter(task);
        int[] frame = TestOutput.takeFrame();  // x, y, width, height, and the upper left pixel
        assertEquals(List.of(0, 0, color), List.of(frame[0], frame[1], frame[4]));
    }

    private static void fill(Canvas canvas, int color) {
        canvas.drawColor(color, Paint.BLEND_SOURCE_OVER);
    }

    /**
     * Scrolls until the rows 20 to 23 show, and changes one. From then on, records the state that an adornment gets. It
     * must not have anything left of that scroll and that change.
     */
    private void recordStates() throws Exception {
        settleAfter(() -> {
            list.setItemAnimation(new DefaultItemAnimation());
            list.addListAdornment(new ListAdornment() {
                @Override
                protected void getItemDeltas(Rect d, Component item, ListComponent l, ListState state) {
                    events.add(describe(state));
                }
            });
        });
        settleAfter(() -> list.smoothScrollToPosition(23));
        assertEquals("20 21 22 23", shownAfter(() -> numbers.notifyItemChanged(21)));
        takeEvents();
    }

    @Test
    public void stateTellsOfRemovedItemsAndTheFocusInPreLayout() throws Exception {
        recordStates();
        settleAfter(() -> {
            Component inner = row(21).inner;
            inner.setId(77);
            inner.setSize(5, 5);
            inner.setTouchFocusable(true);
            assertTrue(inner.requestFocus());
        });
        takeEvents();

        settleAfter(() -> {
            numbers.data.subList(0, 3).clear();
            numbers.notifyItemRangeRemoved(0, 3);
            numbers.notifyItemChanged(19);  // sets trackOldChangeOwner
        });
        // 3 of the 100 items were removed. The row with the focus has moved from position 21 to 18.
        assertStateHas("layoutStateStep=1", "isInPreLayout=true", "listItemCount=97",
                "previousLaidLayoutItemCount=100", "deletedNotLaidItemCountSincePreviousLayout=3",
                "isDateSetStructureModified=false", "isOperaSimpleAnimations=true",
                "willOperaPredictiveAnimations=true", "trackOldChangeOwner=true",
                "isInListMeasuringState=false", "focusedListItemPosition=18",
                "focusedListItemId=" + numbers.getComponentId(18), "focusedSubChildViewId=77");
    }

    @Test
    public void stateTellsOfAnInsertionInTheLayoutAfterIt() throws Exception {
        recordStates();
        settleAfter(() -> {
            numbers.data.add(22, 500);
            numbers.notifyItemInserted(22);
        });
        assertStateHas("layoutStateStep=2", "isDateSetStructureModified=true", "isInPreLayout=false",
                "willOperaPredictiveAnimations=true", "trackOldChangeOwner=false");
    }

    @Test
    public void stateAnnouncesOnlySimpleAnimationsForNewData() throws Exception {
        recordStates();
        settleAfter(numbers::notifyDataChanged);
        assertStateHas("isOperaSimpleAnimations=true", "willOperaPredictiveAnimations=false");
    }

    @Test
    public void stateHasTheRestOfASmoothScrollDown() throws Exception {
        recordStates();
        settleAfter(() -> list.smoothScrollToPosition(60));
        assertStateHas("targetScrollPosition=60", "surplusScrollHorizontal=0",
                "surplusScrollVertical=[1-9]\\d*", "isOperaSimpleAnimations=false");
    }

    @Test
    public void stateHasTheRestOfASmoothScrollSideways() throws Exception {
        recordStates();
        settleAfter(() -> ((ListLinearLayoutManager) list.getListLayoutManager())
                .setOrientation(ListLayoutManager.HORIZONTAL));
        settleAfter(() -> list.smoothScrollBy(5 * SIZE, 0));
        assertStateHas("surplusScrollHorizontal=[1-9]\\d*", "surplusScrollVertical=0");
    }

    @Test
    public void stateTellsWhenTheListMeasuresItsOwnHeight() throws Exception {
        recordStates();
        settleAfter(() -> {
            list.setSize(SIZE, Component.MATCH_CONTENT);
            list.invalidateListAdornments();
        });
        assertStateHas("isInListMeasuringState=true", "isInPreLayout=false", "targetScrollPosition=-1");
    }

    /** Checks that one of the recorded states has all these fields, which are regular expressions. */
    private void assertStateHas(String... fields) {
        List<String> states = takeEvents();
        assertTrue(states.toString(), states.stream().anyMatch(
                state -> List.of(fields).stream().allMatch(f -> state.matches(".* " + f + " .*"))));
    }

    /** Returns all fields and their values, each with a space before and after it. */
    private static String describe(ListState state) {
        StringJoiner fields = new StringJoiner(" ", " ", " ");
        for (Field field : ListState.class.getFields()) {
            try {
                if (!Modifier.isStatic(field.getModifiers())) {
                    fields.add(field.getName() + "=" + field.get(state));
                }
            } catch (IllegalAccessException failure) {
                throw new AssertionError(failure);
            }
        }
        return fields.toString();
    }
}
