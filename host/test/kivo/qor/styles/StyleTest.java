package kivo.qor.styles;

import static kivo.qor.testkit.TestEngine.collectGarbage;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertNotNull;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;
import static org.junit.Assert.assertTrue;

import java.lang.ref.WeakReference;
import java.util.ArrayList;
import java.util.List;
import java.util.function.BiConsumer;
import kivo.qor.colors.RgbColor;
import kivo.qor.colors.StateColor;
import kivo.qor.components.Clock;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ComponentNatives;
import kivo.qor.components.ListComponent;
import kivo.qor.components.ListContainer;
import kivo.qor.components.PageSlider;
import kivo.qor.components.ProgressBar;
import kivo.qor.components.Slider;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.element.StateElement;
import kivo.qor.styles.Value.Type;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Test;

public class StyleTest {
    private static final int RED = 0xFFFF0000;
    private static final int GREEN = 0xFF00FF00;
    /** The width and height of the components that are drawn. */
    private static final int SIZE = 20;

    // Fields, so that these objects stay alive while a test collects garbage.
    private Style style;
    private Style other;
    private ProgressBar bar;

    private static StateColor stateColor() {
        return new StateColor(new int[][] {{}}, new int[] {RED});
    }

    private static void assertHolds(Style style, String name, Type type, Object content) {
        assertEquals(name, type, style.get(name).getType());
        assertEquals(name, content, style.get(name).get());
    }

    /** Draws the component with this handle, and returns the colour in its middle. */
    private static int centerOf(long component) {
        Pixels pixels = new Pixels(SIZE, SIZE);
        ComponentNatives.draw(component, pixels.canvas());
        return pixels.at(SIZE / 2, SIZE / 2);
    }

    @Test
    public void valuesReadBackAndReplaceTheirPredecessors() throws Exception {
        onUiThread(() -> {
            String name = "gr\u00F6\u00DFe";
            Element element = new ShapeElement(RED);
            StateColor colors = stateColor();
            style = new Style("a \uD83D\uDE00");
            assertEquals("a \uD83D\uDE00", style.getName());
            assertEquals(List.of(), EngineLog.errorsOf(() -> {
                assertHolds(style.set(name, true), name, Type.BOOL, true);
                assertHolds(style.set(name, false), name, Type.BOOL, false);
                assertHolds(style.set(name, -5), name, Type.INTEGER, -5);
                assertHolds(style.set(name, -5L << 40), name, Type.LONG, -5L << 40);
                assertHolds(style.set(name, 0.1), name, Type.DOUBLE, 0.1);
                assertHolds(style.set(name, "\0\uD83D\uDE00"), name, Type.STRING, "\0\uD83D\uDE00");
                assertHolds(style.set(name, colors), name, Type.STATE_COLOR, colors);
                assertHolds(style.set(name, element), name, Type.ELEMENT, element);
            }));

            assertTrue(style.has(name));
            assertTrue(style.remove(name));
            assertFalse(style.has(name));
            assertFalse(style.remove(name));
            assertNull(style.get(name));
        });
    }

    @Test
    public void coloursAreStoredAsRgba() throws Exception {
        onUiThread(() -> {
            style = new Style("").set("scrollbar_color", new RgbColor(0xF1, 0x22, 0x33, 0x84));
            style.nativeSetColorProperty(style.getHandle(), "shadow_color", 0xF1223384);
            assertEquals(Type.COLOR, style.get("shadow_color").getType());
            RgbColor color = (RgbColor) style.get("shadow_color").get();
            assertEquals(List.of(0xF1, 0x22, 0x33, 0x84),
                    List.of(color.mRed, color.mGreen, color.mBlue, color.mAlpha));

            Component component = new Component();
            component.applyStyle(style);
            assertEquals(0x84F12233, component.getScrollbarColor());
            assertEquals(0x84F12233, component.getShadowColor());
        });
    }

