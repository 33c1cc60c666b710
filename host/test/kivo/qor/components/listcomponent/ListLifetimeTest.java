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

/** Who keeps what, while the program holds only the list. */
public class ListLifetimeTest extends RowsFixture {
    /** Bytes by which the native heap may vary; a list that is kept takes some 10,000. */
    private static final long NOISE = 4_000_000;

    /** Every owner that a Watched has made. */
    private final List<WeakReference<ComponentOwner>> owners = new ArrayList<>();

    private class Watched extends Numbers {
        Watched(int first) {
            super(first, 100);
        }

        @Override
        protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
            ComponentOwner owner = super.onCreateComponentOwner(list, viewType);
            owners.add(new WeakReference<>(owner));
            return owner;
        }
    }

    private long ownersAlive() throws Exception {
        collectGarbage();
        return owners.stream().filter(owner -> owner.get() != null).count();
    }

    /** Runs the task and its frames, with a garbage collection before each. Fails if a hook misses a host object. */
    private void runWithCollections(TestEngine.Task task) {
        EngineLog.setQuiet(false);
        List<String> lines = EngineLog.infosOf(() -> {
            try {
                collectGarbage();
                onUiThread(task);
                do {
                    collectGarbage();
                } while (frame());
            } catch (Exception failure) {
                throw new AssertionError(failure);
            }
        });
        EngineLog.setQuiet(true);
        assertEquals(List.of(), lines.stream().filter(l -> l.matches(".*Proxy:.* null\\.")).toList());
    }

    /** The four rows that its provider has from the first visible one on. */
    private static void assertShowsItsData(ListComponent list) {
        int first = list.getChildProviderPosition(list.findChildViewUnder(1, 1));
        List<Integer> data = ((Numbers) list.getProvider()).data;
        String expected = IntStream.range(first, first + 4)
                .mapToObj(at -> data.get(at).toString())
                .collect(Collectors.joining(" "));
        assertTrue(shown(list) + " for " + expected, shown(list).contains(expected));
    }

    @Test
    public void twoListsThatShareAPoolLoseNothing() throws Exception {
        ListComponent[] lists = {list, null};
        runWithCollections(() -> {
            root.addComponent(lists[1] = column(new ListComponent(), null));
            lists[1].setListCachedPool(list.getListCachedPool());
            for (ListComponent each : lists) {
                each.setProvider(new Watched(0));
                each.addListAdornment(new ListAdornment() {});
                each.setProvider(null); // these leave the old ones in use
                each.setListCachedPool(null);
            }
        });
        Random random = new Random(1);
        for (int step = 1; step <= 24; ++step) {
            int first = 100 * step;
            int action = step % 6;
            runWithCollections(() -> {
                ListComponent one = lists[random.nextInt(2)];
                Numbers next = new Watched(first);
                next.setHasUniqueIdentifier(random.nextBoolean());
                switch (action) {
                    case 0 -> one.setProvider(next);
                    case 1 -> one.swapProvider(next, false);
                    case 2 -> one.swapProvider(next, true);
                    case 3 -> one.getProvider().notifyDataChanged();
                    default -> one.scrollBy(0, ROW * (random.nextInt(14) - 4));
                }
            });
            onUiThread(() -> List.of(lists).forEach(ListLifetimeTest::assertShowsItsData));
        }
        long alive = ownersAlive();
        assertTrue(alive + " alive", alive <= 2 * (5 + 2) + 5); // shown, cached, pooled
    }

    @Test
    public void whatIsDraggedAndItsShadowLastUntilTheDrop() throws Exception {
        List<WeakReference<Component>> carried = new ArrayList<>();
        onUiThread(() -> {
            root.setDragAndDropListener((self, action, x, y) -> action == 6 && events.add("dropped"));
            Numbers numbers = new Numbers(0, 4);
            list.setProvider(numbers);
        });
        settle();
        onUiThread(() -> row(1).setLongClickedListener(pressed -> {
            Component shadow = new Component();
            pressed.startDragAndDrop(shadow);
            carried.addAll(List.of(new WeakReference<>(pressed), new WeakReference<>(shadow)));
            list.setProvider(new Numbers(10, 4));
        }));
        touch(FINGER_DOWN, 10, ROW + 5);
        for (long start = System.nanoTime(); carried.isEmpty(); frame()) {
            assertTrue("the timer's thread has its turn", System.nanoTime() - start < 20e9);
        }
        settle();
        collectGarbage();
        assertTrue(carried.stream().allMatch(each -> each.get() != null));
        touch(FINGER_MOVE, 10, 2 * ROW);
        touch(FINGER_UP, 10, 2 * ROW);
        assertEquals(List.of("dropped"), takeEvents());
        settle();
        collectGarbage();
        assertTrue(carried.stream().allMatch(each -> each.get() == null));
    }

    @Test
    public void listsInRowsLoseNothing() throws Exception {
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
                ((ListComponent) owner.getComponent()).swapProvider(new Watched(100 * position), false);
            }
        }));
        for (int step = 0; step < 10; ++step) {
            int way = step % 4 == 3 ? -SIZE : 3 * SIZE / 2;
            runWithCollections(() -> list.scrollBy(0, way));
            onUiThread(() -> {
                ListComponent inner = (ListComponent) list.findChildViewUnder(1, 1);
                int first = 100 * list.getChildProviderPosition(inner);
                assertTrue(shown(inner), shown(inner).startsWith(first + " "));
                assertShowsItsData(inner);
            });
        }
    }

    @Test
    public void aSwapWithoutRemovalHandsTheOwnersOver() throws Exception {
        Numbers next = new Watched(500);
        shownAfter(() -> list.setProvider(new Watched(0)));
        runWithCollections(() -> list.swapProvider(next, false));
        assertEquals("500 501 502 503", shownAfter(() -> {}));
        assertEquals(0, next.made);
    }

    @Test
    public void aSwapLeavesASharedProviderTheOwnersOfItsOtherList() throws Exception {
        ListComponent[] other = {null};
        shownAfter(() -> {
            list.setProvider(new Watched(0));
            root.addComponent(other[0] = column(new ListComponent(), list.getProvider()));
        });
        shownAfter(() -> list.scrollBy(0, 2 * ROW + 1)); // fills its cache
        runWithCollections(() -> list.swapProvider(new Watched(500), false));
        onUiThread(() -> List.of(list, other[0]).forEach(ListLifetimeTest::assertShowsItsData));
        for (ListComponent one : List.of(list, other[0])) {
            shownAfter(() -> {
                one.setListLayoutManager(null);
                one.getListCachedPool().clear();
            });
            assertEquals(one == list ? 4 : 0, ownersAlive());
        }
    }

    @Test
    public void aLockedRowOutstaysItsRemovalAndItsProviderButNotItsLock() throws Exception {
        Numbers numbers = new Watched(0);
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
        assertEquals(1, ownersAlive());
        assertEquals("500 501 502 503", shownAfter(() -> owners.get(0).get().setIsRecyclable(true)));
        assertEquals(0, ownersAlive()); // nor is it pooled for a provider that cannot bind it
    }

    @Test
    public void anAnimationThatWentToAnotherListOutlivesTheFirst() throws Exception {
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
    public void aLockEndsInThePool() throws Exception {
        shownAfter(() -> {
            ComponentOwner owner = new Watched(0).onCreateComponentOwner(list, -1);
            owner.setIsRecyclable(false);
            list.setProvider(new Watched(0) {
                @Override
                public int getItemComponentType(int position) {
                    return -1; // that of an owner which no list has made
                }
            });
            list.getListCachedPool().putCachedView(owner);
        });
        runWithCollections(() -> list.scrollBy(0, ROW + 1)); // into the cache
        assertNotNull(owners.get(0).get());
    }

    @Test
    public void anOwnerThatLeavesWhileItIsLockedIsLetGo() throws Exception {
        shownAfter(() -> list.setProvider(new Watched(0)));
        shownAfter(() -> {
            list.findComponentOwnerForProviderPosition(0).setIsRecyclable(false);
            list.findComponentOwnerForProviderPosition(3).setIsRecyclable(false);
            list.scrollBy(0, 2 * ROW + 1);
        });
        collectGarbage();
        assertNull(owners.get(0).get());
        assertNotNull(owners.get(1).get());
        assertNotNull(owners.get(3).get());
    }

    @Test
    public void aPoolKeepsWhatTheEngineHasInIt() throws Exception {
        ListComponentPool pool = list.getListCachedPool();
        onUiThread(() -> {
            for (int i = 0; i < 6; ++i) {
                pool.putCachedView(new Watched(0).onCreateComponentOwner(list, 0));
            }
        });
        assertEquals(5, ownersAlive());
        onUiThread(() -> pool.getCachedView(-1));
        assertEquals(4, ownersAlive());
        onUiThread(() -> {
            pool.setMaxCachedSize(0, 0);
            pool.setMaxCachedSize(-1, 1);
        });
        assertEquals(1, ownersAlive());
        assertNotNull(owners.get(0).get());
        onUiThread(pool::clear);
        assertEquals(0, ownersAlive());
    }

    @Test
    public void aProviderLetsGoOfTheOwnersOfADroppedListWhenItIsSetAgain() throws Exception {
        Numbers numbers = new Watched(0);
        shownAfter(() -> root.addComponent(column(new ListComponent(), numbers)));
        shownAfter(() -> root.removeComponent(root.getComponentAt(1)));
        for (int i = 0; i < 100 && numbers.hasObservers(); ++i) {
            collectGarbage();
        }
        assertEquals(4, ownersAlive());
        onUiThread(() -> {
            list.setListLayoutManager(null);
            list.setProvider(numbers);
        });
        assertEquals(0, ownersAlive());
    }

    /** Engine objects that no host object would release, for the cleaners of the test. */
    private static final class Unowned {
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
    public void cleanersWaitForTheUiThread() throws Exception {
        Unowned unowned = new Unowned();
        shownAfter(() -> unowned.giveTo(list));
        onUiThread(() -> {
            for (Runnable cleaner : unowned.cleaners()) {
                onAnotherThread(cleaner);
            }
            list.scrollBy(0, 8 * ROW + 1); // needs all three
            assertEquals(9, row(12).nativeGetLeft(row(12).getHandle()));
        });
        onUiThread(() -> {
            String before = shown(list);
            list.scrollBy(0, 8 * ROW);
            assertEquals(before, shown(list));
        });
        Reference.reachabilityFence(unowned);
    }

    @Test
    public void theCleanerOfAnOwnerWaitsTooAndTheListBearsItsEnd() throws Exception {
        ComponentOwner host = new ComponentOwner(new Row(ROW));
        long owner = registerHost(ComponentOwner.nativeGetHandle(host.getComponent()), host);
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
        shownAfter(() -> {
            assertEquals(0, list.nativeFindComponentOwnerForPosition(handle, 0));
            list.getProvider().notifyDataChanged();
        });
    }

    @Test
    public void cleanersMayComeInAnyOrder() throws Exception {
        Random random = new Random(2);
        for (int round = 0; round < 24; ++round) {
            Unowned unowned = new Unowned();
            List<Runnable> cleaners = new ArrayList<>(unowned.cleaners());
            cleaners.add(() -> list.setListLayoutManager(null));
            Collections.shuffle(cleaners, random);
            String shown = shownAfter(() -> {
                list.setListLayoutManager(new ListLinearLayoutManager());
                unowned.giveTo(list);
            });
            assertEquals("0 1 2 3", shown);
            for (Runnable cleaner : cleaners) {
                shownAfter(() -> {
                    cleaner.run();
                    list.scrollBy(0, 3 * ROW);
                    list.invalidateListAdornments();
                });
            }
            Reference.reachabilityFence(unowned);
        }
    }

    @Test
    public void scrollingFarLeavesNothingBehind() throws Exception {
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
        onUiThread(() -> assertEquals(118_800, list.getChildProviderPosition(list.findChildViewUnder(1, 1))));
    }

    @Test
    public void tenThousandDroppedListsLeaveNothingBehind() throws Exception {
        assertMemoryStaysFlat(this::makeAndDrop);
        long alive = ownersAlive();
        assertTrue(alive + " alive", alive <= 5);
    }

    private interface Work {
        void run(int rounds) throws Exception;
    }

    private static void assertMemoryStaysFlat(Work work) throws Exception {
        work.run(20); // the virtual machine's own tables grow too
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
                return in == list; // it knows its list, which must not keep either for good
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

    /** A hundred lists a round, shown and scrolled; every other one uses the pool of the first. */
    private void makeAndDrop(int rounds) throws Exception {
        List<ListComponent> lists = new ArrayList<>();
        for (int round = 0; round < rounds; round++) {
            onUiThread(() -> {
                for (int i = 0; i < 100; i++) {
                    Numbers numbers = new Watched(0);
                    numbers.height = SIZE;
                    ListComponent one = column(new ListComponent(), numbers);
                    one.setListLayoutManager(managerOfKind(i % 3));
                    one.setListCachedPool(i % 2 == 0 ? list.getListCachedPool() : null);
                    one.nativeSetChildCacheSize(one.getHandle(), i / 3 % 3);
                    one.addListAdornment(new ListAdornment() {});
                    root.addComponent(one);
                    lists.add(one);
                }
            });
            frame();
            onUiThread(() -> {
                for (ListComponent one : lists) {
                    one.scrollBy(0, SIZE + 1);
                    assertEquals("1 2", shown(one));
                    one.smoothScrollBy(0, SIZE, fraction -> fraction / one.getHeight());
                    addEffects(one);
                    root.removeComponent(one);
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
