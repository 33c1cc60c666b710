package kivo.qor.animation;

import static kivo.qor.testkit.EngineLog.errorsOf;
import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static kivo.qor.testkit.TestEngine.playToEnd;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.lang.ref.WeakReference;
import java.lang.reflect.Proxy;
import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ComponentTransition;
import kivo.qor.components.element.VectorElement;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Before;
import org.junit.Test;

public class AnimatorTest {
    private static final int FRAME = 16;  // ms
    // Indexes in the result of `lookOf`.
    private static final int X = 0;
    private static final int ALPHA = 2;

    private final List<Object> events = new ArrayList<>();
    /** Animators that must not be collected before the test ends. */
    private final List<Animator> kept = new ArrayList<>();
    private ComponentContainer root;
    private Component box;

    @Before
    public void makeScene() throws Exception {
        onUiThread(() -> {
            root = new ComponentContainer();
            root.setSize(100, 100);
            box = new Component();
            box.setPosition(10, 20);
            box.setSize(30, 30);
            root.addComponent(box);
            Events.traverse(root.getHandle());
        });
    }

    private <T extends Animator> T keep(T animator) {
        kept.add(animator);
        return animator;
    }

    /** Returns a listener that records the names of its calls, or "stranger" if a call is for another animator. */
    private <T> T listener(Class<T> type, Animator animator) {
        return type.cast(Proxy.newProxyInstance(type.getClassLoader(), new Class<?>[] {type},
                (proxy, method, arguments) ->
                        events.add(arguments[0] == animator ? method.getName() : "stranger")));
    }

    /** Returns an animator that lasts this many frames and adds its values to `events`. */
    private AnimatorValue recordingAnimator(int frames) {
        AnimatorValue animator = keep(new AnimatorValue());
        animator.setDuration(frames * FRAME);
        animator.setValueUpdateListener((source, value) -> events.add(source == animator ? value : source));
        return animator;
    }

    /** Checks the events since the last call. */
    private void assertEvents(Object... expected) {
        assertEquals(List.of(expected), events);
        events.clear();
    }

    /** Returns x, y, alpha, both scales and the rotation. */
    private static float[] lookOf(Component c) {
        return new float[] {c.getShownLeft(), c.getShownTop(), c.getAlpha(), c.getScaleX(), c.getScaleY(),
            c.getRotation()};
    }

    /** Returns a new animator of each class. */
    private List<Animator> animatorsOfAllClasses() {
        AnimatorGroup group = new AnimatorGroup();
        group.runParallel(keep(new AnimatorValue()));
        List<Animator> animators =
                List.of(new AnimatorValue(), group, new AnimatorProperty(box), new AnimatorVector(box));
        kept.addAll(animators);
        return animators;
    }

    @Test
    public void allAnimatorsKeepTheirSettings() throws Exception {
        onUiThread(() -> {
            for (Animator a : animatorsOfAllClasses()) {
                a.setDuration(1L << 33);  // does not fit into an int
                a.setDelay(7);
                a.setRepeatCount(3);
                a.setCurveType(Animator.CurveType.BOUNCE);
                assertEquals(List.of(1L << 33, 7L, 3, Animator.CurveType.BOUNCE),
                        List.of(a.getDuration(), a.getDelay(), a.getRepeatCount(), a.getCurveType()));
            }
        });
    }

    @Test
    public void listenerIsCalledForEachChangeOfTheState() throws Exception {
        onUiThread(() -> {
            for (Animator a : animatorsOfAllClasses()) {
                a.setStateChangedListener(listener(Animator.StateChangedListener.class, a));
                a.start();
                a.pause();
                assertTrue(a.isPaused() && !a.isRunning());
                a.resume();
                a.cancel();
                assertEvents("onStart", "onPause", "onResume", "onStop", "onCancel");

                a.start();
                a.end();
                a.start();
                a.stop();
                assertEvents("onStart", "onStop", "onEnd", "onStart", "onStop");
            }
        });
    }

