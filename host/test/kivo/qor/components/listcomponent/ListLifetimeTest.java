package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotNull;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.lang.ref.Reference;
import java.lang.ref.WeakReference;
import java.lang.reflect.Field;
import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.Random;
import java.util.concurrent.atomic.AtomicInteger;
import java.util.function.Supplier;
import java.util.stream.Collectors;
import java.util.stream.IntStream;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
import kivo.qor.components.ListNatives;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.TestEngine;
import kivo.qor.utils.CallbackHelper;
import kivo.qor.utils.Rect;
import org.junit.Test;

/**
 * Tests how long the owners, helpers and native objects of a list live while the program references only the list. They
 * must live as long as the engine may use them, and not much longer.
 */
public class ListLifetimeTest extends RowsFixture {
    /** By how many bytes the native heap may grow without a leak. A list that is not released takes some 10,000. */
    private static final long NOISE = 4_000_000;
    /** The view type of an owner that no list has created. */
    private static final int NO_TYPE = -1;

    /** Every owner that a TrackedNumbers has created. */
    private final List<WeakReference<ComponentOwner>> owners = new ArrayList<>();

    /** Provides 100 rows, and records their owners in `owners`. */
    private class TrackedNumbers extends Numbers {
        TrackedNumbers(int first) {
            super(first, 100);
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
            ComponentOwner owner = super.onCreateComponentOwner(list, viewType);
            owners.add(new WeakReference<>(owner));
            return owner;
        }
    }

    /** Collects garbage, and returns how many of `owners` are left. */
    private long countOwnersAlive() throws Exception {
        collectGarbage();
        return owners.stream().filter(owner -> owner.get() != null).count();
    }

    /**
     * Releases the native objects of lists that are garbage. One garbage collection is not enough: the cleaner thread
     * releases its objects in any order, and some of them keep others alive.
     */
    private static void releaseUnusedLists() throws Exception {
        for (int collection = 0; collection < 3; ++collection) {
            collectGarbage();
        }
    }

    /**
     * Runs the task and all frames that follow, with a garbage collection before each. Fails if the engine logs that a
     * proxy did not find its host object.
     */
    private void runWithCollections(TestEngine.Task task) throws Exception {
        releaseUnusedLists();  // those of earlier tests may log when they are released
        EngineLog.setQuiet(false);
        List<String> lines = EngineLog.infosOf(() -> {
            try {
                onUiThread(task);
                do {
                    collectGarbage();
                } while (frame());
            } catch (Exception failure) {
                throw new AssertionError(failure);
            }
        });
        EngineLog.setQuiet(true);
        assertEquals(List.of(), lines.stream().filter(line -> line.matches(".*Proxy:.* null\\.")).toList());
    }

    /** Checks that the list shows four rows of its provider's data, from the first visible row on. */
    private static void assertShowsItsData(ListComponent list) {
        int first = list.getChildProviderPosition(list.findChildViewUnder(1, 1));
        List<Integer> data = ((Numbers) list.getProvider()).data;
        String expected = IntStream.range(first, first + 4)
                .mapToObj(position -> data.get(position).toString())
                .collect(Collectors.joining(" "));
        assertTrue(shown(list) + " for " + expected, shown(list).contains(expected));
    }

