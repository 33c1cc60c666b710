package kivo.qor.transition;

import static kivo.qor.testkit.EngineLog.errorsOf;
import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static kivo.qor.testkit.TestEngine.tick;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotNull;
import static org.junit.Assert.assertNull;

import java.util.ArrayList;
import java.util.List;
import java.util.function.Supplier;
import kivo.qor.animation.Animator.CurveType;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Test;

public class TransitionTest {
    /** The time of four frames. */
    private static final int DURATION = 64;

    private final List<Object> kept = new ArrayList<>();
    private ComponentContainer root;
    private ComponentContainer stage;
    private ComponentContainer next;
    private Component coming;
    private TransitionScheduler scheduler;
    private int ends;

    private static <T extends Component> T box(T box, int id, int x, int y) {
        box.setId(id);
        box.setPosition(x, y);
        box.setSize(50, 50);
        return box;
    }

    private <T extends Transition> T brief(T transition) {
        kept.add(transition);
        transition.setDuration(DURATION);
        return transition;
    }

    /** A stage with one scene on it, and the layout of the next. */
    private void prepare(Transition transition) {
        root = box(new ComponentContainer(), 0, 0, 0);
        stage = box(new ComponentContainer(), 0, 0, 0);
        next = box(new ComponentContainer(), 1, 0, 0);
        coming = box(new Component(), 2, 20, 40);
        root.addComponent(stage);
        stage.addComponent(box(new ComponentContainer(), 1, 0, 0));
        next.addComponent(coming);
        Events.traverse(root.getHandle());

        ends = 0;
        scheduler = new TransitionScheduler();
        scheduler.setTransition(transition);
        scheduler.setTransitionEndListener(() -> ++ends);
    }

    private void startSwitch() {
        scheduler.startTransition(new TransitionScene(stage, next));
        Events.traverse(root.getHandle());
    }

    /**
     * Expects x, y, alpha and rotation of the new component after two frames, and plays out. What a
     * fade shows is not the component's own alpha.
     */
    private void assertMidway(float... expected) throws Exception {
        for (int i = 0; i < 3; i++) { // the clock's first step is none
            tick();
        }
        onUiThread(() -> {
            long h = coming.getHandle();
            float[] look = {coming.nativeGetContentPositionX(h), coming.nativeGetContentPositionY(h),
                coming.nativeGetAlpha(h), coming.nativeGetRotation(h)};
            assertArrayEquals(expected, look, 0.01f);
        });
        for (int i = 0; i < 100 && tick(); i++) {}
    }

    private TransitionGroup group(int ordering) {
        TransitionGroup group = new TransitionGroup();
        group.addTransition(brief(new TransitionFade()));
        group.addTransition(brief(new TransitionSlide()));
        TransitionGroup.nativeSetTransitionSequence(group.getHandle(), ordering);
        return group;
    }

    @Test
    public void eachKindOfTransitionPlaysAndReportsItsEnd() throws Exception {
        record Case(Supplier<Transition> make, int ends, float... midway) {}
        Case[] cases = {
            new Case(() -> brief(new Transition()), 1, -490, 20, 1, 0),
            new Case(() -> brief(new TransitionFade()), 1, 20, 40, 1, 0),
            new Case(() -> brief(new TransitionRotation()), 1, -490, 20, 1, 90),
            new Case(() -> brief(new TransitionRotation(90)), 1, -490, 20, 1, 45),
            new Case(() -> brief(new TransitionSlide(Transition.FROM_TOP)), 1, 10, -480, 1, 0),
            new Case(() -> brief(new TransitionZoomingMove(Transition.FROM_RIGHT)), 1, 510, 20, 1, 0),
            new Case(() -> group(TransitionGroup.TOGETHER), 2, -490, 20, 1, 0),
            new Case(() -> group(TransitionGroup.IN_SEQUENCE), 1, 20, 40, 1, 0),
            new Case(() -> {
                TransitionGroup group = group(TransitionGroup.TOGETHER);
                TransitionGroup.nativeRemoveTransition(
                        group.getHandle(), ((Transition) kept.get(kept.size() - 1)).getHandle());
                TransitionGroup.nativePrecludeElement(group.getHandle(), 2, true);
                return group;
            }, 1, 20, 40, 1, 0),
            new Case(() -> {
                Transition slide = new TransitionSlide();
                TransitionSlide.nativeSetTransitionDuration(slide.getHandle(), DURATION + 0.9f);
                slide.setCurveType(CurveType.ACCELERATE);
                return slide;
            }, 1, -745, 10, 1, 0),
            new Case(() -> {
                Transition curved = brief(new Transition());
                curved.mCustomizedCurve = fraction -> fraction * 1.5f;
                curved.nativeSetCurve(curved.getHandle(), curved.mCustomizedCurve);
                return curved;
            }, 1, -235, 30, 1, 0),
        };
        for (Case each : cases) {
            onUiThread(() -> {
                prepare(each.make.get());
                startSwitch();
            });
            assertMidway(each.midway);
            onUiThread(() -> assertEquals(each.ends, ends));
        }
    }

