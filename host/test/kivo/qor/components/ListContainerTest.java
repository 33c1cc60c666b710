package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNotSame;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.lang.ref.WeakReference;
import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.Set;
import java.util.WeakHashMap;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.TimeUnit;
import java.util.function.Consumer;
import kivo.qor.database.DataSetSubscriber;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.TestOutput;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.window.wmc.QOREngineAdapter;
import org.junit.After;
import org.junit.Before;
import org.junit.Test;

/**
 * Tests a list of 100 x 100 pixels in a window. Its items are letters and 30 pixels high, so that four are in
 * view.
 */
public class ListContainerTest {
    private static final int SIZE = 100;
    private static final int ITEM_HEIGHT = 30;
    // The actions of a touch.
    private static final int DOWN = 1;
    private static final int UP = 2;
    private static final int MOVE = 3;

    private final BlockingQueue<String> events = new LinkedBlockingQueue<>();
    private QOREngineAdapter engine;
    private long window;
    private ComponentContainer root;
    private ListContainer list;
    private long handle;
    private Letters letters;

    /** The letter is also the id of the component. */
    private static final class Item extends ComponentContainer {
        final Component inner = new Component();
        char letter;
        boolean isHeading;

        Item() {
            addComponent(inner);
            setLayoutConfig(new DirectionalLayout.LayoutConfig(MATCH_PARENT, ITEM_HEIGHT));
            setFocusable(true);
        }
    }

    /** Provides an item for each letter of `text`. */
    private class Letters extends BaseItemProvider {
        final StringBuilder text = new StringBuilder("abcdefghijklmnopqrstuvwxyz");
        final List<DataSetSubscriber> subscribers = new ArrayList<>();
        /** The next call of `getComponent` fills and returns this item, if it is set. */
        Item nextItem;
        int createdItems;
        int unsubscriptions;

        @Override
        public int getCount() {
            return text.length();
        }

        @Override
        public Component getComponent(int position, Component recycled, ListContainer parent) {
            Item item = nextItem != null ? nextItem : (Item) recycled;
            nextItem = null;
            if (item == null) {
                item = new Item();
                ++createdItems;
            }
            item.letter = text.charAt(position);
            item.setId(item.letter);
            return item;
        }

        @Override
        public void filter(CharSequence filterText) {
            events.add("filter " + filterText);
            text.replace(0, text.length(), filterText.toString());
            notifyDataChanged();
        }

        @Override
        public void onItemMoved(int from, int to) {
            events.add("moved " + from + " " + to);
        }

        @Override
        public void addDataSubscriber(DataSetSubscriber subscriber) {
            super.addDataSubscriber(subscriber);
            subscribers.add(subscriber);
        }

        @Override
        public void removeDataSubscriber(long subscriber) {
            super.removeDataSubscriber(subscriber);
            ++unsubscriptions;
        }
    }

    @Before
    public void showAList() throws Exception {
        onUiThread(() -> {
            list = new ListContainer();
            handle = list.getHandle();
            list.setSize(SIZE, SIZE);
            letters = new Letters();
            list.setItemProvider(letters);
            root = new ComponentContainer();
            root.setSize(SIZE, SIZE);
            root.addComponent(list);
            engine = new QOREngineAdapter();
            window = engine.nativeCreate();
            engine.nativeCreateOutputMultiplatformBuffer(
                    window, TestOutput.pixelFunction(), SIZE, SIZE, SIZE, SIZE);
            engine.nativeSetContentLayout(window, root);
            engine.nativeLoad(window, null, SIZE, SIZE);
        });
        settle();
    }

    @After
    public void closeTheWindow() throws Exception {
        onUiThread(() -> engine.nativeDestroy(window));
    }

    /** Runs frames until the engine asks for no more. */
    private void settle() throws Exception {
        long deadline = System.nanoTime() + TimeUnit.SECONDS.toNanos(20);
        while (TestEngine.tick()) {
            assertTrue("frames end", System.nanoTime() < deadline);
        }
    }