    @Test
    public void listsWithSharedPoolLoseNoOwners() throws Exception {
        ListComponent[] lists = {list, null};
        runWithCollections(() -> {
            root.addComponent(lists[1] = column(new ListComponent(), /*provider=*/null));
            lists[1].setListCachedPool(list.getListCachedPool());
            for (ListComponent each : lists) {
                each.setProvider(new TrackedNumbers(0));
                each.addListAdornment(new ListAdornment() {});
                // Null is ignored.
                each.setProvider(null);
                each.setListCachedPool(null);
            }
        });

        // Each step changes the provider or the data of one list, or scrolls it.
        Random random = new Random(1);
        for (int step = 1; step <= 24; ++step) {
            // The numbers of each new provider differ from those of all others.
            int first = 100 * step;
            int action = step % 6;
            runWithCollections(() -> {
                ListComponent changedList = lists[random.nextInt(2)];
                Numbers newProvider = new TrackedNumbers(first);
                newProvider.setHasUniqueIdentifier(random.nextBoolean());
                switch (action) {
                    case 0 -> changedList.setProvider(newProvider);
                    case 1 -> changedList.swapProvider(newProvider, /*removeAndRecycleItems=*/false);
                    case 2 -> changedList.swapProvider(newProvider, /*removeAndRecycleItems=*/true);
                    case 3 -> changedList.getProvider().notifyDataChanged();
                    default -> changedList.scrollBy(0, ROW * (random.nextInt(14) - 4));  // mostly forward
                }
            });
            onUiThread(() -> List.of(lists).forEach(ListLifetimeTest::assertShowsItsData));
        }

        long alive = countOwnersAlive();
        // Each of the two lists shows 5 rows and caches 2, and the pool holds 5.
        assertTrue(alive + " alive", alive <= 2 * (5 + 2) + 5);
    }

    @Test
    public void draggedRowAndItsShadowLiveUntilTheDrop() throws Exception {
        List<WeakReference<Component>> draggedComponents = new ArrayList<>();
        settleAfter(() -> {
            root.setDragAndDropListener((self, action, x, y) ->
                    action == Component.InnerDragEventListener.DROPPED && events.add("dropped"));
            list.setProvider(new Numbers(0, 4));
        });
        onUiThread(() -> row(1).setLongClickedListener(pressed -> {
            Component shadow = new Component();
            pressed.startDragAndDrop(shadow);
            draggedComponents.addAll(List.of(new WeakReference<>(pressed), new WeakReference<>(shadow)));
            list.setProvider(new Numbers(10, 4));  // the list no longer has the row
        }));

        touch(FINGER_DOWN, 10, ROW + 5);
        // The long press is over when a timer on another thread says so. Wait for that, but at most 20 seconds.
        for (long start = System.nanoTime(); draggedComponents.isEmpty(); frame()) {
            assertTrue("the timer's thread has its turn", System.nanoTime() - start < 20e9);
        }
        settle();
        collectGarbage();
        assertTrue(draggedComponents.stream().allMatch(each -> each.get() != null));

        touch(FINGER_MOVE, 10, 2 * ROW);
        touch(FINGER_UP, 10, 2 * ROW);
        assertEquals(List.of("dropped"), takeEvents());
        settle();
        collectGarbage();
        assertTrue(draggedComponents.stream().allMatch(each -> each.get() == null));
    }

    /** Each row is itself a list, and these lists share a pool. */
    @Test
    public void listsInRowsLoseNoOwners() throws Exception {
        runWithCollections(() -> list.setProvider(new Provider<ComponentOwner>() {
            final ListComponentPool pool = new ListComponentPool();

            @Override
            public int getItemNumber() {
                return 50;
            }

            @Override
            protected ComponentOwner onCreateComponentOwner(ListComponent outer, int viewType) {
                ListComponent inner = column(new ListComponent(), /*provider=*/null);
                inner.setLayoutConfig(new ListLayoutConfig(SIZE, SIZE));
                inner.setListCachedPool(pool);
                return new ComponentOwner(inner);
            }

            @Override
            protected void onBindComponentOwner(ComponentOwner owner, int position) {
                ListComponent inner = (ListComponent) owner.getComponent();
                inner.swapProvider(new TrackedNumbers(100 * position), /*removeAndRecycleItems=*/false);
            }
        }));
        for (int step = 0; step < 10; ++step) {
            int distance = step % 4 == 3 ? -SIZE : 3 * SIZE / 2;  // every fourth step goes back
            runWithCollections(() -> list.scrollBy(0, distance));
            onUiThread(() -> {
                ListComponent inner = (ListComponent) list.findChildViewUnder(1, 1);
                int first = 100 * list.getChildProviderPosition(inner);
                assertTrue(shown(inner), shown(inner).startsWith(first + " "));
                assertShowsItsData(inner);
            });
        }
    }

