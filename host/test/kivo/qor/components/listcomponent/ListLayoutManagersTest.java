package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.util.List;
import java.util.function.Supplier;
import java.util.stream.Collectors;
import java.util.stream.IntStream;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.styles.Style;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Test;

/**
 * Tests the linear, grid and staggered grid layout managers of a list of 100 x 100 pixels. Rows are 25 pixels high. In
 * a grid with four lanes they are also 25 pixels wide.
 */
public class ListLayoutManagersTest extends RowsFixture {
    private static final int LANES = 4;

    /** Every fifth item is a header across all lanes. */
    private static class Headers extends LaneInfoHelper {
        int laneCountCalls;

        @Override
        public int getLaneCountAt(int position) {
            ++laneCountCalls;
            return position % 5 == 0 ? LANES : 1;
        }
    }

    /** Shows a grid of four lanes. The caller keeps no reference to the grid, so only the list keeps it alive. */
    private void showGrid(Supplier<LaneInfoHelper> helper) throws Exception {
        settleAfter(() -> {
            ListGridLayoutManager grid = new ListGridLayoutManager();
            list.setListLayoutManager(grid);
            grid.setLaneInfoHelper(helper.get());
            grid.setLaneCount(LANES);
            list.setProvider(new Numbers(0, 1000));
        });
    }

    /** Compares the rows at these positions with `places`, which has "left,top,width" for each. */
    private void expectPlaces(String places, int... positions) throws Exception {
        onUiThread(() -> assertEquals(places, IntStream.of(positions).mapToObj(this::row)
                .map(row -> row.getLeft() + "," + top(row) + "," + row.getWidth())
                .collect(Collectors.joining(" "))));
    }

    /** Returns all settings. The lists in the next test name them in their order. */
    private static List<Object> settingsOf(ListLinearLayoutManager manager) {
        long h = manager.getHandle();
        return List.of(manager.getOrientation(), manager.nativeCanScrollHorizontally(h),
                manager.nativeCanScrollVertically(h), manager.isBeginsAtEnd(), manager.isReversed(),
                manager.isSmoothScrollbarEnabled(), manager.isPrefetchEnabled(), manager.getInitialPrefetchItemCount(),
                manager.nativeGetMaxScale(h), manager.nativeGetMinScale(h), manager.nativeGetInterpolator(h));
    }

    @Test
    public void linearManagerSettingsReadBack() throws Exception {
        onUiThread(() -> {
            ListLinearLayoutManager manager = new ListLinearLayoutManager();
            // The defaults.
            assertEquals(List.of(/*orientation=*/ListLayoutManager.VERTICAL, /*scrollsHorizontally=*/false,
                    /*scrollsVertically=*/true, /*loadFromEnd=*/false, /*reverse=*/false, /*smoothScrollbar=*/true,
                    /*prefetchWorker=*/true, /*initialPrefetchCount=*/2, /*maxScale=*/1.12f, /*minScale=*/1 / 3f,
                    /*interpolator=*/-0.34f), settingsOf(manager));

            manager.setOrientation(ListLayoutManager.HORIZONTAL);
            manager.setOrientation(7);  // ignored
            manager.setBeginsAtEnd(true);
            manager.setSmoothScrollbarEnabled(false);
            manager.setInitialPrefetchItemCount(-3);
            manager.setCentralScaling(2, 0.5f, -1);
            assertEquals(List.of(/*orientation=*/ListLayoutManager.HORIZONTAL, /*scrollsHorizontally=*/true,
                    /*scrollsVertically=*/false, /*loadFromEnd=*/true, /*reverse=*/false, /*smoothScrollbar=*/false,
                    /*prefetchWorker=*/true, /*initialPrefetchCount=*/-3, /*maxScale=*/2f, /*minScale=*/0.5f,
                    /*interpolator=*/-1f), settingsOf(manager));

            // The two flags that still have their defaults.
            manager.setReversed(true);
            manager.setPrefetchEnabled(false);
            assertTrue(manager.isReversed());
            assertFalse(manager.isPrefetchEnabled());
            assertFalse(manager.isSmoothScrollbarEnabled());  // still as it was set above
        });
    }

