package kivo.qor.components.element;

/** Stands in front of another element. */
public abstract class ElementWrapper extends Element {
    /** Kept alive here: the engine holds only its address. */
    private Element mElement;

    ElementWrapper(long handle) {
        super(handle);
    }

    /** Null draws nothing. */
    public void setElement(Element element) {
        nativeSetElement(handle, handleOf(element));
        mElement = element;
    }

    @Override
    Element copyOfStates() {
        Element own = mElement == null ? null : mElement.copyOfStates();
        if (own == mElement) {
            return this;
        }
        ElementWrapper copy = copyOfWrapper();
        copy.setElement(own);
        return copy;
    }

    /** Without the element. */
    abstract ElementWrapper copyOfWrapper();

    public static native void nativeSetElement(long handle, long element);
}