    @Test
    public void nullGivesAnEmptyStringOrAnEmptyValue() throws Exception {
        onUiThread(() -> {
            style = new Style(null);
            assertEquals("", style.getName());
            assertHolds(style.set(null, (String) null), "", Type.STRING, "");
            assertHolds(style.set("a", (Element) null), "a", Type.ELEMENT, null);
            assertHolds(style.set("a", (StateColor) null), "a", Type.STATE_COLOR, null);

            // The engine finds no host object for a handle that CallbackHelper does not know.
            StateColor unknown = stateColor();
            CallbackHelper.removeFromNative(unknown.getHandle());
            assertHolds(style.set("a", unknown), "a", Type.STATE_COLOR, null);
        });
    }

    @Test
    public void mergeMovesThePropertiesOfTheOtherStyle() throws Exception {
        onUiThread(() -> {
            style = new Style("a").set("width", 5).set("alpha", 0.5);
            other = new Style("b").set("width", 10).set("height", 20);
            assertSame(style, style.merge(other));
            // The name of the other style is put before its own.
            assertEquals(List.of("b.a", "b"), List.of(style.getName(), other.getName()));
            assertFalse(other.has("width") || other.has("height"));
            assertHolds(style, "width", Type.INTEGER, 10);
            assertHolds(style, "height", Type.INTEGER, 20);
            assertHolds(style, "alpha", Type.DOUBLE, 0.5);
        });
    }

    @Test
    public void styleMergedIntoItselfKeepsItsProperties() throws Exception {
        onUiThread(() -> {
            style = new Style("a").set("width", 5).set("alpha", 0.5);
            assertEquals("a.a", style.merge(style).getName());
            assertHolds(style, "width", Type.INTEGER, 5);
            assertHolds(style, "alpha", Type.DOUBLE, 0.5);
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            style = new Style("a").set("width", 5);
            ZeroHandles.of(Style.class).on(style).assertAllAreSilent();
            style.merge(null);
            style.nativeStyleMerge(0, style.getHandle());
            new Component().applyStyle(null);
            assertEquals("a", style.getName());
            assertTrue(style.has("width"));
        });
    }

    /** Applies `style`, and returns the colour in the middle of the component. */
    private int centerWithStyle(long component) {
        ComponentNatives.applyStyle(component, style.getHandle());
        ComponentNatives.arrange(component, 0, 0, SIZE, SIZE);
        return centerOf(component);
    }

    /** The engine leaves the background of a host object to `Component.takeStyle`, which this test does not call. */
    @Test
    public void backgroundAppliesOnlyWithoutAHostObject() throws Exception {
        onUiThread(() -> {
            Component withHost = new Component();
            long withoutHost = ComponentNatives.create();
            style = new Style("").set("background_element", new ShapeElement(RED)).set("id", 7);
            assertEquals(0, centerWithStyle(withHost.getHandle()));
            assertEquals("the rest of the style applies", 7, withHost.getId());
            assertEquals(RED, centerWithStyle(withoutHost));
            assertEquals(7, ComponentNatives.getId(withoutHost));

            style.set("background_element", (Element) null);
            assertEquals(0, centerWithStyle(withoutHost));
            new Component() {  // Component.release is protected
                {
                    release(withoutHost);
                }
            };
        });
    }

    @Test
    public void proxiesTakeTheStylePropertiesOfTheirClass() throws Exception {
        onUiThread(() -> {
            style = new Style("").set("mode_24_hour", "HH").set("rebound_effect", true);
            // The engine's objects for these are proxies, whose classes have no style table of their own.
            Clock clock = new Clock();
            PageSlider pager = new PageSlider();
            ListContainer container = new ListContainer();
            ListComponent list = new ListComponent();
            List.of(clock, pager, container, list).forEach(each -> each.applyStyle(style));

            assertEquals("HH", clock.getFormat24Hour());
            assertTrue(pager.isReboundEffect());
            assertTrue(container.isReboundEffect());
            assertTrue(list.isReboundEffect());
        });
    }

