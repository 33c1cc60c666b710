package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;

import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.util.ArrayList;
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
import org.junit.Test;

/** A host object sets what the engine leaves to it, and so a style does the same with it as without. */
public class StyledComponentsTest {
    private static final int WIDTH = 400;
    private static final int HEIGHT = 300;
    /** As good for a length as for an id or an alignment. */
    private static final int NUMBER = Alignment.BOTTOM;

    /** `makeWithoutHost` returns the handle of a new component that no host object is bound to. */
    private record Kind(Supplier<Component> make, ToLongFunction<Component> makeWithoutHost) {}

    private static final List<Kind> KINDS = List.of(
            new Kind(Component::new, any -> Component.nativeGetComponentHandle()),
            new Kind(Text::new, any -> Text.nativeGetTextHandle(0, 0)),
            new Kind(TextField::new, any -> TextField.nativeGetTextFieldHandle(0, 0)),
            new Kind(Checkbox::new, any -> Checkbox.nativeGetCheckboxHandle()),
            new Kind(RadioButton::new, any -> RadioButton.nativeGetRadioButtonHandle()),
            new Kind(Switch::new, any -> Switch.nativeGetSwitchHandle()),
            new Kind(Picker::new, any -> ((Picker) any).nativeGetPickerHandle()),
            new Kind(TimePicker::new, any -> ((TimePicker) any).nativeGetTimePickerHandle()),
            new Kind(EventBadge::new, StyledComponentsTest::badge),
            new Kind(PageSliderIndicator::new, any -> PageSliderIndicator.nativeGetHandle()));

    private static native String[] propertyNames();

    private static long badge(Component any) {
        long badge = EventBadge.nativeGetEventBadgeHandle();
        ((EventBadge) any).nativeInitEventBadge(badge);
        return badge;
    }

    /** A component in a layout with a sibling, and all that can be seen of it. */
    private static final class Stage {
        final Component host;
        final long component;
        final ComponentContainer layout;
        final ComponentContainer root = ComponentTest.root();
        final Text sibling = new Text();  // it has a baseline
        final PageSlider slider = new PageSlider();
        final ShapeElement element = new ShapeElement(0xFFFF0000);

        Stage(ComponentContainer layout, ChildConfig<?> config, Component host, long component) {
            this.layout = layout;
            this.host = host;
            this.component = component;
            element.setBounds(0, 0, 12, 12);
            if (component == host.getHandle()) {
                host.setLayoutConfig(config);
            } else {
                config.applyTo(component);
            }
            if (host instanceof Text text) {
                text.nativeSetText(component, "Text");
            }
            if (host instanceof TimePicker picker) {  // not now, and no digit of its own
                picker.nativeSetTimePickerHour(component, 20);
                picker.nativeSetTimePickerMinute(component, 20);
                picker.nativeSetTimePickerSecond(component, 20);
            }
            if (host instanceof EventBadge badge) {  // what a host object writes
                badge.nativeSetCountFormat(component, String.valueOf(NUMBER));
                badge.nativeSetMaxCountFormat(component, String.valueOf(NUMBER));
                badge.nativeSetMode(component, EventBadge.MODE_COUNT);
            }
            if (host instanceof PageSliderIndicator indicator) {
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
            sibling.setText("Text");
            sibling.setTextAlignment(Text.ALIGN_TOP);
            sibling.setId(NUMBER);
            sibling.setSize(40, 60);
            layout.setSize(WIDTH, Component.MATCH_CONTENT);
            if (component == host.getHandle()) {
                layout.addComponent(host);
            } else {
                layout.nativeAddComponent(layout.getHandle(), component, -1);
            }
            layout.addComponent(sibling);
            root.addComponent(layout);
        }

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

        TreeMap<String, Object> look() throws Exception {
            Events.traverse(root.getHandle());
            TreeMap<String, Object> look = new TreeMap<>();
            look.put("around", List.of(sibling.getLeft(), sibling.getTop(), layout.getHeight()));
            for (Class<?> type = host.getClass(); type != Object.class; type = type.getSuperclass()) {
                for (Method getter : type.getDeclaredMethods()) {
                    if (getter.getName().matches("native(Get|Is).*")
                            && !Modifier.isStatic(getter.getModifiers())
                            && List.of(getter.getParameterTypes()).equals(List.of(long.class))) {
                        Object value = getter.invoke(host, component);
                        look.put(getter.getName(), Long.valueOf(element.getHandle()).equals(value)
                                ? "the element" : Arrays.deepToString(new Object[] {value}));
                    }
                }
            }
            Pixels pixels = new Pixels(WIDTH, HEIGHT);
            host.nativeDraw(component, pixels.canvas());
            look.put("pixels", pixels.hash());
            return look;
        }

        /** What the call changes. */
        String effectOf(Runnable call) throws Exception {
            TreeMap<String, Object> before = look();
            call.run();
            TreeMap<String, Object> after = look();
            after.entrySet().removeAll(before.entrySet());
            return after.toString();
        }
    }

