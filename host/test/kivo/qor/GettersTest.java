package kivo.qor;

import static java.util.Comparator.comparing;
import static java.util.stream.Collectors.joining;
import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.io.IOException;
import java.lang.reflect.Array;
import java.lang.reflect.Constructor;
import java.lang.reflect.Field;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.lang.reflect.Proxy;
import java.net.URISyntaxException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.time.LocalDate;
import java.time.LocalTime;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.Collections;
import java.util.HashSet;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.TreeMap;
import java.util.stream.Collectors;
import java.util.stream.IntStream;
import java.util.stream.Stream;
import kivo.qor.components.ListComponent;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ItemTouchExpandCallback;
import kivo.qor.testkit.EngineLog;
import kivo.qor.utils.NativeObject;
import org.junit.Test;

/**
 * What a setter sets, its getter returns, and no other getter does. The test calls the setters of all host classes with
 * several values each. It finds the getter by its name, or in a table.
 */
public class GettersTest {
    /**
     * The setters that not just the getter of the same name follows. The getters stand in the order of the arguments
     * that they return, and then in that of their names.
     */
    private static final Map<String, String> GETTERS = tableOf("""
            AbsButton.setTextColor(int): getTextColor getTextColorOff getTextColorOn
            AbsButton.setTextColors(int, int): getTextColorOn getTextColor getTextColorOff
            Clock.setFormat24Hour(String): getFormat24Hour getText
            Component.setClickable(boolean): isClickable isFocusable
            Component.setPivot(float, float): getPivotX getPivotY
            Component.setScale(float, float): getScaleX getScaleY
            Component.setShadow(ShadowElement, int): getShadow getShadowColor
            Component.setSize(int, int): getWidth getHeight
            Component.setTranslation(float, float): getShownLeft getTranslationX getShownTop getTranslationY
            CornerMark.setSize(int, int): getWidth getHeight
            CornerMark.setText(String, int, int): getText getTextSize
            DatePicker.setTextColors(int, int, int): getNormalTextColor getSelectedTextColor getOperatedTextColor
            DatePicker.setTextSizes(int, int): getNormalTextSize getSelectedTextSize
            ElementContainer.setFadeDuration(int, int): getEnterFadeDuration getExitFadeDuration
            EventBadge.setCountStyle(int, int): getCountColor getCountSize
            ListContainer.setBoundaryLines(int, int): getBoundaryThickness getBoundaryColor
            ListContainer.setContentOffset(int, int): getContentStartOffset getContentEndOffset
            Picker.setRange(int, int): getMin getValue getMax
            Picker.setTextColor(int, int): getNormalTextColor getSelectedTextColor
            Picker.setTextSize(int, int): getNormalTextSize getSelectedTextSize
            PixelMapElement.setTileMode(int, int): getHorizontalTileMode getVerticalTileMode
            ProgressBar.setDividerLines(int, int, int): getDividerLineCount getDividerLineThickness \
            getDividerLineColor
            ProgressBar.setRange(int, int): getMin getProgress getSecondaryProgress getMax
            Rating.setScore(float): getProgress getScore
            Rating.setStarCount(int): getGrainSize getMax getStarCount
            SearchBar.setIconifiedByDefault(boolean): isIconified isIconifiedByDefault
            ShapeElement.setShaderRadius(float, int): getShaderRadius getShaderRadiusUnit
            ShapeElement.setStroke(int, int[]): getStrokeWidth getStrokeColors
            ShapeElement.setStrokeDashes(float[], float): getStrokeDashes getStrokeDashPhase
            ShapeElement.setStrokeShaderRadius(float, int): getStrokeShaderRadius getStrokeShaderRadiusUnit
            Switch.setTexts(String, String): getTextOn getText getTextOff
            TabList.setIndicator(int, int, int): getIndicatorType getIndicatorThickness getIndicatorColor
            TabList.setTabText(int, int, int, int): getTabTextSize getTabTextAlignment getNormalTabTextColor \
            getSelectedTabTextColor
            Text.setEditable(boolean): isCursorVisible isEditable
            Text.setHint(String, int): getHint getHintColor
            Text.setHyperLinkClickable(boolean): isClickable isFocusable isHyperLinkClickable
            Text.setLineSpacing(float, float): getLineSpacingExtra getLineSpacingMultiplier
            Text.setTextSelectable(boolean): isClickable isFocusable isScrollable isTextSelectable isTouchFocusable
            TickTimer.setFormat(String): getFormat getText
            TimePicker.setTextColors(int, int, int): getNormalTextColor getSelectedTextColor getOperatedTextColor
            TimePicker.setTextSizes(int, int): getNormalTextSize getSelectedTextSize
            TimePicker.setTime(int, int, int): getHour getMinute getSecond
            ToggleButton.setTexts(String, String): getTextOn getText getTextOff""");