    @Test
    public void swapWithoutRemovalReusesTheOwners() throws Exception {
        Numbers newProvider = new TrackedNumbers(500);
        settleAfter(() -> list.setProvider(new TrackedNumbers(0)));
        runWithCollections(() -> list.swapProvider(newProvider, /*removeAndRecycleItems=*/false));
        assertEquals("500 501 502 503", shownAfter(() -> {}));
        assertEquals(0, newProvider.made);
    }

    /** Two lists show the same provider, until the first list gets another one. */
    @Test
    public void replacedProviderKeepsTheOwnersOfItsOtherList() throws Exception {
        ListComponent[] otherList = {null};
        settleAfter(() -> {
            list.setProvider(new TrackedNumbers(0));
            root.addComponent(otherList[0] = column(new ListComponent(), list.getProvider()));
        });
        settleAfter(() -> list.scrollBy(0, 2 * ROW + 1));  // fills the cache of the list
        runWithCollections(() -> list.swapProvider(new TrackedNumbers(500), /*removeAndRecycleItems=*/false));
        onUiThread(() -> List.of(list, otherList[0]).forEach(ListLifetimeTest::assertShowsItsData));

        dropRows(list);
        assertEquals("the rows of the other list", 4, countOwnersAlive());
        dropRows(otherList[0]);
        assertEquals(0, countOwnersAlive());
    }

    /** Makes the list give up its rows, and those that wait in its pool. */
    private void dropRows(ListComponent from) throws Exception {
        settleAfter(() -> {
            from.setListLayoutManager(null);
            from.getListCachedPool().clear();
        });
    }

    @Test
    public void lockedRowOutlivesItsRemovalUntilUnlocked() throws Exception {
        Numbers numbers = new TrackedNumbers(0);
        settleAfter(() -> {
            list.setProvider(numbers);
            // Without an item animation, the removed row would be released in spite of its lock.
            list.setItemAnimation(new BaseItemAnimation());
        });
        settleAfter(() -> {
            owners.get(0).get().setIsRecyclable(false);  // locks row 0
            numbers.data.remove(0);
            numbers.notifyItemRemoved(0);
        });
        runWithCollections(() -> list.setProvider(new Numbers(500, 100)));
        assertEquals(1, countOwnersAlive());
        assertEquals("500 501 502 503", shownAfter(() -> owners.get(0).get().setIsRecyclable(true)));
        assertEquals(0, countOwnersAlive());  // nor is the owner in the pool: the new provider could not fill it
    }

    @Test
    public void animationMovedToAnotherListOutlivesTheFirst() throws Exception {
        Numbers numbers = new Numbers(0, 3);
        settleAfter(() -> {
            ItemAnimation animation = new DefaultItemAnimation();
            new ListComponent().setItemAnimation(animation);
            list.setItemAnimation(animation);
            list.setProvider(numbers);
        });
        releaseUnusedLists();  // the first list is garbage
        assertEquals("0 2", shownAfter(() -> {
            numbers.data.remove(1);
            numbers.notifyItemRemoved(1);
        }));
    }

    @Test
    public void poolUnlocksItsOwners() throws Exception {
        settleAfter(() -> {
            ComponentOwner owner = new TrackedNumbers(0).onCreateComponentOwner(list, NO_TYPE);
            owner.setIsRecyclable(false);
            list.setProvider(new TrackedNumbers(0) {
                @Override
                public int getItemComponentType(int position) {
                    return NO_TYPE;
                }
            });
            list.getListCachedPool().putCachedView(owner);
        });
        // The first row has got the owner from the pool, and now leaves the view. An owner that is still locked would
        // be released there, as in the next test.
        runWithCollections(() -> list.scrollBy(0, ROW + 1));
        assertNotNull(owners.get(0).get());
    }

