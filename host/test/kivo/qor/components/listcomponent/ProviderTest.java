package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import java.util.function.Supplier;
import java.util.stream.Stream;
import kivo.qor.components.Component;
import kivo.qor.components.ListComponent;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Test;

/** Tests providers, the owners of their rows, and the pools where owners wait for another row. */
public class ProviderTest extends RowsFixture {
    /** The view type of an owner that no list has created. */
    private static final int NO_TYPE = -1;

    @Test
    public void notificationsUpdateTheListWithAndWithoutUniqueIds() throws Exception {
        for (boolean hasUniqueIds : new boolean[] {false, true}) {
            Numbers numbers = new Numbers(0, 30) {
                @Override
                public long getComponentId(int position) {
                    return data.get(position) % 100;  // stays the same when a number grows by 100
                }
            };
            List<Integer> data = numbers.data;
            assertEquals("0 1 2 3", shownAfter(() -> {
                numbers.setHasUniqueIdentifier(hasUniqueIds);
                list.setProvider(numbers);
                numbers.setHasUniqueIdentifier(!hasUniqueIds);  // ignored: the provider is in a list
                assertEquals(hasUniqueIds, numbers.nativeHasUniqueIdentifier(numbers.getHandle()));
            }));
            assertEquals("0 50 1 2", shownAfter(() -> {
                data.add(1, 50);
                numbers.notifyItemInserted(1);
            }));
            assertEquals("0 60 61 50", shownAfter(() -> {
                data.addAll(1, List.of(60, 61));
                numbers.notifyItemRangeInserted(1, 2);
            }));
            assertEquals("0 61 50 60", shownAfter(() -> {
                data.add(3, data.remove(1));
                numbers.notifyItemMoved(1, 3);
            }));
            assertEquals("0 61 60 1", shownAfter(() -> {
                data.remove(2);
                numbers.notifyItemRemoved(2);
            }));
            assertEquals("0 1 2 3", shownAfter(() -> {
                data.subList(1, 3).clear();
                numbers.notifyItemRangeRemoved(1, 2);
            }));
            // All numbers grow by 100, but the list fills only those rows again that are reported as changed.
            assertEquals("0 1 2 103", shownAfter(() -> {
                data.replaceAll(number -> number + 100);
                numbers.notifyItemChanged(3);
            }));
            assertEquals("0 101 102 103",
                    shownAfter(() -> numbers.notifyItemRangeChanged(1, 2, Provider.NO_PAYLOAD)));
            assertEquals("100 101 102 103", shownAfter(numbers::notifyDataChanged));
        }
    }

    @Test
    public void payloadsArriveInOrderUnlessOneIsMissing() throws Exception {
        Numbers numbers = new Numbers(0, 4) {
            @Override
            protected void callOnBindComponentOwner(ComponentOwner owner, int position, List<Long> payloads) {
                events.add(position + " " + payloads);
            }
        };
        settleAfter(() -> list.setProvider(numbers));
        assertEquals(List.of("0 []", "1 []", "2 []", "3 []"), takeEvents());
        settleAfter(() -> {
            numbers.notifyItemChanged(1, /*payload=*/7);
            numbers.notifyItemRangeChanged(/*start=*/1, /*count=*/2, /*payload=*/0);
            numbers.notifyItemChanged(1, /*payload=*/1L << 40);
            numbers.notifyItemChanged(3, /*payload=*/9);
            numbers.notifyItemChanged(3);  // has no payload, so the whole row has to be filled
        });
        assertEquals(List.of("1 [7, 0, 1099511627776]", "2 [0]", "3 []"), takeEvents());
    }

    @Test
    public void ownersAreReusedWithinTheirViewType() throws Exception {
        Numbers numbers = new Numbers(0, 300) {
            @Override
            public int getItemComponentType(int position) {
                return position % 3 - 1;
            }

            @Override
            protected ComponentOwner onCreateComponentOwner(ListComponent from, int viewType) {
                assertSame(list, from);
                ComponentOwner owner = super.onCreateComponentOwner(from, viewType);
                owner.getComponent().setId(10 + viewType);
                return owner;
            }
        };
        settleAfter(() -> list.setProvider(numbers));
        onUiThread(() -> {
            for (int position = 1; position <= 200; ++position) {
                list.scrollBy(0, ROW);
                ComponentOwner owner = list.findComponentOwnerForProviderPosition(position);
                Component item = owner.getComponent();
                // The number, the type, and the id that the component got for its type.
                assertEquals(List.of(position, position % 3 - 1, position % 3 + 9),
                        List.of(number(owner), owner.getItemViewType(), item.getId()));
            }
        });
        // Without reuse, the list would have made more than 200 owners.
        assertTrue("made " + numbers.made, numbers.made <= 12);
    }