    /** Runs the task and all frames that follow. */
    private void settleAfter(TestEngine.Task task) throws Exception {
        onUiThread(task);
        settle();
    }

    /** Like settleAfter. Returns the letters that are in view then. */
    private String shownAfter(TestEngine.Task task) throws Exception {
        settleAfter(task);
        StringBuilder shown = new StringBuilder();
        onUiThread(() -> {
            int last = list.nativeGetLastVisiblePosition(handle);
            for (int at = list.getFirstVisiblePosition(); at >= 0 && at <= last; ++at) {
                shown.append(((Item) list.getComponentAt(at)).letter);
            }
        });
        return shown.toString();
    }

    private void touch(int action, float y) throws Exception {
        onUiThread(() -> engine.nativeDispatchTouchEvent(
                window, /*event=*/0, new int[] {/*finger=*/0, action, /*phase=*/0},
                new float[] {/*x=*/10, y, /*id=*/0}));
    }

    private void tap(float y) throws Exception {
        touch(DOWN, y);
        touch(UP, y);
    }

    /** Returns the events since the last call. */
    private List<String> takeEvents() {
        List<String> all = new ArrayList<>();
        events.drainTo(all);
        return all;
    }

    /** Records the call of an item listener, and whether it got a wrong list or item. */
    private boolean recordEvent(String event, ListContainer from, Component item, int position, long id) {
        boolean isExpected = from == list && item == list.getComponentAt(position);
        return events.add(event + " " + position + " " + (char) id + (isExpected ? "" : " of a stranger"));
    }

    @Test
    public void positionIsFoundForComponentsInItems() throws Exception {
        onUiThread(() -> {
            assertEquals(2, list.nativeGetPositionForComponent(
                    handle, ((Item) list.getComponentAt(2)).inner));
            assertEquals(-1, list.nativeGetPositionForComponent(handle, root));
            assertEquals(-1, list.nativeGetPositionForComponent(handle, null));
        });
    }

    @Test
    public void itemInTheMiddleIsTheCenterFocusablePosition() throws Exception {
        // The second item reaches from 30 to 60 of the 100 pixels.
        onUiThread(() -> assertEquals(1, list.nativeGetCenterFocusablePosition(handle)));
    }

    @Test
    public void itemOutOfViewHasNoCachedComponent() throws Exception {
        onUiThread(() -> assertEquals(0, list.nativeGetCachedComponentAt(handle, 20)));
    }

    @Test
    public void scrollListenerIsCalledAfterAScroll() throws Exception {
        settleAfter(() -> {
            list.setScrollListener(() -> events.add("finished"));
            list.scrollTo(10);
        });
        assertTrue(takeEvents().contains("finished"));
    }

    @Test
    public void listReusesItemsWhileScrolling() throws Exception {
        assertEquals("abcd", shownAfter(() -> {}));
        assertEquals("klmn", shownAfter(() -> list.scrollTo(10)));
        assertEquals("wxyz", shownAfter(() -> list.scrollTo(-1)));  // the last item
        assertEquals("abcd", shownAfter(() -> list.nativeScrollToCenter(handle, 0)));
        // Four letters were shown four times. Without recycling, that would need 16 items.
        assertTrue("made " + letters.createdItems, letters.createdItems <= 12);
    }

    @Test
    public void listAtItsStartShowsNewFreeSpaceAtOnce() throws Exception {
        assertEquals("abcd", shownAfter(() -> {}));
        assertEquals("ab", shownAfter(() -> list.setContentOffset(/*start=*/50, /*end=*/0)));
    }

    @Test
    public void itemMovedToAnotherPositionIsStillRecycled() throws Exception {
        assertEquals("abcd", shownAfter(() -> {
            letters.nextItem = (Item) list.getComponentAt(2);  // becomes the first item
            letters.notifyDataChanged();
        }));
        int createdBefore = letters.createdItems;

        assertEquals("", shownAfter(() -> {
            letters.text.setLength(0);
            letters.notifyDataChanged();
        }));
        assertEquals("stuv", shownAfter(() -> {
            letters.text.append("stuvwxyz");
            letters.notifyDataChanged();
        }));

        assertEquals(createdBefore, letters.createdItems);
    }

