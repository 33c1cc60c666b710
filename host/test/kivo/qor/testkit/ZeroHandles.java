package kivo.qor.testkit;

import static org.junit.Assert.assertEquals;

import java.lang.reflect.Array;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.HashMap;
import java.util.List;
import java.util.Map;

/**
 * Calls the natives of a class with 0 for all handles, and checks what each returns and logs. By default a native has
 * to return 0, false or null.
 */
public final class ZeroHandles {
    /** An argument that natives can read as a point or as a rectangle. */
    private static final class Value {
        final float[] position = {1, 2};
        float left = 0, top = 0, right = 1, bottom = 1;
    }

    private final List<Method> natives = new ArrayList<>();
    /** The expected errors of the natives that `expectLog` names. */
    private final Map<String, List<String>> logs = new HashMap<>();
    /** The expected results of the natives that `expectResult` names. */
    private final Map<String, Object> results = new HashMap<>();
    /** The object on which natives that are not static are called. */
    private Object receiver;

    private ZeroHandles() {}

    /** Selects the natives of `type` and of its nested classes that take a handle. */
    public static ZeroHandles of(Class<?> type) {
        ZeroHandles check = new ZeroHandles();
        for (Class<?> member : type.getNestMembers()) {
            for (Method method : member.getDeclaredMethods()) {
                if (Modifier.isNative(method.getModifiers())
                        && List.of(method.getParameterTypes()).contains(long.class)) {
                    check.natives.add(method);
                }
            }
        }
        return check;
    }

    /** Sets the object on which natives that are not static are called. */
    public ZeroHandles on(Object hostObject) {
        receiver = hostObject;
        return this;
    }

    /** Sets the error that these natives log, in place of the one that all others log. */
    public ZeroHandles expectLog(String message, String... names) {
        Arrays.stream(names).forEach(name -> logs.put(name, List.of(message)));
        return this;
    }

    /** Sets what these natives return, in place of 0, false or null. */
    public ZeroHandles expectResult(Object result, String... names) {
        Arrays.stream(names).forEach(name -> results.put(name, result));
        return this;
    }

    /** Leaves out a native, for example because it accepts 0. */
    public ZeroHandles except(String name) {
        natives.removeIf(method -> method.getName().equals(name));
        return this;
    }

    /** Calls all selected natives. Each has to log this error, unless `expectLog` has set another. */
    public void assertAllLog(String message) {
        callAll(List.of(message));
    }

    /** Calls all selected natives. None may log an error, unless `expectLog` has set one. */
    public void assertAllAreSilent() {
        callAll(List.of());
    }

    /** Calls all selected natives. Each has to log `defaultErrors`, unless `expectLog` has set others. */
    private void callAll(List<String> defaultErrors) {
        for (Method method : natives) {
            String name = method.getName();
            Object result = results.getOrDefault(name, zeroOf(method.getReturnType()));
            assertEquals(name, logs.getOrDefault(name, defaultErrors),
                    EngineLog.errorsOf(() -> assertEquals(name, result, call(method))));
        }
    }

    private Object call(Method method) {
        try {
            method.setAccessible(true);
            return method.invoke(receiver,
                    Arrays.stream(method.getParameterTypes()).map(ZeroHandles::argumentOf).toArray());
        } catch (ReflectiveOperationException failure) {
            throw new AssertionError(method.getName(), failure);
        }
    }

    private static Object argumentOf(Class<?> type) {
        if (type.isArray()) {
            int length = 9;  // for the values of a matrix
            return Array.newInstance(type.getComponentType(), length);
        }
        return type == Object.class ? new Value() : zeroOf(type);
    }

    /** Returns 0, false or null. */
    private static Object zeroOf(Class<?> type) {
        return type == void.class ? null : Array.get(Array.newInstance(type, 1), 0);
    }
}