    @Test
    public void linearManagerReportsVisiblePositions() throws Exception {
        ListLinearLayoutManager manager = (ListLinearLayoutManager) list.getListLayoutManager();
        Supplier<List<Integer>> visiblePositions = () -> List.of(manager.findFirstVisiblePosition(),
                manager.findFirstFullyVisiblePosition(), manager.findLastFullyVisiblePosition(),
                manager.findLastVisiblePosition());
        settleAfter(() -> {
            assertEquals(List.of(-1, -1, -1, -1), visiblePositions.get());
            list.setProvider(new Numbers(0, 100));
        });

        settleAfter(() -> manager.scrollToPositionWithOffset(20, -10));  // cuts 10 pixels off row 20
        settleAfter(() -> {
            assertEquals(List.of(20, 21, 23, 24), visiblePositions.get());
            list.smoothScrollToPosition(50);
            assertTrue(manager.isSmoothScrolling());
        });
        onUiThread(() -> {
            assertFalse(manager.isSmoothScrolling());
            assertEquals(List.of(47, 47, 50, 50), visiblePositions.get());
        });
    }

    @Test
    public void beginsAtEndWorksBeforeAndAfterTheManagerIsSet() throws Exception {
        for (boolean isInList : new boolean[] {false, true}) {
            ListLinearLayoutManager manager = new ListLinearLayoutManager();
            settleAfter(() -> {
                if (isInList) {
                    list.setListLayoutManager(manager);
                    manager.setBeginsAtEnd(true);
                } else {
                    manager.setBeginsAtEnd(true);
                    list.setListLayoutManager(manager);
                }
                list.setProvider(new Numbers(0, 100));
            });
            onUiThread(() -> assertEquals(99, manager.findLastVisiblePosition()));
        }
    }

    @Test
    public void managerTakesUnsetPropertiesFromTheListStyle() throws Exception {
        // Managers without settings of their own.
        ListLinearLayoutManager column = new ListLinearLayoutManager();
        ListGridLayoutManager grid = new ListGridLayoutManager();
        ListStaggeredGridLayoutManager staggered = new ListStaggeredGridLayoutManager();
        // Managers with settings that differ from the style.
        ListLinearLayoutManager columnFromStart = new ListLinearLayoutManager();
        ListGridLayoutManager gridOfFour = new ListGridLayoutManager();
        settleAfter(() -> {
            columnFromStart.setBeginsAtEnd(false);
            gridOfFour.setLaneCount(4);
            list.applyStyle(new Style("").set("load_from_end", true).set("lane_count", 2));
            list.setListLayoutManager(column);
            list.setProvider(new Numbers(0, 100));
        });

        onUiThread(() -> assertEquals(99, column.findLastVisiblePosition()));
        settleAfter(() -> list.setListLayoutManager(columnFromStart));
        onUiThread(() -> assertEquals(0, columnFromStart.findFirstVisiblePosition()));

        for (ListLayoutManager manager : List.of(grid, staggered)) {
            settleAfter(() -> list.setListLayoutManager(manager));
            // With two lanes, row 3 is the second in the second line.
            onUiThread(() -> assertEquals(List.of(SIZE / 2, ROW), List.of(row(3).getLeft(), row(3).getTop())));
        }
        settleAfter(() -> list.setListLayoutManager(gridOfFour));
        // With four lanes, row 3 is the last in the first line.
        onUiThread(() -> assertEquals(List.of(SIZE * 3 / 4, 0), List.of(row(3).getLeft(), row(3).getTop())));
    }

    @Test
    public void nativeGridIgnoresLaneCountWithoutLaneHelper() throws Exception {
        onUiThread(() -> {
            // Only a ListGridLayoutManager gives its native grid a lane helper. This host object is a linear manager.
            ListLayoutManager withoutHelper = new ListLinearLayoutManager(ListGridLayoutManager.nativeGetHandle());
            long h = withoutHelper.getHandle();
            ListGridLayoutManager natives = new ListGridLayoutManager();
            list.setListLayoutManager(withoutHelper);

            int laneCount = natives.nativeGetLaneCount(h);
            natives.nativeSetLaneCount(h, laneCount + 2);
            assertEquals(laneCount, natives.nativeGetLaneCount(h));
            assertEquals(0, natives.nativeGetLaneInfoHelper(h));
        });
    }

