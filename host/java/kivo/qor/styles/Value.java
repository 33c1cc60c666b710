package kivo.qor.styles;

import kivo.qor.colors.RgbColor;
import kivo.qor.colors.StateColor;
import kivo.qor.components.element.Element;

/** What a property of a style holds: a value of one of eight types. The engine makes them. */
public final class Value {
    public enum Type { BOOL, INTEGER, LONG, DOUBLE, STRING, COLOR, STATE_COLOR, ELEMENT }

    private final Type mType;
    private final Object mContent;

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
        mType = type;
        mContent = content;
    }

    public Type getType() {
        return mType;
    }

    /** Numbers and flags are boxed. A state colour or an element may be null. */
    public Object get() {
        return mContent;
    }
}
