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
import java.util.stream.Collectors;
import java.util.stream.IntStream;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListComponent.ListLayoutConfig;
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
    /** Bytes by which the native heap may grow without a leak. A list that is not released takes some 10,000. */
    private static final long NOISE = 4_000_000;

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
     * Runs the task and all frames that follow, with a garbage collection before each. Fails if the engine logs that a
     * proxy did not find its host object.
     */
    private void runWithCollections(TestEngine.Task task) throws Exception {
        collectGarbage();  // The lists of earlier tests may log while they end.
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
    public void listsThatShareAPoolLoseNoOwners() throws Exception {
        ListComponent[] lists = {list, null};
        runWithCollections(() -> {
            root.addComponent(lists[1] = column(new ListComponent(), null));
            lists[1].setListCachedPool(list.getListCachedPool());
            for (ListComponent each : lists) {
                each.setProvider(new TrackedNumbers(0));
                each.addListAdornment(new ListAdornment() {});
                each.setProvider(null); // null is ignored, also as a pool
                each.setListCachedPool(null);
            }
        });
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
                    case 1 -> changedList.swapProvider(newProvider, false);
                    case 2 -> changedList.swapProvider(newProvider, true);
                    case 3 -> changedList.getProvider().notifyDataChanged();
                    default -> changedList.scrollBy(0, ROW * (random.nextInt(14) - 4));  // mostly forward
                }
            });
            onUiThread(() -> List.of(lists).forEach(ListLifetimeTest::assertShowsItsData));
        }
        long alive = countOwnersAlive();
        assertTrue(alive + " alive", alive <= 2 * (5 + 2) + 5); // each list shows 5 and caches 2, and the pool holds 5
    }

    @Test
    public void draggedRowAndItsShadowLiveUntilTheDrop() throws Exception {
        List<WeakReference<Component>> draggedComponents = new ArrayList<>();
        onUiThread(() -> {
            root.setDragAndDropListener((self, action, x, y) -> action == 6 /* dropped */ && events.add("dropped"));
            Numbers numbers = new Numbers(0, 4);
            list.setProvider(numbers);
        });
        settle();
        onUiThread(() -> row(1).setLongClickedListener(pressed -> {
            Component shadow = new Component();
            pressed.startDragAndDrop(shadow);
            draggedComponents.addAll(List.of(new WeakReference<>(pressed), new WeakReference<>(shadow)));
            list.setProvider(new Numbers(10, 4));
        }));
        touch(FINGER_DOWN, 10, ROW + 5);
        // Runs frames until the long press starts the drag, which must not take 20 seconds.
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
                ListComponent inner = column(new ListComponent(), null);
                inner.setLayoutConfig(new ListLayoutConfig(SIZE, SIZE));
                inner.setListCachedPool(pool);
                return new ComponentOwner(inner);
            }

            @Override
            protected void onBindComponentOwner(ComponentOwner owner, int position) {
                ((ListComponent) owner.getComponent()).swapProvider(new TrackedNumbers(100 * position), false);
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
        shownAfter(() -> list.setProvider(new TrackedNumbers(0)));
        runWithCollections(() -> list.swapProvider(newProvider, false));
        assertEquals("500 501 502 503", shownAfter(() -> {}));
        assertEquals(0, newProvider.made);
    }

    @Test
    public void replacedProviderKeepsTheOwnersOfItsOtherList() throws Exception {
        ListComponent[] otherList = {null};
        shownAfter(() -> {
            list.setProvider(new TrackedNumbers(0));
            root.addComponent(otherList[0] = column(new ListComponent(), list.getProvider()));
        });
        shownAfter(() -> list.scrollBy(0, 2 * ROW + 1)); // fills the cache of the list
        runWithCollections(() -> list.swapProvider(new TrackedNumbers(500), false));
        onUiThread(() -> List.of(list, otherList[0]).forEach(ListLifetimeTest::assertShowsItsData));
        // When the first list has dropped its rows, the four of the other are left.
        for (ListComponent each : List.of(list, otherList[0])) {
            shownAfter(() -> {
                each.setListLayoutManager(null);
                each.getListCachedPool().clear();
            });
            assertEquals(each == list ? 4 : 0, countOwnersAlive());
        }
    }

    @Test
    public void lockedRowOutlivesItsRemovalUntilUnlocked() throws Exception {
        Numbers numbers = new TrackedNumbers(0);
        shownAfter(() -> {
            list.setProvider(numbers);
            list.setItemAnimation(new BaseItemAnimation());
        });
        shownAfter(() -> {
            owners.get(0).get().setIsRecyclable(false);
            numbers.data.remove(0);
            numbers.notifyItemRemoved(0);
        });
        runWithCollections(() -> list.setProvider(new Numbers(500, 100)));
        assertEquals(1, countOwnersAlive());
        assertEquals("500 501 502 503", shownAfter(() -> owners.get(0).get().setIsRecyclable(true)));
        assertEquals(0, countOwnersAlive()); // it is not pooled either: the new provider could not fill it
    }

    @Test
    public void animationMovedToAnotherListOutlivesTheFirst() throws Exception {
        Numbers numbers = new Numbers(0, 3);
        shownAfter(() -> {
            ItemAnimation animation = new DefaultItemAnimation();
            new ListComponent().setItemAnimation(animation);
            list.setItemAnimation(animation);
            list.setProvider(numbers);
        });
        for (int i = 0; i < 3; ++i) {
            collectGarbage();
        }
        assertEquals("0 2", shownAfter(() -> {
            numbers.data.remove(1);
            numbers.notifyItemRemoved(1);
        }));
    }

    @Test
    public void poolUnlocksItsOwners() throws Exception {
        shownAfter(() -> {
            ComponentOwner owner = new TrackedNumbers(0).onCreateComponentOwner(list, -1);
            owner.setIsRecyclable(false);
            list.setProvider(new TrackedNumbers(0) {
                @Override
                public int getItemComponentType(int position) {
                    return -1; // the type of an owner that no list has created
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
        shownAfter(() -> list.setProvider(new TrackedNumbers(0)));
        shownAfter(() -> {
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
            // The pool keeps five of these six owners.
            for (int i = 0; i < 6; ++i) {
                pool.putCachedView(new TrackedNumbers(0).onCreateComponentOwner(list, 0));
            }
        });
        assertEquals(5, countOwnersAlive());
        onUiThread(() -> pool.getCachedView(-1));  // -1 is the type of owners that no list has created
        assertEquals(4, countOwnersAlive());
        onUiThread(() -> {
            pool.setMaxCachedSize(0, 0);  // another type
            pool.setMaxCachedSize(-1, 1);
        });
        assertEquals(1, countOwnersAlive());
        assertNotNull(owners.get(0).get());
        onUiThread(pool::clear);
        assertEquals(0, countOwnersAlive());
    }

    @Test
    public void providerReleasesOwnersOfADroppedListWhenSetAgain() throws Exception {
        Numbers numbers = new TrackedNumbers(0);
        shownAfter(() -> root.addComponent(column(new ListComponent(), numbers)));
        shownAfter(() -> root.removeComponent(root.getComponentAt(1)));
        // The list ends when it is garbage.
        for (int i = 0; i < 100 && numbers.hasObservers(); ++i) {
            collectGarbage();
        }
        assertEquals(4, countOwnersAlive());
        onUiThread(() -> {
            list.setListLayoutManager(null);
            list.setProvider(numbers);
        });
        assertEquals(0, countOwnersAlive());
    }

    /**
     * A provider, a pool and an adornment whose native objects the test can release when it wants. Each call of
     * `nativeGetHandle` creates another native object. The one made here is not the one that garbage collection
     * releases.
     */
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
            list.nativeSetProvider(list.getHandle(), provider);
            list.nativeSetListCachedPool(list.getHandle(), pool);
            list.nativeAddListAdornment(list.getHandle(), adornment, -1);
        }

        List<Runnable> cleaners() {
            return List.of(() -> Provider.ProviderCleaner.nativeRelease(provider),
                    () -> ListComponentPool.ListComponentPoolCleaner.nativeRelease(pool),
                    () -> ListAdornment.ListAdornmentCleaner.nativeRelease(adornment));
        }
    }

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
        shownAfter(() -> parts.giveTo(list));
        onUiThread(() -> {
            for (Runnable cleaner : parts.cleaners()) {
                onAnotherThread(cleaner);
            }
            list.scrollBy(0, 8 * ROW + 1); // needs the provider, the pool and the adornment
            assertEquals(9, row(12).nativeGetLeft(row(12).getHandle()));  // the left margin that the adornment adds
        });
        onUiThread(() -> {
            String before = shown(list);  // without its provider, the list cannot show further rows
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
            @Override
            protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
                return made++ == 0 ? host : null;
            }
        })));
        onUiThread(() -> {
            onAnotherThread(() -> ComponentOwner.ComponentOwnerCleaner.nativeRelease(owner));
            assertEquals(owner, list.nativeFindComponentOwnerForPosition(handle, 0));
        });
        // Now the owner is gone, and the list can still be updated.
        shownAfter(() -> {
            assertEquals(0, list.nativeFindComponentOwnerForPosition(handle, 0));
            list.getProvider().notifyDataChanged();
        });
    }

    @Test
    public void partsMayBeReleasedInAnyOrder() throws Exception {
        Random random = new Random(2);
        for (int round = 0; round < 24; ++round) {
            UnownedParts parts = new UnownedParts();
            List<Runnable> cleaners = new ArrayList<>(parts.cleaners());
            cleaners.add(() -> list.setListLayoutManager(null));
            Collections.shuffle(cleaners, random);
            String shown = shownAfter(() -> {
                list.setListLayoutManager(new ListLinearLayoutManager());
                parts.giveTo(list);
            });
            assertEquals("0 1 2 3", shown);
            for (Runnable cleaner : cleaners) {
                shownAfter(() -> {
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
        shownAfter(() -> {
            list.setProvider(new Numbers(0, 120_000));
            list.addListAdornment(new ListAdornment() {});
            addEffects(list);
        });
        assertMemoryStaysFlat(rounds -> {
            for (int i = 0; i < 10 * rounds; i++) {
                onUiThread(() -> list.scrollBy(0, 99 * ROW));
                frame();
            }
        });
        // 120 rounds of 10 scrolls by 99 rows.
        onUiThread(() -> assertEquals(118_800, list.getChildProviderPosition(list.findChildViewUnder(1, 1))));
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
        work.run(20); // warms up: the virtual machine's own tables grow at first
        for (int i = 0; i < 10; i++) {
            collectGarbage();
        }
        long before = Events.bytesInUse();
        work.run(100);
        for (int i = 0; i < 100 && Events.bytesInUse() - before > NOISE; i++) {
            collectGarbage();
        }
        long grown = Events.bytesInUse() - before;
        assertTrue(grown + " bytes more", grown <= NOISE);
    }

    private static void addEffects(ListComponent list) {
        list.setItemAnimation(new DefaultItemAnimation());
        list.setStickHelper(new DecelerateStickHelper());
        list.setItemTouchExpand(new ItemTouchExpand(new ItemTouchExpandCallback(0, 0) {
            @Override
            public boolean onMove(ListComponent in, ComponentOwner dragged, ComponentOwner target) {
                return in == list; // this reference to the list must not keep it alive
            }

            @Override
            public void onSwipeDetected(ComponentOwner owner, int direction) {}
        }));
    }

    private static ListLayoutManager managerOfKind(int kind) {
        if (kind > 0) {
            return kind == 1 ? new ListLinearLayoutManager() : new ListStaggeredGridLayoutManager();
        }
        ListGridLayoutManager grid = new ListGridLayoutManager();
        grid.setLaneInfoHelper(new LaneInfoHelper());
        return grid;
    }

    /** Shows, scrolls and removes a hundred lists in each round. Half of them use the pool of `list`. */
    private void makeAndDrop(int rounds) throws Exception {
        List<ListComponent> lists = new ArrayList<>();
        for (int round = 0; round < rounds; round++) {
            onUiThread(() -> {
                for (int i = 0; i < 100; i++) {
                    Numbers numbers = new TrackedNumbers(0);
                    numbers.height = SIZE;
                    ListComponent dropped = column(new ListComponent(), numbers);
                    dropped.setListLayoutManager(managerOfKind(i % 3));
                    dropped.setListCachedPool(i % 2 == 0 ? list.getListCachedPool() : null);
                    dropped.nativeSetChildCacheSize(dropped.getHandle(), i / 3 % 3);
                    dropped.addListAdornment(new ListAdornment() {});
                    root.addComponent(dropped);
                    lists.add(dropped);
                }
            });
            frame();
            onUiThread(() -> {
                for (ListComponent dropped : lists) {
                    dropped.scrollBy(0, SIZE + 1);
                    assertEquals("1 2", shown(dropped));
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