    @Test
    public void lockedOwnerIsReleasedWhenScrolledOut() throws Exception {
        settleAfter(() -> list.setProvider(new TrackedNumbers(0)));
        settleAfter(() -> {
            list.findComponentOwnerForProviderPosition(0).setIsRecyclable(false);
            list.findComponentOwnerForProviderPosition(3).setIsRecyclable(false);
            list.scrollBy(0, 2 * ROW + 1);
        });
        collectGarbage();
        assertNull(owners.get(0).get());
        assertNotNull(owners.get(1).get());  // not locked, so it waits in the cache
        assertNotNull(owners.get(3).get());  // locked, but still in view
    }

    @Test
    public void hostPoolKeepsTheOwnersOfTheNativePool() throws Exception {
        ListComponentPool pool = list.getListCachedPool();
        onUiThread(() -> {
            // The pool keeps five of these six owners. Their type is NO_TYPE, because no list has created them.
            for (int i = 0; i < 6; ++i) {
                pool.putCachedView(new TrackedNumbers(0).onCreateComponentOwner(list, /*viewType=*/0));
            }
        });
        assertEquals(5, countOwnersAlive());

        onUiThread(() -> pool.getCachedView(NO_TYPE));  // takes an owner out
        assertEquals(4, countOwnersAlive());

        onUiThread(() -> {
            pool.setMaxCachedSize(/*viewType=*/0, /*max=*/0);  // has no effect on owners of another type
            pool.setMaxCachedSize(NO_TYPE, /*max=*/1);
        });
        assertEquals(1, countOwnersAlive());
        assertNotNull(owners.get(0).get());
        onUiThread(pool::clear);
        assertEquals(0, countOwnersAlive());
    }

    @Test
    public void providerReleasesOwnersOfADroppedListWhenSetAgain() throws Exception {
        Numbers numbers = new TrackedNumbers(0);
        settleAfter(() -> root.addComponent(column(new ListComponent(), numbers)));
        settleAfter(() -> root.removeComponent(root.getComponentAt(1)));
        // The provider loses the list when that is released as garbage.
        for (int i = 0; i < 100 && numbers.hasObservers(); ++i) {
            collectGarbage();
        }
        assertEquals("the four rows", 4, countOwnersAlive());

        onUiThread(() -> {
            list.setListLayoutManager(null);  // so that the list makes no rows of its own
            list.setProvider(numbers);
        });
        assertEquals(0, countOwnersAlive());
    }

    /** A provider, a pool and an adornment. Each has a second native object, which only the test releases. */
    private static final class UnownedParts {
        final Numbers numbers = new Numbers(0, 100);
        final ListComponentPool hostPool = new ListComponentPool();
        final ListAdornment hostAdornment = new ListAdornment() {
            @Override
            protected void getItemDeltas(Rect deltas, Component item, ListComponent l, ListState s) {
                deltas.left = 9;
            }
        };
        final long provider = registerHost(numbers.nativeGetHandle(), numbers);
        final long pool = registerHost(hostPool.nativeGetHandle(), hostPool);
        final long adornment = registerHost(hostAdornment.nativeGetHandle(), hostAdornment);

        void giveTo(ListComponent list) {
            ListNatives.setProvider(list, provider);
            ListNatives.setListCachedPool(list, pool);
            ListNatives.addListAdornment(list, adornment);
        }

        List<Runnable> cleaners() {
            return List.of(() -> Provider.ProviderCleaner.nativeRelease(provider),
                    () -> ListComponentPool.ListComponentPoolCleaner.nativeRelease(pool),
                    () -> ListAdornment.ListAdornmentCleaner.nativeRelease(adornment));
        }
    }

    /** Lets the engine find the host object of this handle. Returns the handle. */
    private static long registerHost(long handle, Object host) {
        CallbackHelper.add(handle, host);
        return handle;
    }

