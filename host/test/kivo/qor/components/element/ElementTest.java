package kivo.qor.components.element;

import static kivo.qor.components.element.Element.*;
import static kivo.qor.components.element.Elements.*;
import static org.junit.Assert.assertArrayEquals;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertThrows;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import java.util.Map;
import java.util.function.Consumer;
import kivo.qor.colors.StateColor;
import kivo.qor.components.Component;
import kivo.qor.render.Paint;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TestRule;

public class ElementTest {
    @Rule public final TestRule onUiThread = ON_UI_THREAD;

    private final List<Object> events = new ArrayList<>();

    @Test
    public void boundsAreSetAsFourEdges() {
        long h = new ShapeElement().getHandle();
        // The sizes before there are bounds. Unlike a picture, a shape has no size of its own.
        assertEquals(List.of(-1, -1, 0, -1), List.of(nativeGetWidth(h), nativeGetHeight(h),
                nativeGetMinWidth(h), nativeGetOptimalHeight(h)));

        nativeSetBounds(h, new int[] {10, 20, 110, 70});
        nativeSetBounds(h, new int[] {1, 2, 3});  // too few edges: changes nothing
        nativeSetBounds(h, null);  // changes nothing
        assertArrayEquals(new int[] {10, 20, 110, 70}, nativeGetBounds(h));
        assertEquals(List.of(110 - 10, 70 - 20), List.of(nativeGetWidth(h), nativeGetHeight(h)));
    }

    @Test
    public void propertiesReadBack() {
        long h = new ShapeElement().getHandle();
        nativeSetAlpha(h, 77);
        nativeSetInheritDirection(h, true);
        assertTrue(nativeSetVisible(h, /*visible=*/false, /*restart=*/true));
        assertFalse("no change", nativeSetVisible(h, /*visible=*/false, /*restart=*/true));
        nativeSetLayoutDirection(h, 1);
        assertEquals(List.of(77, true, false, 1, false), List.of(nativeGetAlpha(h),
                nativeIsInheritDirection(h), nativeIsVisible(h), nativeGetLayoutDirection(h),
                nativeIsStateful(h)));
        assertTrue(nativeIsStateful(new StateElement().getHandle()));
    }

    @Test
    public void elementCannotContainItself() {
        ElementContainer container = new ElementContainer();
        StateElement states = new StateElement();
        AnimatedStateElement transitions = new AnimatedStateElement();
        FrameAnimationElement frames = new FrameAnimationElement();
        LayerElement layers = new LayerElement(new ShapeElement(RED));
        InlaidElement inlaid = new InlaidElement();
        Map<Element, Consumer<Element>> adders = Map.of(container, container::addChild,
                states, part -> states.addState(null, part),
                transitions, part -> transitions.addStateTransition(null, null, part),
                frames, part -> frames.addFrame(part, /*duration=*/1),
                layers, layers::addElement,
                inlaid, inlaid::setElement);
        adders.forEach((element, add) -> {
            CropElement around = new CropElement();
            around.setElement(element);
            assertThrows(IllegalArgumentException.class, () -> add.accept(element));
            assertThrows(IllegalArgumentException.class, () -> add.accept(around));
            add.accept(new ShapeElement(BLUE));
        });
        assertThrows(IllegalArgumentException.class, () -> layers.replaceElement(0, layers));
    }

    @Test
    public void elementCannotContainItselfThroughSharedLayers() {
        LayerElement.LayerSharedProps shared = new LayerElement.LayerSharedProps();
        LayerElement one = new LayerElement();
        LayerElement other = new LayerElement();
        one.setSharedProps(shared);
        other.setSharedProps(shared);
        assertThrows(IllegalArgumentException.class, () -> one.addElement(other));

        LayerElement third = new LayerElement();
        one.addElement(third);
        assertThrows(IllegalArgumentException.class, () -> third.setSharedProps(shared));
    }

    @Test
    public void colorMatrixNeedsTwentyValuesUnlessNull() {
        ShapeElement shape = new ShapeElement(RED);
        float[] redToBlue = new float[20];
        redToBlue[10] = redToBlue[18] = 1;  // blue gets the value of red, alpha keeps its own
        nativeSetColorMatrix(shape.getHandle(), redToBlue);
        nativeSetColorMatrix(shape.getHandle(), new float[19]);  // too few values: changes nothing
        assertEquals(BLUE, centerColorOf(shape));
        nativeSetColorMatrix(shape.getHandle(), null);  // removes the matrix
        assertEquals(RED, centerColorOf(shape));
    }

    /** Returns a tint that is blue while the component is pressed. */
    private static StateColor blueWhilePressed() {
        return new StateColor(new int[][] {{StateElement.PRESSED}}, new int[] {BLUE});
    }

    /** Returns a red element to which the tint is added. */
    private static ShapeElement redWithTint(StateColor tint) {
        ShapeElement shape = new ShapeElement(RED);
        shape.setTint(tint, Paint.BLEND_PLUS);
        return shape;
    }

    @Test
    public void tintAppliesInItsState() {
        Component component = componentWith(redWithTint(blueWhilePressed()));
        assertEquals(RED, draw(component).at(5, 5));
        component.setPressed(true);
        assertEquals(RED | BLUE, draw(component).at(5, 5));
    }

    @Test
    public void laterChangeOfTintHasNoEffect() {
        StateColor tint = blueWhilePressed();
        ShapeElement shape = redWithTint(tint);
        tint.addState(/*states=*/null, GREEN);
        assertEquals(RED, centerColorOf(shape));
    }