    @Test
    public void providerCanBeReplacedWhileCreatingAnItem() throws Exception {
        List<Component> itemsOfReplacedProvider = new ArrayList<>();
        Letters second = new Letters() {
            @Override
            public Component getComponent(int position, Component recycled, ListContainer parent) {
                if (itemsOfReplacedProvider.contains(recycled)) {
                    events.add("offered a foreign item");
                }
                return super.getComponent(position, recycled, parent);
            }
        };
        second.text.replace(0, 4, "ABCD");

        // The list gets a provider that replaces itself by `second` while it makes its first item.
        assertEquals("ABCD", shownAfter(() -> list.setItemProvider(new Letters() {
            @Override
            public Component getComponent(int position, Component recycled, ListContainer parent) {
                list.setItemProvider(second);
                itemsOfReplacedProvider.add(super.getComponent(position, recycled, parent));
                return itemsOfReplacedProvider.get(itemsOfReplacedProvider.size() - 1);
            }
        })));
        assertNull(events.poll());
    }

    @Test
    public void listReloadsOnlyTheItemsOfEachNotification() throws Exception {
        // Each step changes the provider's text, and then notifies the list, which goes on from the step before.
        record Step(String text, Consumer<DataSetSubscriber> notification, String shown) {}
        for (Step step : List.of(
                new Step("ABCDEF", DataSetSubscriber::onChanged, "ABCD"),
                new Step("abCDEF", to -> to.onItemChanged(1), "AbCD"),  // not the "a": only item 1 is reloaded
                new Step("1234EF", to -> to.onItemRangeChanged(1, 2), "A23D"),  // only the items 1 and 2
                new Step("Ax23DEF", to -> to.onItemInserted(1), "Ax23"),
                new Step("Ayzx23DEF", to -> to.onItemRangeInserted(1, 2), "Ayzx"),
                new Step("Ayx23DEF", to -> to.onItemRemoved(2), "Ayx2"),
                new Step("A3DEF", to -> to.onItemRangeRemoved(1, 3), "A3DE"),
                new Step("vwxyz", DataSetSubscriber::onInvalidated, "A3DE"),  // reloads nothing
                new Step("vwxyz", to -> to.onItemRangeRemoved(-1, 1), "vwxy"))) {  // an invalid position: all items
            assertEquals(step.text, step.shown, shownAfter(() -> {
                letters.text.replace(0, letters.text.length(), step.text);
                step.notification.accept(letters.subscribers.get(0));
            }));
        }
    }

    @Test
    public void providerGetsTheLastFilterTextUnlessEmpty() throws Exception {
        assertEquals("\u00e4y", shownAfter(() -> {
            list.nativeSetFilterText(handle, "x");
            list.nativeSetFilterText(handle, "\u00e4y");
            assertEquals("\u00e4y", list.nativeGetFilterText(handle));
            assertEquals(List.of(), takeEvents());
        }));
        assertEquals(List.of("filter \u00e4y"), takeEvents());

        settleAfter(() -> {
            list.nativeSetFilterText(handle, "z");
            list.nativeSetFilterText(handle, null);  // counts as an empty text
            assertEquals("", list.nativeGetFilterText(handle));
        });
        assertEquals(List.of(), takeEvents());
    }

    @Test
    public void tapCallsItemListenersUntilTheyAreRemoved() throws Exception {
        onUiThread(() -> {
            list.setItemClickedListener((from, item, at, id) -> recordEvent("click", from, item, at, id));
            list.setItemSelectedListener((from, item, at, id) -> recordEvent("select", from, item, at, id));
        });

        tap(40);  // both taps hit the second item, which is selected only once
        tap(45);
        assertEquals(List.of("click 1 b", "select 1 b", "click 1 b"), takeEvents());

        onUiThread(() -> {
            list.setItemClickedListener(null);
            list.nativeSetItemSelectedCallback(handle, null);
        });
        tap(70);  // the third item, which is selected without listeners too
        assertEquals(List.of(), takeEvents());
        onUiThread(() -> assertEquals(2, list.getSelectedItemIndex()));
    }

