package kivo.qor.styles;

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
 * A set of properties that you can apply to many components:
 *
 * <pre>
 * Style title = new Style("title").set("text_size", 60).set("padding", 30);
 * text.applyStyle(title);
 * </pre>
 *
 * <p>`doc/styles.md` lists the names and the type of each. A value of another type is not ignored: it prints an
 * error, and the component gets 0, false, an empty text, white or null. So write `set("alpha", 1.0)` and not
 * `set("alpha", 1)`, which makes a component invisible. Do not use a style on two threads at once.
 */
public final class Style extends NativeObject {
    /** The elements and state colours, by property. Kept alive here: the engine holds only their addresses. */
    private final Map<String, NativeObject> references = new HashMap<>();

    /** Makes an empty style. The name has no effect; null counts as an empty one. */
    public Style(String name) {
        super(nativeGetStyleHandle(name), StyleCleaner::nativeStyleRelease);
    }

    /** Returns the name that the constructor got, or the one that `merge` has made of it. */
    public String getName() {
        return nativeGetStyleName(handle);
    }

    /** Sets a boolean property, in place of any value that it has. Returns this style. */
    public Style set(String name, boolean value) {
        nativeSetBoolProperty(handle, name, value);
        return dropReference(name);
    }

    /**
     * Sets an int property, in place of any value that it has. Returns this style. Lengths are pixels. For a double
     * property, write the number with a point: `1.0`.
     */
    public Style set(String name, int value) {
        nativeSetIntegerProperty(handle, name, value);
        return dropReference(name);
    }

    /** Sets a long property, in place of any value that it has. Returns this style. */
    public Style set(String name, long value) {
        nativeSetLongProperty(handle, name, value);
        return dropReference(name);
    }

    /** Sets a double property, in place of any value that it has. Returns this style. */
    public Style set(String name, double value) {
        nativeSetDoubleProperty(handle, name, value);
        return dropReference(name);
    }

    /**
     * Sets a text property, in place of any value that it has. Null is stored as an empty text. Returns this style.
     */
    public Style set(String name, String value) {
        nativeSetStringProperty(handle, name, value);
        return dropReference(name);
    }

    /** Sets a colour property, in place of any value that it has. Null is not allowed. Returns this style. */
    public Style set(String name, RgbColor value) {
        nativeSetColorProperty(handle, name, value.asRgbaInt());
        return dropReference(name);
    }

    /**
     * Sets a colour for each state of a component. Only a component class of your own can use such a property: it reads
     * it with `get`. Returns this style.
     */
    public Style set(String name, StateColor value) {
        nativeSetStateColorProperty(handle, name, handleOf(value));
        return keepReference(name, value);
    }

    /**
     * Sets an element property, in place of any value that it has. With null, `applyStyle` takes the element away
     * from a component. Returns this style.
     */
    public Style set(String name, Element value) {
        nativeSetElementProperty(handle, name, handleOf(value));
        return keepReference(name, value);
    }

    /** Returns whether this property is set. */
    public boolean has(String name) {
        return nativeHasProperty(handle, name);
    }

    /** Returns the value of this property, or null if it is not set. */
    public Value get(String name) {
        return nativeGetPropertyValue(handle, name);
    }

    // For a component class of your own: call these in `Component.takeStyle`.

    /**
     * Passes an int property to `setter`, and returns whether it is set. If the value has another type, this prints
     * an error and passes 0.
     */
    public boolean takeInt(String name, IntConsumer setter) {
        return take(name, Value.Type.INTEGER, /*otherwise=*/0, setter::accept);
    }

    /** Like `takeInt`, for a double property. */
    public boolean takeDouble(String name, DoubleConsumer setter) {
        return take(name, Value.Type.DOUBLE, /*otherwise=*/0.0, setter::accept);
    }

    /** Like `takeInt`, for a boolean property. Passes false if the value has another type. */
    public boolean takeBoolean(String name, Consumer<Boolean> setter) {
        return take(name, Value.Type.BOOL, /*otherwise=*/false, setter);
    }

    /** Like `takeInt`, for a text property. Passes an empty text if the value has another type. */
    public boolean takeString(String name, Consumer<String> setter) {
        return take(name, Value.Type.STRING, /*otherwise=*/"", setter);
    }

    /** Like `takeInt`, for an element property. Passes null if the value has another type. */
    public boolean takeElement(String name, Consumer<Element> setter) {
        return take(name, Value.Type.ELEMENT, /*otherwise=*/null, setter);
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

    /** Removes this property, and returns whether it was set. */
    public boolean remove(String name) {
        dropReference(name);
        return nativeRemoveProperty(handle, name);
    }

    /**
     * Moves all properties of `other` into this style, and leaves `other` empty. If both have a property, the value
     * of `other` is kept. The name becomes "OTHER.THIS". Null does nothing. Returns this style.
     */
    public Style merge(Style other) {
        if (other != null && other != this) {
            references.keySet().removeIf(other::has);
            references.putAll(other.references);
            other.references.clear();
        }
        nativeStyleMerge(handle, handleOf(other));
        keepAlive(other);
        return this;
    }

    /** Calls `action` with the name and the element of each element property. */
    public void forEachElement(BiConsumer<String, Element> action) {
        references.forEach((name, value) -> {
            if (value instanceof Element element) {
                action.accept(name, element);
            }
        });
    }

    /**
     * Called by `Component.applyStyle`. If another component already uses an element that shows states, this style
     * gets a copy of it for `component`.
     */
    public void copySharedElementsFor(Component component) {
        forEachElement((name, element) -> {
            Element chosen = element.forComponent(component);
            if (chosen != element) {
                references.put(name, chosen);  // adds no key, so `forEachElement` can go on
                nativeSetElementProperty(handle, name, chosen.getHandle());
            }
        });
    }

    private Style keepReference(String name, NativeObject value) {
        references.put(Objects.requireNonNullElse(name, ""), value);
        return this;
    }

    private Style dropReference(String name) {
        references.remove(Objects.requireNonNullElse(name, ""));
        return this;
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetStyleHandle(String name);
    native String nativeGetStyleName(long handle);
    native void nativeSetBoolProperty(long handle, String name, boolean value);
    native void nativeSetIntegerProperty(long handle, String name, int value);
    native void nativeSetLongProperty(long handle, String name, long value);
    native void nativeSetDoubleProperty(long handle, String name, double value);
    native void nativeSetStringProperty(long handle, String name, String value);
    native void nativeSetColorProperty(long handle, String name, int rgba);
    native void nativeSetStateColorProperty(long handle, String name, long stateColor);
    native void nativeSetElementProperty(long handle, String name, long element);
    native boolean nativeHasProperty(long handle, String name);
    native boolean nativeRemoveProperty(long handle, String name);
    native Value nativeGetPropertyValue(long handle, String name);
    native void nativeStyleMerge(long handle, long other);

    static final class StyleCleaner {
        static native void nativeStyleRelease(long handle);
    }
}
