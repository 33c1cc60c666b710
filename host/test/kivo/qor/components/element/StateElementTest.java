package kivo.qor.components.element;

import static kivo.qor.components.element.Elements.*;
import static kivo.qor.components.element.ImageAnimationElement.*;
import static kivo.qor.components.element.StateElement.CHECKED;
import static kivo.qor.components.element.StateElement.PRESSED;
import static kivo.qor.components.element.StateElement.SELECTED;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.util.List;
import kivo.qor.components.Component;
import kivo.qor.components.element.ElementContainer.ElementContainerSharedProps;
import kivo.qor.styles.Style;
import kivo.qor.testkit.ZeroHandles;
import org.junit.Rule;
import org.junit.Test;
import org.junit.rules.TestRule;

/** Tests the elements that show one of their children at a time: by index, by state, or as an animation. */
public class StateElementTest {
    @Rule public final TestRule onUiThread = ON_UI_THREAD;

    @Test
    public void containerShowsTheSelectedChild() {
        ElementContainer container = new ElementContainer();
        long h = container.getHandle();
        // The indices of the children: null does not become one.
        assertEquals(List.of(0, -1, 1), List.of(container.addChild(new ShapeElement(RED)),
                container.addChild(null), container.addChild(new ShapeElement(BLUE))));
        assertTrue(ElementContainer.nativeSelectElement(h, 1));
        assertEquals(BLUE, centerColorOf(container));
    }

    @Test
    public void copiedPropertiesKeepTheFadeDurations() {
        ElementContainer container = new ElementContainer();
        long h = container.getHandle();
        ElementContainer.nativeSetEnterFadeDuration(h, 30);
        ElementContainer.nativeSetExitFadeDuration(h, 40);
        ElementContainer copying = new ElementContainer();
        // Gives `copying` a copy of the properties.
        new ElementContainerSharedProps(copying, (ElementContainerSharedProps) container.mProps);
        ElementContainer.nativeSkipAnimation(h);  // sets the durations of `container` to 0

        assertEquals(List.of(0, 30, 40), List.of(ElementContainer.nativeGetEnterFadeDuration(h),
                ElementContainer.nativeGetEnterFadeDuration(copying.getHandle()),
                ElementContainer.nativeGetExitFadeDuration(copying.getHandle())));
    }

    @Test
    public void negativeStatesAreExcludedAndNullMatchesAny() {
        StateElement states = new StateElement();
        // MIN_VALUE has no positive counterpart, and excludes nothing.
        states.addState(new int[] {PRESSED, -SELECTED, Integer.MIN_VALUE}, new ShapeElement(RED));
        states.addState(null, new ShapeElement(BLUE));
        Component component = componentWith(states);
        assertEquals(BLUE, draw(component).at(5, 5));
        component.setPressed(true);
        assertEquals(RED, draw(component).at(5, 5));
        component.setSelected(true);
        assertEquals("the blue one", 1, StateElement.nativeGetCurrentIndex(states.getHandle()));
    }

    /**
     * Gives two components the same element, and checks that it shows the state of each. The element has to be red
     * while its component is pressed, and blue after that.
     */
    private static void assertShowsStatesOfEachComponent(Element shared, int colorWhenSelected) {
        Component pressed = componentWith(shared);
        Component selected = new Component();
        selected.applyStyle(new Style("").set("background_element", shared));
        selected.arrange(0, 0, SIZE, SIZE);

        pressed.setPressed(true);
        selected.setPressed(true);
        selected.setPressed(false);
        // If the two shared their states, `pressed` would now be blue too.
        assertEquals(List.of(RED, BLUE), List.of(colorOf(pressed), colorOf(selected)));

        selected.setSelected(true);
        assertEquals(List.of(RED, colorWhenSelected), List.of(colorOf(pressed), colorOf(selected)));
    }

    @Test
    public void sharedStateElementShowsTheStatesOfEachComponent() {
        StateElement states = new StateElement();
        states.addState(new int[] {SELECTED}, null);
        states.addState(new int[] {PRESSED}, new ShapeElement(RED));
        states.addState(null, new ShapeElement(BLUE));
        assertShowsStatesOfEachComponent(states, /*colorWhenSelected=*/0);
    }

    @Test
    public void sharedTransitionsShowTheStatesOfEachComponent() {
        AnimatedStateElement transitions = new AnimatedStateElement();
        transitions.addStateTransition(
                new int[] {-PRESSED}, new int[] {PRESSED}, new ShapeElement(RED));
        transitions.addStateTransition(
                new int[] {PRESSED}, new int[] {-PRESSED}, new ShapeElement(BLUE));
        assertShowsStatesOfEachComponent(transitions, /*colorWhenSelected=*/0);  // no transition leads there
    }

    /** Returns an element that is red while pressed, and otherwise blue. While selected, it shows nothing. */
    private static StateElement redOrBlue() {
        StateElement states = new StateElement();
        states.addState(new int[] {PRESSED}, new ShapeElement(RED));
        states.addState(new int[] {-SELECTED}, new ShapeElement(BLUE));
        return states;
    }

    @Test
    public void sharedLayersShowTheStatesOfEachComponent() {
        LayerElement layers = new LayerElement();
        assertEquals(-1, layers.addElement(null));  // adds no layer
        layers.addElement(new ShapeElement(GREEN));
        layers.addElement(redOrBlue());
        assertShowsStatesOfEachComponent(layers, /*colorWhenSelected=*/GREEN);
    }

