package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.animation.Animator.TimelineCurve;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.ListNatives;
import kivo.qor.components.ReboundEffectParams;
import kivo.qor.styles.Style;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Before;
import org.junit.Test;

/**
 * Tests the hooks, listeners, queries and settings of a ListComponent. In the events, "+4" means that row 4 has come
 * into the list, and "-4" that it has left.
 */
public class ListComponentTest extends RowsFixture {
    private final List<String> bounces = new ArrayList<>();
    private Numbers numbers;

    @Override
    ListComponent makeList() {
        return new ListComponent() {
            @Override
            protected void onComponentBoundToWindow(Component item) {
                events.add("list +" + ((Row) item).number);
            }

            @Override
            protected void onComponentUnboundFromWindow(Component item) {
                events.add("list -" + ((Row) item).number);
            }

            @Override
            protected void onBounceBackStart(int x, int y) {
                bounces.add("start " + x + " " + y);
            }

            @Override
            protected void onBounceBackChange(int x, int y) {
                bounces.add("change " + x + " " + y);
            }

            @Override
            protected void onBounceBackEnd(int x, int y) {
                bounces.add("end " + x + " " + y);
            }
        };
    }

    /** Records which rows come into the list, leave it, and are recycled. */
    private final class RecordingProvider extends Numbers {
        RecordingProvider() {
            super(0, 1_000);
            setHasUniqueIdentifier(true);
        }

        @Override
        protected void onComponentBoundToWindow(ComponentOwner owner) {
            events.add("provider +" + number(owner));
            super.onComponentBoundToWindow(owner);
        }

        @Override
        protected void onComponentUnboundFromWindow(ComponentOwner owner) {
            events.add("provider -" + number(owner));
            super.onComponentUnboundFromWindow(owner);
        }

        @Override
        protected void onComponentOwnerToCachePool(ComponentOwner owner) {
            events.add("provider recycles " + number(owner));
        }

        @Override
        protected void holdComponentOwner(ComponentOwner owner) {
            events.add("provider holds " + number(owner));
            super.holdComponentOwner(owner);
        }

        @Override
        protected void releaseComponentOwner(ComponentOwner owner) {
            events.add("provider releases " + number(owner));
            super.releaseComponentOwner(owner);
        }
    }

    @Before
    public void fillTheList() throws Exception {
        assertEquals("0 1 2 3", shownAfter(() -> list.setProvider(numbers = new RecordingProvider())));
        takeEvents();
    }

    @Test
    public void listenerDecidesWhetherDragsScroll() throws Exception {
        boolean[] mayScroll = {false};
        onUiThread(() -> list.setCanAcceptScrollListener((self, direction, accepts) -> accepts && mayScroll[0]));
        settle();
        for (boolean may : new boolean[] {false, true}) {
            mayScroll[0] = may;
            touch(FINGER_DOWN, 10, 90);
            for (int y = 80; y >= 10; y -= 10) {
                touch(FINGER_MOVE, 10, y);
            }
            touch(FINGER_UP, 10, 10);
            boolean hasScrolled = !shownAfter(() -> {}).startsWith("0 ");
            assertEquals(may, hasScrolled);
        }
    }

    @Test
    public void bindingAndRecyclingAreReportedInOrder() throws Exception {
        onUiThread(() -> {
            list.setChildCacheSize(0);  // otherwise, the rows are not recycled at once
            list.setListCachedPool(new ListComponentPool() {
                @Override
                protected void holdComponentOwner(ComponentOwner owner) {
                    events.add("pool holds " + number(owner));
                    super.holdComponentOwner(owner);
                }

                @Override
                protected void releaseComponentOwner(ComponentOwner owner) {
                    events.add("pool releases " + number(owner));
                    super.releaseComponentOwner(owner);
                }
            });
            list.scrollBy(0, 1);  // row 4 appears
            assertEquals(List.of("list +4", "provider +4"), takeEvents());

            list.setCachePolicyListener(owner -> events.add("listener recycles " + number(owner)));
            list.setComponentBoundStatusChangeListener(
                    new ListComponent.OnComponentBoundStatusChangeListener() {
                        @Override
                        public void onChildComponentBoundToWindow(Component item) {
                            events.add("listener +" + ((Row) item).number);
                        }

                        @Override
                        public void onChildComponentUnboundFromWindow(Component item) {
                            events.add("listener -" + ((Row) item).number);
                            throw new IllegalStateException("thrown by the test");  // the list goes on
                        }
                    });
            // Row 0 disappears, and row 5 appears. Its component is that of row 0, and has the number 0 at first.
            list.scrollBy(0, ROW);
            assertEquals(List.of("list -0", "provider -0", "listener -0", "listener recycles 0",
                    "provider recycles 0", "pool holds 0", "provider releases 0",
                    "provider holds 0", "pool releases 0", "list +5", "provider +5", "listener +5"),
                    takeEvents());
        });
    }