    @Test
    public void unknownBlendModeIsIgnored() {
        ShapeElement shape = redWithTint(blueWhilePressed());
        assertEquals(List.of(), EngineLog.errorsOf(() -> {
            nativeSetBlendMode(shape.getHandle(), 29);
            nativeSetBlendMode(shape.getHandle(), -1);
        }));
        Component component = componentWith(shape);
        component.setPressed(true);
        assertEquals(RED | BLUE, draw(component).at(5, 5));
    }

    @Test
    public void missingTintIsLogged() {
        long h = new ShapeElement().getHandle();
        assertEquals(List.of("color ptr is null, fail to set StateColor."),
                EngineLog.errorsOf(() -> nativeSetStateColor(h, /*stateColor=*/0)));
    }

    @Test
    public void changeListenerIsReadFromItsFieldUntilRemoved() {
        Element element = new ShapeElement();
        long h = element.getHandle();
        element.setChangeListener(events::add);
        nativeInvalidate(h);  // calls the first listener
        element.mOnChangeListener = changed -> {
            events.add("second listener");
            element.nativeSetCallback(h, null);
        };
        nativeInvalidate(h);  // calls the second listener, which removes itself
        nativeInvalidate(h);  // calls none

        assertEquals(List.of(element, "second listener"), events);
    }

    @Test
    public void boundsListenerIsCalledOnlyForNewBounds() {
        Element element = new ShapeElement();
        element.setBoundsChangeListener((source, bounds) -> events.add(List.of(source, "" + bounds)));
        nativeSetBounds(element.getHandle(), new int[] {1, 2, 30, 40});
        nativeSetBounds(element.getHandle(), new int[] {1, 2, 30, 40});

        assertEquals(List.of(List.of(element, "Rect(1, 2, 30, 40)")), events);
    }

    @Test
    public void rankListenerDecidesResultForNewRank() {
        final int maxRank = 10000;
        Element element = new ShapeElement();
        long h = element.getHandle();
        assertFalse("without a listener", nativeSetRank(h, 1));

        element.setRankChangeListener(rank -> {
            events.add(rank);
            if (rank == 0) {
                throw new IllegalStateException("counts as the result false");
            }
            return rank == maxRank;
        });
        List<Boolean> results = new ArrayList<>();
        for (int rank : new int[] {maxRank, maxRank, maxRank + 1, -1, 0, 5}) {
            results.add(nativeSetRank(h, rank));
        }

        assertEquals(List.of(true, false, false, false, false, false), results);
        // The listener is not called for the same rank again, nor for numbers that are no ranks.
        assertEquals(List.of(maxRank, 0, 5), events);
        assertEquals("set despite the result", 5, nativeGetRank(h));
    }

    @Test
    public void elementDecidesWhetherNewDirectionRedraws() {
        Element element = new ShapeElement() {
            @Override
            protected boolean onLayoutDirectionChangeInternal(Element source, int direction) {
                events.add(List.of(source, direction));
                return direction == 1;
            }
        };
        long h = element.getHandle();
        element.nativeEnableLayoutDirectionCallback(h, true);
        assertTrue(nativeSetLayoutDirection(h, 1));
        assertFalse(nativeSetLayoutDirection(h, 0));
        element.nativeEnableLayoutDirectionCallback(h, false);
        assertFalse("without the callback", nativeSetLayoutDirection(h, 1));
        assertEquals(List.of(List.of(element, 1), List.of(element, 0)), events);
    }

    @Test
    public void foregroundIsDrawnOverTheBackground() {
        ShapeElement oval = new ShapeElement(BLUE);
        oval.setShape(ShapeElement.OVAL);
        Component component = new Component();
        component.setForeground(oval);
        component.setBackground(new ShapeElement(RED));
        component.arrange(0, 0, SIZE, SIZE);
        Pixels pixels = draw(component);
        // The oval leaves out the corner, where the background shows.
        assertEquals(List.of(RED, BLUE), List.of(pixels.at(0, 0), pixels.at(10, 10)));
        component.setBackground(null);
        assertEquals(0, draw(component).at(0, 0));
    }

    @Test
    public void handleZeroChangesNothing() {
        ZeroHandles check = ZeroHandles.of(Element.class).on(new ShapeElement())
                .expectResult(-1, "nativeGetOptimalWidth", "nativeGetOptimalHeight");
        // Natives, without the prefix, and the ends of the errors that they log.
        String[][] failures = {
            {"SetBounds", "set Bounds"}, {"GetBounds", "get Bounds"}, {"GetWidth", "get width"},
            {"GetHeight", "get height"}, {"GetOptimalWidth", "get optimal width"},
            {"GetOptimalHeight", "get optimal height"}, {"GetAlpha", "get alpha"},
            {"SetVisible", "set visible"}, {"IsVisible", "get visible"}, {"GetRank", "get rank"},
            {"SetColorMatrix", "set colorMatrix."}, {"SetStateColor", "set StateColor."},
            {"SetBlendMode", "set blendmode."}, {"GetPadding", "get padding"},
            {"SetInheritDirection", "set inherit direction"}, {"SetCallback", "set callback."},
            {"IsInheritDirection", "get inherit direction"}, {"SetBoundsCallback", "set callback."},
            {"EnableLayoutDirectionCallback", "set callback."},
            {"RegisterOnRankChange", "set OnRankChangeListener"},
        };
        for (String[] failure : failures) {
            check.expectLog("element ptr is null, fail to " + failure[1], "native" + failure[0]);
        }
        for (String name : List.of(
                "nativeGetLayoutDirection", "nativeSetLayoutDirection", "nativeIsStateful")) {
            check.expectLog("Java_kivo_qor_components_element_Element_" + name
                    + ": native object is nullptr", name);
        }
        check.assertAllAreSilent();
    }
}