    private void dragFirstItemToTheThirdAfterALongPress() throws Exception {
        onUiThread(() -> list.setItemLongClickedListener(
                (from, item, at, id) -> recordEvent("hold", from, item, at, id)));
        touch(DOWN, 5);  // on the first item
        assertEquals("hold 0 a", events.poll(20, TimeUnit.SECONDS));
        touch(MOVE, 75);  // to the third
        touch(UP, 75);
    }

    @Test
    public void providerGetsPositionOfDroppedItem() throws Exception {
        dragFirstItemToTheThirdAfterALongPress();
        assertEquals(List.of("moved 0 2"), takeEvents());
        settle();
    }

    @Test
    public void longPressAnimationListenerReplacesReordering() throws Exception {
        list.mItemLongPressAnimationListener = new ListContainer.ItemLongPressAnimationListener() {
            /** Records the step with the item, the finger's y, where it started, the y of the offset, and the list. */
            void recordEvent(String step, LongPressInfo info, ComponentContainer from) {
                events.add(step + " " + ((Item) info.component()).letter + " "
                        + info.localPoint().position[1] + " " + info.startX() + " " + info.startY()
                        + " " + info.offset().position[1] + " " + (from == list));
            }

            @Override
            public void onItemLongPressStartAnimation(LongPressInfo info, ComponentContainer from) {
                recordEvent("start", info, from);
            }

            @Override
            public void onItemLongPressMoveAnimation(LongPressInfo info, ComponentContainer from) {
                recordEvent("move", info, from);
            }

            @Override
            public void onItemLongPressEndAnimation(LongPressInfo info, ComponentContainer from) {
                recordEvent("end", info, from);
            }
        };
        onUiThread(() -> list.nativeSetItemLongPressAnimationCallback(
                handle, list.mItemLongPressAnimationListener));
        dragFirstItemToTheThirdAfterALongPress();
        // The finger went down at (10, 5). The listener gets that point only from the first move on. The offset of
        // the move is the previous y minus the present one: 5 - 75.
        assertEquals(List.of("start a 5.0 0.0 0.0 0.0 true", "move a 75.0 10.0 5.0 -70.0 true",
                "end a 75.0 10.0 5.0 0.0 true"), takeEvents());
    }

    /**
     * Shows items on a round screen. All but the third fade. The provider records when it is asked whether an item
     * snaps or scales, and answers yes.
     */
    private void showOnRoundScreen() throws Exception {
        settleAfter(() -> {
            list.nativeSetMode(handle, 2);  // a round screen
            list.setItemProvider(new Letters() {
                @Override
                public boolean isSnapInCentralScrollMode(int position) {
                    return events.add("snap " + position);
                }

                @Override
                public boolean isScaleInCentralScrollMode(int position) {
                    return events.add("scale " + position);
                }

                @Override
                public boolean isAlphaVariesInCentralScrollMode(int position) {
                    return position != 2;
                }
            });
        });
    }

    @Test
    public void providerDecidesWhichItemsScaleAndFadeOnRoundScreen() throws Exception {
        showOnRoundScreen();
        onUiThread(() -> {
            Component first = list.getComponentAt(0);
            Component third = list.getComponentAt(2);
            assertTrue(first.nativeGetAlpha(first.getHandle()) < 1);
            assertEquals(1, third.nativeGetAlpha(third.getHandle()), 0);
        });
        assertTrue(takeEvents().contains("scale 2"));
    }

    @Test
    public void providerIsAskedWhichItemsSnapOnlyInCentralScrollMode() throws Exception {
        showOnRoundScreen();
        assertFalse(takeEvents().contains("snap 0"));

        settleAfter(() -> {
            list.setCentralScrollMode(/*zoom=*/1);
            list.setBoundaryLines(1, 0);  // lays the items out again
        });
        assertTrue(takeEvents().contains("snap 0"));
    }

