package kivo.qor.components.element;

import java.util.ArrayList;
import java.util.List;

/** Shows one of several elements, and can fade from one to the next. */
public class ElementContainer extends Element {
    /** The children, kept alive here: the engine holds only their addresses. */
    final List<Element> mChildren = new ArrayList<>();

    /** Creates a container without elements. */
    public ElementContainer() {
        this(nativeGetElementContainerHandle());
        new ElementContainerSharedProps(this, /*source=*/null);  // sets mProps
    }

    ElementContainer(long handle) {
        super(handle);
    }

    /** Adds an element. Returns its index, or -1 for null. Nothing is shown until `selectElement` is called. */
    public int addChild(Element child) {
        mChildren.add(child);
        return nativeAddChild(handleOf(mProps), handleOf(child));
    }

    /** Shows the element with this index, or none for an index that does not exist. */
    public void selectElement(int index) {
        nativeSelectElement(handle, index);
    }

    /** Sets how long a new element takes to fade in, and the old one to fade out, in milliseconds; 0 by default. */
    public void setFadeDuration(int enter, int exit) {
        nativeSetEnterFadeDuration(handle, enter);
        nativeSetExitFadeDuration(handle, exit);
    }

    /** Adds the children of another container, also the null ones that a StateElement can have. */
    final void addChildrenOf(ElementContainer other) {
        mChildren.addAll(other.mChildren);
        nativeAddChildrenOf(handle, other.handle);
    }

    /** Creates the native container. */
    public static native long nativeGetElementContainerHandle();
    /** Implements {@link #selectElement}. Returns whether that is a change. */
    public static native boolean nativeSelectElement(long handle, int index);
    /** Implements {@link #addChild}. `props` is the handle of the container's properties. */
    public static native int nativeAddChild(long props, long child);
    private static native void nativeAddChildrenOf(long handle, long other);
    /** Sets how long a new element takes to fade in, in milliseconds; 0 by default. */
    public static native void nativeSetEnterFadeDuration(long handle, int duration);
    /** {@return what {@link #nativeSetEnterFadeDuration} sets} */
    public static native int nativeGetEnterFadeDuration(long handle);
    /** Sets how long the old element takes to fade out, in milliseconds; 0 by default. */
    public static native void nativeSetExitFadeDuration(long handle, int duration);
    /** {@return what {@link #nativeSetExitFadeDuration} sets} */
    public static native int nativeGetExitFadeDuration(long handle);
    /** Ends the fade at once, and sets both durations to 0, so that nothing fades any more. */
    public static native void nativeSkipAnimation(long handle);

    /** The properties of an ElementContainer, with its elements. */
    public static class ElementContainerSharedProps extends SharedProps {
        /**
         * Gives the container new properties, with the settings of `source` but without its
         * elements. If `source` is null, they have the defaults.
         */
        public ElementContainerSharedProps(
                ElementContainer element, ElementContainerSharedProps source) {
            this(nativeGetElementPropsHandle(
                    element.handle, handleOf(source), /*copy=*/true), element);
        }

        ElementContainerSharedProps(long handle, ElementContainer element) {
            super(handle);
            element.mProps = this;
            element.mChildren.clear();  // the new properties have none
        }

        /**
         * Gives the container a copy of the properties `props`, without their elements. If `props`
         * is 0, the container gets default properties. Returns the handle of the new properties.
         * `copy` has no effect.
         */
        public static native long nativeGetElementPropsHandle(
                long element, long props, boolean copy);
    }
}
