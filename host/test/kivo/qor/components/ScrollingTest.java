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
    private ComponentContainer root;
    private SlideDrawer drawer;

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
                ZeroHandles.of(host.getClass()).on(host).assertTheRestIsSilent();
            }
        });
    }

    @Test
    public void invalidReboundParametersRestoreTheDefaults() throws Exception {
        onUiThread(() -> {
            ScrollView view = new NestedScrollView();
            ReboundEffectParams params = new ReboundEffectParams();
            view.nativeSetReboundEffectParams(view.getHandle(), 10, 0.5f, 30);
            view.nativeGetReboundEffectParams(view.getHandle(), null);
            view.nativeGetReboundEffectParams(view.getHandle(), params);
            assertEquals(List.of(10, 0.5f, 30), List.of(
                    params.overscrollPercent, params.overscrollRate, params.remainVisiblePercent));
            view.nativeSetReboundEffectParams(view.getHandle(), 101, 0.5f, 30);  // no percentage
            view.nativeGetReboundEffectParams(view.getHandle(), params);
            assertEquals(20, params.remainVisiblePercent);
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
            assertEquals(10, header.getHeight());  // it had 40
            assertEquals(0, view.getScrollY());
        });
    }

    /** Starts a fling at the largest x and the smallest y, so that neither can move on. */
    private static void flingAtTheLimits(ScrollHelper helper, int velocityX, int velocityY) {
        int minX = 0;
        int maxX = 5;
        int minY = 7;
        int maxY = 50;
        helper.nativeDoFling(helper.getHandle(), maxX, minY, velocityX, velocityY, minX, maxX, minY, maxY);
    }

    @Test
    public void scrollHelperKeepsAFlingWithinItsLimits() throws Exception {
        onUiThread(() -> {
            ScrollHelper helper = new ScrollHelper();
            long h = helper.getHandle();
            flingAtTheLimits(helper, 300, -400);
            assertEquals(500, helper.nativeGetCurrentVelocity(h), 0);  // the length of (300, -400)
            assertTrue(helper.nativeIsOverScrolled(h));  // despite its name: both axes still move
            flingAtTheLimits(helper, 9000, -9000);
            assertEquals(9300, helper.nativeGetFlingVelocityX(h));  // the first fling adds its velocity
            assertTrue(helper.nativeUpdateScroll(h));  // the first step is some pixels long: it reaches the limits
            assertEquals(List.of(5, 7), List.of(helper.nativeGetCurrX(h), helper.nativeGetCurrY(h)));

            // A scroll takes its start position only with the first update.
            helper.nativeStartScroll(h, 1, 2, 30, 40);
            assertEquals(40, helper.nativeGetScrollDistanceY(h));
            assertEquals(List.of(5, 7), List.of(helper.nativeGetCurrX(h), helper.nativeGetCurrY(h)));
            assertTrue(helper.nativeUpdateScroll(h));
            assertEquals(List.of(1, 2), List.of(helper.nativeGetCurrX(h), helper.nativeGetCurrY(h)));
            helper.nativeAbortAnimation(h);
            assertTrue(helper.nativeIsFinished(h));
            assertEquals(31, helper.nativeGetCurrX(h));  // the end: 1 + 30
        });
    }

    @Test
    public void selectionHandlerIsCalledOncePerRegistration() throws Exception {
        onUiThread(() -> {
            TabList list = new TabList();
            long h = list.getHandle();
            TabList.Tab first = list.addTab("a");
            TabList.Tab second = list.addTab("b");
            list.setSelectionHandler((now, before) -> events.add(before + ">" + now));
            second.select();
            list.nativeTabListSetOnSelectedTabCallback(h, list.mEventHandler);  // registers it twice
            list.nativeTabListRemoveTab(h, null);
            list.removeTab(first);  // moves the selected tab from position 1 to 0
            list.nativeTabListSetOnSelectedTabCallback(h, null);
            second.select();
            assertEquals(List.of("-1>1", "1>0", "1>0"), events);
        });
    }

    @Test
    public void tabColorsAndPositionsReadBack() throws Exception {
        onUiThread(() -> {
            TabList list = new TabList();
            long h = list.getHandle();
            TabList.Tab first = list.addTab("a");
            TabList.Tab second = list.addTab("b");
            list.setTabText(12, Text.ALIGN_CENTER, 0x80112233, 0xFF445566);
            assertEquals(0x80112233, list.nativeTabListGetNormalTabTextColor(h));
            assertEquals(0xFF445566, list.nativeTabListGetSelectedTabTextColor(h));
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
    public void closeSmoothlyClosesAMovingDrawerAtOnce() throws Exception {
        onUiThread(() -> {
            SlideDrawer drawer = new SlideDrawer();
            drawer.addComponent(
                    new Component(), new SlideDrawer.LayoutConfig(100, 40).direction(SlideDrawer.BOTTOM));
            show(drawer);
            assertTrue(drawer.openSmoothly());
            assertEquals(SlideDrawer.MIDDLE, drawer.getState());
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
            assertFalse(drawer.openSmoothly());
            assertFalse(drawer.openSmoothly(SlideDrawer.START));
            assertTrue(drawer.openSmoothly(SlideDrawer.END));
        });
    }

    @Test
    public void drawerAndItsChildrenReferToEachOther() throws Exception {
        onUiThread(() -> {
            SlideDrawer drawer = new SlideDrawer();
            Component page = new Component();
            Component note = new Component();
            Component menu = new Component();
            drawer.addComponent(page);
            drawer.addComponent(note);
            drawer.addComponent(menu, new SlideDrawer.LayoutConfig(40, 40).direction(SlideDrawer.END));
            assertEquals(Arrays.asList(menu, page, note, null, null), Stream.of(0, 1, 2, 3, -1)
                    .map(drawer::getComponentAt).collect(Collectors.toList()));
            assertSame(drawer, page.getParent());
            assertSame(drawer, menu.getParent());
            drawer.removeComponent(menu);
            assertNull(menu.getParent());
            assertSame(page, drawer.getComponentAt(0));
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
            drawer.setSlideListener(listener);
            drawer.nativeOpen(drawer.getHandle(), SlideDrawer.NO_DIRECTION);
            drawer.nativeClose(drawer.getHandle(), SlideDrawer.NO_DIRECTION);
            drawer.setSlideListener(null);
            drawer.nativeOpen(drawer.getHandle(), SlideDrawer.NO_DIRECTION);
            assertEquals(List.of("opened 2", "closed 2"), events);  // 2 is END
        });
    }

    @Test
    public void unchangedTabLengthAndModeDoNotScroll() throws Exception {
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
            Events.traverse(root.getHandle());
            assertEquals(50, list.nativeGetScrollX(list.getHandle()));
            // The native itself scrolls to the selected tab, whether the length has changed or not.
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
            drawer.nativeSetDisplayModeAllDirections(h, new int[] {1, 0, 1, 0});
            drawer.nativeSetDisplayModeAllDirections(h, new int[] {0});  // ignored: there are four directions
            drawer.nativeSetDisplayModeByDirection(h, 0, SlideDrawer.END);
            // The modes of START, TOP, END and BOTTOM.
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
            return refusesMoves && info != null;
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
                    EngineLog.errorsOf(() -> assertFalse(drawer.nativeOpen(h, 4))));  // no direction
            assertTrue(drawer.nativeOpen(h, SlideDrawer.NO_DIRECTION));
            assertTrue(drawer.nativeToggleSmoothlyInterval(h, SlideDrawer.BOTTOM, 0));
            assertTrue(drawer.nativeOpen(h, SlideDrawer.BOTTOM));
            assertEquals(List.of("open 3", "close 3", "open 3"), events);  // 3 is BOTTOM
        });
    }

    @Test
    public void hostCanRefuseTheMovesOfADrawer() throws Exception {
        onUiThread(() -> {
            drawer = new RecordingDrawer();
            long h = drawer.getHandle();
            show(drawer);
            drawer.nativeSubscribeSlideEvents(h);
            drawer.nativeSubscribeSlideDisables(h);
            assertTrue(drawer.nativeOpen(h, SlideDrawer.BOTTOM));
            assertTrue(drawer.nativeCloseSmoothlyInterval(h, SlideDrawer.NO_DIRECTION, 1_000_000));
        });
        for (int i = 0; i < 3; i++) {
            TestEngine.tick();
        }
        onUiThread(() -> {
            drawer.nativeUnsubscribeSlideEvents(drawer.getHandle());
            assertTrue(drawer.nativeClose(drawer.getHandle(), SlideDrawer.BOTTOM));
        });
        // The second move is refused. The drawer has not closed by then, and counts as open again.
        // The numbers are the direction BOTTOM, then the state before, which was OPEN, or the distance to the right.
        assertEquals(List.of("open 3", "middle 3 0", "slide 3 0", "open 3"), events);
    }
}