    /** Empty for a property that the component does not read. */
    private static String typeReadBy(Component host, long component, String name) {
        Style wrong = new Style("").set(name, (StateColor) null);
        return EngineLog.errorsOf(() -> host.nativeApplyStyle(component, wrong.getHandle()))
                .stream().findFirst().orElse("").replace("UIValue is not ", "");
    }

    /** Returns what the property changes, with a host object as without one. */
    private static String check(Kind kind, String name, String type,
            Supplier<ComponentContainer> layout, ChildConfig<?> config) throws Exception {
        Component bound = kind.make.get();
        Stage twin = new Stage(layout.get(), config, bound, kind.makeWithoutHost.applyAsLong(bound));
        Stage stage = new Stage(layout.get(), config, bound, bound.getHandle());
        String effect = twin.effectOf(() -> bound.nativeApplyStyle(
                twin.component, twin.styleOf(name, type).getHandle()));
        assertEquals(bound.getClass().getSimpleName() + " " + name, effect,
                stage.effectOf(() -> bound.applyStyle(stage.styleOf(name, type))));
        twin.layout.nativeRemoveComponent(twin.layout.getHandle(), twin.component);
        Component.release(twin.component);
        return effect;
    }

    /** Checks a property in two layouts. Null for one that the engine does not leave to the host object. */
    private static String check(Kind kind, String name) throws Exception {
        Component host = kind.make.get();
        long probe = kind.makeWithoutHost.applyAsLong(host);
        String type = typeReadBy(host, probe, name);
        Component.release(probe);
        if (type.isEmpty() || !typeReadBy(host, host.getHandle(), name).isEmpty()) {
            return null;
        }
        int width = host instanceof PageSliderIndicator ? Component.MATCH_CONTENT : 60;
        String effect = check(kind, name, type, () -> new DirectionalLayout(DirectionalLayout.HORIZONTAL),
                new ComponentContainer.LayoutConfig(width, 50));
        if (List.of("layout_alignment", "weight").contains(name)) {
            return effect;
        }
        // In the middle, so that a tie to an edge shows.
        DependentLayout.LayoutConfig tied = new DependentLayout.LayoutConfig(width, 50);
        if (!name.contains("center")) {
            tied.rule(DependentLayout.Rule.CENTER_IN_PARENT);
        }
        return effect + check(kind, name, type, DependentLayout::new, tied);
    }

    @Test
    public void aPropertyThatTheEngineLeavesToTheHostObjectIsSetByIt() throws Exception {
        Set<String> properties = new TreeSet<>();
        Set<String> shown = new TreeSet<>();
        List<String> names = new ArrayList<>();
        onUiThread(() -> names.addAll(List.of(propertyNames())));
        for (Kind kind : KINDS) {
            for (String name : names) {
                onUiThread(() -> {
                    String effect = check(kind, name);
                    if (effect != null) {
                        properties.add(name);
                        if (!effect.replace("{}", "").isEmpty()) {
                            shown.add(name);
                        }
                    }
                });
            }
        }
        assertFalse(properties.isEmpty());
        assertEquals("each does something", properties, shown);
    }