    @Test
    public void tenThousandRowsNeedAtMostThirtyOwners() throws Exception {
        Numbers numbers = new Numbers(0, 10_000);
        numbers.height = SIZE / 20;  // 20 rows are in view
        settleAfter(() -> list.setProvider(numbers));
        // Scrolls to the end, row by row, with ten rows in each frame.
        for (int step = 0; step < 10_000 - 20; ++step) {
            onUiThread(() -> list.scrollBy(0, numbers.height));
            if (step % 10 == 0) {
                frame();
            }
        }
        assertTrue(shownAfter(() -> {}).endsWith("9998 9999"));
        assertTrue("made " + numbers.made, numbers.made <= 30);
    }

    @Test
    public void swapProviderReusesOwnersButSetProviderDoesNot() throws Exception {
        Numbers first = new Numbers(0, 9) {
            @Override
            protected void onBoundToListComponent(ListComponent to) {
                events.add("bound " + (to == list));
            }

            @Override
            protected void onUnboundFromListComponent(ListComponent from) {
                events.add("unbound " + (from == list));
            }
        };
        Numbers second = new Numbers(10, 9);
        Numbers third = new Numbers(20, 9);
        assertEquals("0 1 2 3", shownAfter(() -> list.setProvider(first)));
        assertEquals(List.of("bound true"), takeEvents());
        assertEquals("10 11 12 13",
                shownAfter(() -> list.swapProvider(second, /*removeAndRecycleItems=*/true)));
        assertEquals(List.of("unbound true"), takeEvents());
        assertEquals("20 21 22 23", shownAfter(() -> list.setProvider(third)));
        // The second provider has made no owners: it got those of the first.
        assertEquals(List.of(4, 0, 4), List.of(first.made, second.made, third.made));
        assertEquals(List.of(false, true), List.of(second.hasObservers(), third.hasObservers()));
    }

    @Test
    public void ownerReportsItsPositionsIdAndProvider() throws Exception {
        Numbers numbers = new Numbers(0, 9);
        settleAfter(() -> {
            numbers.setHasUniqueIdentifier(true);
            list.setProvider(numbers);
        });
        onUiThread(() -> {
            ComponentOwner owner = list.findComponentOwnerForProviderPosition(2);
            long ownerHandle = owner.getNativePtr();
            numbers.data.add(0, 50);
            numbers.notifyItemInserted(0);
            assertEquals("there was no layout since", 2, owner.getLayoutPosition());
            assertEquals(3, owner.getBindingProviderPosition());
            assertEquals(3, owner.nativeGetAbsoluteProviderPosition(ownerHandle));
            assertEquals(-1, owner.nativeGetOldPosition(ownerHandle));
            assertEquals(numbers.getComponentId(3), owner.getItemId());
            assertEquals(numbers.getHandle(), owner.nativeGetBindingProvider(ownerHandle));
            assertEquals("null", owner.nativeToString(ownerHandle));

            ComponentOwner unbound = new ComponentOwner(new Component());
            assertEquals(-1, unbound.getBindingProviderPosition());
        });
    }

    @Test
    public void relativePositionNeedsTheSameProvider() throws Exception {
        onUiThread(() -> {
            Numbers numbers = new Numbers(0, 9);
            ComponentOwner owner = new ComponentOwner(new Component());
            long h = numbers.getHandle();
            assertEquals(7, numbers.nativeFindRelativeProviderPositionIn(h, numbers, owner, 7));
            assertEquals(-1, numbers.nativeFindRelativeProviderPositionIn(h, new Numbers(0, 0), owner, 7));

            // 0 means that an object is missing.
            ComponentOwner withoutNative = new ComponentOwner(null);
            assertEquals(0, numbers.nativeFindRelativeProviderPositionIn(h, /*provider=*/null, owner, 7));
            assertEquals(0, numbers.nativeFindRelativeProviderPositionIn(h, numbers, /*owner=*/null, 7));
            assertEquals(0, numbers.nativeFindRelativeProviderPositionIn(h, numbers, withoutNative, 7));
        });
    }

