package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;

import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.util.Arrays;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.TreeMap;
import java.util.TreeSet;
import java.util.function.Supplier;
import java.util.function.ToLongFunction;
import kivo.qor.colors.StateColor;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.styles.Style;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.Pixels;
import kivo.qor.testkit.StyleTables;
import org.junit.Test;

/**
 * A style has the same effect on a component with a host object as on one without. The engine leaves some
 * properties to the host object, which takes them from the style and calls its own setters.
 */
public class StyledComponentsTest {
    private static final int WIDTH = 400;
    private static final int HEIGHT = 300;
    /** The value for all int properties: it is valid as a length, as an alignment and as the id of the sibling. */
    private static final int NUMBER = Alignment.BOTTOM;

    /**
     * A class of components. `makeWithoutHost` returns the handle of a new component that has no host object. Its
     * argument is any object of the class, because some natives are not static.
     */
    private record Kind(Supplier<Component> make, ToLongFunction<Component> makeWithoutHost) {}

    /** The classes that take some properties of a style themselves. */
    private static final List<Kind> KINDS = List.of(
            new Kind(Component::new, any -> Component.nativeGetComponentHandle()),
            new Kind(Text::new, any -> Text.nativeGetTextHandle(0, 0)),
            new Kind(TextField::new, any -> TextField.nativeGetTextFieldHandle(0, 0)),
            new Kind(Checkbox::new, any -> Checkbox.nativeGetCheckboxHandle()),
            new Kind(RadioButton::new, any -> RadioButton.nativeGetRadioButtonHandle()),
            new Kind(Switch::new, any -> Switch.nativeGetSwitchHandle()),
            new Kind(Picker::new, any -> ((Picker) any).nativeGetPickerHandle()),
            new Kind(TimePicker::new, any -> ((TimePicker) any).nativeGetTimePickerHandle()),
            new Kind(EventBadge::new, StyledComponentsTest::makeBadgeWithoutHost),
            new Kind(PageSliderIndicator::new, any -> PageSliderIndicator.nativeGetHandle()));

    private static long makeBadgeWithoutHost(Component any) {
        long badge = EventBadge.nativeGetEventBadgeHandle();
        ((EventBadge) any).nativeInitEventBadge(badge);
        return badge;
    }

    /**
     * A scene with a component and a sibling in a layout. The component may have no host object. So its natives are
     * called on `any` object of its class.
     */
    private static final class Stage {
        final long component;
        final Component any;
        final ComponentContainer layout;
        final ComponentContainer root = ComponentTest.root();
        final Text sibling = new Text();  // it has a baseline
        final PageSlider slider = new PageSlider();
        final ShapeElement element = new ShapeElement(0xFFFF0000);

        Stage(long component, Component any, ComponentContainer layout, ChildConfig<?> config) {
            this.component = component;
            this.any = any;
            this.layout = layout;
            element.setBounds(0, 0, 12, 12);
            giveContent();
            sibling.setText("Text");
            sibling.setTextAlignment(Text.ALIGN_TOP);
            sibling.setId(NUMBER);
            sibling.setSize(40, 60);

            layout.setSize(WIDTH, Component.MATCH_CONTENT);
            boolean isHostObject = any.getHandle() == component;
            if (isHostObject) {
                any.setLayoutConfig(config);
                layout.addComponent(any);
            } else {
                config.applyTo(component);
                layout.nativeAddComponent(layout.getHandle(), component, /*index=*/-1);  // at the end
            }
            layout.addComponent(sibling);
            root.addComponent(layout);
        }

        /** Gives the component something to show, so that its properties can have an effect. */
        private void giveContent() {
            if (any instanceof Text text) {
                text.nativeSetText(component, "Text");
            }
            if (any instanceof TimePicker picker) {
                // A fixed time, because the present one changes. Only a host object writes numbers below 10 with two
                // digits, so all numbers are greater.
                picker.nativeSetTimePickerHour(component, 20);
                picker.nativeSetTimePickerMinute(component, 20);
                picker.nativeSetTimePickerSecond(component, 20);
            }
            if (any instanceof EventBadge badge) {
                // A host object sets these texts together with the counts.
                badge.nativeSetCountFormat(component, String.valueOf(NUMBER));
                badge.nativeSetMaxCountFormat(component, String.valueOf(NUMBER));
                badge.nativeSetMode(component, EventBadge.MODE_COUNT);
            }
            if (any instanceof PageSliderIndicator indicator) {
                slider.setProvider(new PageSliderProvider() {
                    @Override
                    public int getCount() {
                        return 3;
                    }

                    @Override
                    public Component createPage(int position) {
                        return new Component();
                    }
                });
                indicator.nativeSetPageSlider(component, slider.getHandle());
            }
        }