    @Test
    public void aStyleChangesOnlyWhatItNamesOfALayoutConfiguration() throws Exception {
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
                LayoutsTest.layOut(row);  // the direction is known from then on
                styled.applyStyle(new Style("")
                        .set("start_margin", 8)
                        .set("layout_alignment", Alignment.BOTTOM)
                        .set("center_in_parent", true));  // of another layout
                other.setLayoutConfig(shared);
                assertEquals(rightToLeft ? "[172, 86, 192, 96][148, 2, 168, 12]"
                        : "[8, 86, 28, 96][32, 2, 52, 12]", LayoutsTest.layOut(row));
            }
        });
    }

    /** One style for all layouts, before the component is in one or after, at once or in two parts. */
    @Test
    public void eachLayoutTakesItsOwnOfAStyle() throws Exception {
        Map<Supplier<ComponentContainer>, String> layouts = Map.of(
                () -> new DirectionalLayout(DirectionalLayout.HORIZONTAL), "[8, 90, 200, 100]",
                StackLayout::new, "[180, 90, 200, 100]",
                DependentLayout::new, "[90, 45, 110, 55]",
                TableLayout::new, "[8, 0, 28, 10]");
        onUiThread(() -> layouts.forEach((layout, frame) -> {
            for (int order = 0; order < 4; ++order) {
                ComponentContainer parent = layout.get();
                Component child = new Component();
                Style first = new Style("").set("width", 20).set("height", 10).set("weight", 1.0)
                        .set("left_margin", 8);
                Style second = new Style("").set("center_in_parent", true)
                        .set("layout_alignment", Alignment.BOTTOM | Alignment.RIGHT);
                if (order == 0) {
                    first.merge(second);
                }
                List<Runnable> steps = List.of(() -> child.applyStyle(first),
                        () -> child.applyStyle(second), () -> parent.addComponent(child));
                for (int step = 0; step < 3; ++step) {
                    steps.get((step + order) % 3).run();
                }
                assertEquals("order " + order, frame, LayoutsTest.layOut(parent));
            }
        }));
    }

    /** Which a plain container ignores. */
    @Test
    public void marginsHoldInEachLayoutThatAComponentMovesTo() throws Exception {
        onUiThread(() -> {
            Component child = new Component();
            child.setLayoutConfig(new DirectionalLayout.LayoutConfig(20, 10).margins(1, 2, 3, 4));
            for (ComponentContainer layout : List.of(new DirectionalLayout(), new DependentLayout(),
                    new TableLayout(), new StackLayout(), new DirectionalLayout())) {
                ComponentContainer plain = new ComponentContainer();
                plain.addComponent(child);
                assertEquals("[0, 0, 20, 10]", LayoutsTest.layOut(plain));
                plain.removeComponent(child);

                child.setPosition(0, 0);
                layout.addComponent(child);
                assertEquals("[1, 2, 21, 12]", LayoutsTest.layOut(layout));
                child.applyStyle(new Style("").set("top_margin", 2));
                assertEquals("[1, 2, 21, 12]", LayoutsTest.layOut(layout));
                layout.removeComponent(child);
                child.setPosition(0, 0);
            }
        });
    }

    @Test
    public void anElementThatIsTakenAwayAtTheStartLeavesRoomForOneOnTheLeft() throws Exception {
        onUiThread(() -> {
            Text text = new Text();
            ShapeElement icon = new ShapeElement(0xFFFF0000);
            icon.setBounds(0, 0, 12, 12);
            text.applyStyle(new Style("").set("element_start", icon)
                    .merge(new Style("").set("element_start", (Element) null)
                            .set("element_left", icon)));
            assertEquals(12, text.nativeGetCombinedPaddingLeft(text.getHandle()));
        });
    }

    @Test
    public void aStyleKeepsThePlaceThatTheEngineGives() throws Exception {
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
            Events.traverse(root.getHandle());
            assertEquals(100, root.getWidth());
            assertEquals(45, tab.getWidth());

            TreskLayout row = new TreskLayout(DirectionalLayout.HORIZONTAL);
            row.setEqualizeEnabled(true);
            Component child = new Component();
            child.setSize(20, 10);
            row.addComponent(child);
            child.applyStyle(style);
            assertEquals("[90, 4, 110, 14]", LayoutsTest.layOut(row));
        });
    }
}
