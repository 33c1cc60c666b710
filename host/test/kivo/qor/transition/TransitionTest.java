package kivo.qor.transition;

import static kivo.qor.testkit.EngineLog.errorsOf;
import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static kivo.qor.testkit.TestEngine.playToEnd;
import static kivo.qor.testkit.TestEngine.tick;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotNull;
import static org.junit.Assert.assertNull;

import java.util.ArrayList;
import java.util.List;
import java.util.function.Supplier;
import kivo.qor.animation.Animator.CurveType;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ComponentNatives;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Test;

public class TransitionTest {
    /** The time of four frames. */
    private static final int DURATION = 64;
    private static final int NEW_COMPONENT_ID = 2;

    /** Transitions that must not be collected before the test ends. */
    private final List<Transition> kept = new ArrayList<>();
    private ComponentContainer root;
    /** The container that shows the old scene, and then the new one. */
    private ComponentContainer stage;
    private ComponentContainer newScene;
    /** The only component of the new scene. The old one has none. */
    private Component newComponent;
    private TransitionScheduler scheduler;
    /** How often the listener has reported the end of a transition. */
    private int endCount;

    /** Gives a component this id and place, and a size of 50 x 50. */
    private static <T extends Component> T box(T box, int id, int x, int y) {
        box.setId(id);
        box.setPosition(x, y);
        box.setSize(50, 50);
        return box;
    }

    /** Gives a transition the DURATION, and keeps it alive. */
    private <T extends Transition> T withDuration(T transition) {
        kept.add(transition);
        transition.setDuration(DURATION);
        return transition;
    }

    /**
     * Makes a stage that shows a scene, a new scene, and a scheduler that switches to it with this transition. Both
     * scenes have the id 1, so they match and only the new component comes in.
     */
    private void prepare(Transition transition) {
        root = box(new ComponentContainer(), 0, 0, 0);
        stage = box(new ComponentContainer(), 0, 0, 0);
        newScene = box(new ComponentContainer(), 1, 0, 0);
        newComponent = box(new Component(), NEW_COMPONENT_ID, 20, 40);
        root.addComponent(stage);
        stage.addComponent(box(new ComponentContainer(), 1, 0, 0));
        newScene.addComponent(newComponent);
        Events.traverse(root.getHandle());

        endCount = 0;
        scheduler = new TransitionScheduler();
        scheduler.setTransition(transition);
        scheduler.setTransitionEndListener(() -> ++endCount);
    }

    private void startSwitch() {
        scheduler.startTransition(new TransitionScene(stage, newScene));
        Events.traverse(root.getHandle());
    }

    /**
     * Checks the new component after half of the DURATION, and plays the rest. A fade does not change the alpha of the
     * component itself.
     */
    private void assertMidway(float x, float y, float rotation) throws Exception {
        for (int i = 0; i < 3; i++) {  // the first frame only starts the clock
            tick();
        }
        onUiThread(() -> {
            assertEquals(x, newComponent.getShownLeft(), 0.01f);
            assertEquals(y, newComponent.getShownTop(), 0.01f);
            assertEquals(rotation, newComponent.getRotation(), 0.01f);
            assertEquals(1, newComponent.getAlpha(), 0.01f);
        });
        playToEnd();
    }

    /** Returns a group of a fade and a slide. */
    private TransitionGroup group(int ordering) {
        TransitionGroup group = new TransitionGroup();
        group.addTransition(withDuration(new TransitionFade()));
        group.addTransition(withDuration(new TransitionSlide()));
        group.setOrdering(ordering);
        return group;
    }

    /**
     * Switches the scene with a transition. Checks the place and the rotation of the new component half way, and how
     * often the listener is called.
     */
    private void assertPlays(Supplier<Transition> make, int expectedEnds, float x, float y, float rotation)
            throws Exception {
        onUiThread(() -> {
            prepare(make.get());
            startSwitch();
        });
        assertMidway(x, y, rotation);
        onUiThread(() -> assertEquals(expectedEnds, endCount));
    }

    // In the following tests, the new component ends at (20, 40). Most transitions start it at (-1000, 0), so half way
    // it is at (-490, 20). A fade does not move it.