    @Test
    public void styleKeepsOnlyTheObjectsOfItsPropertiesAlive() throws Exception {
        // `change` gets the style that holds the object in the property "", and another style. `kept` says whether the
        // object is still alive afterwards.
        record Case(String name, boolean kept, BiConsumer<Style, Style> change) {}
        List<Case> cases = List.of(
                new Case("left alone", true, (holder, another) -> {}),
                new Case("merged into itself", true, (holder, another) -> holder.merge(holder)),
                new Case("merged away", true, (holder, another) -> another.merge(holder)),
                new Case("merged away and removed", false,
                        (holder, another) -> another.merge(holder).remove("")),
                new Case("replaced", false, (holder, another) -> holder.set("", 1)),
                new Case("replaced by a merge", false,
                        (holder, another) -> holder.merge(another.set("", 1))));
        for (Case each : cases) {
            for (boolean isElement : new boolean[] {true, false}) {
                List<WeakReference<Object>> objects = new ArrayList<>();
                onUiThread(() -> {
                    // The name null counts as "".
                    style = isElement ? new Style("").set(null, new ShapeElement(RED))
                                      : new Style("").set(null, stateColor());
                    other = new Style("");
                    objects.add(new WeakReference<>(style.get("").get()));
                    each.change.accept(style, other);
                });
                collectGarbage();
                assertEquals(each.name, each.kept, objects.get(0).get() != null);
            }
        }
    }

    @Test
    public void componentsWithTheSameStyleShowTheirOwnStates() throws Exception {
        onUiThread(() -> {
            StateElement thumb = new StateElement();
            thumb.addState(new int[] {StateElement.PRESSED}, new ShapeElement(RED));
            thumb.addState(null, new ShapeElement(GREEN));
            style = new Style("").set("thumb_element", thumb);
            Slider pressed = new Slider();
            Slider resting = new Slider();
            pressed.applyStyle(style);
            resting.applyStyle(style);
            // The first slider has got the thumb itself. For the second one, the style has replaced it by a copy.
            Element copy = (Element) style.get("thumb_element").get();

            pressed.setPressed(true);
            // State 0 is the pressed one, and state 1 the other.
            assertEquals(0, thumb.getCurrentIndex());
            assertEquals(1, ((StateElement) copy).getCurrentIndex());
        });
    }

    @Test
    public void componentKeepsItsStyledElementAlive() throws Exception {
        List<WeakReference<Object>> elements = new ArrayList<>();
        ComponentContainer[] root = {null};
        onUiThread(() -> {
            bar = new ProgressBar();
            bar.setSize(SIZE, SIZE);
            // The second element replaces the first.
            for (int color : new int[] {RED, GREEN}) {
                Element element = new ShapeElement(color);
                elements.add(new WeakReference<>(element));
                bar.applyStyle(new Style("").set("progress_element", element));
            }
            // The progress fills the bar.
            bar.applyStyle(new Style("").set("progress", 100).set("progress_width", SIZE));
            root[0] = new ComponentContainer();
            root[0].setSize(SIZE, SIZE);
            root[0].addComponent(bar);
        });
        collectGarbage();
        assertNull(elements.get(0).get());
        assertNotNull(elements.get(1).get());

        onUiThread(() -> {
            Events.traverse(root[0].getHandle());
            assertEquals(GREEN, centerOf(bar.getHandle()));
            bar.applyStyle(new Style("").set("progress_element", (Element) null));
        });
        collectGarbage();
        assertNull(elements.get(1).get());
    }

    @Test
    public void nestedStylesBothKeepTheirElements() throws Exception {
        List<WeakReference<Object>> elements = new ArrayList<>();
        onUiThread(() -> {
            Slider slider = new Slider();
            bar = slider;
            // Setting the progress calls this listener, which applies another style meanwhile.
            slider.setValueChangedListener((self, progress, fromUser) -> {
                Element inner = new ShapeElement(GREEN);
                elements.add(new WeakReference<>(inner));
                self.applyStyle(new Style("").set("thumb_element", inner));
            });
            Element outer = new ShapeElement(RED);
            elements.add(new WeakReference<>(outer));
            slider.applyStyle(new Style("").set("progress", 50).set("thumb_element", outer));
        });
        collectGarbage();
        assertEquals(2, elements.stream().filter(each -> each.get() != null).count());

        onUiThread(() -> bar.applyStyle(new Style("").set("thumb_element", (Element) null)));
        collectGarbage();
        assertEquals(0, elements.stream().filter(each -> each.get() != null).count());
    }
}
