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

/** Rows of 30, so that the start, the centre and the end of the list are three different places. */
public class StickHelpersTest extends RowsFixture {
    private static final int HEIGHT = 30;
    private static final int CENTERED = (SIZE - HEIGHT) / 2;

    @Before
    public void showRows() throws Exception {
        Numbers numbers = new Numbers(0, 200);
        numbers.height = HEIGHT;
        shownAfter(() -> list.setProvider(numbers));
    }

    private static LinearStickHelper linear(int type) {
        LinearStickHelper helper = new LinearStickHelper();
        helper.setStickType(type);
        return helper;
    }

    /** The number of the row that begins there, or -1. */
    private int rowAt(int top) throws Exception {
        int[] number = {-1};
        onUiThread(() -> {
            Row row = (Row) list.findChildViewUnder(1, top + 1);
            number[0] = row != null && top(row) == top ? row.number : -1;
        });
        return number[0];
    }

    private void jumpBetweenRows() throws Exception {
        shownAfter(() -> ((ListLinearLayoutManager) list.getListLayoutManager())
                .scrollToPositionWithOffset(50, -4));
    }

    @Test
    public void eachHelperAlignsTheListAndEndsItsFlingsOnAnItem() throws Exception {
        record Case(String name, Supplier<StickHelper> helper, int top, int aligned, int least, int most) {}
        for (Case each : List.of(
                new Case("start", () -> linear(LinearStickHelper.STICK_START), 0, 50, 2, 10),
                new Case("centre", LinearStickHelper::new, CENTERED, 51, 2, 10),
                new Case("end", () -> linear(LinearStickHelper.STICK_END), SIZE - HEIGHT, 52, 2, 10),
                new Case("pager", PagerStickHelper::new, CENTERED, 51, 1, 1),
                new Case("decelerate", DecelerateStickHelper::new, CENTERED, 51, 2, 100))) {
            onUiThread(() -> list.setStickHelper(null));
            jumpBetweenRows();
            shownAfter(() -> list.setStickHelper(each.helper.get()));
            assertEquals(each.name, each.aligned, rowAt(each.top));

            collectGarbage();  // only the list has the helper
            shownAfter(() -> {
                list.scrollBy(0, 2);  // as the finger has before it lets go
                list.fling(0, 3000);
            });
            int moved = rowAt(each.top) - each.aligned;
            assertTrue(each.name + " moved by " + moved, moved >= each.least && moved <= each.most);
        }
    }

    @Test
    public void aFlingMovesNoFurtherThanItsLimit() throws Exception {
        LinearStickHelper helper = new LinearStickHelper();
        long h = helper.getHandle();
        shownAfter(() -> {
            helper.setStickType(4);
            assertEquals(LinearStickHelper.STICK_CENTER, helper.nativeGetStickType(h));
            assertEquals(10, helper.nativeGetMaxPositionOffsetForFling(h));
            helper.setStickType(LinearStickHelper.STICK_START);
            helper.nativeSetMaxPositionOffsetForFling(h, 3);
            list.setStickHelper(helper);
        });
        shownAfter(() -> list.fling(0, 6000));
        assertEquals(3, rowAt(0));
    }

    @Test
    public void aHelperThatWentToAnotherListIsNoLongerOfThisOne() throws Exception {
        StickHelper helper = linear(LinearStickHelper.STICK_START);
        ListComponent other = column(new ListComponent(), new Numbers(0, 10));
        shownAfter(() -> {
            list.setStickHelper(helper);
            other.setStickHelper(helper);
        });
        shownAfter(() -> list.smoothScrollBy(0, 34));
        assertEquals(1, rowAt(-4));
        shownAfter(() -> {
            list.setStickHelper(helper);
            other.setStickHelper(null);
        });
        shownAfter(() -> list.smoothScrollBy(0, 34));
        assertEquals(2, rowAt(0));
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            LinearStickHelper helper = new DecelerateStickHelper();
            ZeroHandles.of(StickHelper.class).on(helper).assertTheRestIsSilent();
            ZeroHandles.of(LinearStickHelper.class).on(helper).assertTheRestIsSilent();
        });
    }
}
