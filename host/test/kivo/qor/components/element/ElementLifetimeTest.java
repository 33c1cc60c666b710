package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.TestEngine;
import org.junit.Test;

/** Tests that need more than one task of the UI thread. */
public class ElementLifetimeTest {
    /**
     * By how many bytes the heap may grow without a leak, because the compilers of the virtual machine use it too.
     * This is 100 bytes for each of the 100,000 components that the test drops.
     */
    private static final long ALLOWED_GROWTH = 10_000_000;

    // What the first task of a test makes for the later ones.
    private ComponentContainer root;
    private Element element;
    private Element sharing;
    private Component component;

    /** How often the animation has reported its end. */
    private int endCalls;

    @Test
    public void animationReportsEndDespiteNullListener() throws Exception {
        TestEngine.onUiThread(() -> {
            ImageAnimationElement animation = StateElementTest.withRedAndBlueFrames(
                    new ImageAnimationElement());
            element = animation;
            animation.setOneShot(true);
            animation.setEndListener(() -> endCalls++);
            animation.nativeAddAnimationEndListener(animation.getHandle(), null);  // changes nothing
            animation.start();
            assertTrue(ImageAnimationElement.nativeIsRunning(animation.getHandle()));
            assertEquals(RED, centerColorOf(animation));
        });

        // The red and the blue frame of the animation last 30 ms together. 20 ticks take longer.
        for (int i = 0; i < 20; i++) {
            TestEngine.tick();
        }

        TestEngine.onUiThread(() -> {
            assertEquals(1, endCalls);
            assertFalse(ImageAnimationElement.nativeIsRunning(element.getHandle()));
            assertEquals(BLUE, centerColorOf(element));
        });
    }

    @Test
    public void releasedElementsLastUntilUiTaskEnds() throws Exception {
        TestEngine.onUiThread(() -> {
            // `element` draws a red shape, and `sharing` uses the properties of that shape.
            long shape = ShapeElement.nativeGetShapeElementHandle();
            long props = ShapeElement.ShapeElementSharedProps.nativeGetShapeElementPropsHandle(
                    /*props=*/0, shape, /*copy=*/false);
            ShapeElement.nativeSetColor(shape, RED);
            sharing = new ShapeElement();
            ShapeElement.nativeBindShapeElementProps(sharing.getHandle(), props);
            element = new InlaidElement();
            ElementWrapper.nativeSetElement(element.getHandle(), shape);

            // The host releases objects on a thread of its own, in the middle of any task.
            Thread cleaner = new Thread(() -> {
                Element.ElementCleaner.nativeElementRelease(shape);
                Element.SharedProps.SharedPropsCleaner.nativeRelease(props);
            });
            cleaner.start();
            cleaner.join();
            assertEquals(List.of(RED, RED),
                    List.of(centerColorOf(element), centerColorOf(sharing)));
        });
        // In the next task, the shape and the properties are gone, and nothing is drawn.
        TestEngine.onUiThread(
                () -> assertEquals(List.of(0, 0),
                        List.of(centerColorOf(element), centerColorOf(sharing))));
    }

    @Test
    public void droppedComponentsLeakNothingWhileAnotherStillDraws() throws Exception {
        TestEngine.onUiThread(() -> {
            EngineLog.setQuiet(true);
            component = componentWith(nested());
            root = new ComponentContainer();
            root.setSize(SIZE, SIZE);
        });

        makeAndDrop(20);  // lets the virtual machine's own tables grow before the first measurement
        for (int i = 0; i < 10; i++) {
            TestEngine.collectGarbage();
        }
        long before = Events.bytesInUse();
        makeAndDrop(100);
        // What the next collections free has not leaked.
        for (int i = 0; i < 100 && Events.bytesInUse() - before > ALLOWED_GROWTH; i++) {
            TestEngine.collectGarbage();
        }
        long grown = Events.bytesInUse() - before;
        assertTrue(grown + " bytes more", grown <= ALLOWED_GROWTH);
    }

    /** Shows and drops a thousand components with elements in each round, and checks that `component` still draws. */
    private void makeAndDrop(int rounds) throws Exception {
        for (int round = 0; round < rounds; round++) {
            TestEngine.onUiThread(() -> {
                ComponentContainer page = new ComponentContainer();
                root.addComponent(page);
                for (int row = 0; row < 100; row++) {
                    page.addComponent(row());
                }
                Events.traverse(root.getHandle());
                root.removeComponent(page);
                assertEquals(GREEN, draw(component).at(5, 5));
            });
            if (round % 5 == 0) {
                System.gc();
            }
        }
    }

    /** Returns a row with nine children. All ten have a background. */
    private static Component row() {
        ComponentContainer row = new ComponentContainer();
        row.setBackground(nested());
        row.setDrawTask((self, canvas) -> {});
        for (int i = 0; i < 9; i++) {
            ShapeElement shape = new ShapeElement();
            new ShapeElement.ShapeElementSharedProps(shape, null);  // gives the shape new properties
            Component cell = componentWith(shape);
            cell.setClickedListener(self -> {});
            row.addComponent(cell);
        }
        return row;
    }

    /** Returns an element that contains four others, one within the other. Nothing else refers to these. */
    private static Element nested() {
        ShapeElement shape = new ShapeElement();
        new ShapeElement.ShapeElementSharedProps(shape, null);  // gives the shape new properties
        shape.setColors(GREEN);
        FrameAnimationElement frames = new FrameAnimationElement();
        frames.addFrame(shape, 10);
        InlaidElement inlaid = new InlaidElement();
        inlaid.setElement(frames);
        LayerElement stack = new LayerElement();
        stack.addElement(inlaid);
        StateElement states = new StateElement();
        states.addState(null, stack);
        return states;
    }
}