    @Test
    public void startListenerIsRemovedWithoutThePauseListener() throws Exception {
        onUiThread(() -> {
            for (Animator a : animatorsOfAllClasses()) {
                long h = a.getHandle();
                a.setStateChangedListener(listener(Animator.StateChangedListener.class, a));

                // Removes the listener for start, stop, cancel and end, although it is still in the field
                // `mStartListener`.
                a.nativeSetStartListener(h, null);
                a.start();
                a.pause();
                a.end();
                assertEvents("onPause");
            }
        });
    }

    @Test
    public void groupUsesTheHostsCurveInEachRound() throws Exception {
        onUiThread(() -> {
            AnimatorGroup group = keep(new AnimatorGroup());
            group.runParallel(recordingAnimator(2));
            group.runParallel(recordingAnimator(1));
            group.setCurve(fraction -> 4 * fraction);
            group.setRepeatCount(1);
            group.setLoopedListener(listener(Animator.LoopedListener.class, group));

            group.start();
        });
        playToEnd();

        // In each round, the first animator gets 2 halfway and 4 at its end. The second one lasts only
        // one frame, and so gets only the 4 at its end.
        assertEvents(2f, 4f, 4f, "onRepeat", 2f, 4f, 4f);
    }

    @Test
    public void groupKeepsItsCurveWhenItGetsNull() throws Exception {
        onUiThread(() -> {
            AnimatorGroup group = keep(new AnimatorGroup());
            group.runParallel(recordingAnimator(1));
            group.setCurve(fraction -> 4 * fraction);

            assertEquals(List.of("input javaInterpolator is null, it will not take effect"),
                    errorsOf(() -> group.nativeSetCurve(group.getHandle(), null)));

            group.start();
        });
        playToEnd();

        assertEvents(4f);  // the value at the end
    }

    @Test
    public void groupPlaysNeitherNullNorClearedAnimators() throws Exception {
        onUiThread(() -> {
            AnimatorGroup group = keep(new AnimatorGroup());
            group.runParallel(recordingAnimator(9));
            group.clear();
            group.runParallel(recordingAnimator(1), null);
            AnimatorGroup.nativeAddParallelAnimators(group.getHandle(), null);
            group.runParallel(recordingAnimator(1));

            group.start();
        });
        playToEnd();

        assertEvents(1f, 1f);  // the values at the end of the two animators of one frame
    }

    @Test
    public void throwingListenerDoesNotAffectOtherListeners() throws Exception {
        onUiThread(() -> {
            AnimatorValue animator = recordingAnimator(1);
            animator.setStateChangedListener(new Animator.StateChangedListener() {
                @Override
                public void onStart(Animator source) {
                    throw new IllegalStateException("meant to be thrown");
                }
            });

            animator.start();
            animator.end();

            assertEvents(1f);  // the value at the end
        });
    }

    @Test
    public void unreferencedAnimatorPlaysToItsEnd() throws Exception {
        WeakReference<?>[] links = new WeakReference<?>[1];
        onUiThread(() -> {
            AnimatorProperty fade = new AnimatorProperty(box).alpha(0);
            fade.setStateChangedListener(new Animator.StateChangedListener() {
                @Override
                public void onEnd(Animator source) {
                    events.add("onEnd");
                }
            });
            fade.setDuration(4 * FRAME);
            fade.start();
            links[0] = new WeakReference<>(fade);
        });

        collectGarbage();
        playToEnd();

        onUiThread(() -> {
            assertEvents("onEnd");
            assertEquals(0, lookOf(box)[ALPHA], 0);
        });
        collectGarbage();
        assertNull("the engine has let go of it", links[0].get());
    }