    /** Scrolls until the rows 10 to 14 are in view. Returns row 11, which then begins at 20. */
    private Row scrollToRow11() {
        list.scrollBy(0, 10 * ROW + 5);
        return row(11);
    }

    /** Inserts a row before all others. The list applies that only with its next layout. */
    private void insertFirstRow() {
        numbers.data.add(0, -5);
        numbers.notifyItemInserted(0);
    }

    @Test
    public void onlyProviderPositionsIncludePendingInsertion() throws Exception {
        onUiThread(() -> {
            Row row = scrollToRow11();
            long item = row.getHandle();
            long owner = ListNatives.getChildComponentOwner(list, item);
            assertFalse(list.hasPendingProviderUpdates());
            insertFirstRow();
            assertTrue(list.hasPendingProviderUpdates());

            assertEquals(12, list.getChildProviderPosition(row));
            assertEquals(owner, list.findComponentOwnerForProviderPosition(12).getHandle());
            assertEquals(11, list.getChildLayoutPosition(row));
            assertEquals(owner, list.findComponentOwnerForLayoutPosition(11).getHandle());
            assertEquals(owner, ListNatives.findComponentOwnerForPosition(list, 11));
        });
    }

    @Test
    public void itemsInViewAreFoundDespitePendingInsertion() throws Exception {
        onUiThread(() -> {
            Row row = scrollToRow11();
            long item = row.getHandle();
            long owner = list.findContainingComponentOwner(row.inner).getHandle();
            long id = numbers.getComponentId(11);
            insertFirstRow();

            assertEquals(5, list.getChildCount());
            assertSame(row, list.getComponentAt(1));
            assertEquals(item, ListNatives.findContainingChildView(list, row.inner.getHandle()));
            assertSame(row, list.findChildViewUnder(90, 30));
            assertEquals(id, list.getChildId(row));
            assertEquals(owner, ListNatives.getChildComponentOwner(list, item));
            assertEquals(owner, list.findComponentOwnerForItemId(id).getHandle());
        });
    }

    @Test
    public void offsetsMoveItemsButScrollToDoesNot() throws Exception {
        onUiThread(() -> {
            Row row = scrollToRow11();
            ListNatives.scrollTo(list, 0, 500);
            ListNatives.offsetChildren(list, 3, 7);
            // The row was at (0, 20), and is 100 pixels wide and 25 high.
            assertEquals("Rect(3, 27, 103, 52)", list.getAdornedBoundsWithMargins(row).toString());
        });
    }

    @Test
    public void queriesForMissingItemsFindNothing() throws Exception {
        onUiThread(() -> {
            Row row = scrollToRow11();
            assertEquals(-1, list.getChildProviderPosition(null));
            assertEquals(-1, list.getChildLayoutPosition(null));
            assertEquals(-1, list.getChildId(null));
            assertNull(list.getComponentAt(-1));
            assertNull(list.getComponentAt(5));  // only five rows are in view
            assertNull(list.findContainingComponentOwner(null));
            ListNatives.getAdornedBoundsWithMargins(list, row.getHandle(), /*bounds=*/null);  // does nothing
        });
    }

    @Test
    public void settingsAreReadBack() throws Exception {
        onUiThread(() -> {
            list.setFixedSize(true);
            ListNatives.setClipToPadding(list, false);  // changes nothing
            list.setFocusKeptAfterLayout(false);
            assertFalse(list.isLayoutSuppressed());
            assertFalse(list.isReboundEffect());
            list.setLayoutSuppressed(true);
            list.setReboundEffect(true);

            assertTrue(list.isFixedSize());
            assertTrue(ListNatives.getClipToPadding(list));
            assertFalse(list.isFocusKeptAfterLayout());
            assertTrue(list.isLayoutSuppressed());
            assertTrue(list.isReboundEffect());
            assertEquals(50, list.getMinFlingSpeed());  // the default speeds
            assertEquals(8000, list.getMaxFlingSpeed());
        });
    }

    @Test
    public void invalidReboundParametersRestoreTheDefaults() throws Exception {
        onUiThread(() -> {
            assertEquals("30 10 0.5", reboundAfter(/*percent=*/30, /*remainVisible=*/10, /*rate=*/0.5f));
            // 101 is no percentage, so all defaults return.
            assertEquals("40 20 0.6", reboundAfter(/*percent=*/101, /*remainVisible=*/10, /*rate=*/0.5f));
            ListNatives.getReboundEffectParams(list, /*params=*/null);  // does nothing
        });
    }