        /** Returns a style that sets this property, whose values have this C++ type. */
        Style styleOf(String name, String type) {
            Style style = new Style("");
            return switch (type) {
                case "int" -> style.set(name, NUMBER);
                case "bool" -> style.set(name, true);
                case "double" -> style.set(name, 0.5);
                case "u16string" -> style.set(name, "serif");
                default -> style.set(name, element);
            };
        }

        /** Draws a frame. Returns the results of all getters, places in the layout, and a hash of the pixels. */
        Map<String, Object> look() throws Exception {
            Events.traverse(root.getHandle());
            Map<String, Object> look = new TreeMap<>();
            look.put("around", List.of(sibling.getLeft(), sibling.getTop(), layout.getHeight()));
            for (Class<?> type = any.getClass(); type != Object.class;
                    type = type.getSuperclass()) {
                for (Method getter : type.getDeclaredMethods()) {
                    if (getter.getName().matches("native(Get|Is).*")
                            && !Modifier.isStatic(getter.getModifiers())
                            && List.of(getter.getParameterTypes()).equals(List.of(long.class))) {
                        Object value = getter.invoke(any, component);
                        // Each scene has an element of its own, with another handle.
                        boolean isElement = Long.valueOf(element.getHandle()).equals(value);
                        look.put(getter.getName(), isElement ? "the element"
                                : Arrays.deepToString(new Object[] {value}));
                    }
                }
            }
            Pixels pixels = new Pixels(WIDTH, HEIGHT);
            any.nativeDraw(component, pixels.canvas());
            look.put("pixels", pixels.hash());
            return look;
        }

        /** Returns what is different in `look` after the call. */
        Map<String, Object> effectOf(Runnable call) throws Exception {
            Map<String, Object> before = look();
            call.run();
            Map<String, Object> after = look();
            after.entrySet().removeAll(before.entrySet());
            return after;
        }
    }

    /**
     * Gives the property a value of a wrong type. The engine then logs the right one, which this returns. Returns an
     * empty text if the component does not read the property.
     */
    private static String typeReadBy(long component, Component any, String name) {
        Style wrong = new Style("").set(name, (StateColor) null);
        return EngineLog.errorsOf(() -> any.nativeApplyStyle(component, wrong.getHandle()))
                .stream().findFirst().orElse("").replace("UIValue is not ", "");
    }

    /**
     * Returns the type of the property's values if the engine leaves the property to the host
     * object, and null if it does not.
     */
    private static String typeIfLeftToHost(Kind kind, String name) {
        Component host = kind.make.get();
        long withoutHost = kind.makeWithoutHost.applyAsLong(host);
        String type = typeReadBy(withoutHost, host, name);
        Component.release(withoutHost);
        // The engine reads such a property only for a component without a host object.
        boolean isLeftToHost =
                !type.isEmpty() && typeReadBy(host.getHandle(), host, name).isEmpty();
        return isLeftToHost ? type : null;
    }

    /**
     * Checks that a property has the same effect on a component with a host object as on one
     * without. Returns whether it has any effect.
     */
    private static boolean checkInLayout(Kind kind, String name, String type,
            Supplier<ComponentContainer> layout, ChildConfig<?> config) throws Exception {
        Component host = kind.make.get();
        Stage withoutHost = new Stage(kind.makeWithoutHost.applyAsLong(host), host, layout.get(), config);
        Stage withHost = new Stage(host.getHandle(), host, layout.get(), config);
        Map<String, Object> effect = withoutHost.effectOf(() -> host.nativeApplyStyle(
                withoutHost.component, withoutHost.styleOf(name, type).getHandle()));
        assertEquals(host.getClass().getSimpleName() + " " + name, effect,
                withHost.effectOf(() -> host.applyStyle(withHost.styleOf(name, type))));
        withoutHost.layout.nativeRemoveComponent(withoutHost.layout.getHandle(), withoutHost.component);
        Component.release(withoutHost.component);
        return !effect.isEmpty();
    }