    @Test
    public void locksNestAndNeverUndoLocksOfTheEngine() throws Exception {
        onUiThread(() -> {
            ComponentOwner owner = new ComponentOwner(new Component());
            List<Boolean> states = new ArrayList<>();
            // Each false adds a lock, which keeps the owner from being recycled. Each true removes one, if any is left.
            for (boolean recyclable : new boolean[] {false, false, true, true, true, false, true}) {
                owner.setIsRecyclable(recyclable);
                states.add(owner.isRecyclable());
            }
            assertEquals(List.of(false, false, false, true, true, false, true), states);

            owner.nativeSetIsRecyclable(owner.getHandle(), false);  // a lock of the engine, as for an animation
            owner.setIsRecyclable(true);
            assertFalse(owner.isRecyclable());
        });
    }

    @Test
    public void poolKeepsFiveOwnersPerTypeAndReturnsTheNewest() throws Exception {
        onUiThread(() -> {
            ListComponentPool pool = new ListComponentPool();
            List<ComponentOwner> owners = new ArrayList<>();
            for (int i = 0; i < 6; ++i) {
                owners.add(new ComponentOwner(new Component()));
                assertEquals(i < 5, pool.putCachedView(owners.get(i)));
                // The same owner again changes nothing. The result is true unless the pool is full.
                assertEquals(i < 4, pool.putCachedView(owners.get(i)));
            }
            assertEquals(5, pool.getCachedViewCount(NO_TYPE));
            assertSame(owners.get(4), pool.getCachedView(NO_TYPE));
            assertNull("of another type", pool.getCachedView(0));
        });
    }

    /** Puts new owners into the pool, and returns them. */
    private static List<ComponentOwner> fill(ListComponentPool pool, int count) {
        List<ComponentOwner> owners = Stream.generate(() -> new ComponentOwner(new Component())).limit(count).toList();
        owners.forEach(pool::putCachedView);
        return owners;
    }

    @Test
    public void smallerPoolDropsTheNewestOwners() throws Exception {
        onUiThread(() -> {
            ListComponentPool pool = new ListComponentPool();
            List<ComponentOwner> owners = fill(pool, 4);
            pool.setMaxCachedSize(NO_TYPE, /*max=*/2);
            assertSame(owners.get(1), pool.getCachedView(NO_TYPE));
        });
    }

    @Test
    public void poolRefusesMissingOwners() throws Exception {
        onUiThread(() -> {
            ListComponentPool pool = new ListComponentPool();
            assertFalse(pool.putCachedView(null));
            assertFalse(pool.putCachedView(new ComponentOwner(null)));
        });
    }

    @Test
    public void clearReleasesAllOwnersEvenOfAnEmptyPool() throws Exception {
        onUiThread(() -> {
            ListComponentPool pool = new ListComponentPool() {
                @Override
                protected void releaseAllComponentOwner() {
                    events.add("release all");
                    super.releaseAllComponentOwner();
                }
            };
            fill(pool, 1);
            pool.clear();
            assertNull(pool.getCachedView(NO_TYPE));
            pool.clear();
            assertEquals(List.of("release all", "release all"), takeEvents());
        });
    }