    @Test
    public void transitionMovesOrTurnsTheNewComponent() throws Exception {
        assertPlays(() -> withDuration(new Transition()), /*expectedEnds=*/1, -490, 20, 0);
        assertPlays(() -> withDuration(new TransitionFade()), /*expectedEnds=*/1, 20, 40, 0);
        // By default, a rotation turns it by 180 degrees.
        assertPlays(() -> withDuration(new TransitionRotation()), /*expectedEnds=*/1, -490, 20, 90);
        assertPlays(() -> withDuration(new TransitionRotation(90)), /*expectedEnds=*/1, -490, 20, 45);
    }

    @Test
    public void newComponentComesFromTheGivenSide() throws Exception {
        // From the top it starts at (0, -1000), and from the right at (1000, 0).
        assertPlays(() -> withDuration(new TransitionSlide(Transition.FROM_TOP)), /*expectedEnds=*/1,
                10, -480, 0);
        assertPlays(() -> withDuration(new TransitionZoomingMove(Transition.FROM_RIGHT)), /*expectedEnds=*/1,
                510, 20, 0);
    }

    @Test
    public void groupReportsEachEndOnlyIfItsMembersPlayTogether() throws Exception {
        assertPlays(() -> group(TransitionGroup.TOGETHER), /*expectedEnds=*/2, -490, 20, 0);
        // In sequence, the fade plays first.
        assertPlays(() -> group(TransitionGroup.IN_SEQUENCE), /*expectedEnds=*/1, 20, 40, 0);
    }

    @Test
    public void groupDoesNotMoveAPrecludedComponent() throws Exception {
        assertPlays(() -> {
            TransitionGroup group = group(TransitionGroup.TOGETHER);
            group.setExcluded(NEW_COMPONENT_ID, true);
            return group;
        }, /*expectedEnds=*/2, 20, 40, 0);
    }

    @Test
    public void groupPlaysWithoutARemovedTransition() throws Exception {
        assertPlays(() -> {
            TransitionGroup group = new TransitionGroup();
            group.addTransition(withDuration(new TransitionFade()));
            Transition slide = withDuration(new TransitionSlide());
            group.addTransition(slide);
            group.removeTransition(slide);
            return group;
        }, /*expectedEnds=*/1, 20, 40, 0);
    }

    @Test
    public void acceleratingComponentHasCoveredAQuarterHalfWay() throws Exception {
        assertPlays(() -> {
            Transition slide = new TransitionSlide();
            // The fraction of a millisecond is ignored.
            TransitionSlide.nativeSetTransitionDuration(slide.getHandle(), DURATION + 0.9f);
            slide.setCurveType(CurveType.ACCELERATE);
            return slide;
        }, /*expectedEnds=*/1, -745, 10, 0);
    }

    @Test
    public void customCurveDecidesTheDistanceHalfWay() throws Exception {
        assertPlays(() -> {
            Transition curved = withDuration(new Transition());
            curved.setCurve(fraction -> fraction * 1.5f);  // three quarters of the distance
            return curved;
        }, /*expectedEnds=*/1, -235, 30, 0);
    }

    @Test
    public void switchKeepsItsObjectsAlive() throws Exception {
        onUiThread(() -> prepare(withDuration(new TransitionFade())));
        // Each of four switches has its own transition, scheduler and scene, and the test keeps none of them. A switch
        // also releases the objects of the one before.
        kept.clear();
        scheduler = null;
        for (int i = 1; i <= 4; i++) {
            int number = i;  // of this switch, and the id of its scene
            onUiThread(() -> {
                Transition slide = new TransitionSlide();
                slide.setDuration(DURATION);
                TransitionScheduler dropped = new TransitionScheduler();
                dropped.setTransition(slide);
                dropped.setTransitionEndListener(() -> ++endCount);
                dropped.startTransition(
                        new TransitionScene(stage, box(new ComponentContainer(), number, 0, 0)));
            });
            collectGarbage();
            onUiThread(() -> Events.traverse(root.getHandle()));
            tick();
            collectGarbage();
            playToEnd();
            collectGarbage();
            onUiThread(() -> {
                assertEquals(number, endCount);
                assertNotNull(stage.getComponentAt(0));
                assertNull(stage.getComponentAt(1));
            });
        }
    }