    /** Checks a property in two layouts. Returns whether it has an effect in any of them. */
    private static boolean checkInTwoLayouts(Kind kind, String name, String type) throws Exception {
        // The width of an indicator follows its items.
        boolean isIndicator = kind.make.get() instanceof PageSliderIndicator;
        int width = isIndicator ? Component.MATCH_CONTENT : 60;
        boolean worksInRow = checkInLayout(kind, name, type,
                () -> new DirectionalLayout(DirectionalLayout.HORIZONTAL),
                new ComponentContainer.LayoutConfig(width, 50));
        if (List.of("layout_alignment", "weight").contains(name)) {
            return worksInRow;  // they have no effect in a DependentLayout
        }
        // The component begins in the middle of the layout, so that an alignment with an edge moves it. Only for a
        // property that centres it, it begins at the edge.
        DependentLayout.LayoutConfig centred = new DependentLayout.LayoutConfig(width, 50);
        if (!name.contains("center")) {
            centred.rule(DependentLayout.Rule.CENTER_IN_PARENT);
        }
        return checkInLayout(kind, name, type, DependentLayout::new, centred) || worksInRow;
    }

    @Test
    public void hostObjectAppliesThePropertiesLeftToIt() throws Exception {
        Set<String> leftToHost = StyleTables.namesLeftToHost();
        Set<String> effective = new TreeSet<>();
        onUiThread(() -> EngineLog.setQuiet(true));
        for (Kind kind : KINDS) {
            for (String name : leftToHost) {
                onUiThread(() -> {
                    String type = typeIfLeftToHost(kind, name);
                    if (type != null && checkInTwoLayouts(kind, name, type)) {
                        effective.add(name);
                    }
                });
            }
        }
        // Without a property or an effect, the comparison would prove nothing.
        assertFalse(leftToHost.isEmpty());
        assertEquals("each does something in a class of KINDS", leftToHost, effective);
    }

    @Test
    public void styleKeepsOtherValuesOfTheLayoutConfig() throws Exception {
        onUiThread(() -> {
            for (boolean rightToLeft : new boolean[] {false, true}) {
                DirectionalLayout row = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
                row.setRightToLeft(rightToLeft);
                Component styled = new Component();
                Component other = new Component();
                DirectionalLayout.LayoutConfig shared =
                        new DirectionalLayout.LayoutConfig(20, 10).margins(1, 2, 3, 4);
                row.addComponent(styled, shared);
                row.addComponent(other);
                LayoutsTest.layOut(row);  // tells the components their layout direction
                styled.applyStyle(new Style("")
                        .set("start_margin", 8)
                        .set("layout_alignment", Alignment.BOTTOM)
                        .set("center_in_parent", true));  // counts only in a DependentLayout
                other.setLayoutConfig(shared);  // the style must not have changed this object

                // Both components keep the margins 1, 2, 3 and 4. Only the start margin of the first is now 8, and it
                // lies at the bottom of the row, which has 200 x 100 pixels.
                assertEquals(rightToLeft ? "[172, 86, 192, 96][148, 2, 168, 12]"
                        : "[8, 86, 28, 96][32, 2, 52, 12]", LayoutsTest.layOut(row));
            }
        });
    }

