package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.util.List;
import java.util.stream.Collectors;
import java.util.stream.IntStream;
import kivo.qor.components.ListNatives;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.TestEngine;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Before;
import org.junit.Test;

/**
 * Tests item animations with three rows, which all fit into the list: no other row appears when one is removed. The
 * animations record the calls of their methods, with the number that the row shows: "removed 1".
 */
public class ItemAnimationsTest extends RowsFixture {
    private Numbers numbers;

    private void recordEvent(String event, ComponentOwner owner) {
        events.add(event + " " + number(owner));
    }

    // One class for each kind of item animation.

    private class Plain extends ItemAnimation {
        @Override
        public void onAnimationFinished(ComponentOwner owner) {
            recordEvent("done", owner);
        }
    }

    private class Base extends BaseItemAnimation {
        @Override public void onAnimationFinished(ComponentOwner owner) { recordEvent("done", owner); }
        @Override public void onRemoveFinished(ComponentOwner owner) { recordEvent("removed", owner); }
        @Override public void onAddFinished(ComponentOwner owner) { recordEvent("added", owner); }
        @Override public void onMoveFinished(ComponentOwner owner) { recordEvent("moved", owner); }

        @Override
        public void onChangeFinished(ComponentOwner owner, boolean oldItem) {
            recordEvent(oldItem ? "changed old" : "changed new", owner);
        }
    }

    private class Default extends DefaultItemAnimation {
        Default() {
            setFinishedListener(() -> events.add("end"));
        }

        @Override public void onAnimationFinished(ComponentOwner owner) { recordEvent("done", owner); }
        @Override public void onRemoveStarting(ComponentOwner owner) { recordEvent("remove", owner); }
        @Override public void onRemoveFinished(ComponentOwner owner) { recordEvent("removed", owner); }
        @Override public void onAddStarting(ComponentOwner owner) { recordEvent("add", owner); }
        @Override public void onAddFinished(ComponentOwner owner) { recordEvent("added", owner); }
        @Override public void onMoveStarting(ComponentOwner owner) { recordEvent("move", owner); }
        @Override public void onMoveFinished(ComponentOwner owner) { recordEvent("moved", owner); }

        @Override
        public void onChangeStarting(ComponentOwner owner, boolean oldItem) {
            recordEvent(oldItem ? "change old" : "change new", owner);
        }

        @Override
        public void onChangeFinished(ComponentOwner owner, boolean oldItem) {
            recordEvent(oldItem ? "changed old" : "changed new", owner);
        }
    }

    @Before
    public void showThreeRows() throws Exception {
        settleAfter(() -> list.setProvider(numbers = new Numbers(0, 3)));
    }

    // These change the data, and tell the list.

    private void remove(int position) {
        numbers.data.remove(position);
        numbers.notifyItemRemoved(position);
    }

    private void insert(int position, int number) {
        numbers.data.add(position, number);
        numbers.notifyItemInserted(position);
    }

    private void change(int position, int number) {
        numbers.data.set(position, number);
        numbers.notifyItemChanged(position);
    }

    /**
     * Makes the change and runs all frames that follow, with a garbage collection after each. Checks that the list then
     * shows its data and nothing else, and that all rows can be recycled. Returns the events of the rows with these
     * numbers, and those that belong to no row, such as "end".
     */
    private String play(TestEngine.Task change, int... rows) throws Exception {
        onUiThread(change);
        for (int frames = 0; frame(); ++frames) {
            assertTrue("frames end", frames < 100);
            collectGarbage();
        }
        onUiThread(() -> {
            assertEquals(numbers.data.stream().map(String::valueOf).collect(Collectors.joining(" ")),
                    shown(list));
            assertFalse(list.isListAnimating());
            for (int position = 0; position < numbers.data.size(); ++position) {
                assertTrue(list.findComponentOwnerForProviderPosition(position).isRecyclable());
            }
        });
        return takeEvents().stream()
                .filter(event -> !event.contains(" ") || IntStream.of(rows).anyMatch(row -> event.endsWith(" " + row)))
                .collect(Collectors.joining(", "));
    }