    @Test
    public void gridSettingsReadBack() throws Exception {
        onUiThread(() -> {
            ListGridLayoutManager grid = new ListGridLayoutManager();
            long h = grid.getHandle();
            assertEquals(1, grid.getLaneCount());
            list.setListLayoutManager(grid);
            LaneInfoHelper helper = new LaneInfoHelper();
            grid.setLaneInfoHelper(helper);
            grid.setLaneCount(3);
            grid.setLaneCount(0);  // ignored
            grid.nativeSetLoadFromEnd(h, true);  // ignored: a grid begins at its start
            grid.setGroupScrollbarEnabled(true);
            assertEquals(helper.getHandle(), grid.nativeGetLaneInfoHelper(h));
            assertEquals(3, grid.getLaneCount());
            assertFalse(grid.nativeGetLoadFromEnd(h));
            assertTrue(grid.isGroupScrollbarEnabled());
        });
    }

    @Test
    public void laneCountStaysWhenListGetsTheManager() throws Exception {
        ListGridLayoutManager grid = new ListGridLayoutManager();
        ListStaggeredGridLayoutManager staggered = new ListStaggeredGridLayoutManager();
        onUiThread(() -> {
            grid.setLaneCount(2);
            staggered.setLaneCount(2);
            list.setProvider(new Numbers(0, 100));
        });
        for (ListLayoutManager manager : List.of(grid, staggered, grid)) {
            settleAfter(() -> list.setListLayoutManager(manager));
            // With two lanes, row 3 is the second in the second line.
            onUiThread(() -> assertEquals(List.of(SIZE / 2, ROW), List.of(row(3).getLeft(), row(3).getTop())));
        }
    }

    @Test
    public void reversedOrderStaysWhenListGetsTheManager() throws Exception {
        onUiThread(() -> list.setProvider(new Numbers(0, 100)));
        for (ListLayoutManager manager : List.of(new ListLinearLayoutManager(), new ListGridLayoutManager(),
                     new ListStaggeredGridLayoutManager())) {
            settleAfter(() -> {
                manager.setReversed(true);
                list.setListLayoutManager(manager);
            });
            onUiThread(() -> assertEquals(SIZE - ROW, top(row(0))));  // the first row lies at the end
        }
    }

    @Test
    public void gridKeepsItsLaneHelperAlive() throws Exception {
        showGrid(Headers::new);  // only the grid references the helper
        // A header, a line with the rows 1 to 4, and the next header.
        expectPlaces("0,0,100 0,25,25 75,25,25 0,50,100", 0, 1, 4, 5);
        onUiThread(() -> ((ListGridLayoutManager) list.getListLayoutManager()).setLaneInfoHelper(null));  // ignored

        // Each step scrolls by a header and the line after it, and so by five rows.
        for (int step = 0; step < 5; ++step) {
            collectGarbage();
            settleAfter(() -> list.scrollBy(0, 2 * ROW));
        }
        expectPlaces("0,0,100 25,25,25 0,50,100", 25, 27, 30);
    }

    @Test
    public void overriddenLaneIndexAvoidsCallsForEarlierItems() throws Exception {
        Headers helper = new Headers() {
            @Override
            public int getLaneIndex(int position, int laneCount) {
                assertEquals(LANES, laneCount);
                return Math.max(0, position % 5 - 1);
            }
        };
        showGrid(() -> helper);
        settleAfter(() -> {
            helper.laneCountCalls = 0;
            ((ListGridLayoutManager) list.getListLayoutManager()).scrollToPositionWithOffset(903, 0);
        });
        expectPlaces("0,0,25 50,0,25 0,25,100", 901, 903, 905);
        // The default getLaneIndex would have asked for the lane counts of the 900 items before.
        assertTrue("asked " + helper.laneCountCalls, helper.laneCountCalls < 100);
    }