    /** Sets the parameters, and returns what they are after that, in the same order. */
    private String reboundAfter(int percent, int remainVisible, float rate) {
        ReboundEffectParams params = new ReboundEffectParams();
        params.overscrollPercent = percent;
        params.remainVisiblePercent = remainVisible;
        params.overscrollRate = rate;
        list.setReboundEffectParams(params);
        params = list.getReboundEffectParams();
        return params.overscrollPercent + " " + params.remainVisiblePercent + " " + params.overscrollRate;
    }

    @Test
    public void unknownKindOfAnimationIsIgnored() throws Exception {
        onUiThread(() -> {
            ItemAnimation animation = new ItemAnimation();
            for (int kind = -1; kind <= 3; ++kind) {
                boolean isKnown = kind >= 0 && kind <= 2;
                ListNatives.setItemAnimation(list, animation.getHandle(), kind);
                assertEquals(isKnown ? animation.getHandle() : 0, ListNatives.getItemAnimation(list));
                ListNatives.setItemAnimation(list, /*animation=*/0, /*kind=*/0);  // removes the animation
            }
        });
    }

    @Test
    public void flingListenerCanReplaceFling() throws Exception {
        list.setFlingListener((x, y) -> {
            events.add(x + " " + y);
            return true;
        });
        assertEquals("0 1 2 3", shownAfter(() -> assertTrue(list.fling(500, 3_000))));
        assertEquals("a column can't move sideways", List.of("0 3000"), takeEvents());
    }

    @Test
    public void listFlingsUnlessListenerReturnsTrue() throws Exception {
        ListComponent.OnFlingListener thrower = (x, y) -> {
            throw new IllegalStateException("thrown by the test");
        };
        for (var listener : new ListComponent.OnFlingListener[] {null, (x, y) -> false, thrower}) {
            list.setFlingListener(listener);
            assertEquals("0 1 2 3", shownAfter(() -> list.scrollToPosition(0)));
            assertFalse(shownAfter(() -> assertTrue(list.fling(0, 1_000))).startsWith("0 "));
        }
    }

    @Test
    public void bounceBackIsReported() throws Exception {
        assertEquals("0 1 2 3", shownAfter(() -> {
            list.setReboundEffect(true);
            list.scrollBy(0, ROW);
            list.fling(0, -3_000);  // goes beyond the start of the list
        }));
        assertTrue(bounces.toString(),
                String.join(",", bounces).matches("start 0 -\\d+(,change 0 -\\d+)+,end 0 0"));
    }

    @Test
    public void smoothScrollFollowsTheCurveOfTheHost() throws Exception {
        // Not a lambda: one that uses no variables is never collected.
        onUiThread(() -> ListNatives.smoothScrollBy(list, 0, 8 * ROW, new TimelineCurve() {
            @Override
            public float getCurvedTime(float fraction) {
                return fraction < 1 ? 0.5f : 1;  // stays in the middle until the scroll ends
            }
        }));
        for (int i = 0; i < 4; ++i) {
            collectGarbage();  // only the engine refers to the curve
            frame();
        }
        onUiThread(() -> assertEquals(0, top(row(4))));
        assertTrue(shownAfter(() -> {}).contains("8 9 10 11"));
    }

    @Test
    public void smoothScrollWorksWithoutAUsableCurve() throws Exception {
        onUiThread(() -> list.smoothScrollBy(0, 2 * ROW, fraction -> {
            throw new IllegalStateException("thrown by the test");
        }));
        frame();
        frame();
        onUiThread(() -> assertEquals(0, top(row(0))));  // the list waits, and jumps at the end
        settle();
        onUiThread(() -> assertEquals(0, top(row(2))));

        settleAfter(() -> list.smoothScrollBy(0, ROW, /*curve=*/null));
        settleAfter(() -> list.smoothScrollBy(0, ROW));
        onUiThread(() -> assertEquals(0, top(row(4))));
    }

    @Test
    public void smoothScrollEndsAtItsPositionOrWhenStopped() throws Exception {
        settleAfter(() -> {
            list.smoothScrollBy(0, ROW);
            list.stopScroll();
        });
        onUiThread(() -> assertEquals(0, top(row(0))));
        assertTrue(shownAfter(() -> list.smoothScrollToPosition(40)).contains("37 38 39 40"));
    }

    /**
     * Sets the config of an item: width, height and the four margins. Returns whether the item is
     * in a staggered grid, and not whether it has taken the config.
     */
    private static boolean applyConfig(Component item, boolean fullLane, int... values) {
        return ListNatives.setLayoutConfig(item.getHandle(), values, /*relative=*/false, fullLane);
    }

