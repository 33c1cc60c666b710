package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;

import java.lang.reflect.Method;
import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.Random;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListNatives;
import kivo.qor.utils.NativeObject;
import org.junit.Test;

/**
 * Releases the native objects of a grid and of its effects while the grid is in use. The effects are the lane helper,
 * the item animation, the stick helper, and the swipes and drags. In an application, the cleaner thread releases the
 * objects when their host objects are garbage.
 */
public class ListEffectCleanersTest extends RowsFixture {
    /** Keeps the host objects from being collected, which would release their native objects again. */
    private static final List<GridSetup> SETUPS = new ArrayList<>();

    /** A grid with two lanes and all effects. */
    private final class GridSetup {
        final Numbers numbers = new Numbers(0, 100);
        final ListComponent grid = column(new ListComponent(), numbers);
        final ListGridLayoutManager manager = new ListGridLayoutManager();
        final LaneInfoHelper laneHelper = new LaneInfoHelper();
        final ItemAnimation animation = new DefaultItemAnimation();
        final StickHelper stickHelper = new PagerStickHelper();
        final ItemTouchExpandCallback callback = new ItemTouchExpandCallback(
                /*dragDirections=*/ItemTouchExpandCallback.DOWN, /*swipeDirections=*/0) {
            @Override
            public boolean onMove(ListComponent list, ComponentOwner dragged, ComponentOwner target) {
                return false;
            }

            @Override
            public void onSwipeDetected(ComponentOwner owner, int direction) {}

            @Override
            public void onSelectedItemUpdated(ComponentOwner owner, int state) {
                events.add("drag");
            }
        };
        final ItemTouchExpand touchExpand = new ItemTouchExpand(callback);

        GridSetup() {
            grid.setListLayoutManager(manager);
            manager.setLaneInfoHelper(laneHelper);
            manager.setLaneCount(2);
            grid.setItemAnimation(animation);
            grid.setStickHelper(stickHelper);
            grid.setItemTouchExpand(touchExpand);
            root.addComponent(grid);
        }

        void startDrag() {
            touchExpand.startDrag(grid.findComponentOwnerForProviderPosition(2));
        }

        /**
         * Flings the grid, and returns whether the engine still has the lane helper, the item animation and the stick
         * helper. No native returns the stick helper, but while the engine has it, a fling becomes a smooth scroll.
         */
        List<Boolean> hasEffectsAfterFling() {
            grid.fling(0, 3000);
            return List.of(manager.nativeGetLaneInfoHelper(manager.getHandle()) != 0,
                    ListNatives.getItemAnimation(grid) != 0,
                    manager.isSmoothScrolling());
        }

        /** Returns calls that release the native objects of the effects, as the cleaner thread does. */
        List<Runnable> cleanersOfEffects() {
            return List.of(() -> LaneInfoHelper.LaneInfoHelperCleaner.nativeRelease(laneHelper.getHandle()),
                    () -> ItemAnimation.ItemAnimationCleaner.nativeRelease(animation.getHandle()),
                    () -> StickHelper.StickHelperCleaner.nativeRelease(stickHelper.getHandle()),
                    () -> ItemTouchExpand.ItemTouchExpandCleaner.nativeRelease(touchExpand.getHandle()),
                    () -> ItemTouchExpandCallback.ItemTouchExpandCallbackCleaner.nativeRelease(callback.getHandle()));
        }
    }

    /** Shows a new grid in the window. */
    private GridSetup showGrid() throws Exception {
        onUiThread(() -> SETUPS.add(new GridSetup()));
        settle();
        return SETUPS.get(SETUPS.size() - 1);
    }

    /** Returns a call that releases a native object. It needs reflection, as another package hides the method. */
    private static Runnable cleanerOf(String className, String releaseMethod, NativeObject object) {
        return () -> {
            try {
                Method release = Class.forName("kivo.qor.components." + className)
                        .getDeclaredMethod(releaseMethod, long.class);
                release.setAccessible(true);
                release.invoke(null, object.getHandle());
            } catch (ReflectiveOperationException failure) {
                throw new AssertionError(failure);
            }
        };
    }

    @Test
    public void releasedEffectsLastUntilTheUiTaskEnds() throws Exception {
        GridSetup setup = showGrid();
        onUiThread(() -> {
            Thread cleaner = new Thread(() -> setup.cleanersOfEffects().forEach(Runnable::run));
            cleaner.start();
            cleaner.join();
            assertEquals(List.of(true, true, true), setup.hasEffectsAfterFling());
            setup.startDrag();
            assertEquals(List.of("drag"), takeEvents());
        });
        settle();
        onUiThread(() -> assertEquals(List.of(false, false, false), setup.hasEffectsAfterFling()));
    }

    @Test
    public void nativeObjectsMayBeReleasedInAnyOrder() throws Exception {
        Random random = new Random(1);
        for (int round = 0; round < 100; ++round) {
            GridSetup setup = showGrid();
            onUiThread(() -> {
                setup.startDrag();
                setup.numbers.data.remove(1);
                setup.numbers.notifyItemRemoved(1);
                setup.grid.fling(0, 3000);
            });
            List<Runnable> cleaners = new ArrayList<>(setup.cleanersOfEffects());
            cleaners.add(cleanerOf("LayoutManager$LayoutManagerCleaner", "nativeRelease", setup.manager));
            cleaners.add(cleanerOf("Component", "release", setup.grid));
            Collections.shuffle(cleaners, random);
            for (Runnable cleaner : cleaners) {
                // Up to two frames of the drag, the animation and the fling go by.
                for (int frames = random.nextInt(3); frames > 0; --frames) {
                    frame();
                }
                cleaner.run();
            }
            settle();
        }
        // The engine still works: another list can show rows.
        assertEquals("0 1 2 3", shownAfter(() -> list.setProvider(new Numbers(0, 10))));
    }
}