    @Test
    public void releasedAnimatorDoesNotCallTheHost() throws Exception {
        Runnable[] play = {null};
        onUiThread(() -> {
            // The engine takes `standIn` for the group's Java object. A real one would release the group too.
            AnimatorValue standIn = recordingAnimator(1);
            Animator.TimelineCurve curve = fraction -> 5;
            standIn.setCurve(curve);
            long group = AnimatorGroup.nativeGetAnimatorSetHandle();
            CallbackHelper.add(group, standIn);
            AnimatorValue member = recordingAnimator(1);
            AnimatorGroup.nativeAddParallelAnimators(group, new long[] {member.getHandle()});
            standIn.nativeSetCurve(group, curve);  // also becomes the curve of `member`
            play[0] = () -> {
                member.start();
                member.end();
            };
            play[0].run();
            Animator.AnimatorCleaner.nativeAnimatorRelease(group);
        });
        onUiThread(play[0]::run);

        assertEvents(5f, -1f);  // after the release, -1 stands for the missing result of the curve
    }

    @Test
    public void runningAnimatorIsReleasedOnTheUiThread() throws Exception {
        long[] handle = new long[1];
        onUiThread(() -> {
            Thread ui = Thread.currentThread();
            AnimatorValue member = recordingAnimator(1000);
            member.setStateChangedListener(new Animator.StateChangedListener() {
                @Override
                public void onStop(Animator source) {
                    events.add(Thread.currentThread() == ui);
                }
            });
            handle[0] = AnimatorGroup.nativeGetAnimatorSetHandle();
            AnimatorGroup.nativeAddParallelAnimators(handle[0], new long[] {member.getHandle()});
            Animator.nativeStartAnimator(handle[0]);
        });

        Animator.AnimatorCleaner.nativeAnimatorRelease(handle[0]);

        onUiThread(() -> assertEvents(true));  // stopped on the UI thread
    }

    @Test
    public void eachSetterReachesItsProperty() throws Exception {
        record Case(String setters, float... midway) {}
        // The first setter of each row gets 0.5, and the second 8. `midway` is what `lookOf` returns halfway. Positions
        // are whole pixels, and an alpha above 1 counts as 1.
        Case[] cases = {
            new Case("MoveFromX MoveToX", 4, 20, 1, 1, 1, 0),
            new Case("MoveFromY MoveToY", 10, 4, 1, 1, 1, 0),
            new Case("AlphaFrom Alpha", 10, 20, 0.75f, 1, 1, 0),
            new Case("ScaleXFrom ScaleX", 10, 20, 1, 4.25f, 1, 0),
            new Case("ScaleYFrom ScaleY", 10, 20, 1, 1, 4.25f, 0),
            new Case("Alpha MoveByX", 14, 20, 0.75f, 1, 1, 0),
            new Case("AlphaBy MoveByY", 10, 24, 1, 1, 1, 0),
            new Case("ScaleXBy Rotation", 10, 20, 1, 1.25f, 1, 4),
            new Case("ScaleYBy RotationBy", 10, 20, 1, 1, 1.25f, 4),
        };
        for (Case c : cases) {
            makeScene();
            onUiThread(() -> {
                AnimatorProperty animator = new AnimatorProperty(box);
                float value = 0.5f;
                for (String setter : c.setters.split(" ")) {
                    AnimatorProperty.class.getDeclaredMethod("native" + setter, long.class, float.class)
                            .invoke(null, animator.getHandle(), value);
                    value = 8;
                }
                animator.setCurve(fraction -> 0.5f);

                animator.start();
                animator.end();
                assertArrayEquals(c.setters, c.midway, lookOf(box), 1e-4f);

                animator.reset();
                assertEquals(10, lookOf(box)[X], 0);
            });
        }
    }

    @Test
    public void vectorRotationReadsBack() throws Exception {
        onUiThread(() -> {
            AnimatorVector animator = keep(new AnimatorVector(box));
            animator.setRotation(45);
            assertEquals(45, animator.getRotation(), 0);
        });
    }