    @Test
    public void sharedWrappersShowTheStatesOfEachComponent() {
        StateElement inner = redOrBlue();  // both wrappers draw it
        InlaidElement inlaid = new InlaidElement();
        inlaid.setElement(inner);
        assertShowsStatesOfEachComponent(inlaid, /*colorWhenSelected=*/0);

        CropElement cropped = new CropElement();
        cropped.setElement(inner);
        Element.nativeSetRank(cropped.getHandle(), 10_000);  // shows all of it
        assertShowsStatesOfEachComponent(cropped, /*colorWhenSelected=*/0);
    }

    @Test
    public void styleCopiesTheElementAnewForEachComponent() {
        StateElement states = new StateElement();
        Style style = new Style("").set("background_element", states);
        new Component().applyStyle(style);  // uses `states` itself
        new Component().applyStyle(style);  // gets a copy, which is now in the style
        states.addState(null, new ShapeElement(BLUE));
        Component late = new Component();
        late.arrange(0, 0, SIZE, SIZE);
        late.applyStyle(style);  // gets a copy of `states`, not of the older copy
        assertEquals(BLUE, colorOf(late));
    }

    @Test
    public void sharedElementPlaysTheTransitionsOfEachComponent() {
        for (FrameAnimationElement press : List.of(withRedAndBlueFrames(new FrameAnimationElement()),
                withRedAndBlueFrames(new ImageAnimationElement()))) {
            AnimatedStateElement states = new AnimatedStateElement();
            // This transition plays nothing. In a copy of `states`, the next one still has to play
            // `press`.
            states.addStateTransition(new int[] {SELECTED}, new int[] {-SELECTED}, null);
            states.addStateTransition(new int[] {-PRESSED}, new int[] {PRESSED}, press);
            Component first = componentWith(states);
            Component second = componentWith(states);  // gets a copy

            first.setPressed(true);
            second.setPressed(true);
            assertEquals(RED, colorOf(second));
            second.setPressed(false);
            // `first` is still pressed, and goes on playing.
            assertTrue(FrameAnimationElement.nativeIsRunning(press.getHandle()));
        }
    }

    private static int colorOf(Component component) {
        return draw(component).at(SIZE / 2, SIZE / 2);
    }

    @Test
    public void transitionWithNullArrayMatchesAnyChange() {
        AnimatedStateElement states = new AnimatedStateElement();
        FrameAnimationElement press = withRedAndBlueFrames(new FrameAnimationElement());
        states.addStateTransition(new int[] {-PRESSED}, new int[] {PRESSED, -SELECTED}, press);
        states.addStateTransition(/*from=*/null, new int[] {CHECKED}, new ShapeElement(GREEN));
        Component component = componentWith(states);

        component.setPressed(true);
        assertEquals(0, AnimatedStateElement.nativeGetCurrentIndex(states.getHandle()));
        assertTrue(FrameAnimationElement.nativeIsRunning(press.getHandle()));

        // The component does not become CHECKED. But if one array is null, any change of state counts.
        component.setPressed(false);
        assertEquals(1, AnimatedStateElement.nativeGetCurrentIndex(states.getHandle()));
    }

    @Test
    public void missingFrameHasNoDuration() {
        ImageAnimationElement animation = withRedAndBlueFrames(new ImageAnimationElement());
        long h = animation.getHandle();
        animation.addFrame(/*frame=*/null, /*duration=*/99);  // adds no frame
        assertEquals(List.of(10, 20, 0, 0), List.of(nativeGetFrameDuration(h, 0),
                nativeGetFrameDuration(h, 1), nativeGetFrameDuration(h, 2),
                nativeGetFrameDuration(h, -1)));
    }

    @Test
    public void from1To30FramesCanBeDecodedAhead() {
        ImageAnimationElement animation = new ImageAnimationElement();
        long h = animation.getHandle();
        assertEquals("not set", -1, nativeGetPreDecodeFrames(h));
        assertEquals(List.of(true, false, false), List.of(nativeSetPreDecodeFrames(h, 30),
                nativeSetPreDecodeFrames(h, 0), nativeSetPreDecodeFrames(h, 31)));
        assertEquals(30, nativeGetPreDecodeFrames(h));
    }

    @Test
    public void animationSettingsReadBack() {
        ImageAnimationElement animation = new ImageAnimationElement();
        long h = animation.getHandle();
        nativeSetDisposeMode(h, true);
        nativeSetLoopedCount(h, 3);
        nativeSetAutoMirrored(h, true);
        assertEquals(List.of(true, 3, true), List.of(
                nativeGetDisposeMode(h), nativeGetLoopedCount(h), nativeIsAutoMirrored(h)));
    }

    @Test
    public void handleZeroChangesNothing() {
        ZeroHandles.of(ElementContainer.class).expectResult(-1, "nativeAddChild").assertAllAreSilent();
        for (Class<?> type : List.of(StateElement.class, AnimatedStateElement.class)) {
            ZeroHandles.of(type).expectResult(-1, "nativeGetCurrentIndex").assertAllAreSilent();
        }
        ZeroHandles.of(FrameAnimationElement.class).expectResult(-1, "nativeGetPreDecodeFrames")
                .assertAllAreSilent();
        ZeroHandles.of(ImageAnimationElement.class).on(new ImageAnimationElement())
                .expectLog("Element is null in jni.", "nativeGetLoopedCount", "nativeSetAutoMirrored",
                        "nativeIsAutoMirrored", "nativeIsRunning")
                .assertAllAreSilent();
    }

    /** Adds a red frame of 10 ms and a blue one of 20 ms, and returns the animation. */
    static <T extends FrameAnimationElement> T withRedAndBlueFrames(T animation) {
        animation.addFrame(new ShapeElement(RED), 10);
        animation.addFrame(new ShapeElement(BLUE), 20);
        return animation;
    }
}