    @Test
    public void listAppliesChangeBeforeSubscriberMakesAnother() throws Exception {
        Letters changing = new Letters();
        changing.addDataSubscriber(new DataSetSubscriber() {
            @Override
            public void onItemInserted(int position) {
                changing.text.deleteCharAt(0);
                changing.notifyItemRemoved(0);
            }
        });
        assertEquals("abcd", shownAfter(() -> list.setItemProvider(changing)));
        assertEquals("Xbcd", shownAfter(() -> {
            changing.text.insert(1, 'X');
            changing.notifyItemInserted(1);
        }));
        // The positions are right afterwards: only the second item is read again.
        assertEquals("XYcd", shownAfter(() -> {
            changing.text.replace(0, 4, "zYzz");
            changing.notifyItemChanged(1);
        }));
    }

    @Test
    public void providerSetAgainGetsANewSubscriber() throws Exception {
        assertEquals("abcd", shownAfter(() -> {
            assertEquals(letters.getHandle(), list.nativeSetProvider(handle, letters));
            assertEquals(1, letters.unsubscriptions);
            assertNotSame(letters.subscribers.get(0), letters.subscribers.get(1));
        }));

        assertEquals("", shownAfter(() -> assertEquals(0, list.nativeSetProvider(handle, null))));
        assertEquals(2, letters.unsubscriptions);
    }

    @Test
    public void listWithoutUsableProviderIsEmpty() throws Exception {
        // The engine finds no host object for the provider.
        assertEquals("", shownAfter(() -> {
            CallbackHelper.removeFromNative(letters.getHandle());
            letters.notifyDataChanged();
        }));

        // The provider has a negative number of items.
        assertEquals("", shownAfter(() -> list.setItemProvider(new Letters() {
            @Override
            public int getCount() {
                return -3;
            }
        })));
    }

    /** Gives the list a second native provider for `letters`, one that no cleaner releases. */
    private long attachUnownedProvider() throws Exception {
        long unowned = letters.nativeGetHandle();
        CallbackHelper.add(unowned, letters);
        var field = BaseItemProvider.class.getDeclaredField("mNativeInstancePtr");
        field.setAccessible(true);
        field.setLong(letters, unowned);
        list.setItemProvider(letters);
        return unowned;
    }

    @Test
    public void releasedProviderLastsUntilUiTaskEnds() throws Exception {
        long[] unowned = {0};
        assertEquals("abcd", shownAfter(() -> unowned[0] = attachUnownedProvider()));

        assertEquals("", shownAfter(() -> {
            Thread cleaner = new Thread(() -> BaseItemProvider.Cleaner.nativeRelease(unowned[0]));
            cleaner.start();
            cleaner.join();
            assertSame(letters, CallbackHelper.find(unowned[0]));
            list.nativeSetFilterText(handle, "too late");  // posted to the provider, which is gone by then
        }));

        assertNull(CallbackHelper.find(unowned[0]));
        assertEquals("", shownAfter(letters::notifyDataChanged));
        assertEquals(List.of(), takeEvents());
    }

    @Test
    public void releasedListUnsubscribesFromItsProvider() throws Exception {
        onUiThread(() -> {
            long unowned = list.nativeGetHandle();
            list.nativeSetProvider(unowned, letters);
            Component.release(unowned);
        });
        onUiThread(() -> {
            assertEquals(1, letters.unsubscriptions);
            letters.subscribers.get(1).onChanged();  // does not reach the released list
        });
    }

    @Test
    public void itemsStayAliveUntilTheProviderIsRemoved() throws Exception {
        List<WeakReference<Component>> firstItem = new ArrayList<>();
        onUiThread(() -> firstItem.add(new WeakReference<>(list.getComponentAt(0))));
        System.gc();
        assertEquals("abcd", shownAfter(() -> {}));

        onUiThread(() -> list.setItemProvider(null));
        for (int i = 0; i < 20 && firstItem.get(0).get() != null; ++i) {
            TestEngine.collectGarbage();  // the UI thread may still be leaving the call that had it
        }
        assertNull(firstItem.get(0).get());
    }