    private static void onAnotherThread(Runnable task) throws Exception {
        Thread thread = new Thread(task);
        thread.start();
        thread.join();
    }

    @Test
    public void releasedPartsLastUntilTheUiTaskEnds() throws Exception {
        UnownedParts parts = new UnownedParts();
        settleAfter(() -> parts.giveTo(list));
        onUiThread(() -> {
            for (Runnable cleaner : parts.cleaners()) {
                onAnotherThread(cleaner);
            }
            list.scrollBy(0, 8 * ROW + 1);  // needs the provider, the pool and the adornment
            assertEquals("the space of the adornment", 9, row(12).getLeft());
        });
        // In the next task, the provider is gone, and the list can't show further rows.
        onUiThread(() -> {
            String before = shown(list);
            list.scrollBy(0, 8 * ROW);
            assertEquals(before, shown(list));
        });
        Reference.reachabilityFence(parts);
    }

    @Test
    public void releasedOwnerLastsUntilTheUiTaskEnds() throws Exception {
        ComponentOwner host = new ComponentOwner(new Row(ROW));
        long owner = registerHost(ComponentOwner.nativeGetHandle(host.getComponent()), host);
        // The engine reads the handle of an owner from this field.
        Field pointer = ComponentOwner.class.getDeclaredField("mNativePtr");
        pointer.setAccessible(true);
        pointer.set(host, owner);
        assertEquals("0", shownAfter(() -> list.setProvider(new Numbers(0, 1) {
            /** Returns `host` once, and then none. */
            @Override
            protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
                return made++ == 0 ? host : null;
            }
        })));

