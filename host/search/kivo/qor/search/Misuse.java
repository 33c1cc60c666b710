package kivo.qor.search;

import static java.util.Comparator.comparing;
import static java.util.stream.Collectors.toMap;

import java.io.ByteArrayInputStream;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.io.UncheckedIOException;
import java.lang.reflect.Array;
import java.lang.reflect.Constructor;
import java.lang.reflect.Executable;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.lang.reflect.Proxy;
import java.net.URISyntaxException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.time.DateTimeException;
import java.time.LocalDate;
import java.time.LocalTime;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.HashMap;
import java.util.IdentityHashMap;
import java.util.List;
import java.util.Map;
import java.util.Random;
import java.util.StringJoiner;
import java.util.stream.IntStream;
import java.util.stream.Stream;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.StackLayout;
import kivo.qor.utils.NativeObject;

/**
 * Calls public methods of host objects, with all that the compiler lets through. The objects have numbers, and are made
 * when they are first needed. Each depends only on its class and its number, so it is the same after other calls were
 * left out. UI thread only.
 */
final class Misuse {
    /** How many objects of a class there are. Few, so that one is often used at several places. */
    private static final int OBJECTS = 2;
    private static final int FAVOURITES = 6;
    private static final int SHELF_HEIGHT = 800;
    private static final int COMPONENT_HEIGHT = 100;
    /** Packages and classes that are not for components: they start threads, load libraries or take handles. */
    private static final String OTHERS =
            "kivo\\.(eventhandler|qor\\.(desktop|vsync|window)|qor\\.utils\\.(CallbackHelper|NativeLibraries))\\b.*";
    /** Methods that need time or memory for each item before a position, also for those that do not exist. */
    private static final String LONG_CALLS = "LaneInfoHelper.getLane(Group)?Index|Provider.notifyItemRangeInserted";
    private static final List<Class<?>> CLASSES = findClasses();
    private static final Map<Class<?>, List<Method>> METHODS =
            CLASSES.stream().collect(toMap(type -> type, Misuse::findMethods));
    private static final Map<Class<?>, List<Executable>> MAKERS =
            CLASSES.stream().collect(toMap(type -> type, Misuse::findMakers));
    /** The methods that take an object of each class. */
    private static final Map<Class<?>, List<Method>> TAKERS =
            CLASSES.stream().collect(toMap(type -> type, Misuse::findTakers));
    private static final List<Class<?>> USED_CLASSES =
            CLASSES.stream().filter(type -> !METHODS.get(type).isEmpty()).toList();

    private static final int[] INTS = {0, 1, 2, 3, 5, 17, 100, 1000, 10_000, 1 << 16, 1 << 30, Integer.MAX_VALUE, -1,
        -2, -100, Integer.MIN_VALUE, Integer.MIN_VALUE + 1};
    private static final double[] FLOATS = {0, -0.0, 1, 0.5, 2, 10, 360, 1e-30, 1e6, 1e10, Float.MAX_VALUE, -1, -0.5,
        -1e10, -Float.MAX_VALUE, Float.MIN_VALUE, Double.NaN, Double.POSITIVE_INFINITY, Double.NEGATIVE_INFINITY};
    private static final String[] STRINGS = {null, "", "a", "Some words, and more", "two\nlines\n", "%s%n%d", "\0",
        "\uD83D", "\uD83D\uDE00 \u0645\u0631\u062D\u0628\u0627", "12", "-1", "x".repeat(500), "HH:mm", "M0 0L9 9z"};

    /** What a call may throw if it is misused. */
    private static final List<Class<? extends Throwable>> REFUSALS = List.of(DateTimeException.class,
            IllegalArgumentException.class, IllegalStateException.class, IndexOutOfBoundsException.class,
            NullPointerException.class, UnsupportedOperationException.class);

    /** The exceptions that no call should throw. */
    final List<String> faults = new ArrayList<>();

    private final List<String> recipe;
    /** The classes that most calls use, mostly of one package, so that their objects meet. */
    private final List<Class<?>> favourites;
    private final DirectionalLayout shelf = new DirectionalLayout();
    /** The host objects by their names; null for one that could not be made, or is being made. */
    private final Map<String, Object> objects = new HashMap<>();
    private final Map<Object, String> names = new IdentityHashMap<>();
    /** The components that the screen begins with. */
    private final List<Component> shown = new ArrayList<>();
    /** Set while a listener makes a call: the listeners that this calls make none. */
    private boolean listens;

