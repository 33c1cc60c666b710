package kivo.qor.styles;

import java.lang.ref.Reference;
import java.util.HashMap;
import java.util.Map;
import java.util.Objects;
import java.util.function.BiConsumer;
import java.util.function.Consumer;
import java.util.function.DoubleConsumer;
import java.util.function.IntConsumer;
import kivo.qor.colors.RgbColor;
import kivo.qor.colors.StateColor;
import kivo.qor.components.Component;
import kivo.qor.components.element.Element;
import kivo.qor.utils.NativeObject;

/**
 * A named set of properties, for `Component.applyStyle`. `doc/styles.md` lists them for each class of
 * component, which reads each property as one type: an int is neither a long nor a double. A null
 * string is the empty one, as name and as value. For one thread at a time. Handle 0 changes nothing,
 * and returns false or null.
 */
public final class Style extends NativeObject {
    /** The elements and state colours, by property. Kept alive here: the engine holds only their addresses. */
    private final Map<String, NativeObject> mReferences = new HashMap<>();

    public Style(String name) {
        super(nativeGetStyleHandle(name), StyleCleaner::nativeStyleRelease);
    }

    public String getName() {
        return nativeGetStyleName(handle);
    }

    // Each replaces what the property held, of whatever type, and returns this style.

    public Style set(String name, boolean value) {
        nativeSetBoolProperty(handle, name, value);
        return dropReference(name);
    }

    public Style set(String name, int value) {
        nativeSetIntegerProperty(handle, name, value);
        return dropReference(name);
    }

    public Style set(String name, long value) {
        nativeSetLongProperty(handle, name, value);
        return dropReference(name);
    }

    public Style set(String name, double value) {
        nativeSetDoubleProperty(handle, name, value);
        return dropReference(name);
    }

    public Style set(String name, String value) {
        nativeSetStringProperty(handle, name, value);
        return dropReference(name);
    }

    public Style set(String name, RgbColor value) {
        nativeSetColorProperty(handle, name, value.asRgbaInt());
        return dropReference(name);
    }

    public Style set(String name, StateColor value) {
        nativeSetStateColorProperty(handle, name, handleOf(value));
        return keepReference(name, value);
    }

    /** Null takes the element away from a component. */
    public Style set(String name, Element value) {
        nativeSetElementProperty(handle, name, handleOf(value));
        return keepReference(name, value);
    }

    public boolean has(String name) {
        return nativeHasProperty(handle, name);
    }

    /** Null when there is no such property. */
    public Value get(String name) {
        return nativeGetPropertyValue(handle, name);
    }

    // For the properties that a component sets itself. Each gives the setter what the property
    // holds, and returns whether there is one. In place of a value of another type it logs that and
    // gives 0, false, the empty string or null, as the engine does.

    public boolean takeInt(String name, IntConsumer setter) {
        return take(name, Value.Type.INTEGER, 0, setter::accept);
    }

    public boolean takeDouble(String name, DoubleConsumer setter) {
        return take(name, Value.Type.DOUBLE, 0.0, setter::accept);
    }

    public boolean takeBoolean(String name, Consumer<Boolean> setter) {
        return take(name, Value.Type.BOOL, false, setter);
    }

    public boolean takeString(String name, Consumer<String> setter) {
        return take(name, Value.Type.STRING, "", setter);
    }

    public boolean takeElement(String name, Consumer<Element> setter) {
        return take(name, Value.Type.ELEMENT, null, setter);
    }

    @SuppressWarnings("unchecked")
    private <T> boolean take(String name, Value.Type type, T otherwise, Consumer<T> setter) {
        Value value = get(name);
        if (value == null) {
            return false;
        }
        if (value.getType() != type) {
            System.getLogger("QOR").log(System.Logger.Level.ERROR, name + " is not " + type);
        }
        setter.accept(value.getType() == type ? (T) value.get() : otherwise);
        return true;
    }

    /** Whether there was one. */
    public boolean remove(String name) {
        dropReference(name);
        return nativeRemoveProperty(handle, name);
    }

    /**
     * Moves all properties of `other` into this style; on a clash, the value of `other` wins. `other` is empty
     * afterwards. This style is then called "OTHER.THIS". Null changes nothing. Returns this style.
     */
    public Style merge(Style other) {
        if (other != null && other != this) {
            mReferences.keySet().removeIf(other::has);
            mReferences.putAll(other.mReferences);
            other.mReferences.clear();
        }
        nativeStyleMerge(handle, handleOf(other));
        Reference.reachabilityFence(other);
        return this;
    }

    /** Visits the elements with their properties' names. Keep them alive after applying the style. */
    public void forEachElement(BiConsumer<String, Element> action) {
        mReferences.forEach((name, value) -> {
            if (value instanceof Element element) {
                action.accept(name, element);
            }
        });
    }

    /** Replaces each element that shows states by a copy for this component, which is about to take them. */
    public void giveTo(Component component) {
        forEachElement((name, element) -> {
            Element own = element.forComponent(component);
            if (own != element) {
                mReferences.put(name, own);
                nativeSetElementProperty(handle, name, own.getHandle());
            }
        });
    }

    private Style keepReference(String name, NativeObject value) {
        mReferences.put(Objects.requireNonNullElse(name, ""), value);
        return this;
    }

    private Style dropReference(String name) {
        mReferences.remove(Objects.requireNonNullElse(name, ""));
        return this;
    }

    public static native long nativeGetStyleHandle(String name);
    public native String nativeGetStyleName(long handle);
    public native void nativeSetBoolProperty(long handle, String name, boolean value);
    public native void nativeSetIntegerProperty(long handle, String name, int value);
    public native void nativeSetLongProperty(long handle, String name, long value);
    public native void nativeSetDoubleProperty(long handle, String name, double value);
    public native void nativeSetStringProperty(long handle, String name, String value);
    /** Red in the highest byte, alpha in the lowest: unlike the colours of a component. */
    public native void nativeSetColorProperty(long handle, String name, int rgba);
    // Keep the object alive. 0 is stored too, as null.
    public native void nativeSetStateColorProperty(long handle, String name, long stateColor);
    public native void nativeSetElementProperty(long handle, String name, long element);
    public native boolean nativeHasProperty(long handle, String name);
    public native boolean nativeRemoveProperty(long handle, String name);
    public native Value nativeGetPropertyValue(long handle, String name);
    public native void nativeStyleMerge(long handle, long other);

    static final class StyleCleaner {
        static native void nativeStyleRelease(long handle);
    }
}
