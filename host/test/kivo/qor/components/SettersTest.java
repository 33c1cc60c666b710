package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.HashSet;
import java.util.List;
import java.util.Set;
import java.util.function.Supplier;
import java.util.stream.Stream;
import kivo.qor.components.element.Element;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.testkit.EngineLog;
import kivo.qor.testkit.Events;
import kivo.qor.testkit.Pixels;
import org.junit.Test;

/** A component looks the same whether something was set before it was first shown or after. */
public class SettersTest {
    private static final int WIDTH = 200;
    private static final int HEIGHT = 100;

    private static final List<Supplier<Component>> KINDS = List.of(() -> text(new Text()),
            () -> text(new TextField()), () -> text(new Button()), () -> text(new Checkbox()),
            Switch::new, ToggleButton::new, Slider::new, RoundProgressBar::new, Rating::new, Picker::new,
            EventBadge::new, SettersTest::row, SettersTest::tabs);

    private static Component row() {
        DirectionalLayout row = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
        row.addComponent(text(new Text()));
        row.addComponent(text(new Button()));
        return row;
    }

    private static Component tabs() {
        TabList tabs = new TabList();
        tabs.addTab("one");
        tabs.addTab("two");
        return tabs;
    }

    private static Text text(Text text) {
        text.setText("Text");
        text.setTextSize(20);
        text.setTextAlignment(Text.ALIGN_START);
        text.setSize(Component.MATCH_PARENT, Component.MATCH_CONTENT);
        return text;
    }

    /** The component above a text. */
    private static final class Stage {
        final ComponentContainer root = ComponentTest.root();
        final DirectionalLayout column = new DirectionalLayout();
        final Component component;
        final Text below = text(new Text());

        Stage(Component component) {
            this.component = component;
            fill();
            column.setSize(WIDTH, HEIGHT);
            root.addComponent(column);
        }

        void fill() {
            column.addComponent(component);
            column.addComponent(below);
        }

        String look() {
            Events.traverse(root.getHandle());
            Pixels pixels = new Pixels(WIDTH, HEIGHT);
            component.nativeDraw(component.getHandle(), pixels.canvas());
            return component.getWidth() + " x " + component.getHeight() + ", below at "
                    + below.getTop() + ", pixels " + pixels.hash();
        }
    }

    /** Null for a type that has no example. */
    private static Object example(Class<?> type, boolean isColor, int choice) {
        if (type == int.class) {
            return isColor ? 0xFF2040A0 + choice : 3 + 20 * choice;
        } else if (type == float.class) {
            return 0.5f + choice;
        } else if (type == boolean.class) {
            return choice == 0;
        } else if (type == String.class) {
            return "some longer text".substring(7 * choice);
        } else if (type == Element.class) {
            ShapeElement element = new ShapeElement(0xFFFF0000);
            element.setBounds(0, 0, 12 + 30 * choice, 12);
            return element;
        }
        return null;
    }

    private static Object[] examples(Method setter, int choice) {
        boolean isColor = setter.getName().matches(".*(Color|Shadow).*");
        return Arrays.stream(setter.getParameterTypes())
                .map(type -> example(type, isColor, choice)).toArray();
    }

    /** Includes the setters of every component only for a text. A position is for other containers. */
    private static Stream<Method> settersOf(Class<?> type) {
        return Arrays.stream(type.getMethods()).filter(method -> method.getName().startsWith("set")
                && !Modifier.isStatic(method.getModifiers()) && !method.getName().equals("setPosition")
                && (type == Text.class || method.getDeclaringClass() != Component.class)
                && Arrays.stream(examples(method, 0)).allMatch(example -> example != null));
    }

    /** Calls the setter while the component shows, or `away` from the tree, whose direction changes meanwhile. */
    private static String lookAfterLateSet(Component component, Method setter, int choice, boolean away)
            throws Exception {
        Stage stage = new Stage(component);
        stage.look();
        if (away) {
            stage.column.removeAllComponents();
            stage.root.setRightToLeft(true);
            stage.look();
        }
        setter.invoke(component, examples(setter, choice));
        if (away) {
            stage.fill();
        }
        return stage.look();
    }

    private static String lookAfterEarlySet(Component component, Method setter, int choice, boolean turned)
            throws Exception {
        setter.invoke(component, examples(setter, choice));
        Stage stage = new Stage(component);
        stage.root.setRightToLeft(turned);
        return stage.look();
    }

    @Test
    public void eachSettingHoldsWhenItIsMadeLateToo() throws Exception {
        List<String> wrong = new ArrayList<>();
        Set<String> looks = new HashSet<>();
        EngineLog.setQuiet(true);
        for (Supplier<Component> kind : KINDS) {
            onUiThread(() -> {  // each has its own time limit
                Class<?> type = kind.get().getClass();
                for (Method setter : settersOf(type).toList()) {
                    for (int round = 0; round < 4; ++round) {
                        int choice = round % 2;
                        boolean away = round > 1;
                        String early = lookAfterEarlySet(kind.get(), setter, choice, away);
                        String late = lookAfterLateSet(kind.get(), setter, choice, away);
                        looks.add(early);
                        if (!late.equals(early)) {
                            wrong.add(type.getSimpleName() + "." + setter.getName()
                                    + Arrays.toString(examples(setter, choice))
                                    + (away ? " while away: " : ": ") + late + " instead of " + early);
                        }
                    }
                }
            });
        }
        EngineLog.setQuiet(false);
        assertEquals("", String.join("\n", wrong));
        assertTrue("only " + looks.size() + " looks", looks.size() > 150);
    }
}