    @Test
    public void throwingProviderMethodsGiveDefaultResults() throws Exception {
        class ThrowingNumbers extends Numbers {
            final String throwingMethod;

            ThrowingNumbers(String throwingMethod) {
                super(0, 4);
                this.throwingMethod = throwingMethod;
                setHasUniqueIdentifier(true);
            }

            /** Throws if this is the method that has to throw, and otherwise returns the result. */
            <T> T throwOrReturn(String method, T result) {
                if (method.equals(throwingMethod)) {
                    throw new IllegalStateException("thrown by the test");
                }
                return result;
            }

            @Override
            public int getItemNumber() {
                return throwOrReturn("count", 4);
            }

            @Override
            public int getItemComponentType(int position) {
                return throwOrReturn("type", 5);
            }

            @Override
            public long getComponentId(int position) {
                return throwOrReturn("id", 70L + position);
            }

            @Override
            protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
                return throwOrReturn("create", super.onCreateComponentOwner(list, viewType));
            }

            @Override
            protected void onBindComponentOwner(ComponentOwner owner, int position) {
                super.onBindComponentOwner(owner, position == 1 ? throwOrReturn("bind", 1) : position);
            }
        }
        assertEquals("", shownAfter(() -> list.setProvider(new ThrowingNumbers("count"))));
        assertEquals("", shownAfter(() -> list.setProvider(new ThrowingNumbers("create"))));
        // A row that was not filled shows -1.
        assertEquals("0 -1 2 3", shownAfter(() -> list.setProvider(new ThrowingNumbers("bind"))));
        assertEquals("0 1 2 3", shownAfter(() -> list.setProvider(new ThrowingNumbers("type"))));
        onUiThread(() -> assertEquals(0, list.findContainingComponentOwner(row(1)).getItemViewType()));
        assertEquals("0 1 2 3", shownAfter(() -> list.setProvider(new ThrowingNumbers("id"))));
        onUiThread(() -> assertEquals(-1, list.findContainingComponentOwner(row(1)).getItemId()));
    }

    @Test
    public void missingOwnersAndHostObjectsAreLoggedAndSkipped() throws Exception {
        class NumbersWithGivenOwners extends Numbers {
            /** Returns the owner of each new row. While this is null, the provider makes one. */
            Supplier<ComponentOwner> ownerOfNewRow;

            NumbersWithGivenOwners() {
                super(0, 9);
            }

            @Override
            protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
                return ownerOfNewRow == null
                        ? super.onCreateComponentOwner(list, viewType)
                        : ownerOfNewRow.get();
            }
        }
        NumbersWithGivenOwners numbers = new NumbersWithGivenOwners();
        settleAfter(() -> list.setProvider(numbers));
        onUiThread(() -> {
            // The list does not scroll without an owner for the next row, nor with one that has no native object.
            numbers.ownerOfNewRow = () -> null;
            assertScrollingLogs("OnCreateComponentOwner jobj null.");
            ComponentOwner withoutNative = new ComponentOwner(null);
            numbers.ownerOfNewRow = () -> withoutNative;
            list.scrollBy(0, ROW);
            assertEquals("0 1 2 3", shown(list));

            // The engine does not find the host object of this owner, so its row is not filled and shows -1.
            ComponentOwner withoutHostObject = new ComponentOwner(new Row(ROW));
            CallbackHelper.removeFromNative(withoutHostObject.getHandle());
            numbers.ownerOfNewRow = () -> withoutHostObject;
            assertScrollingLogs("OnBindComponentOwner voObj null.");
            assertEquals("1 2 3 -1", shown(list));

            // Nor does it find the provider now, which then counts as empty.
            CallbackHelper.removeFromNative(numbers.getHandle());
            assertScrollingLogs("GetItemCount providerObj null.");
        });
        assertEquals("", shownAfter(numbers::notifyDataChanged));
    }

    /** Scrolls by a row, and checks that the engine's provider logs this message. */
    private void assertScrollingLogs(String message) {
        EngineLog.setQuiet(false);
        List<String> lines = EngineLog.infosOf(() -> list.scrollBy(0, ROW));
        EngineLog.setQuiet(true);
        assertTrue(lines.toString(), lines.contains("UIListProviderProxy:" + message));
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(Provider.class).on(new Numbers(0, 0)).assertAllAreSilent();
            ZeroHandles.of(ListComponentPool.class).on(new ListComponentPool()).assertAllAreSilent();
            ZeroHandles.of(ListAdornment.class).assertAllAreSilent();
            ZeroHandles.of(ComponentOwner.class).on(new ComponentOwner(null))
                    .expectResult(-1, "nativeGetLayoutPosition", "nativeGetBindingProviderPosition",
                            "nativeGetAbsoluteProviderPosition", "nativeGetOldPosition",
                            "nativeGetItemViewType")
                    .expectResult(-1L, "nativeGetItemId")
                    .assertAllAreSilent();
            assertEquals(0, ComponentOwner.nativeGetHandle(null));
            Component withoutNative = new Component(self -> 0) {};
            assertEquals(0, ComponentOwner.nativeGetHandle(withoutNative));
        });
    }
}