    /**
     * Takes the root of the screen. Its components get numbers too, and new ones are shown below them. `seed` picks the
     * favourites.
     */
    Misuse(StackLayout root, int seed, List<String> recipe) {
        this.recipe = recipe;
        Random random = new Random(seed);
        Class<?> first = any(USED_CLASSES, random);
        List<Class<?>> related = USED_CLASSES.stream().filter(type -> type.getPackage() == first.getPackage()).toList();
        favourites = IntStream.range(0, FAVOURITES)
                .<Class<?>>mapToObj(i -> any(i == 0 ? USED_CLASSES : related, random)).toList();
        addAll(root);
        StackLayout.LayoutConfig place = new StackLayout.LayoutConfig(Component.MATCH_PARENT, SHELF_HEIGHT);
        root.addComponent(shelf, place.margins(0, Stage.HEIGHT - SHELF_HEIGHT, 0, 0));
    }

    private void addAll(Component component) {
        Class<?> type = typeOf(component);
        int number = 0;
        while (objects.containsKey(nameOf(type) + " " + number)) {
            ++number;
        }
        name(component, nameOf(type) + " " + number);
        shown.add(component);
        if (component instanceof ComponentContainer container) {
            IntStream.range(0, container.getComponentCount()).mapToObj(container::getComponentAt)
                    .filter(child -> child != null).forEach(this::addAll);
        }
    }

    /** Returns the host class that the object is of, or that its own class extends. */
    private static Class<?> typeOf(Object object) {
        Class<?> type = object.getClass();
        while (!CLASSES.contains(type)) {
            type = type.getSuperclass();
        }
        return type;
    }

    private void name(Object object, String name) {
        objects.put(name, object);
        names.put(object, name);
    }

    // Classes and methods. ------------------------------------------------------------------------

    private static List<Class<?>> findClasses() {
        try {
            Path folder = Path.of(NativeObject.class.getProtectionDomain().getCodeSource().getLocation().toURI());
            try (Stream<Path> files = Files.walk(folder)) {
                return files.map(file -> folder.relativize(file).toString()).filter(file -> file.endsWith(".class"))
                        .map(file -> file.replace(".class", "").replace('/', '.')).sorted()
                        .filter(name -> !name.matches(OTHERS)).<Class<?>>map(Misuse::load)
                        .filter(type -> Modifier.isPublic(type.getModifiers())).toList();
            }
        } catch (IOException failure) {
            throw new UncheckedIOException(failure);
        } catch (URISyntaxException impossible) {
            throw new AssertionError(impossible);
        }
    }

    private static Class<?> load(String name) {
        try {
            return Class.forName(name);
        } catch (ClassNotFoundException impossible) {
            throw new AssertionError(impossible);
        }
    }

    private static List<Method> findMethods(Class<?> type) {
        return type.isInterface() || type.isRecord() || type.isEnum() ? List.of() : Arrays.stream(type.getMethods())
                .filter(method -> method.getDeclaringClass() != Object.class
                        && method.getDeclaringClass() != NativeObject.class && !method.isBridge()
                        && !nameOf(method).matches(LONG_CALLS))
                .sorted(comparing(Method::toString)).toList();
    }

    /** Returns the constructors of a class, or else the methods that return an object of this class. */
    private static List<Executable> findMakers(Class<?> type) {
        if (type.isInterface()) {
            return List.of();
        }
        List<Executable> makers = Modifier.isAbstract(type.getModifiers())
                ? List.of() : List.of(type.getConstructors());
        return !makers.isEmpty() ? makers : METHODS.values().stream().flatMap(List::stream)
                .filter(method -> method.getReturnType() == type
                        && (method.getDeclaringClass() != type || Modifier.isStatic(method.getModifiers())))
                .distinct().<Executable>map(method -> method).sorted(comparing(Executable::toString)).toList();
    }

    private static List<Method> findTakers(Class<?> type) {
        return METHODS.values().stream().flatMap(List::stream).distinct()
                .filter(method -> Arrays.stream(method.getParameterTypes())
                        .anyMatch(parameter -> parameter != Object.class && parameter.isAssignableFrom(type)))
                .sorted(comparing(Method::toString)).toList();
    }

    // Calls. --------------------------------------------------------------------------------------