    @Test
    public void itemInViewTakesAnotherLayoutConfig() throws Exception {
        ListLayoutConfig config = new ListLayoutConfig(50, 30).marginsRelative(1, 2, 3, 4);
        settleAfter(() -> {
            list.setRightToLeft(true);
            assertFalse(applyConfig(row(0), /*fullLane=*/true, (int[]) null));  // ignored
            assertFalse(applyConfig(row(0), /*fullLane=*/true, new int[5]));  // ignored: it takes six values
            assertFalse(applyConfig(row(2), /*fullLane=*/true, 40, 10, 5, 0, 6, 0));
            list.setItemLayoutConfig(row(1), config);
            // The end margin is 3 already. The style must not reset the rest of the config.
            row(1).applyStyle(new Style("").set("end_margin", 3));
        });
        // From right to left, row 1 begins 1 pixel from the right edge, and row 2 begins 6 pixels from it. Row 1 has
        // margins of 2 pixels above and 4 below.
        onUiThread(() -> assertEquals(List.of("0 0 100 25", "49 27 50 30", "54 61 40 10"),
                List.of(frameOf(row(0)), frameOf(row(1)), frameOf(row(2)))));
    }

    private void becomeStaggeredGridOfTwoLanes() throws Exception {
        settleAfter(() -> {
            ListStaggeredGridLayoutManager grid = new ListStaggeredGridLayoutManager();
            list.setListLayoutManager(grid);
            grid.setLaneCount(2);
        });
    }

    @Test
    public void staggeredGridItemCanTakeAllLanes() throws Exception {
        becomeStaggeredGridOfTwoLanes();
        settleAfter(() -> {
            assertTrue(applyConfig(row(1), /*fullLane=*/false, Component.MATCH_PARENT, 10, 0, 0, 0, 0));
            list.setItemLayoutConfig(row(0), new ListLayoutConfig(Component.MATCH_PARENT, 20).fullLane());
        });
        onUiThread(() -> assertEquals(List.of("0 0 100 20", "0 20 50 10"),
                List.of(frameOf(row(0)), frameOf(row(1)))));
    }

    /** A recycled item has no parent while it is bound, but still the configuration of the grid. */
    @Test
    public void recycledStaggeredGridItemTakesLayoutConfig() throws Exception {
        becomeStaggeredGridOfTwoLanes();
        boolean[] isInGrid = {false};
        settleAfter(() -> list.setProvider(new Numbers(0, 3) {
            {
                setHasUniqueIdentifier(true);
            }

            @Override
            protected void onBindComponentOwner(ComponentOwner owner, int position) {
                super.onBindComponentOwner(owner, position);
                isInGrid[0] = applyConfig(
                        owner.getComponent(), /*fullLane=*/true, Component.MATCH_PARENT, 10, 0, 0, 0, 0);
            }
        }));
        settleAfter(() -> list.getProvider().notifyDataChanged());  // binds the rows again
        assertTrue(isInGrid[0]);
    }

    @Test
    public void layoutConfigIsIgnoredOnlyWithoutParent() throws Exception {
        Component[] both = new Component[2];
        settleAfter(() -> {
            Component orphan = both[0] = new Component();
            Component child = both[1] = new Component();
            orphan.setSize(5, 5);
            root.addComponent(child);
            for (Component component : both) {
                assertFalse(applyConfig(component, /*fullLane=*/true, 30, 20, 0, 0, 0, 0));
            }
            root.addComponent(orphan);  // too late for the config
        });
        onUiThread(() -> assertEquals(List.of("0 0 5 5", "0 0 30 20"),
                List.of(frameOf(both[0]), frameOf(both[1]))));
    }

    /** Returns left, top, width and height. */
    private static String frameOf(Component item) {
        return item.getLeft() + " " + top(item) + " " + item.getWidth() + " " + item.getHeight();
    }

    @Test
    public void itemWithoutHostObjectIsNotReported() throws Exception {
        onUiThread(() -> {
            CallbackHelper.removeFromNative(row(0).getHandle());  // the engine does not find the host object any more
            list.scrollBy(0, ROW + 1);  // row 0 disappears
            // The list has no component to report. The provider is told about the owner.
            assertEquals(List.of("provider -0"), takeEvents().stream().filter(e -> e.endsWith("-0")).toList());
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> ZeroHandles.of(ListComponent.class).on(list)
                .expectResult(true, "nativeFling")
                .expectResult(-1, "nativeGetChildProviderPosition", "nativeGetChildLayoutPosition",
                        "nativeGetMinFlingSpeed", "nativeGetMaxFlingSpeed")
                .expectResult(-1L, "nativeGetChildViewId")
                .assertAllAreSilent());
    }
}
