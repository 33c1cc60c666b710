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

/** Calls every native of a class and of its cleaner with 0 for all handles. */
public final class ZeroHandles {
    /** As good for a point as for a rectangle. */
    private static final class Value {
        final float[] position = {1, 2};
        float left = 0, top = 0, right = 1, bottom = 1;
    }

    private final List<Method> natives = new ArrayList<>();
    private final Map<String, List<String>> logs = new HashMap<>();
    private final Map<String, Object> results = new HashMap<>();

    private Object receiver;

    private ZeroHandles() {}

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

    /** For the natives that are not static. */
    public ZeroHandles on(Object hostObject) {
        receiver = hostObject;
        return this;
    }

    /** For natives with a message of their own. */
    public ZeroHandles expectLog(String message, String... names) {
        Arrays.stream(names).forEach(name -> logs.put(name, List.of(message)));
        return this;
    }

    /** For natives that return something else than 0, false or null. */
    public ZeroHandles expectResult(Object answer, String... names) {
        Arrays.stream(names).forEach(name -> results.put(name, answer));
        return this;
    }

    /** For a native to which 0 is no mistake. */
    public ZeroHandles except(String name) {
        natives.removeIf(method -> method.getName().equals(name));
        return this;
    }

    public void assertTheRestLogs(String message) {
        assertTheRest(List.of(message));
    }

    public void assertTheRestIsSilent() {
        assertTheRest(List.of());
    }

    private void assertTheRest(List<String> messages) {
        for (Method method : natives) {
            String name = method.getName();
            Object result = results.getOrDefault(name, zeroOf(method.getReturnType()));
            assertEquals(name, logs.getOrDefault(name, messages),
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
            return Array.newInstance(type.getComponentType(), 9);
        }
        return type == Object.class ? new Value() : zeroOf(type);
    }

    private static Object zeroOf(Class<?> type) {
        return type == void.class ? null : Array.get(Array.newInstance(type, 1), 0);
    }
}
