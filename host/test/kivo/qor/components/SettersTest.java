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

/**
 * A component has to look the same whether a setter is called before it is first shown or afterwards. The test
 * calls every setter of some components in both ways, and compares their sizes and pixels.
 */
public class SettersTest {
    private static final int WIDTH = 200;
    private static final int HEIGHT = 100;

    private static final List<Supplier<Component>> KINDS = List.of(() -> withText(new Text()),
            () -> withText(new TextField()), () -> withText(new Button()), () -> withText(new Checkbox()),
            Switch::new, ToggleButton::new, Slider::new, RoundProgressBar::new, Rating::new, Picker::new,
            EventBadge::new, SettersTest::row, SettersTest::tabs);

    private static Component row() {
        DirectionalLayout row = new DirectionalLayout(DirectionalLayout.HORIZONTAL);
        row.addComponent(withText(new Text()));
        row.addComponent(withText(new Button()));
        return row;
    }

    private static Component tabs() {
        TabList tabs = new TabList();
        tabs.addTab("one");
        tabs.addTab("two");
        return tabs;
    }

    private static Text withText(Text text) {
        text.setText("Text");
        text.setTextSize(20);
        text.setTextAlignment(Text.ALIGN_START);
        text.setSize(Component.MATCH_PARENT, Component.MATCH_CONTENT);
        return text;
    }

    /** A scene with the component and, below it, a text that moves when the height of the component changes. */
    private static final class Stage {
        final ComponentContainer root = ComponentTest.root();
        final DirectionalLayout column = new DirectionalLayout();
        final Component component;
        final Text below = withText(new Text());

        Stage(Component component) {
            this.component = component;
            fillColumn();
            column.setSize(WIDTH, HEIGHT);
            root.addComponent(column);
        }

        void fillColumn() {
            column.addComponent(component);
            column.addComponent(below);
        }

        /** Draws a frame. Returns the size of the component, the place of the text below, and a hash of the pixels. */
        String look() {
            Events.traverse(root.getHandle());
            Pixels pixels = new Pixels(WIDTH, HEIGHT);
            component.nativeDraw(component.getHandle(), pixels.canvas());
            return component.getWidth() + " x " + component.getHeight() + ", below at "
                    + below.getTop() + ", pixels " + pixels.hash();
        }
    }

    /**
     * Returns the first or second example (`choice` 0 or 1) of a value of this type, or null for a type without
     * examples. `isColor` says whether an int stands for a colour.
     */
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

    /** Returns an example for each parameter of the setter. */
    private static Object[] examples(Method setter, int choice) {
        boolean isColor = setter.getName().matches(".*(Color|Shadow).*");  // the int of a shadow is its colour
        return Arrays.stream(setter.getParameterTypes())
                .map(type -> example(type, isColor, choice)).toArray();
    }

    /**
     * Returns the setters that can be called with `examples`. Those that all components inherit are only tested
     * with Text. `setPosition` is left out, because the column places its children itself.
     */
    private static Stream<Method> settersOf(Class<?> type) {
        return Arrays.stream(type.getMethods()).filter(method -> method.getName().startsWith("set")
                && !Modifier.isStatic(method.getModifiers()) && !method.getName().equals("setPosition")
                && (type == Text.class || method.getDeclaringClass() != Component.class)
                && Arrays.stream(examples(method, /*choice=*/0)).allMatch(example -> example != null));
    }

    private interface LateSet {
        /** Shows the component, calls the setter, and returns the look after that. */
        String look(Component component, Method setter, int choice) throws Exception;
    }

    private static String lookAfterSetWhileShown(Component component, Method setter, int choice) throws Exception {
        Stage stage = new Stage(component);
        stage.look();
        setter.invoke(component, examples(setter, choice));
        return stage.look();
    }

    /** Takes the component out of its tree for the call. The tree turns to right to left meanwhile. */
    private static String lookAfterSetWhileDetached(Component component, Method setter, int choice) throws Exception {
        Stage stage = new Stage(component);
        stage.look();
        stage.column.removeAllComponents();
        stage.root.setRightToLeft(true);
        stage.look();
        setter.invoke(component, examples(setter, choice));
        stage.fillColumn();
        return stage.look();
    }

    /** Returns the look when the setter is called before the component is shown. */
    private static String lookAfterEarlySet(Component component, Method setter, int choice, boolean rightToLeft)
            throws Exception {
        setter.invoke(component, examples(setter, choice));
        Stage stage = new Stage(component);
        stage.root.setRightToLeft(rightToLeft);
        return stage.look();
    }

    @Test
    public void settersWorkAlikeBeforeAndAfterShowing() throws Exception {
        assertLooksAsAfterEarlySet(SettersTest::lookAfterSetWhileShown, /*rightToLeft=*/false);
    }

    @Test
    public void settersWorkAlikeBeforeShowingAndWhileDetached() throws Exception {
        assertLooksAsAfterEarlySet(SettersTest::lookAfterSetWhileDetached, /*rightToLeft=*/true);
    }

    /**
     * Checks that every setter leads to the same look if it is called before the component is shown. `rightToLeft` is
     * the direction in which `lateSet` leaves the tree.
     */
    private static void assertLooksAsAfterEarlySet(LateSet lateSet, boolean rightToLeft) throws Exception {
        List<String> differences = new ArrayList<>();
        Set<String> looks = new HashSet<>();
        EngineLog.setQuiet(true);
        for (Supplier<Component> kind : KINDS) {
            onUiThread(() -> {  // a task for each kind, because tasks have a time limit
                Class<?> type = kind.get().getClass();
                for (Method setter : settersOf(type).toList()) {
                    for (int choice = 0; choice < 2; ++choice) {
                        String early = lookAfterEarlySet(kind.get(), setter, choice, rightToLeft);
                        String late = lateSet.look(kind.get(), setter, choice);
                        looks.add(early);
                        if (!late.equals(early)) {
                            differences.add(type.getSimpleName() + "." + setter.getName()
                                    + Arrays.toString(examples(setter, choice)) + ": " + late
                                    + " instead of " + early);
                        }
                    }
                }
            });
        }
        EngineLog.setQuiet(false);
        assertEquals("", String.join("\n", differences));
        // Without enough visible effects, the comparison would prove nothing.
        assertTrue("only " + looks.size() + " looks", looks.size() > 100);
    }
}