    @Test
    public void pathDataIsUsedOnlyIfAllIsValid() throws Exception {
        onUiThread(() -> {
            VectorElement icon = new VectorElement(24, 24, 24, 24);
            VectorElement.PathNode path = icon.addPath(
                    "M0,0", /*fillColor=*/0, /*strokeColor=*/0, /*strokeWidth=*/0);
            AnimatorVector animator = keep(new AnimatorVector(box));
            long h = animator.getHandle();

            // The strings are the first shape, the last shape and a name. `lengths` says how many characters of each
            // shape count.
            record Case(String[] strings, int[] lengths, String... errors) {}
            String noPath = "elementPtr_ or elementpathPtr_ is null";
            String[] valid = {"M1,1 C", "M2,2 L3", "name"};
            Case[] cases = {
                new Case(null, new int[] {4, 4}, noPath),
                new Case(valid, null, noPath),
                new Case(new String[] {"M1,1", "M2,2"}, new int[] {4, 4}, noPath),
                new Case(valid, new int[] {4}, noPath),
                new Case(valid, new int[] {-1, 7}, "parser fdatapath error[M1,1 C]--1", noPath),
                new Case(valid, new int[] {4, 7}, "parser tdatapath error[M2,2 L3]-7", noPath),
                new Case(valid, new int[] {4, 4}),
            };
            for (Case c : cases) {
                assertEquals(List.of(c.errors), errorsOf(() -> {
                    AnimatorVector.nativeSetVectorPathData(
                            h, icon.getHandle(), path.handle(), c.strings, c.lengths);
                    animator.start();
                    animator.end();
                }));
            }
        });
    }

    @Test
    public void componentTransitionTypesAreEnabledAndDisabled() throws Exception {
        onUiThread(() -> {
            ComponentTransition transition = new ComponentTransition();
            transition.setEnabled(ComponentTransition.CHANGING, true);
            transition.setEnabled(ComponentTransition.DISAPPEARING, false);
            assertTrue(transition.isEnabled(ComponentTransition.CHANGING));
            assertFalse(transition.isEnabled(ComponentTransition.DISAPPEARING));
        });
    }

    @Test
    public void unknownTransitionTypeLogsAnError() throws Exception {
        onUiThread(() -> {
            ComponentTransition transition = new ComponentTransition();
            assertEquals(List.of("Invalid transition type for IsTransitionEnabled(type)",
                                 "Invalid transition type for SetDuration(type, duration)"),
                    errorsOf(() -> {
                        assertFalse(transition.isEnabled(-1));
                        transition.setDuration(5, 1);  // there is no type 5
                    }));
        });
    }

    @Test
    public void componentTransitionCopiesItsAnimator() throws Exception {
        onUiThread(() -> {
            ComponentTransition transition = new ComponentTransition();
            AnimatorProperty custom = new AnimatorProperty().alphaFrom(0.25f).alpha(0.5f);
            custom.setStateChangedListener(listener(Animator.StateChangedListener.class, custom));
            root.setComponentTransition(transition);

            // The first child appears with `custom`, the second with the engine's own animator.
            // Adding the second ends the animation of the first.
            for (AnimatorProperty animator : new AnimatorProperty[] {custom, null}) {
                transition.setAnimator(ComponentTransition.APPEARING, animator);
                Component child = new Component();
                root.addComponent(child);
                Events.traverse(root.getHandle());
                events.add(lookOf(child)[ALPHA]);
            }
            root.setComponentTransition(null);

            // The engine's own animator fades the child without a change of its alpha.
            assertEvents("onStart", 0.25f, "onStop", "onEnd", 1f);
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(Animator.class).on(recordingAnimator(1))
                    .expectLog("input javaInterpolator is null, it will not take effect", "nativeSetCurve")
                    .assertAllAreSilent();
            for (Class<?> type : List.of(AnimatorValue.class, AnimatorGroup.class,
                         AnimatorProperty.class, AnimatorVector.class, ComponentTransition.class)) {
                ZeroHandles.of(type).on(recordingAnimator(1)).assertAllAreSilent();
            }
        });
    }
}
