package kivo.qor.components.element;

import java.util.List;

/** The base of elements that draw another element in their own way. */
public abstract class ElementWrapper extends Element {
    /** The element to draw, kept alive here: the engine holds only its address. */
    private Element element;

    ElementWrapper(long handle) {
        super(handle);
    }

    /** Sets the element to draw. Null draws nothing. */
    public void setElement(Element element) {
        checkPart(element);
        nativeSetElement(handle, handleOf(element));
        keepAlive();
        this.element = element;
    }

    /** {@return what `setElement` sets} */
    public Element getElement() {
        return element;
    }

    @Override
    final List<Element> getParts() {
        return element == null ? List.of() : List.of(element);
    }

    @Override
    Element copyIfStateful() {
        Element elementOfCopy = element == null ? null : element.copyIfStateful();
        if (elementOfCopy == element) {  // it shows no states
            return this;
        }
        ElementWrapper copy = copyWithoutElement();
        copy.setElement(elementOfCopy);
        return copy;
    }

    /** Returns a new wrapper of the same class with the same settings, but without an element. */
    abstract ElementWrapper copyWithoutElement();

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeSetElement(long handle, long element);
}