    @Test
    public void plainAnimationFinishesEachItemImmediately() throws Exception {
        onUiThread(() -> list.setItemAnimation(new Plain()));
        assertEquals("done 1", play(() -> remove(1), 1));  // leaves the rows 0 2
        assertEquals("done 7", play(() -> insert(0, 7), 7));  // 7 0 2
        assertEquals("row 2 moves", "done 2", play(() -> remove(0), 2));  // 0 2
        assertEquals("the changed row keeps its component", "done 8", play(() -> change(0, 8), 0, 8));  // 8 2
    }

    @Test
    public void baseAnimationTellsKindsOfChangesApart() throws Exception {
        onUiThread(() -> list.setItemAnimation(new Base()));
        assertEquals("removed 1, done 1", play(() -> remove(1), 1));  // leaves the rows 0 2
        assertEquals("added 7, done 7", play(() -> insert(0, 7), 7));  // 7 0 2
        assertEquals("moved 2, done 2", play(() -> remove(0), 2));  // 0 2
        // The changed row gets another component.
        assertEquals("changed old 0, done 0, changed new 8, done 8", play(() -> change(0, 8), 0, 8));
    }

    @Test
    public void baseAnimationCanKeepComponentsOfChangedItems() throws Exception {
        onUiThread(() -> {
            Base animation = new Base();
            animation.setChangeAnimationsEnabled(false);
            list.setItemAnimation(animation);
        });
        // The component of row 0 shows 9 when the events come, so there is none for 0.
        assertEquals("changed old 9, done 9", play(() -> change(0, 9), 0, 9));
    }

    @Test
    public void defaultAnimationReportsStartAndEndOfEachItem() throws Exception {
        onUiThread(() -> list.setItemAnimation(new Default()));
        // The rows are 0 1 2, and then 0 2.
        assertEquals("remove 1, move 2, removed 1, done 1, moved 2, done 2, end", play(() -> remove(1), 1, 2));
        assertEquals("add 7, added 7, done 7, end", play(() -> insert(2, 7), 7));  // 0 2 7
        assertEquals("change old 0, change new 8, changed old 0, done 0, changed new 8, done 8, end",
                play(() -> change(0, 8), 0, 8));
    }

    @Test
    public void hostCanEndSingleOrAllAnimations() throws Exception {
        Default animation = new Default();
        ComponentOwner[] leaving = {null};
        onUiThread(() -> {
            animation.setFinishedListener(null);
            list.setItemAnimation(animation);
            leaving[0] = list.findComponentOwnerForProviderPosition(1);
            remove(1);
        });
        // Waits until the animation of the removed row starts.
        while (!takeEvents().contains("remove 1")) {
            assertTrue(frame());
        }
        // The host ends all animations in this task, so there are no events afterwards.
        assertEquals("", play(() -> {
            // Neither null nor an owner of no item ends an animation.
            animation.endAnimation(null);
            animation.endAnimation(new ComponentOwner(null));
            assertEquals(List.of(), takeEvents());
            animation.endAnimation(leaving[0]);
            assertEquals(List.of("removed 1", "done 1"), takeEvents());
            assertTrue("row 2 still has to move up", list.isListAnimating());
            animation.endAnimations();
            assertEquals(List.of("moved 2", "done 2"), takeEvents());
        }, 0, 1, 2));
    }

    @Test
    public void listAsksHostWhetherAnimationRuns() throws Exception {
        onUiThread(() -> {
            DefaultItemAnimation busy = new DefaultItemAnimation() {
                @Override
                public boolean isRunning() {
                    return true;
                }
            };
            list.setItemAnimation(busy);
            assertTrue(list.isListAnimating());
            assertFalse("the native ignores the override", busy.nativeIsRunning(busy.getHandle()));
            // Now the engine does not find the host object any more.
            CallbackHelper.removeFromNative(busy.getHandle());
            assertFalse(list.isListAnimating());
        });
        assertEquals("", play(() -> remove(0)));  // the list still comes to rest
    }

