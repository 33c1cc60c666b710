package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.util.List;
import java.util.function.Supplier;
import kivo.qor.components.ListComponent;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Before;
import org.junit.Test;

/**
 * Tests the stick helpers, which make a list rest only where a row is aligned. The list is 100 pixels high and its rows
 * 30, so that it has to scroll differently to align a row at the start, the centre or the end.
 */
public class StickHelpersTest extends RowsFixture {
    private static final int ROW_HEIGHT = 30;
    private static final int CENTERED_TOP = (SIZE - ROW_HEIGHT) / 2;

    @Before
    public void showRows() throws Exception {
        Numbers numbers = new Numbers(0, 200);
        numbers.height = ROW_HEIGHT;
        settleAfter(() -> list.setProvider(numbers));
    }

    /** Returns a helper. `type` is one of its STICK constants, which say where it aligns rows. */
    private static LinearStickHelper linear(int type) {
        LinearStickHelper helper = new LinearStickHelper();
        helper.setStickType(type);
        return helper;
    }

    /** Returns the number of the row that begins at `top`; -1 if there is none. */
    private int rowAt(int top) throws Exception {
        int[] number = {-1};
        onUiThread(() -> {
            Row row = (Row) list.findChildViewUnder(1, top + 1);
            number[0] = row != null && top(row) == top ? row.number : -1;
        });
        return number[0];
    }

    /** Scrolls to where no row is aligned: the rows 50 to 53 begin at -4, 26, 56 and 86. */
    private void jumpBetweenRows() throws Exception {
        settleAfter(() -> ((ListLinearLayoutManager) list.getListLayoutManager())
                .scrollToPositionWithOffset(50, -4));
    }

    @Test
    public void eachHelperAlignsRowsAtRestAndAfterFlings() throws Exception {
        // At rest, the helper aligns `alignedRow`, the nearest one, so that it begins at `top`. A fling then moves the
        // list by `minFlung` to `maxFlung` rows.
        record Case(String name, Supplier<StickHelper> helper, int top, int alignedRow, int minFlung, int maxFlung) {}
        for (Case each : List.of(
                new Case("start", () -> linear(LinearStickHelper.STICK_START), 0, 50, 2, 10),
                new Case("centre", LinearStickHelper::new, CENTERED_TOP, 51, 2, 10),
                new Case("end", () -> linear(LinearStickHelper.STICK_END), SIZE - ROW_HEIGHT, 52, 2, 10),
                new Case("pager", PagerStickHelper::new, CENTERED_TOP, 51, 1, 1),
                new Case("decelerate", DecelerateStickHelper::new, CENTERED_TOP, 51, 2, 100))) {
            onUiThread(() -> list.setStickHelper(null));
            jumpBetweenRows();
            settleAfter(() -> list.setStickHelper(each.helper.get()));
            assertEquals(each.name, each.alignedRow, rowAt(each.top));

            collectGarbage();  // only the list references the helper
            settleAfter(() -> {
                // Like a finger before it flings. The pager would otherwise stay at the row that is aligned already.
                list.scrollBy(0, 2);
                list.fling(0, 3000);
            });
            int moved = rowAt(each.top) - each.alignedRow;
            assertTrue(each.name + " moved by " + moved, moved >= each.minFlung && moved <= each.maxFlung);
        }
    }

    @Test
    public void unknownStickTypeIsIgnored() {
        LinearStickHelper helper = linear(LinearStickHelper.STICK_END + 1);
        assertEquals(LinearStickHelper.STICK_CENTER, helper.getStickType());
    }

    @Test
    public void flingMovesAtMostTheMaximumPositionOffset() throws Exception {
        LinearStickHelper helper = linear(LinearStickHelper.STICK_START);
        assertEquals("by default", 10, helper.getMaxItemsPerFling());
        helper.setMaxItemsPerFling(3);
        settleAfter(() -> list.setStickHelper(helper));
        settleAfter(() -> list.fling(0, 6000));
        assertEquals(3, rowAt(0));
    }

    @Test
    public void helperMovedToAnotherListLeavesTheFirst() throws Exception {
        StickHelper helper = linear(LinearStickHelper.STICK_START);
        ListComponent other = column(new ListComponent(), new Numbers(0, 10));
        settleAfter(() -> {
            list.setStickHelper(helper);
            other.setStickHelper(helper);
        });
        settleAfter(() -> list.smoothScrollBy(0, ROW_HEIGHT + 4));
        assertEquals("without a helper, row 1 is not aligned", 1, rowAt(-4));

        settleAfter(() -> {
            list.setStickHelper(helper);
            other.setStickHelper(null);  // must not take the helper away from the list
        });
        settleAfter(() -> list.smoothScrollBy(0, ROW_HEIGHT + 4));
        assertEquals(2, rowAt(0));
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            LinearStickHelper helper = new DecelerateStickHelper();
            ZeroHandles.of(StickHelper.class).on(helper).assertAllAreSilent();
            ZeroHandles.of(LinearStickHelper.class).on(helper).assertAllAreSilent();
        });
    }
}