    /** The setters that the test leaves out, with the reasons. */
    private static final Map<String, String> EXCEPTIONS = tableOf("""
            Clock.setTimeZone(String): takes texts like +0530
            Component.setCornerMark(CornerMark): refuses a second mark
            Component.setLayoutConfig(ChildConfig): keeps a copy
            ListComponent.setProvider(Provider): needs a provider
            ListContainer.setItemProvider(BaseItemProvider): needs a provider
            Matrix.setValues(float[]): needs nine values
            PageFlipper.setCurrentIndex(int): needs pages
            PageSlider.setCurrentPage(int, boolean): needs pages
            PageSlider.setProvider(PageSliderProvider): needs a provider
            PixelMap.setPixels(int[]): needs a value for each pixel
            PixelMapElement.setPixelMap(PixelMap): has a getter that makes a new object
            Text.setCursorVisible(boolean): needs an editable text
            Text.setLineHeight(int): has a getter that waits for the layout
            TextFieldHelper.setKeyboardEnabled(boolean): needs a text""");

    /** Numbers, modes and flags in ascending order. A setter has to take at least two of them. */
    private static final int[] INTS = {0, 1, 2, 3, 4, 5, 8, 16, 17, 32, 35, 51, 64, 70, 80, 90, 100, 128, 200, 300};
    /** How often each setter is called. */
    private static final int CALLS = 12;
    private static final int ARRAY_LENGTH = 8;  // for the radii of four corners

    private static final List<Class<?>> CLASSES = findClasses();

    private static Map<String, String> tableOf(String lines) {
        return lines.lines().map(line -> line.split(": "))
                .collect(Collectors.toMap(parts -> parts[0], parts -> parts[1]));
    }

    /** Returns the public host classes. */
    private static List<Class<?>> findClasses() {
        List<Class<?>> classes = new ArrayList<>();
        try {
            Path folder = Path.of(NativeObject.class.getProtectionDomain().getCodeSource().getLocation().toURI());
            try (Stream<Path> files = Files.walk(folder)) {
                for (Path file : files.filter(each -> each.toString().endsWith(".class")).sorted().toList()) {
                    String name = folder.relativize(file).toString().replace(".class", "").replace('/', '.');
                    Class<?> type = Class.forName(name, /*initialize=*/false, GettersTest.class.getClassLoader());
                    if (Modifier.isPublic(type.getModifiers())) {
                        classes.add(type);
                    }
                }
            }
        } catch (IOException | URISyntaxException | ClassNotFoundException failure) {
            throw new AssertionError(failure);
        }
        return classes;
    }

    // Setters and getters. ------------------------------------------------------------------------

    private static List<Method> gettersOf(Class<?> type) {
        return Stream.of(type.getMethods()).filter(method -> method.getParameterCount() == 0
                && method.getName().matches("(get|is|has)[A-Z0-9].*")
                && method.getDeclaringClass() != Object.class).toList();
    }

    private static String nameOf(Method setter) {
        return setter.getDeclaringClass().getSimpleName() + "." + setter.getName()
                + Stream.of(setter.getParameterTypes()).map(Class::getSimpleName).collect(joining(", ", "(", ")"));
    }

    /** Returns the names of the getters for this setter, or an empty text if there is none. */
    private static String findGetters(Method setter) {
        String sameName = "(get|is|has)" + setter.getName().substring("set".length());
        Class<?> type = setter.getParameterTypes()[0];
        return GETTERS.getOrDefault(nameOf(setter), gettersOf(setter.getDeclaringClass()).stream()
                .filter(getter -> getter.getName().matches(sameName))
                // An overload can take the value in another form, in which the getter does not return it.
                .filter(getter -> setter.getParameterCount() > 1 || getter.getReturnType() == type)
                .map(Method::getName).findFirst().orElse(""));
    }

    private static List<Method> settersOf(Class<?> type) {
        return Stream.of(type.getDeclaredMethods()).filter(method -> Modifier.isPublic(method.getModifiers())
                && method.getName().matches("set[A-Z0-9].*") && !method.isBridge()
                && !EXCEPTIONS.containsKey(nameOf(method)) && !findGetters(method).isEmpty()).toList();
    }

    /**
     * Returns the names of the getters that return at least two different values of this setter, in the order of its
     * arguments.
     */
    private static String findFollowing(Method setter) throws ReflectiveOperationException {
        Object object = newObject(setter.getDeclaringClass(), /*choice=*/0);
        // For each getter, after the index of the first argument that it returns.
        Map<String, Set<Object>> returned = new TreeMap<>();
        for (int choice = 0; choice < CALLS; ++choice) {
            Object[] arguments = examples(setter.getParameterTypes(), choice, setter.getName().contains("Color"));
            try {
                setter.invoke(object, arguments);
            } catch (InvocationTargetException refused) {
                continue;
            }
            for (Method getter : gettersOf(setter.getDeclaringClass())) {
                List<Object> value = partsOf(getter.invoke(object));
                int index = Collections.indexOfSubList(partsOf(arguments), value);
                returned.computeIfAbsent(index + " " + getter.getName(), key -> new HashSet<>()).add(value);
            }
        }
        return returned.keySet().stream().filter(key -> !key.startsWith("-") && returned.get(key).size() > 1)
                .map(key -> key.split(" ")[1]).collect(joining(" "));
    }