    @Test
    public void oldSceneStaysAliveWhenTwoSwitchesBeginInOneFrame() throws Exception {
        onUiThread(() -> {
            prepare(withDuration(new TransitionFade()));
            scheduler.startTransition(new TransitionScene(stage, newScene));
            scheduler.startTransition(
                    new TransitionScene(stage, box(new ComponentContainer(), 3, 0, 0)));
        });
        collectGarbage();
        onUiThread(() -> {
            Events.traverse(root.getHandle());
            assertNotNull(leavingScene());
        });
        playToEnd();
    }

    /** Returns the old scene, which is in a container that the engine has added to the stage. */
    private Object leavingScene() {
        long overlay = ComponentNatives.getComponentAt(stage.getHandle(), 1);
        return CallbackHelper.find(ComponentNatives.getComponentAt(overlay, 0));
    }

    @Test
    public void emptiedStageReleasesBothScenes() throws Exception {
        onUiThread(() -> {
            prepare(withDuration(new TransitionFade()));
            startSwitch();
            Component leaving = (Component) leavingScene();
            stage.removeAllComponents();
            assertEquals(0, stage.getComponentCount());
            // Both scenes have no parent any more, so they can be added elsewhere.
            root.addComponent(leaving);
            root.addComponent(newScene);
        });
        playToEnd();
        onUiThread(() -> assertEquals(newScene, root.getComponentAt(2)));  // after the stage and the old scene
    }

    @Test
    public void sceneCanReturnWithAnotherScheduler() throws Exception {
        onUiThread(() -> prepare(withDuration(new TransitionFade())));
        ComponentContainer oldScene = (ComponentContainer) stage.getComponentAt(0);
        for (ComponentContainer scene : new ComponentContainer[] {newScene, oldScene, newScene}) {
            onUiThread(() -> {
                scheduler = new TransitionScheduler();
                scheduler.setTransition(kept.get(0));
                scheduler.startTransition(new TransitionScene(stage, scene));
                Events.traverse(root.getHandle());
            });
            playToEnd();
            onUiThread(() -> {
                assertEquals(scene, stage.getComponentAt(0));
                assertNull(stage.getComponentAt(1));
            });
        }
    }

    @Test
    public void newRootTransitionPlaysAfterListenerIsRemoved() throws Exception {
        onUiThread(() -> {
            prepare(withDuration(new Transition()));
            scheduler.nativeSetTransitionEndListener(scheduler.getHandle(), /*listener=*/null);
            root.addComponent(newScene);  // the scheduler does not show a new root itself
            TransitionScheduler.nativeStartNewRootTransition(
                    scheduler.getHandle(), stage.getHandle(), newScene.getHandle());
            Events.traverse(root.getHandle());
        });
        assertMidway(-490, 20, 0);
        onUiThread(() -> assertEquals(0, endCount));
    }

    @Test
    public void releasedSchedulerCallsNoListener() throws Exception {
        onUiThread(() -> {
            prepare(withDuration(new Transition()));
            long released = TransitionScheduler.nativeGetTransitionSchedulerHandle();
            // The engine finds the host object of a scheduler by its handle. Here it would find another scheduler, as
            // after a reuse of the memory, and must not call its listener.
            CallbackHelper.add(released, scheduler);
            TransitionScheduler.nativeSetTransition(released, kept.get(0).getHandle());
            // A transition has only one end listener: that of the released scheduler replaces that of `prepare`.
            scheduler.nativeSetTransitionEndListener(released, () -> ++endCount);
            TransitionScheduler.SchedulerCleaner.nativeSchedulerRelease(released);
            startSwitch();
        });
        assertMidway(-490, 20, 0);
        onUiThread(() -> assertEquals(0, endCount));
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(Transition.class).on(new Transition())
                    .expectLog("input javaInterpolator is null, it will not take effect", "nativeSetCurve")
                    .assertAllAreSilent();
            ZeroHandles.of(TransitionScheduler.class).on(new TransitionScheduler())
                    .expectLog("TransitionScheduler is null in jni.", "nativeSetTransitionEndListener")
                    .assertAllAreSilent();
            for (Class<?> type : List.of(TransitionFade.class, TransitionRotation.class,
                    TransitionSlide.class, TransitionZoomingMove.class, TransitionGroup.class,
                    TransitionScene.class)) {
                ZeroHandles.of(type).assertAllAreSilent();
            }
            assertEquals(0, new TransitionScene(null, new ComponentContainer()).getHandle());
            assertEquals(List.of(), errorsOf(() -> new TransitionGroup().addTransition(null)));
        });
    }
}
