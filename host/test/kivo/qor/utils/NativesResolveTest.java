package kivo.qor.utils;

import static org.junit.Assert.assertEquals;

import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Set;
import java.util.TreeSet;
import java.util.stream.Collectors;
import java.util.stream.Stream;
import kivo.qor.vsync.VsyncSchedulerNativeAdapter;
import kivo.qor.window.wmc.QOREngineAdapter;
import org.junit.Test;

/** Checks the natives of all host classes. */
public class NativesResolveTest {
    /** Looks for the functions of all natives. The virtual machine does that only when a native is first called. */
    @Test
    public void everyDeclaredNativeResolves() throws Exception {
        NativeLibraries.load();
        NativeLibraries.load("qor_desktop");
        Set<String> unresolved = new TreeSet<>();
        for (Class<?> type : hostClasses()) {
            for (Method method : type.getDeclaredMethods()) {
                if (Modifier.isNative(method.getModifiers()) && !resolves(method)) {
                    unresolved.add(symbolOf(method));
                }
            }
        }
        // The engine registers this native itself when it is loaded. If it did not, `tick` would throw.
        assertEquals(Set.of("Java_kivo_qor_vsync_VsyncSchedulerNativeAdapter_nativeOnVsync"), unresolved);
        VsyncSchedulerNativeAdapter.tick(/*token=*/0, /*timestampNs=*/0);
    }

    /** An application has plain methods. A native takes handles, and a wrong one can end the process. */
    @Test
    public void applicationsCannotCallNatives() throws Exception {
        Set<String> callable = new TreeSet<>();
        for (Class<?> type : hostClasses()) {
            for (Method method : type.getDeclaredMethods()) {
                boolean isHidden = (method.getModifiers() & (Modifier.PUBLIC | Modifier.PROTECTED)) == 0;
                if (Modifier.isNative(method.getModifiers()) && !isHidden && type != QOREngineAdapter.class) {
                    callable.add(type.getName() + "." + method.getName());
                }
            }
        }
        assertEquals(Set.of(), callable);
    }

    /** Returns all classes in the folder with the host classes, without initialising them. */
    private static List<Class<?>> hostClasses() throws Exception {
        Path root =
                Path.of(CallbackHelper.class.getProtectionDomain().getCodeSource().getLocation().toURI());
        List<Class<?>> classes = new ArrayList<>();
        try (Stream<Path> files = Files.walk(root)) {
            for (Path file : (Iterable<Path>) files.filter(f -> f.toString().endsWith(".class"))::iterator) {
                String name = root.relativize(file).toString().replace('/', '.');
                name = name.substring(0, name.length() - ".class".length());
                classes.add(Class.forName(
                        name, /*initialize=*/false, NativesResolveTest.class.getClassLoader()));
            }
        }
        return classes;
    }

    /** Returns whether the libraries of the class loader have the function. The virtual machine asks in this way. */
    private static boolean resolves(Method method) throws Exception {
        Method find = ClassLoader.class.getDeclaredMethod("findNative", ClassLoader.class, String.class);
        find.setAccessible(true);
        return (long) find.invoke(null, method.getDeclaringClass().getClassLoader(), symbolOf(method)) != 0;
    }

    /** Returns the name of the native's function. It has the types of the parameters if the native is overloaded. */
    private static String symbolOf(Method method) {
        Class<?> type = method.getDeclaringClass();
        String symbol = "Java_" + mangle(type.getName()) + "_" + mangle(method.getName());
        long overloads =
                Arrays.stream(type.getDeclaredMethods())
                        .filter(m -> Modifier.isNative(m.getModifiers()))
                        .filter(m -> m.getName().equals(method.getName()))
                        .count();
        if (overloads == 1) {
            return symbol;
        }
        return symbol
                + "__"
                + Arrays.stream(method.getParameterTypes())
                        .map(parameter -> mangle(parameter.descriptorString()))
                        .collect(Collectors.joining());
    }

    /** Returns a name as it stands in the name of a native's function. */
    private static String mangle(String name) {
        return name.replace("_", "_1")
                .replace(";", "_2")
                .replace("[", "_3")
                .replace("$", "_00024")
                .replace('.', '_')
                .replace('/', '_');
    }
}