    /** Makes any call. `seed` decides which. */
    void call(int seed) {
        Random random = new Random(seed);
        Class<?> type = any(favourites, random);
        switch (random.nextInt(3)) {
            case 0 -> {
                Component component = any(shown, random);
                callAny(METHODS.get(typeOf(component)), component, /*given=*/null, random);
            }
            case 1 -> callAny(METHODS.get(type), anyObject(type, random), /*given=*/null, random);
            default -> {
                List<Method> takers = TAKERS.get(type);
                if (!takers.isEmpty()) {
                    Method taker = any(takers, random);
                    Object receiver = anyObject(taker.getDeclaringClass(), random);
                    callAny(List.of(taker), receiver, /*given=*/anyObject(type, random), random);
                }
            }
        }
    }

    /**
     * Calls one of the methods, with `given` for each parameter that can take it. Does nothing if the method needs an
     * object and `receiver` is null.
     */
    private void callAny(List<Method> methods, Object receiver, Object given, Random random) {
        Method method = any(methods, random);
        if (receiver != null || Modifier.isStatic(method.getModifiers())) {
            Object[] arguments = anyArguments(method, random);
            for (int i = 0; i < arguments.length; ++i) {
                if (method.getParameterTypes()[i].isInstance(given)) {
                    arguments[i] = given;
                }
            }
            recipe.add(describe(method, receiver, arguments));
            run(method, receiver, arguments);
        }
    }

    private static <T> T any(List<T> all, Random random) {
        return all.get(random.nextInt(all.size()));
    }

    private Object[] anyArguments(Executable called, Random random) {
        return Arrays.stream(called.getParameterTypes()).map(type -> any(type, random)).toArray();
    }

    /** Returns the result; null if the call was refused. Adds other exceptions to `faults`. */
    private Object run(Executable called, Object receiver, Object[] arguments) {
        try {
            return called instanceof Constructor<?> constructor
                    ? constructor.newInstance(arguments) : ((Method) called).invoke(receiver, arguments);
        } catch (InvocationTargetException thrown) {
            Throwable cause = thrown.getCause();
            if (REFUSALS.stream().noneMatch(refusal -> refusal.isInstance(cause))) {
                faults.add(nameOf(called) + " throws " + cause);
            }
            return null;
        } catch (ReflectiveOperationException impossible) {
            throw new AssertionError(called.toString(), impossible);
        }
    }

    // Objects. ------------------------------------------------------------------------------------

    /** Returns any object of this host class or a subclass, mostly of a favourite, or null. */
    private Object anyObject(Class<?> type, Random random) {
        List<Class<?>> kinds = CLASSES.stream()
                .filter(kind -> type.isAssignableFrom(kind) && !MAKERS.get(kind).isEmpty()).toList();
        List<Class<?>> preferred = kinds.stream().filter(favourites::contains).toList();
        if (kinds.isEmpty() || random.nextInt(20) == 0) {
            return null;
        }
        return object(any(preferred.isEmpty() || random.nextInt(4) == 0 ? kinds : preferred, random),
                random.nextInt(OBJECTS));
    }

    private Object object(Class<?> type, int number) {
        String name = nameOf(type) + " " + number;
        if (!objects.containsKey(name)) {
            objects.put(name, null);
            Object made = make(type, name, new Random(name.hashCode()));
            if (made != null) {
                name(made, name);
            }
            if (made instanceof Component component && component.getParent() == null) {
                shelf.addComponent(component,
                        new DirectionalLayout.LayoutConfig(Component.MATCH_PARENT, COMPONENT_HEIGHT));
            }
        }
        return objects.get(name);
    }

    private Object make(Class<?> type, String name, Random random) {
        List<Executable> makers = MAKERS.get(type);
        Executable maker = any(makers, random);
        boolean needsObject = maker instanceof Method && !Modifier.isStatic(maker.getModifiers());
        Object receiver = needsObject ? anyObject(maker.getDeclaringClass(), random) : null;
        if (needsObject && receiver == null) {
            return null;
        }
        Object[] arguments = anyArguments(maker, random);
        recipe.add(name + " = " + describe(maker, receiver, arguments));
        return run(maker, receiver, arguments);
    }

    // Arguments. ----------------------------------------------------------------------------------

