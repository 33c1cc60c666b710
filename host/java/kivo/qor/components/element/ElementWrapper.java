package kivo.qor.components.element;

/** Stands in front of another element. */
public abstract class ElementWrapper extends Element {
    /** The engine borrows it. */
    private Element mElement;

    ElementWrapper(long handle) {
        super(handle);
    }

    /** Null draws nothing. */
    public void setElement(Element element) {
        nativeSetElement(handle, handleOf(element));
        mElement = element;
    }

    public static native void nativeSetElement(long handle, long element);
}