    @Test
    public void defaultLaneIndexPacksItemsIntoLines() throws Exception {
        onUiThread(() -> {
            Headers helper = new Headers();
            // Five items fill two lines: a header, and the four items after it. Item 503 is the third of those four.
            assertEquals(2, helper.getLaneIndex(503, LANES));
            assertEquals(500 / 5 * 2 + 1, helper.getLaneGroupIndex(503, LANES));
        });
    }

    @Test
    public void laneIndexCachesAreOffUntilEnabled() throws Exception {
        onUiThread(() -> {
            LaneInfoHelper helper = new LaneInfoHelper();
            long h = helper.getHandle();
            Supplier<List<Boolean>> caches = () -> List.of(helper.nativeIsLaneIndexCacheEnabled(h),
                    helper.nativeIsLaneGroupIndexCacheEnabled(h));
            assertEquals(List.of(false, false), caches.get());
            helper.setLaneIndexCacheEnabled(true);
            assertEquals(List.of(true, false), caches.get());
            helper.nativeSetLaneGroupIndexCacheEnabled(h, true);
            assertEquals(List.of(true, true), caches.get());
        });
    }

    @Test
    public void itemTakesSingleLaneWithoutAnswerOfTheHelper() throws Exception {
        Headers helper = new Headers() {
            @Override
            public int getLaneCountAt(int position) {
                if (position == 0) {
                    throw new IllegalStateException("on purpose");
                }
                return super.getLaneCountAt(position);
            }
        };
        showGrid(() -> helper);
        // Row 0 is no header now, and stands beside row 1.
        expectPlaces("0,0,25 25,0,25 0,25,25 0,50,100", 0, 1, 4, 5);

        settleAfter(() -> {
            CallbackHelper.removeFromNative(helper.getHandle());  // the engine no longer finds the helper
            list.getProvider().notifyDataChanged();
        });
        // Row 5 is no header either.
        expectPlaces("0,0,25 0,25,25 25,25,25", 0, 4, 5);
    }

    @Test
    public void staggeredGridSettingsReadBack() throws Exception {
        onUiThread(() -> {
            ListStaggeredGridLayoutManager manager = new ListStaggeredGridLayoutManager();
            long h = manager.getHandle();
            assertEquals(List.of("invalid gap strategy. Must be GAP_HANDLING_NONE or "
                                    + "GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS"),
                    EngineLog.errorsOf(() -> manager.setGapHandling(2)));
            assertEquals(1, manager.getGapHandling());  // the default stays
            manager.setGapHandling(ListStaggeredGridLayoutManager.GAP_HANDLING_NONE);
            assertEquals(1, manager.getLaneCount());
            manager.setLaneCount(5);
            manager.setReversed(true);
            manager.setOrientation(ListLayoutManager.HORIZONTAL);

            assertEquals(ListStaggeredGridLayoutManager.GAP_HANDLING_NONE, manager.getGapHandling());
            assertEquals(5, manager.getLaneCount());
            assertTrue(manager.isReversed());
            assertEquals(ListLayoutManager.HORIZONTAL, manager.getOrientation());
            assertTrue(manager.nativeCanScrollHorizontally(h));
        });
    }

