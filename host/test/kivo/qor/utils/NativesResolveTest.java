package kivo.qor.utils;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.io.IOException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.HashSet;
import java.util.List;
import java.util.Set;
import java.util.TreeSet;
import java.util.stream.Collectors;
import java.util.stream.Stream;
import org.junit.Test;

/** The virtual machine looks for a native when it is first called: this looks for all of them. */
public class NativesResolveTest {
    /** Bound by the engine itself when it is loaded. */
    private static final Set<String> REGISTERED =
            Set.of("Java_kivo_qor_vsync_VsyncSchedulerNativeAdapter_nativeOnVsync");

    @Test
    public void everyDeclaredNativeIsExported() throws Exception {
        Set<String> missing = new TreeSet<>();
        int declared = 0;
        for (Class<?> type : hostClasses()) {
            for (Method method : type.getDeclaredMethods()) {
                if (Modifier.isNative(method.getModifiers())) {
                    missing.add(symbolOf(method));
                    ++declared;
                }
            }
        }
        assertTrue(declared > 0);
        missing.removeAll(REGISTERED);
        missing.removeAll(exportedSymbols());
        assertEquals(Set.of(), missing);
    }

    private static List<Class<?>> hostClasses() throws Exception {
        Path root =
                Path.of(CallbackHelper.class.getProtectionDomain().getCodeSource().getLocation().toURI());
        List<Class<?>> classes = new ArrayList<>();
        try (Stream<Path> files = Files.walk(root)) {
            for (Path file : (Iterable<Path>) files.filter(f -> f.toString().endsWith(".class"))::iterator) {
                String name = root.relativize(file).toString().replace('/', '.');
                name = name.substring(0, name.length() - ".class".length());
                classes.add(Class.forName(name, false, NativesResolveTest.class.getClassLoader()));
            }
        }
        return classes;
    }

    private static Set<String> exportedSymbols() throws IOException {
        List<String> command = new ArrayList<>(List.of("nm", "-D", "--defined-only", "-j"));
        try (Stream<Path> files = Files.list(Path.of(System.getProperty("qor.libraries")))) {
            files.map(Path::toString).filter(f -> f.endsWith(".so")).forEach(command::add);
        }
        Process nm = new ProcessBuilder(command).redirectError(ProcessBuilder.Redirect.INHERIT).start();
        return new HashSet<>(nm.inputReader().lines().collect(Collectors.toSet()));
    }

    private static String symbolOf(Method method) {
        Class<?> type = method.getDeclaringClass();
        String symbol = "Java_" + mangle(type.getName()) + "_" + mangle(method.getName());
        long namesakes =
                Arrays.stream(type.getDeclaredMethods())
                        .filter(m -> Modifier.isNative(m.getModifiers()))
                        .filter(m -> m.getName().equals(method.getName()))
                        .count();
        if (namesakes == 1) {
            return symbol;
        }
        return symbol
                + "__"
                + Arrays.stream(method.getParameterTypes())
                        .map(parameter -> mangle(parameter.descriptorString()))
                        .collect(Collectors.joining());
    }

    private static String mangle(String name) {
        return name.replace("_", "_1")
                .replace(";", "_2")
                .replace("[", "_3")
                .replace("$", "_00024")
                .replace('.', '_')
                .replace('/', '_');
    }
}
