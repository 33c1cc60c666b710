package kivo.qor.styles;

import kivo.qor.colors.RgbColor;
import kivo.qor.colors.StateColor;
import kivo.qor.components.element.Element;

/** The value of a property of a {@link Style}, as `Style.get` returns it. */
public final class Value {
    /** The types that a value can have. */
    public enum Type {
        /** A Boolean. */
        BOOL,
        /** An Integer. */
        INTEGER,
        /** A Long. */
        LONG,
        /** A Double. */
        DOUBLE,
        /** A String. */
        STRING,
        /** An {@link RgbColor}. */
        COLOR,
        /** A {@link StateColor}. */
        STATE_COLOR,
        /** An {@link Element}. */
        ELEMENT
    }

    private final Type type;
    private final Object content;

    // The engine calls these constructors.

    Value(boolean value) {
        this(Type.BOOL, value);
    }

    Value(int value) {
        this(Type.INTEGER, value);
    }

    Value(long value) {
        this(Type.LONG, value);
    }

    Value(double value) {
        this(Type.DOUBLE, value);
    }

    Value(String value) {
        this(Type.STRING, value);
    }

    Value(RgbColor value) {
        this(Type.COLOR, value);
    }

    Value(StateColor value) {
        this(Type.STATE_COLOR, value);
    }

    Value(Element value) {
        this(Type.ELEMENT, value);
    }

    private Value(Type type, Object content) {
        this.type = type;
        this.content = content;
    }

    /** {@return the type of the value} */
    public Type getType() {
        return type;
    }

    /** Returns the value as an object of the class that its type names. A state colour or an element may be null. */
    public Object get() {
        return content;
    }
}
