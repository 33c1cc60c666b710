package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.testkit.TestEngine;
import org.junit.Test;

/** What takes more than one task of the UI thread. */
public class ElementLifetimeTest {
    private Element element;
    private Component component;
    private int ends;

    @Test
    public void anAnimationTellsOfItsEndAlsoAfterANullListener() throws Exception {
        TestEngine.onUiThread(() -> {
            ImageAnimationElement animation = StateElementTest.flipBook(
                    new ImageAnimationElement());
            element = animation;
            animation.setOneShot(true);
            animation.mEndListener = () -> ends++;
            animation.nativeAddAnimationEndListener(animation.getHandle(), animation.mEndListener);
            animation.nativeAddAnimationEndListener(animation.getHandle(), null);
            animation.start();
            assertTrue(ImageAnimationElement.nativeIsRunning(animation.getHandle()));
            assertEquals(RED, centerOf(animation));
        });
        for (int frame = 0; frame < 20; frame++) {
            TestEngine.tick();
        }
        TestEngine.onUiThread(() -> {
            assertEquals(1, ends);
            assertFalse(ImageAnimationElement.nativeIsRunning(element.getHandle()));
            assertEquals(BLUE, centerOf(element));
        });
    }

    @Test
    public void whatACleanerReleasesLivesUntilTheUiThreadIsFree() throws Exception {
        ShapeElement[] sharing = {null};
        TestEngine.onUiThread(() -> {
            long shape = ShapeElement.nativeGetShapeElementHandle();
            long props = ShapeElement.ShapeElementSharedProps.nativeGetShapeElementPropsHandle(
                    0, shape, false);
            ShapeElement.nativeSetColor(shape, RED);
            sharing[0] = new ShapeElement();
            ShapeElement.nativeBindShapeElementProps(sharing[0].getHandle(), props);
            element = new InlaidElement();
            ElementWrapper.nativeSetElement(element.getHandle(), shape);

            Thread cleaner = new Thread(() -> {
                Element.ElementCleaner.nativeElementRelease(shape);
                Element.SharedProps.SharedPropsCleaner.nativeRelease(props);
            });
            cleaner.start();
            cleaner.join();
            assertEquals(List.of(RED, RED), List.of(centerOf(element), centerOf(sharing[0])));
        });
        TestEngine.onUiThread(
                () -> assertEquals(List.of(0, 0),
                        List.of(centerOf(element), centerOf(sharing[0]))));
    }

    @Test
    public void whatIsInUseOutlivesAHundredThousandThatAreDropped() throws Exception {
        TestEngine.onUiThread(() -> component = componentWith(nested()));
        for (int round = 0; round < 20; round++) {
            TestEngine.onUiThread(() -> {
                for (int i = 0; i < 1000; i++) {
                    nested();
                }
                assertEquals(GREEN, draw(component).at(5, 5));
            });
            System.gc();
        }
    }

    /** Five elements, each held only by the one around it. */
    private static Element nested() {
        ShapeElement shape = new ShapeElement();
        new ShapeElement.ShapeElementSharedProps(shape, null);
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