    /** Returns any value of this type. */
    private Object any(Class<?> type, Random random) {
        if (type == int.class) {
            return random.nextInt(4) == 0 ? random.nextInt() : INTS[random.nextInt(INTS.length)];
        } else if (type == long.class) {
            return random.nextInt(4) == 0 ? random.nextLong() : (long) INTS[random.nextInt(INTS.length)];
        } else if (type == float.class) {
            return (float) FLOATS[random.nextInt(FLOATS.length)];
        } else if (type == double.class) {
            return FLOATS[random.nextInt(FLOATS.length)];
        } else if (type == boolean.class) {
            return random.nextBoolean();
        } else if (type == char.class) {
            return (char) random.nextInt();
        } else if (type == short.class) {
            return (short) random.nextInt();
        } else if (type == byte.class) {
            return (byte) random.nextInt();
        } else if (type == String.class || type == CharSequence.class || type == Object.class) {
            return STRINGS[random.nextInt(STRINGS.length)];
        } else if (type.isArray()) {
            return random.nextInt(10) == 0 ? null : anyArray(type.getComponentType(), random);
        } else if (type.isEnum()) {
            return type.getEnumConstants()[random.nextInt(type.getEnumConstants().length)];
        } else if (type == List.class) {
            return List.of();
        } else if (type == LocalTime.class) {
            return LocalTime.of(random.nextInt(24), random.nextInt(60));
        } else if (type == LocalDate.class) {
            return LocalDate.of(random.nextInt(3000), 1 + random.nextInt(12), 1);
        } else if (type == InputStream.class) {
            return new ByteArrayInputStream(new byte[random.nextInt(100)]);
        } else if (type == OutputStream.class) {
            return new ByteArrayOutputStream();
        } else if (type.isInterface()) {
            return random.nextInt(5) == 0 ? null : listener(type, random.nextInt());
        }
        return anyObject(type, random);
    }

    private Object anyArray(Class<?> type, Random random) {
        Object array = Array.newInstance(type, random.nextInt(10));
        for (int i = 0; i < Array.getLength(array); ++i) {
            Array.set(array, i, any(type, random));
        }
        return array;
    }

    /** Returns a listener that returns anything. Before that, it may call a method of an object that it gets. */
    private Object listener(Class<?> type, int seed) {
        Random random = new Random(seed);
        return Proxy.newProxyInstance(type.getClassLoader(), new Class<?>[] {type}, (self, method, arguments) -> {
            switch (method.getName()) {
                case "equals":
                    return self == arguments[0];
                case "hashCode":
                    return seed;
                case "toString":
                    return "a " + type.getSimpleName();
                default:
                    if (arguments != null && !listens) {
                        listens = true;
                        callGiven(arguments[random.nextInt(arguments.length)], random);
                        listens = false;
                    }
                    return method.getReturnType() == void.class ? null : any(method.getReturnType(), random);
            }
        });
    }

    /** Makes a call for an object that a listener gets, such as the canvas of a draw task. */
    private void callGiven(Object given, Random random) {
        List<Method> methods = given == null ? List.of() : METHODS.getOrDefault(given.getClass(), List.of());
        if (!methods.isEmpty()) {
            names.putIfAbsent(given, "its " + given.getClass().getSimpleName());
            recipe.add("a listener is called");
            callAny(methods, given, /*given=*/null, random);
        }
    }

    // The recipe. ---------------------------------------------------------------------------------

    private String describe(Executable called, Object receiver, Object[] arguments) {
        StringJoiner all = new StringJoiner(", ", "(", ")");
        Arrays.stream(arguments).map(this::describe).forEach(all::add);
        return (receiver == null ? nameOf(called) : describe(receiver) + "." + called.getName()) + all;
    }

    /** Returns a name like "Path.addRect" or "new Path". */
    private static String nameOf(Executable called) {
        String type = nameOf(called.getDeclaringClass());
        return called instanceof Constructor ? "new " + type : type + "." + called.getName();
    }

    private static String nameOf(Class<?> type) {
        return type.getName().replaceFirst(".*\\.", "").replace('$', '.');
    }

    private String describe(Object value) {
        if (value != null && value.getClass().isArray()) {
            StringJoiner all = new StringJoiner(", ", "{", "}");
            IntStream.range(0, Array.getLength(value)).forEach(i -> all.add(describe(Array.get(value, i))));
            return all.toString();
        } else if (value instanceof String text) {
            return '"' + (text.length() > 30 ? text.substring(0, 30) + "..." : text) + '"';
        }
        return names.getOrDefault(value, String.valueOf(value));
    }
}