    @Test
    public void whoMakesEverythingAnewForEachSwitchAndHoldsNothingLosesNothing() throws Exception {
        onUiThread(() -> prepare(brief(new TransitionFade())));
        kept.clear();
        scheduler = null;
        for (int i = 1; i <= 4; i++) {
            int count = i;
            onUiThread(() -> {
                Transition slide = new TransitionSlide();
                slide.setDuration(DURATION);
                scheduler = new TransitionScheduler();
                scheduler.setTransition(slide);
                scheduler.setTransitionEndListener(() -> ++ends);
                scheduler.startTransition(
                        new TransitionScene(stage, box(new ComponentContainer(), count, 0, 0)));
                scheduler = null;
            });
            collectGarbage();
            onUiThread(() -> Events.traverse(root.getHandle()));
            tick();
            collectGarbage();
            for (int frame = 0; frame < 100 && tick(); frame++) {}
            collectGarbage();
            onUiThread(() -> {
                assertEquals(count, ends);
                assertNotNull(stage.getComponentAt(0));
                assertNull(stage.getComponentAt(1));
            });
        }
    }

    @Test
    public void theOldSceneIsHeldThoughTwoSwitchesBeginInOneFrame() throws Exception {
        onUiThread(() -> {
            prepare(brief(new TransitionFade()));
            scheduler.startTransition(new TransitionScene(stage, next));
            scheduler.startTransition(
                    new TransitionScene(stage, box(new ComponentContainer(), 3, 0, 0)));
        });
        collectGarbage();
        onUiThread(() -> {
            Events.traverse(root.getHandle());
            assertNotNull(leavingScene());
        });
        for (int i = 0; i < 100 && tick(); i++) {}
    }

    /** It lies in a container of the engine. */
    private Object leavingScene() {
        long overlay = stage.nativeGetComponentAt(stage.getHandle(), 1);
        return CallbackHelper.find(stage.nativeGetComponentAt(overlay, 0));
    }

    @Test
    public void aStageThatIsEmptiedLetsGoOfBothScenes() throws Exception {
        onUiThread(() -> {
            prepare(brief(new TransitionFade()));
            startSwitch();
            Component leaving = (Component) leavingScene();
            stage.removeAllComponents();
            assertEquals(0, stage.nativeGetComponentAt(stage.getHandle(), 0));
            root.addComponent(leaving);
            root.addComponent(next);
        });
        for (int i = 0; i < 100 && tick(); i++) {}
        onUiThread(() -> assertEquals(next, root.getComponentAt(2)));
    }

    @Test
    public void everySchedulerMayBringASceneBack() throws Exception {
        onUiThread(() -> prepare(brief(new TransitionFade())));
        ComponentContainer[] scenes = {next, (ComponentContainer) stage.getComponentAt(0), next};
        for (ComponentContainer scene : scenes) {
            onUiThread(() -> {
                scheduler = new TransitionScheduler();
                scheduler.setTransition((Transition) kept.get(0));
                scheduler.startTransition(new TransitionScene(stage, scene));
                Events.traverse(root.getHandle());
            });
            for (int i = 0; i < 100 && tick(); i++) {}
            onUiThread(() -> {
                assertEquals(scene, stage.getComponentAt(0));
                assertNull(stage.getComponentAt(1));
            });
        }
    }

    @Test
    public void aNewRootIsTheSecondArgumentAndNullRemovesTheListener() throws Exception {
        onUiThread(() -> {
            prepare(brief(new Transition()));
            scheduler.nativeSetTransitionEndListener(scheduler.getHandle(), null);
            root.addComponent(next);
            TransitionScheduler.nativeStartNewRootTransition(
                    scheduler.getHandle(), stage.getHandle(), next.getHandle());
            Events.traverse(root.getHandle());
        });
        assertMidway(-490, 20, 1, 0);
        onUiThread(() -> assertEquals(0, ends));
    }

    @Test
    public void theListenerOfAReleasedSchedulerAsksNobodyAtItsAddress() throws Exception {
        onUiThread(() -> {
            prepare(brief(new Transition()));
            long released = TransitionScheduler.nativeGetTransitionSchedulerHandle();
            CallbackHelper.add(released, scheduler);
            TransitionScheduler.nativeSetTransition(released, ((Transition) kept.get(0)).getHandle());
            scheduler.nativeSetTransitionEndListener(released, scheduler.mListener);
            TransitionScheduler.SchedulerCleaner.nativeSchedulerRelease(released);
            startSwitch();
        });
        assertMidway(-490, 20, 1, 0);
        onUiThread(() -> assertEquals(0, ends));
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(Transition.class).on(new Transition())
                    .expectLog("input javaInterpolator is null, it will not take effect", "nativeSetCurve")
                    .assertTheRestIsSilent();
            ZeroHandles.of(TransitionScheduler.class).on(new TransitionScheduler())
                    .expectLog("TransitionScheduler is null in jni.", "nativeSetTransitionEndListener")
                    .assertTheRestIsSilent();
            for (Class<?> type : List.of(TransitionFade.class, TransitionRotation.class,
                    TransitionSlide.class, TransitionZoomingMove.class, TransitionGroup.class,
                    TransitionScene.class)) {
                ZeroHandles.of(type).assertTheRestIsSilent();
            }
            assertEquals(0, new TransitionScene(null, new ComponentContainer()).getHandle());
            assertEquals(List.of(), errorsOf(() -> new TransitionGroup().addTransition(null)));
        });
    }
}