    @Test
    public void refreshingTwoItemKindsLeaksNoItems() throws Exception {
        Set<Component> alive = Collections.newSetFromMap(new WeakHashMap<>());
        boolean[] headingsMoved = {false};
        BaseItemProvider[] provider = {null};
        settleAfter(() -> list.setItemProvider(provider[0] = new Letters() {
            @Override
            public Component getComponent(int position, Component recycled, ListContainer parent) {
                boolean isHeading = position % 3 == (headingsMoved[0] ? 1 : 0);
                boolean isSameKind = recycled != null && ((Item) recycled).isHeading == isHeading;
                Item item = (Item) super.getComponent(position, isSameKind ? recycled : null, parent);
                item.isHeading = isHeading;
                alive.add(item);
                return item;
            }
        }));
        for (int i = 0; i < 100; ++i) {
            settleAfter(() -> {
                headingsMoved[0] = !headingsMoved[0];
                provider[0].notifyDataChanged();
            });
        }
        // Four items are in view, and the list keeps about as many spare ones. Without a limit for these, hundreds
        // would stay alive.
        for (int i = 0; i < 20 && alive.size() > 12; ++i) {
            TestEngine.collectGarbage();
        }
        assertTrue("alive: " + alive.size(), alive.size() <= 12);
    }

    @Test
    public void settingsAreReadBack() throws Exception {
        onUiThread(() -> {
            list.nativeSetContentOffSet(handle, 3, 4);
            list.nativeSetExtraItemsNumber(handle, 2);
            list.nativeSetSelectedItemIndex(handle, 1);
            list.setShaderColor(0x80102030);
            list.setBoundaryLines(5, 0xFF405060);
            list.nativeSetFooterBoundarySwitch(handle, true);
            list.setReboundEffect(true);

            assertEquals(3, list.nativeGetContentStartOffSet(handle));
            assertEquals(4, list.nativeGetContentEndOffSet(handle));
            assertEquals(2, list.nativeGetExtraItemsNumber(handle));
            assertEquals(1, list.getSelectedItemIndex());
            assertEquals(0x80102030, list.nativeGetShaderColor(handle));
            assertEquals(5, list.nativeGetBoundaryThickness(handle));
            assertEquals(0xFF405060, list.nativeGetBoundaryColor(handle));
            assertTrue(list.nativeGetBoundarySwitch(handle));
            assertFalse(list.nativeGetHeaderBoundarySwitch(handle));
            assertTrue(list.nativeGetFooterBoundarySwitch(handle));
            assertTrue(list.nativeGetReboundEffect(handle));
        });
    }

    /** Sets all rebound parameters, and returns what they are after that, in the same order. */
    private List<Number> reboundAfter(int overscrollPercent, int remainVisiblePercent, float overscrollRate) {
        ReboundEffectParams params = new ReboundEffectParams();
        params.overscrollPercent = overscrollPercent;
        params.remainVisiblePercent = remainVisiblePercent;
        params.overscrollRate = overscrollRate;
        list.setReboundEffectParams(params);
        list.nativeGetReboundEffectParams(handle, params);
        return List.of(params.overscrollPercent, params.remainVisiblePercent, params.overscrollRate);
    }

    @Test
    public void invalidReboundPercentRestoresAllDefaults() throws Exception {
        onUiThread(() -> {
            assertEquals(List.of(30, 10, 0.5f), reboundAfter(30, 10, 0.5f));
            assertEquals(List.of(40, 20, 0.6f), reboundAfter(/*overscrollPercent=*/150, 10, 0.5f));
        });
    }

    @Test
    public void listWithoutLayoutManagerCountsAsHorizontal() throws Exception {
        onUiThread(() -> {
            assertEquals(DirectionalLayout.VERTICAL, list.nativeGetOrientation(handle));
            list.nativeSetLayoutManager(handle, /*manager=*/0);
            assertEquals(DirectionalLayout.HORIZONTAL, list.nativeGetOrientation(handle));
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(ListContainer.class).on(list).expectResult("", "nativeGetFilterText")
                    .assertAllAreSilent();
            ZeroHandles.of(BaseItemProvider.class).assertAllAreSilent();
        });
    }
}