    @Test
    public void missingHostObjectIsOnlyLogged() throws Exception {
        Default animation = new Default();
        onUiThread(() -> {
            list.setItemAnimation(animation);
            // The engine does not find the host object of row 1 any more, and later not that of the animation.
            CallbackHelper.removeFromNative(list.findComponentOwnerForProviderPosition(1).getHandle());
            remove(1);
        });
        // Waits until the last row moves up.
        while (!takeEvents().contains("move 2")) {
            assertTrue(frame());
        }
        onUiThread(() -> {
            CallbackHelper.removeFromNative(animation.getHandle());
            EngineLog.setQuiet(false);  // the messages below are neither warnings nor errors
            List<String> lines = EngineLog.infosOf(animation::endAnimations);
            assertEquals(List.of("UIBaseItemAnimationProxy:OnRemoveFinishedProxy ownerObj null.",
                            "UIItemAnimationProxy:OnAnimationFinishedProxy ownerObj null.",
                            "UIBaseItemAnimationProxy:OnMoveFinishedProxy animationProxyObj null.",
                            "UIItemAnimationProxy:OnAnimationFinishedProxy animationProxyObj null.",
                            "UIItemAnimationProxy:operator() manager null."),
                    lines.stream().filter(line -> line.contains("ItemAnimationProxy:")).toList());
            assertEquals(List.of(), takeEvents());
        });
    }

    @Test
    public void throwingHooksLeaveNoItemBehind() throws Exception {
        onUiThread(() -> list.setItemAnimation(new Default() {
            {
                setFinishedListener(() -> {
                    throw new IllegalStateException("on purpose");
                });
            }

            @Override
            public boolean isRunning() {
                throw new IllegalStateException("on purpose");
            }

            @Override
            public void onRemoveFinished(ComponentOwner owner) {
                throw new IllegalStateException("on purpose");
            }
        }));
        assertEquals("remove 1, done 1", play(() -> remove(1), 1));
    }

    /** Returns how long an item takes to appear, to disappear, to move and to change, in milliseconds. */
    private static List<Long> durationsOf(ItemAnimation animation) {
        return List.of(animation.getAddDuration(), animation.getRemoveDuration(), animation.getMoveDuration(),
                animation.getChangeDuration());
    }

    @Test
    public void allItemAnimationsHaveDurations() throws Exception {
        onUiThread(() -> {
            for (ItemAnimation animation : List.of(new Plain(), new Base(), new Default())) {
                long h = animation.getHandle();
                assertEquals(List.of(120L, 120L, 250L, 250L), durationsOf(animation));
                animation.setAddDuration(1);
                animation.setRemoveDuration(2);
                animation.setMoveDuration(3);
                animation.setChangeDuration(1L << 40);  // does not fit into an int
                assertEquals(List.of(1L, 2L, 3L, 1L << 40), durationsOf(animation));
                list.setItemAnimation(animation);
                assertEquals(h, ListNatives.getItemAnimation(list));
            }
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            Default animation = new Default();
            assertTrue(animation.isChangeAnimationsEnabled());
            ZeroHandles.of(ItemAnimation.class).on(animation)
                    .expectResult(120L, "nativeGetAddDuration", "nativeGetRemoveDuration")
                    .expectResult(250L, "nativeGetMoveDuration", "nativeGetChangeDuration")
                    .assertAllAreSilent();
            ZeroHandles.of(BaseItemAnimation.class).on(animation).assertAllAreSilent();
            ZeroHandles.of(DefaultItemAnimation.class).on(animation).assertAllAreSilent();
        });
    }
}
