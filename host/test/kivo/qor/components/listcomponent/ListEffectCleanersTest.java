package kivo.qor.components.listcomponent;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;

import java.lang.reflect.Method;
import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.Random;
import kivo.qor.components.ListComponent;
import kivo.qor.utils.NativeObject;
import org.junit.Test;

/** The cleaners of all that a grid can be given, called by hand while it is busy. */
public class ListEffectCleanersTest extends RowsFixture {
    /** They are never collected: their cleaners have run already. */
    private static final List<Scene> KEPT = new ArrayList<>();

    private final class Scene {
        final Numbers numbers = new Numbers(0, 100);
        final ListComponent grid = column(new ListComponent(), numbers);
        final ListGridLayoutManager manager = new ListGridLayoutManager();
        final LaneInfoHelper lanes = new LaneInfoHelper();
        final ItemAnimation animation = new DefaultItemAnimation();
        final StickHelper stick = new PagerStickHelper();
        final ItemTouchExpandCallback rules = new ItemTouchExpandCallback(ItemTouchExpandCallback.DOWN, 0) {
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
        final ItemTouchExpand expand = new ItemTouchExpand(rules);

        Scene() {
            KEPT.add(this);
            grid.setListLayoutManager(manager);
            manager.setLaneInfoHelper(lanes);
            manager.setLaneCount(2);
            grid.setItemAnimation(animation);
            grid.setStickHelper(stick);
            grid.setItemTouchExpand(expand);
            root.addComponent(grid);
        }

        void startDrag() {
            expand.startDrag(grid.findComponentOwnerForProviderPosition(2));
        }

        /** Whether the engine still has the lane helper, the animation and the stick helper. */
        List<Boolean> hasEffects() {
            grid.fling(0, 3000);
            return List.of(manager.nativeGetLaneInfoHelper(manager.getHandle()) != 0,
                    grid.nativeGetItemAnimation(grid.getHandle()) != 0,
                    manager.nativeIsSmoothScrolling(manager.getHandle()));
        }

        List<Runnable> cleanersOfEffects() {
            return List.of(() -> LaneInfoHelper.LaneInfoHelperCleaner.nativeRelease(lanes.getHandle()),
                    () -> ItemAnimation.ItemAnimationCleaner.nativeRelease(animation.getHandle()),
                    () -> StickHelper.StickHelperCleaner.nativeRelease(stick.getHandle()),
                    () -> ItemTouchExpand.ItemTouchExpandCleaner.nativeRelease(expand.getHandle()),
                    () -> ItemTouchExpandCallback.ItemTouchExpandCallbackCleaner.nativeRelease(rules.getHandle()));
        }
    }

    private Scene show() throws Exception {
        onUiThread(Scene::new);
        settle();
        return KEPT.get(KEPT.size() - 1);
    }

    private static Runnable cleaner(String className, String name, NativeObject object) {
        return () -> {
            try {
                Method release = Class.forName("kivo.qor.components." + className)
                        .getDeclaredMethod(name, long.class);
                release.setAccessible(true);
                release.invoke(null, object.getHandle());
            } catch (ReflectiveOperationException failure) {
                throw new AssertionError(failure);
            }
        };
    }

    @Test
    public void nothingEndsWhileTheUiThreadIsAtWork() throws Exception {
        Scene scene = show();
        onUiThread(() -> {
            Thread cleaner = new Thread(() -> scene.cleanersOfEffects().forEach(Runnable::run));
            cleaner.start();
            cleaner.join();
            assertEquals(List.of(true, true, true), scene.hasEffects());
            scene.startDrag();
            assertEquals(List.of("drag"), takeEvents());
        });
        settle();
        onUiThread(() -> assertEquals(List.of(false, false, false), scene.hasEffects()));
    }

    @Test
    public void theyComeInAnyOrder() throws Exception {
        Random random = new Random(1);
        for (int round = 0; round < 100; ++round) {
            Scene scene = show();
            onUiThread(() -> {
                scene.startDrag();
                scene.numbers.data.remove(1);
                scene.numbers.notifyItemRemoved(1);
                scene.grid.fling(0, 3000);
            });
            List<Runnable> cleaners = new ArrayList<>(scene.cleanersOfEffects());
            cleaners.add(cleaner("LayoutManager$LayoutManagerCleaner", "nativeRelease", scene.manager));
            cleaners.add(cleaner("Component", "release", scene.grid));
            Collections.shuffle(cleaners, random);
            for (Runnable cleaner : cleaners) {
                for (int frames = random.nextInt(3); frames > 0; --frames) {
                    frame();
                }
                cleaner.run();
            }
            settle();
        }
        assertEquals("0 1 2 3", shownAfter(() -> list.setProvider(new Numbers(0, 10))));
    }
}
