package kivo.qor.components;

import static kivo.qor.components.ComponentTest.place;
import static kivo.qor.components.ComponentTest.root;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.stream.Collectors;
import java.util.stream.Stream;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

/** Tests ScrollView, ScrollHelper, TabList and SlideDrawer. */
public class ScrollingTest {
    private final List<String> events = new ArrayList<>();
    /** The root of the scene that `show` has made last. */
    private ComponentContainer root;

    /** Lays the component out with 100 x 100 pixels in a new scene. */
    private void show(Component component) {
        root = root();
        place(root, component, 0, 0, 100);
        Events.traverse(root.getHandle());
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            for (Object host : List.of(
                    new ScrollView(), new TabList(), new SlideDrawer(), new ScrollHelper())) {
                ZeroHandles.of(host.getClass()).on(host).assertAllAreSilent();
            }
        });
    }

    @Test
    public void invalidReboundParametersRestoreTheDefaults() throws Exception {
        onUiThread(() -> {
            ScrollView view = new NestedScrollView();
            ReboundEffectParams params = new ReboundEffectParams();
            params.overscrollPercent = 10;
            params.overscrollRate = 0.5f;
            params.remainVisiblePercent = 30;
            view.setReboundEffectParams(params);
            params = new ReboundEffectParams();
            view.nativeGetReboundEffectParams(view.getHandle(), /*params=*/null);  // does nothing
            view.nativeGetReboundEffectParams(view.getHandle(), params);
            assertEquals(List.of(10, 0.5f, 30), List.of(
                    params.overscrollPercent, params.overscrollRate, params.remainVisiblePercent));

            // 101 is no percentage, so the 30 does not count either.
            view.nativeSetReboundEffectParams(view.getHandle(), /*overscrollPercent=*/101,
                    /*overscrollRate=*/0.5f, /*remainVisiblePercent=*/30);
            view.nativeGetReboundEffectParams(view.getHandle(), params);
            assertEquals("the default", 20, params.remainVisiblePercent);
        });
    }

    @Test
    public void nestedScrollViewCollapsesTheHeaderFirst() throws Exception {
        onUiThread(() -> {
            NestedScrollCoordinator coordinator = new NestedScrollCoordinator();
            Component header = new Component();
            NestedScrollView view = new NestedScrollView();
            coordinator.addComponent(header, new DirectionalLayout.LayoutConfig(100, 40));
            coordinator.addComponent(view, new DirectionalLayout.LayoutConfig(100, 60));
            Component content = new Component();
            content.nativeSetMinHeight(content.getHandle(), 300);
            view.addComponent(content);
            show(coordinator);
            view.scrollTo(0, 30);

            assertEquals(40 - 30, header.getHeight());
            assertEquals(0, view.getScrollY());
        });
    }

    @Test
    public void minWidthMakesContentWiderThanItsScrollView() throws Exception {
        onUiThread(() -> {
            DirectionalLayout content = new DirectionalLayout();
            Component row = new Component();
            content.addComponent(row, new DirectionalLayout.LayoutConfig(Component.MATCH_PARENT, 20));
            content.setMinWidth(300);
            ScrollView view = new ScrollView();
            view.addComponent(content,
                    new StackLayout.LayoutConfig(Component.MATCH_CONTENT, Component.MATCH_PARENT));
            show(view);
            assertEquals(List.of(300, 300), List.of(content.getWidth(), row.getWidth()));
        });
    }

    /**
     * Starts a fling at (5, 7), where x has its maximum and y its minimum. So the position can't
     * move to the right or upwards.
     */
    private static void flingFromLimits(ScrollHelper helper, int velocityX, int velocityY) {
        int minX = 0;
        int maxX = 5;
        int minY = 7;
        int maxY = 50;
        helper.doFling(maxX, minY, velocityX, velocityY, minX, maxX, minY, maxY);
    }

    private static List<Integer> positionOf(ScrollHelper helper) {
        return List.of(helper.getCurrX(), helper.getCurrY());
    }

    @Test
    public void flingStartsAtItsVelocity() throws Exception {
        onUiThread(() -> {
            ScrollHelper helper = new ScrollHelper();
            long h = helper.getHandle();
            flingFromLimits(helper, 300, -400);
            assertEquals(500, helper.nativeGetCurrentVelocity(h), 0);  // the length of (300, -400)
            // Despite its name, the native returns whether the fling still runs on both axes.
            assertTrue(helper.nativeIsOverScrolled(h));
        });
    }

    @Test
    public void secondFlingIsFasterButStaysWithinItsLimits() throws Exception {
        onUiThread(() -> {
            ScrollHelper helper = new ScrollHelper();
            long h = helper.getHandle();
            flingFromLimits(helper, 300, -400);
            flingFromLimits(helper, 9000, -9000);
            assertEquals(300 + 9000, helper.nativeGetFlingVelocityX(h));  // the velocities add up
            // At this velocity, already the first update would lead beyond the limits.
            assertTrue(helper.updateScroll());
            assertEquals(List.of(5, 7), positionOf(helper));
        });
    }

    @Test
    public void scrollTakesStartPositionWithFirstUpdate() throws Exception {
        onUiThread(() -> {
            ScrollHelper helper = new ScrollHelper();
            long h = helper.getHandle();
            flingFromLimits(helper, 300, -400);  // gives the helper another position before

            helper.startScroll(/*startX=*/1, /*startY=*/2, /*dx=*/30, /*dy=*/40);
            assertEquals(40, helper.nativeGetScrollDistanceY(h));
            assertEquals(List.of(5, 7), positionOf(helper));
            assertTrue(helper.updateScroll());
            assertEquals(List.of(1, 2), positionOf(helper));

            helper.nativeAbortAnimation(h);  // jumps to the end
            assertTrue(helper.nativeIsFinished(h));
            assertEquals(1 + 30, helper.nativeGetCurrX(h));
        });
    }

    @Test
    public void selectionHandlerIsCalledOncePerRegistration() throws Exception {
        onUiThread(() -> {
            TabList list = new TabList();
            long h = list.getHandle();
            TabList.Tab first = list.addTab("a");
            TabList.Tab second = list.addTab("b");
            list.setSelectionHandler((position, previous) -> events.add(previous + ">" + position));
            second.select();
            assertEquals(List.of("-1>1"), events);

            events.clear();
            list.nativeTabListSetOnSelectedTabCallback(h, list.mEventHandler);  // the second registration
            list.nativeTabListRemoveTab(h, /*tab=*/null);  // does nothing
            assertEquals(List.of(), events);
            list.removeTab(first);  // moves the selected tab from position 1 to 0
            assertEquals(List.of("1>0", "1>0"), events);

            events.clear();
            list.nativeTabListSetOnSelectedTabCallback(h, /*listener=*/null);  // ends both registrations
            second.select();
            assertEquals(List.of(), events);
        });
    }

    @Test
    public void tabColorsReadBack() throws Exception {
        onUiThread(() -> {
            TabList list = new TabList();
            long h = list.getHandle();
            int normalColor = 0x80112233;
            int selectedColor = 0xFF445566;
            list.setTabText(/*size=*/12, Text.ALIGN_CENTER, normalColor, selectedColor);
            assertEquals(normalColor, list.nativeTabListGetNormalTabTextColor(h));
            assertEquals(selectedColor, list.nativeTabListGetSelectedTabTextColor(h));
        });
    }

    @Test
    public void tabListFindsTabsByPosition() throws Exception {
        onUiThread(() -> {
            TabList list = new TabList();
            long h = list.getHandle();
            TabList.Tab first = list.addTab("a");
            TabList.Tab second = list.addTab("b");
            assertEquals(second.getHandle(), list.nativeTabListGetTabAt(h, 1));
            assertEquals(0, list.nativeTabListGetTabAt(h, -1));

            list.removeTab(first);
            list.addTab("c");
            list.selectTab(1);
            assertEquals(1, list.getSelectedTabPosition());
            assertEquals(-1, TabList.nativeTabListTabPosition(first.getHandle()));
        });
    }

    @Test
    public void tabAddedWhileOthersAreRemovedStays() throws Exception {
        TabList[] tabs = {null};
        onUiThread(() -> {
            TabList list = tabs[0] = new TabList();
            list.addTab("old").setBindStateChangedListener(new Component.BindStateChangedListener() {
                @Override
                public void onComponentBoundToWindow(Component tab) {}

                @Override
                public void onComponentUnboundFromWindow(Component tab) {
                    list.addTab("new");
                }
            });
            show(list);
            list.removeAllTabs();
        });
        TestEngine.collectGarbage();
        onUiThread(() -> assertEquals("new", tabs[0].getTabAt(0).getText()));
    }

    /** An application may have such a class from the time when a TabList had only `addTab(String)`. */
    private static class IconTabs extends TabList {
        @Override
        public Tab addTab(String text, int icon) {
            return addTab(text);
        }
    }

    @Test
    public void addTabOfASubclassCanCallTheOther() throws Exception {
        onUiThread(() -> assertEquals(0, new IconTabs().addTab("a", /*icon=*/7).getTabPosition()));
    }

    @Test
    public void closeSmoothlyClosesAMovingDrawerAtOnce() throws Exception {
        onUiThread(() -> {
            SlideDrawer drawer = new SlideDrawer();
            drawer.addComponent(
                    new Component(), new SlideDrawer.LayoutConfig(100, 40).direction(SlideDrawer.BOTTOM));
            show(drawer);
            assertTrue(drawer.openSmoothly());
            assertEquals(SlideDrawer.MIDDLE, drawer.getState());
            // The native refuses to close a moving drawer, but the method of the host class closes it.
            assertFalse(drawer.nativeCloseSmoothly(drawer.getHandle(), SlideDrawer.NO_DIRECTION));
            assertTrue(drawer.closeSmoothly());
            assertEquals(SlideDrawer.CLOSE, drawer.getState());
        });
    }

    @Test
    public void drawerOpensOnTheRequestedSide() throws Exception {
        onUiThread(() -> {
            SlideDrawer drawer = new SlideDrawer();
            for (int side : new int[] {SlideDrawer.TOP, SlideDrawer.END}) {
                drawer.addComponent(new Component(), new SlideDrawer.LayoutConfig(40, 40).direction(side));
            }
            show(drawer);
            assertFalse(drawer.openSmoothly());  // without a side, there may be only one drawer
            assertFalse(drawer.openSmoothly(SlideDrawer.START));  // there is no drawer on this side
            assertTrue(drawer.openSmoothly(SlideDrawer.END));
        });
    }

    @Test
    public void drawerAndItsChildrenReferToEachOther() throws Exception {
        onUiThread(() -> {
            SlideDrawer drawer = new SlideDrawer();
            Component text = new Component();
            Component note = new Component();
            Component menu = new Component();
            drawer.addComponent(text);
            drawer.addComponent(note);
            drawer.addComponent(menu, new SlideDrawer.LayoutConfig(40, 40).direction(SlideDrawer.END));
            assertEquals(3, drawer.getComponentCount());
            // The children of the drawers come first, and then those of the page. 3 and -1 have no child.
            assertEquals(Arrays.asList(menu, text, note, null, null), Stream.of(0, 1, 2, 3, -1)
                    .map(drawer::getComponentAt).collect(Collectors.toList()));
            assertSame(drawer, text.getParent());
            assertSame(drawer, menu.getParent());

            drawer.removeComponent(menu);
            assertNull(menu.getParent());
            assertSame(text, drawer.getComponentAt(0));
        });
    }

    @Test
    public void slideListenerReportsOpeningAndClosingOnce() throws Exception {
        onUiThread(() -> {
            SlideDrawer drawer = new SlideDrawer();
            drawer.addComponent(
                    new Component(), new SlideDrawer.LayoutConfig(100, 40).direction(SlideDrawer.END));
            show(drawer);
            SlideDrawer.SlideListener listener = new SlideDrawer.SlideListener() {
                @Override
                public void onOpened(int direction) {
                    events.add("opened " + direction);
                }

                @Override
                public void onClosed(int direction) {
                    events.add("closed " + direction);
                }
            };
            drawer.setSlideListener(listener);
            drawer.setSlideListener(listener);  // must not make the engine report everything twice
            drawer.nativeOpen(drawer.getHandle(), SlideDrawer.NO_DIRECTION);
            drawer.nativeClose(drawer.getHandle(), SlideDrawer.NO_DIRECTION);
            drawer.setSlideListener(null);
            drawer.nativeOpen(drawer.getHandle(), SlideDrawer.NO_DIRECTION);  // is not reported

            assertEquals(List.of("opened 2", "closed 2"), events);  // 2 is END
        });
    }

    @Test
    public void unchangedTabLayoutDoesNotScroll() throws Exception {
        onUiThread(() -> {
            TabList list = new TabList();
            list.setTabLength(80);
            for (int i = 0; i < 5; i++) {
                list.addTab("a");
            }
            list.selectTab(0);
            show(list);
            list.nativeScrollTo(list.getHandle(), 50, 0);
            list.setTabLength(80);
            list.setFixedMode(false);
            list.setTabMargin(0);
            list.setOrientation(DirectionalLayout.HORIZONTAL);
            Events.traverse(root.getHandle());
            assertEquals(50, list.nativeGetScrollX(list.getHandle()));

            // The native scrolls to the selected tab, even if the length has not changed.
            list.nativeTabListSetTabLength(list.getHandle(), 80);
            Events.traverse(root.getHandle());
            assertEquals(0, list.nativeGetScrollX(list.getHandle()));
        });
    }

    @Test
    public void displayModesAreSetTogetherOrSingly() throws Exception {
        onUiThread(() -> {
            SlideDrawer drawer = new SlideDrawer();
            long h = drawer.getHandle();
            // The arrays have the modes of START, TOP, END and BOTTOM: 0 is NO_ANIMATION, and 1 WITH_ANIMATION.
            drawer.nativeSetDisplayModeAllDirections(h, new int[] {1, 0, 1, 0});
            drawer.nativeSetDisplayModeAllDirections(h, new int[] {0});  // ignored: there are four directions
            drawer.nativeSetDisplayModeByDirection(h, /*mode=*/0, SlideDrawer.END);
            assertArrayEquals(new int[] {1, 0, 0, 0}, drawer.nativeGetDisplayModeArray(h));
        });
    }

    /** Has a drawer at the bottom, records the engine's calls, and refuses all moves after the first. */
    private class RecordingDrawer extends SlideDrawer {
        private boolean refusesMoves;

        RecordingDrawer() {
            addComponent(new Component(), new SlideDrawer.LayoutConfig(100, 40).direction(SlideDrawer.BOTTOM));
        }

        @Override
        protected void onOpenFromNative(int direction) {
            events.add("open " + direction);
        }

        @Override
        protected void onMiddleFromNative(int direction, int stateBefore) {
            events.add("middle " + direction + " " + stateBefore);
        }

        @Override
        protected void onCloseFromNative(int direction) {
            events.add("close " + direction);
        }

        @Override
        protected void onSlideChangeFromNative(int direction, int dx, int dy) {
            events.add("slide " + direction + " " + dx);
            refusesMoves = true;
        }

        @Override
        protected boolean shouldDisableSlideFromNative(int direction, DragInfo info) {
            return refusesMoves && info != null;  // the engine passes an info for every move
        }
    }

    @Test
    public void drawerReportsOpeningAndClosingToHost() throws Exception {
        onUiThread(() -> {
            SlideDrawer drawer = new RecordingDrawer();
            long h = drawer.getHandle();
            show(drawer);
            drawer.nativeSubscribeSlideEvents(h);
            assertEquals(List.of("Unreachable code"),
                    EngineLog.errorsOf(() -> assertFalse(drawer.nativeOpen(h, 4))));  // 4 is no direction
            assertTrue(drawer.nativeOpen(h, SlideDrawer.NO_DIRECTION));
            assertTrue(drawer.nativeToggleSmoothlyInterval(h, SlideDrawer.BOTTOM, /*ms=*/0));  // closes it
            assertTrue(drawer.nativeOpen(h, SlideDrawer.BOTTOM));

            assertEquals(List.of("open 3", "close 3", "open 3"), events);  // 3 is BOTTOM
        });
    }

    @Test
    public void hostCanRefuseTheMovesOfADrawer() throws Exception {
        SlideDrawer[] drawers = {null};
        onUiThread(() -> {
            SlideDrawer drawer = drawers[0] = new RecordingDrawer();
            long h = drawer.getHandle();
            show(drawer);
            drawer.nativeSubscribeSlideEvents(h);
            drawer.nativeSubscribeSlideDisables(h);
            assertTrue(drawer.nativeOpen(h, SlideDrawer.BOTTOM));
            // The drawer closes so slowly that it is still almost open after the frames below.
            assertTrue(drawer.nativeCloseSmoothlyInterval(h, SlideDrawer.NO_DIRECTION, /*ms=*/1_000_000));
        });
        for (int i = 0; i < 3; i++) {
            TestEngine.tick();
        }
        onUiThread(() -> {
            SlideDrawer drawer = drawers[0];
            drawer.nativeUnsubscribeSlideEvents(drawer.getHandle());
            assertTrue(drawer.nativeClose(drawer.getHandle(), SlideDrawer.BOTTOM));  // is not reported
        });

        // The first 3 of each event is BOTTOM.
        assertEquals(List.of("open 3",
                "middle 3 0",  // the drawer begins to move, and was OPEN (0) before
                "slide 3 0",  // the first move, by 0 pixels to the right
                "open 3"),  // the second move is refused, so the drawer counts as open again
                events);
    }
}