    /** The component gets the style before or after it is added to the layout, as one style or as two. */
    @Test
    public void eachLayoutAppliesItsPartOfAStyle() throws Exception {
        interface Steps {
            void run(ComponentContainer layout, Component child, Style first, Style second);
        }
        Map<String, Steps> orders = Map.of(
                "one style before the layout", (layout, child, first, second) -> {
                    child.applyStyle(first.merge(second));
                    layout.addComponent(child);
                },
                "both styles before the layout", (layout, child, first, second) -> {
                    child.applyStyle(first);
                    child.applyStyle(second);
                    layout.addComponent(child);
                },
                "a style before and one after", (layout, child, first, second) -> {
                    child.applyStyle(second);
                    layout.addComponent(child);
                    child.applyStyle(first);
                },
                "both styles after the layout", (layout, child, first, second) -> {
                    layout.addComponent(child);
                    child.applyStyle(first);
                    child.applyStyle(second);
                });
        // Left, top, right and bottom of the child in a layout of 200 x 100 pixels.
        Map<Supplier<ComponentContainer>, String> layouts = Map.of(
                // The weight stretches the child, beside its left margin of 8 and at the bottom.
                () -> new DirectionalLayout(DirectionalLayout.HORIZONTAL), "[8, 90, 200, 100]",
                // At the bottom and on the right.
                StackLayout::new, "[180, 90, 200, 100]",
                // In the centre.
                DependentLayout::new, "[90, 45, 110, 55]",
                // Only the left margin counts.
                TableLayout::new, "[8, 0, 28, 10]");
        onUiThread(() -> layouts.forEach((layout, frame) -> orders.forEach((order, steps) -> {
            ComponentContainer parent = layout.get();
            Style first = new Style("").set("width", 20).set("height", 10).set("weight", 1.0)
                    .set("left_margin", 8);
            Style second = new Style("").set("center_in_parent", true)
                    .set("layout_alignment", Alignment.BOTTOM | Alignment.RIGHT);
            steps.run(parent, new Component(), first, second);
            assertEquals(order, frame, LayoutsTest.layOut(parent));
        })));
    }

    @Test
    public void componentKeepsItsMarginsInEachLayout() throws Exception {
        onUiThread(() -> {
            Component child = new Component();
            child.setLayoutConfig(new DirectionalLayout.LayoutConfig(20, 10).margins(1, 2, 3, 4));
            for (ComponentContainer layout : List.of(new DirectionalLayout(), new DependentLayout(),
                    new TableLayout(), new StackLayout(), new DirectionalLayout())) {
                ComponentContainer plain = new ComponentContainer();  // ignores margins
                plain.addComponent(child);
                assertEquals("[0, 0, 20, 10]", LayoutsTest.layOut(plain));
                plain.removeComponent(child);

                child.setPosition(0, 0);  // has no effect: these layouts place their children themselves
                layout.addComponent(child);
                assertEquals("[1, 2, 21, 12]", LayoutsTest.layOut(layout));
                child.applyStyle(new Style("").set("top_margin", 2));  // the same margin as before
                assertEquals("[1, 2, 21, 12]", LayoutsTest.layOut(layout));

                layout.removeComponent(child);
                child.setPosition(0, 0);  // for the next plain container, which does not move its children
            }
        });
    }

    @Test
    public void leftElementReplacesRemovedStartElement() throws Exception {
        onUiThread(() -> {
            Text text = new Text();
            ShapeElement icon = new ShapeElement(0xFFFF0000);
            icon.setBounds(0, 0, 12, 12);
            text.applyStyle(new Style("").set("element_start", icon)
                    .merge(new Style("").set("element_start", (Element) null)
                            .set("element_left", icon)));
            assertEquals("the width of the icon", 12, text.nativeGetCombinedPaddingLeft(text.getHandle()));
        });
    }

    @Test
    public void styleKeepsSizeGivenByWindowOrTabList() throws Exception {
        onUiThread(() -> {
            Style style = new Style("").set("top_margin", 4);
            RootContainerView root = new RootContainerView();
            TabList tabs = new TabList();
            tabs.setFixedMode(true);
            tabs.setSize(90, 50);
            TabList.Tab tab = tabs.addTab("1");
            tabs.addTab("2");
            root.addComponent(tabs);
            tab.applyStyle(style);
            root.applyStyle(style);
            Events.traverse(root.getHandle());  // makes a scene of 100 x 100 pixels

            assertEquals("the width of the scene", 100, root.getWidth());
            assertEquals("half of the tab list", 90 / 2, tab.getWidth());
        });
    }

    @Test
    public void styleKeepsPlaceGivenByTreskLayout() throws Exception {
        onUiThread(() -> {
            TreskLayout row = new TreskLayout(DirectionalLayout.HORIZONTAL);
            row.setEqualizeEnabled(true);  // spreads the children evenly, so the only child is in the middle
            Component child = new Component();
            child.setSize(20, 10);
            row.addComponent(child);
            child.applyStyle(new Style("").set("top_margin", 4));

            // In the middle of 200 pixels, below the new margin.
            assertEquals("[90, 4, 110, 14]", LayoutsTest.layOut(row));
        });
    }
}