        onUiThread(() -> {
            onAnotherThread(() -> ComponentOwner.ComponentOwnerCleaner.nativeRelease(owner));
            assertEquals(owner, ListNatives.findComponentOwnerForPosition(list, 0));
        });
        // Now the owner is gone, and the list can still be updated.
        settleAfter(() -> {
            assertEquals(0, ListNatives.findComponentOwnerForPosition(list, 0));
            list.getProvider().notifyDataChanged();
        });
    }

    @Test
    public void partsMayBeReleasedInAnyOrder() throws Exception {
        Random random = new Random(2);
        for (int round = 0; round < 24; ++round) {
            UnownedParts parts = new UnownedParts();
            List<Runnable> cleaners = new ArrayList<>(parts.cleaners());
            cleaners.add(() -> list.setListLayoutManager(null));  // removes the fourth part of the list
            Collections.shuffle(cleaners, random);
            String shown = shownAfter(() -> {
                list.setListLayoutManager(new ListLinearLayoutManager());
                parts.giveTo(list);
            });
            assertEquals("0 1 2 3", shown);
            for (Runnable cleaner : cleaners) {
                settleAfter(() -> {
                    cleaner.run();
                    list.scrollBy(0, 3 * ROW);
                    list.invalidateListAdornments();
                });
            }
            Reference.reachabilityFence(parts);
        }
    }

    @Test
    public void scrollingFarLeaksNoMemory() throws Exception {
        final int rowsPerScroll = 99;
        AtomicInteger scrolls = new AtomicInteger();
        settleAfter(() -> {
            list.setProvider(new Numbers(0, 400_000));  // enough for all measurements
            list.addListAdornment(new ListAdornment() {});
            addEffects(list);
        });
        assertMemoryStaysFlat(rounds -> {
            for (int i = 0; i < 10 * rounds; i++) {
                onUiThread(() -> list.scrollBy(0, rowsPerScroll * ROW));
                frame();
                scrolls.incrementAndGet();
            }
        });
        onUiThread(() -> assertEquals(
                scrolls.get() * rowsPerScroll, list.getChildProviderPosition(list.findChildViewUnder(1, 1))));
    }

    @Test
    public void droppedListsLeakNoMemory() throws Exception {
        assertMemoryStaysFlat(this::makeAndDrop);
        long alive = countOwnersAlive();
        assertTrue(alive + " alive", alive <= 5);  // in the pool that some of the lists have used
    }

    private interface Work {
        void run(int rounds) throws Exception;
    }

    /** Checks that the native heap hardly grows during 100 rounds of work. */
    private static void assertMemoryStaysFlat(Work work) throws Exception {
        work.run(20);  // lets the virtual machine's own tables grow before the first measurement
        // These may still grow once, but a leak grows with every measurement.
        long grown = Long.MAX_VALUE;
        for (int i = 0; i < 3 && grown > NOISE; i++) {
            grown = measureGrowth(work);
        }
        assertTrue(grown + " bytes more", grown <= NOISE);
    }

    private static long measureGrowth(Work work) throws Exception {
        for (int i = 0; i < 10; i++) {
            collectGarbage();
        }
        long before = Events.bytesInUse();
        work.run(100);
        // What the next collections free has not leaked.
        for (int i = 0; i < 100 && Events.bytesInUse() - before > NOISE; i++) {
            collectGarbage();
        }
        return Events.bytesInUse() - before;
    }

    /** Gives the list an item animation, a stick helper, and an ItemTouchExpand. */
    private static void addEffects(ListComponent list) {
        list.setItemAnimation(new DefaultItemAnimation());
        list.setStickHelper(new DecelerateStickHelper());
        list.setItemTouchExpand(new ItemTouchExpand(new ItemTouchExpandCallback(
                /*dragDirections=*/0, /*swipeDirections=*/0) {
            @Override
            public boolean onMove(ListComponent in, ComponentOwner dragged, ComponentOwner target) {
                return in == list;  // this reference to the list must not keep it alive
            }

            @Override
            public void onSwipeDetected(ComponentOwner owner, int direction) {}
        }));
    }

    private static final List<Supplier<ListLayoutManager>> KINDS_OF_MANAGERS = List.of(
            ListLifetimeTest::gridWithLaneHelper, ListLinearLayoutManager::new, ListStaggeredGridLayoutManager::new);

    private static ListLayoutManager gridWithLaneHelper() {
        ListGridLayoutManager grid = new ListGridLayoutManager();
        grid.setLaneInfoHelper(new LaneInfoHelper());
        return grid;
    }

    /**
     * Shows, scrolls and removes a hundred lists in each round. They have all combinations of layout managers, sizes of
     * the cache, and pools of their own or that of `list`.
     */
    private void makeAndDrop(int rounds) throws Exception {
        List<ListComponent> lists = new ArrayList<>();
        for (int round = 0; round < rounds; round++) {
            onUiThread(() -> {
                for (int i = 0; i < 100; i++) {
                    Numbers numbers = new TrackedNumbers(0);
                    numbers.height = SIZE;
                    ListComponent dropped = column(new ListComponent(), numbers);
                    dropped.setListLayoutManager(KINDS_OF_MANAGERS.get(i % 3).get());
                    if (i % 2 == 0) {
                        dropped.setListCachedPool(list.getListCachedPool());
                    }
                    dropped.setChildCacheSize(i / 3 % 3);
                    dropped.addListAdornment(new ListAdornment() {});
                    root.addComponent(dropped);
                    lists.add(dropped);
                }
            });
            frame();
            onUiThread(() -> {
                for (ListComponent dropped : lists) {
                    dropped.scrollBy(0, SIZE + 1);  // each row is as high as the list
                    assertEquals("1 2", shown(dropped));
                    // The curve refers to the list, and must not keep it alive.
                    dropped.smoothScrollBy(0, SIZE, fraction -> fraction / dropped.getHeight());
                    addEffects(dropped);
                    root.removeComponent(dropped);
                }
                lists.clear();
            });
            settle();
            if (round % 5 == 0) {
                collectGarbage();
            }
        }
    }
}