    /**
     * Shows three lanes, 10 pixels down. The left lane shows the items 0, 3, 5, 7 and 9, and the right one 2, 4, 6, 8
     * and 10. In the middle lane, only item 1 is visible, and never wholly.
     */
    private ListStaggeredGridLayoutManager showThreeLanes() throws Exception {
        ListStaggeredGridLayoutManager manager = new ListStaggeredGridLayoutManager();
        settleAfter(() -> {
            list.setListLayoutManager(manager);
            manager.setLaneCount(3);
            list.setProvider(new Numbers(0, 100) {
                /** Returns the height of the item, which also serves as its view type. */
                @Override
                public int getItemComponentType(int position) {
                    return position == 1 ? 500 : ROW;
                }

                @Override
                protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
                    return new ComponentOwner(new Row(viewType));
                }
            });
        });
        settleAfter(() -> list.scrollBy(0, 10));
        return manager;
    }

    @Test
    public void staggeredGridReportsPositionsOfEachLane() throws Exception {
        ListStaggeredGridLayoutManager manager = showThreeLanes();
        onUiThread(() -> {
            assertArrayEquals(new int[] {0, 1, 2}, manager.findFirstVisiblePositions());
            assertArrayEquals(new int[] {3, -1, 4}, manager.findFirstFullyVisiblePositions());
            assertArrayEquals(new int[] {7, -1, 8}, manager.findLastFullyVisiblePositions());
            assertArrayEquals(new int[] {9, 1, 10}, manager.findLastVisiblePositions());
        });
    }

    @Test
    public void arrayForLanePositionsMayHaveAnotherLength() throws Exception {
        ListStaggeredGridLayoutManager manager = showThreeLanes();
        long h = manager.getHandle();
        onUiThread(() -> {
            assertArrayEquals(new int[] {9, 1}, manager.nativeFindLastShowItemPositions(h, new int[2]));
            int[] longer = {77, 77, 77, 77};
            assertSame(longer, manager.nativeFindLastShowItemPositions(h, longer));
            assertArrayEquals(new int[] {9, 1, 10, 77}, longer);
            assertNull(manager.nativeFindLastShowItemPositions(h, null));
        });
    }

    @Test
    public void handleZeroReturnsTheArrayForLanePositionsUnchanged() throws Exception {
        onUiThread(() -> {
            int[] positions = {77, 77, 77};
            assertSame(positions, new ListStaggeredGridLayoutManager().nativeFindLastShowItemPositions(0, positions));
            assertArrayEquals(new int[] {77, 77, 77}, positions);
        });
    }

    @Test
    public void staggeredGridScrollsToPositionWithOffset() throws Exception {
        ListStaggeredGridLayoutManager manager = showThreeLanes();
        settleAfter(() -> manager.scrollToPositionWithOffset(/*position=*/60, /*offset=*/-5));
        onUiThread(() -> assertEquals(-5, top(row(60))));
    }

    @Test
    public void staggeredItemCanTakeAllLanesWhenAttached() throws Exception {
        settleAfter(() -> {
            ListStaggeredGridLayoutManager grid = new ListStaggeredGridLayoutManager();
            list.setListLayoutManager(grid);
            grid.setLaneCount(LANES);
            list.setProvider(new Numbers(0, 100) {
                @Override
                protected void onComponentBoundToWindow(ComponentOwner owner) {
                    ListLayoutConfig config = new ListLayoutConfig(Component.MATCH_PARENT, ROW);
                    list.setItemLayoutConfig(
                            owner.getComponent(), number(owner) % 5 == 0 ? config.fullLane() : config);
                }
            });
        });
        // Every fifth row takes all lanes.
        expectPlaces("0,0,100 0,25,25 75,25,25 0,50,100", 0, 1, 4, 5);
        settleAfter(() -> list.scrollBy(0, 10 * ROW));
        expectPlaces("0,0,100 0,25,25 75,25,25 0,50,100", 25, 26, 29, 30);
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ListGridLayoutManager grid = new ListGridLayoutManager();
            ZeroHandles.of(ListLayoutManager.class).on(grid).assertAllAreSilent();
            ZeroHandles.of(ListLinearLayoutManager.class).on(grid)
                    .expectResult(-1, "nativeFindFirstVisibleChildViewPosition",
                            "nativeFindFirstCompletelyVisibleChildViewPosition",
                            "nativeFindLastVisibleChildViewPosition",
                            "nativeFindLastCompletelyVisibleChildViewPosition")
                    .assertAllAreSilent();
            ZeroHandles.of(ListGridLayoutManager.class).on(grid).assertAllAreSilent();
            ZeroHandles.of(LaneInfoHelper.class).on(new LaneInfoHelper()).assertAllAreSilent();
            ZeroHandles.of(ListStaggeredGridLayoutManager.class).on(new ListStaggeredGridLayoutManager())
                    .expectResult(1, "nativeGetLaneCount")
                    // These return their array.
                    .except("nativeFindFirstShowItemPositions")
                    .except("nativeFindFirstFullyShowItemPositions")
                    .except("nativeFindLastShowItemPositions")
                    .except("nativeFindLastFullyShowItemPositions")
                    .assertAllAreSilent();
        });
    }
}