    /** Returns the numbers in an array, a point, a rectangle or a date. Another value is its only part. */
    private static List<Object> partsOf(Object value) throws ReflectiveOperationException {
        if (value instanceof Number number) {
            return List.of(number.doubleValue());
        } else if (value instanceof LocalDate date) {
            return partsOf(new int[] {date.getYear(), date.getMonthValue(), date.getDayOfMonth()});
        }
        List<Object> parts = new ArrayList<>();
        if (value != null && value.getClass().isArray()) {
            for (int i = 0; i < Array.getLength(value); ++i) {
                parts.addAll(partsOf(Array.get(value, i)));
            }
            return parts;
        }
        for (Field field : value == null ? List.<Field>of() : fieldsOf(value.getClass())) {
            parts.addAll(partsOf(field.get(value)));
        }
        return parts.isEmpty() ? Arrays.asList(value) : parts;
    }

    /** Returns the public fields of a host class, such as those of a point. */
    private static List<Field> fieldsOf(Class<?> type) {
        return !CLASSES.contains(type) ? List.of()
                : Stream.of(type.getFields()).filter(field -> !Modifier.isStatic(field.getModifiers())).toList();
    }

    // Examples of values. -------------------------------------------------------------------------

    private static Object[] examples(Class<?>[] types, int choice, boolean isColor)
            throws ReflectiveOperationException {
        Object[] examples = new Object[types.length];
        for (int i = 0; i < types.length; ++i) {
            examples[i] = example(types[i], choice + i, isColor);
        }
        return examples;
    }

    /** Returns a value of this type. Each `choice` leads to another one, if there are as many. */
    private static Object example(Class<?> type, int choice, boolean isColor) throws ReflectiveOperationException {
        if (type == int.class) {
            return isColor ? 0xFF112233 + choice : INTS[choice % INTS.length];
        } else if (type == long.class) {
            return (long) INTS[choice % INTS.length];
        } else if (type == float.class) {
            return choice < 2 ? 0.25f * (choice + 1) : choice - 1;
        } else if (type == boolean.class) {
            return choice % 2 == 0;
        } else if (type == String.class) {
            return "text " + choice;
        } else if (type == LocalTime.class) {
            return LocalTime.of(choice, 30);
        } else if (type.isArray()) {
            Object array = Array.newInstance(type.getComponentType(), ARRAY_LENGTH);
            for (int i = 0; i < ARRAY_LENGTH; ++i) {
                Array.set(array, i, example(type.getComponentType(), choice + i, isColor));
            }
            return array;
        } else if (type.isInterface()) {
            return Proxy.newProxyInstance(type.getClassLoader(), new Class<?>[] {type}, (self, method, arguments) ->
                    method.getName().equals("equals") ? self == arguments[0] : choice);
        }
        return newObject(type, choice);
    }

    /** Returns an object of this class, or of a subclass. Returns null if there is no constructor. */
    private static Object newObject(Class<?> type, int choice) throws ReflectiveOperationException {
        if (type == ItemTouchExpandCallback.class) {
            return new Rules();
        }
        Constructor<?> constructor = CLASSES.stream()
                .filter(each -> type.isAssignableFrom(each) && !Modifier.isAbstract(each.getModifiers()))
                .flatMap(each -> Stream.of(each.getConstructors()))
                .min(comparing((Constructor<?> each) -> each.getDeclaringClass() != type)
                        .thenComparing(Constructor::getParameterCount)).orElse(null);
        if (constructor == null) {
            return null;
        }
        Object object = constructor.newInstance(
                examples(constructor.getParameterTypes(), choice, /*isColor=*/false));
        List<Field> fields = fieldsOf(type).stream().filter(field -> !Modifier.isFinal(field.getModifiers())).toList();
        for (int i = 0; i < fields.size(); ++i) {
            fields.get(i).set(object, example(fields.get(i).getType(), choice + i, /*isColor=*/false));
        }
        return object;
    }

    private static final class Rules extends ItemTouchExpandCallback {
        Rules() {
            super(/*dragDirections=*/0, /*swipeDirections=*/0);
        }

        @Override
        public boolean onMove(ListComponent list, ComponentOwner dragged, ComponentOwner target) {
            return false;
        }

        @Override
        public void onSwipeDetected(ComponentOwner owner, int direction) {}
    }

    @Test
    public void onlyItsGetterFollowsASetter() throws Exception {
        List<Method> setters = CLASSES.stream().filter(type -> !type.isInterface())
                .flatMap(type -> settersOf(type).stream()).toList();
        List<String> differences = new ArrayList<>();
        EngineLog.setQuiet(true);
        for (Method setter : setters) {
            onUiThread(() -> {  // a task for each, because tasks have a time limit
                String following = findFollowing(setter);
                if (!following.equals(findGetters(setter))) {
                    differences.add(nameOf(setter) + ": " + following + " instead of " + findGetters(setter));
                }
            });
        }
        EngineLog.setQuiet(false);
        assertEquals("", String.join("\n", differences));
        // Without enough setters, the comparison would prove nothing.
        assertTrue("only " + setters.size() + " setters", setters.size() > 300);
    }
}
