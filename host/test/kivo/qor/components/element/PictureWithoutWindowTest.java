package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static org.junit.Assert.assertEquals;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentNatives;
import kivo.qor.components.ComponentContainer;
import kivo.qor.testkit.Pixels;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TestRule;

/** Tests component trees that the host measures, arranges and draws itself, without a window. */
public class PictureWithoutWindowTest {
    /** The bit of a spec with an exact size. */
    private static final int EXACTLY = 0x40000000;

    @Rule public final TestRule onUiThread = ON_UI_THREAD;

    /** Measures, arranges and draws a tree in a picture of this size. */
    private static Pixels pictureOf(Component root, int width, int height) {
        ComponentNatives.estimateSize(root, EXACTLY | width, EXACTLY | height);
        root.arrange(0, 0, root.getEstimatedWidth(), root.getEstimatedHeight());
        Pixels pixels = new Pixels(width, height);
        root.drawInto(pixels.canvas);
        return pixels;
    }

    /** Returns elements that are green in their middle. ShadowElement is missing: `drawInto` draws no shadows. */
    private static List<Element> elementsOfEveryKind() {
        VectorElement vector = new VectorElement(2, 2, SIZE, SIZE);
        vector.addPath("M0 0 H2 V2 H0 Z", /*fillColor=*/GREEN, /*strokeColor=*/0, /*strokeWidth=*/0);

        LayerElement stack = new LayerElement();
        stack.addElement(new ShapeElement(RED));
        stack.addElement(new ShapeElement(GREEN));

        CropElement crop = new CropElement();
        crop.setElement(new ShapeElement(GREEN));
        Element.nativeSetRank(crop.getHandle(), 8000);  // shows 80 per cent, from the left

        InlaidElement inlaid = new InlaidElement();
        inlaid.setElement(new ShapeElement(GREEN));

        ElementContainer choice = new ElementContainer();
        choice.selectElement(choice.addChild(new ShapeElement(GREEN)));

        StateElement states = new StateElement();
        states.addState(new int[] {StateElement.PRESSED}, new ShapeElement(RED));
        states.addState(null, new ShapeElement(GREEN));

        AnimatedStateElement transitions = new AnimatedStateElement();
        transitions.addStateTransition(/*from=*/null, /*to=*/null, new ShapeElement(GREEN));

        List<Element> all = new ArrayList<>(List.of(new ShapeElement(GREEN), vector, stack, crop,
                inlaid, choice, states, transitions, new PixelMapElement(pixelMap(4, 4, GREEN)),
                new FlexElement(pixelMap(4, 4, GREEN))));
        for (FrameAnimationElement frames : List.of(new FrameAnimationElement(), new ImageAnimationElement())) {
            frames.addFrame(new ShapeElement(GREEN), 10);
            all.add(frames);
        }
        return all;
    }

    /**
     * Returns a blue container with a row SIZE pixels below its top, in which each element has a cell of SIZE x SIZE
     * pixels. `width` is that of the container and of the row.
     */
    private static ComponentContainer blueWithRowOf(List<Element> elements, int width) {
        ComponentContainer root = new ComponentContainer();
        root.setSize(width, width);
        root.setBackground(new ShapeElement(BLUE));
        ComponentContainer row = new ComponentContainer();
        row.setSize(width, SIZE);
        row.setPosition(0, SIZE);
        root.addComponent(row);
        for (int i = 0; i < elements.size(); i++) {
            Component cell = new Component();
            cell.setSize(SIZE, SIZE);
            cell.setPosition(i * SIZE, 0);
            cell.setBackground(elements.get(i));
            row.addComponent(cell);
        }
        return root;
    }

    @Test
    public void treeDrawsElementsOfEveryKind() {
        // `pictureOf` gives the root an exact size. So MATCH_PARENT has to lead to the same picture as 300.
        for (int containerSize : new int[] {300, Component.MATCH_PARENT}) {
            List<Element> elements = elementsOfEveryKind();

            Pixels picture = pictureOf(blueWithRowOf(elements, containerSize), 300, 300);

            for (int i = 0; i < elements.size(); i++) {
                String what = containerSize + " " + elements.get(i).getClass().getSimpleName();
                int centerX = i * SIZE + SIZE / 2;
                assertEquals(what, GREEN, picture.at(centerX, SIZE + SIZE / 2));
                assertEquals(what + ", above it", BLUE, picture.at(centerX, SIZE / 2));
            }
            assertEquals("behind the last cell", BLUE, picture.at(elements.size() * SIZE, SIZE));
        }
    }

    @Test
    public void foregroundSetAfterArrangingHasTheArrangedSize() {
        Component component = componentWith(new ShapeElement(RED));
        component.setForeground(new ShapeElement(GREEN));
        assertEquals("the last pixel", GREEN, draw(component).at(SIZE - 1, SIZE - 1));
    }
}
