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
        checkPart(child);
        mChildren.add(child);
        return kept(nativeAddChild(handleOf(mProps), handleOf(child)));
    }

    /** Shows the element with this index, or none for an index that does not exist. */
    public void selectElement(int index) {
        nativeSelectElement(handle, index);
        keepAlive();
    }

    /** Sets how long a new element takes to fade in, and the old one to fade out, in milliseconds; 0 by default. */
    public void setFadeDuration(int enter, int exit) {
        nativeSetEnterFadeDuration(handle, enter);
        nativeSetExitFadeDuration(handle, exit);
        keepAlive();
    }

    /** {@return how long a new element takes to fade in, in milliseconds} */
    public int getEnterFadeDuration() {
        return kept(nativeGetEnterFadeDuration(handle));
    }

    /** {@return how long the old element takes to fade out, in milliseconds} */
    public int getExitFadeDuration() {
        return kept(nativeGetExitFadeDuration(handle));
    }

    @Override
    final List<Element> getParts() {
        return mChildren;
    }

    /** Adds the children of another container, also the null ones that a StateElement can have. */
    final void addChildrenOf(ElementContainer other) {
        mChildren.addAll(other.mChildren);
        nativeAddChildrenOf(handle, other.handle);
        keepAlive(other);
    }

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

        static native long nativeGetElementPropsHandle(long element, long props, boolean copy);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetElementContainerHandle();
    static native boolean nativeSelectElement(long handle, int index);
    static native int nativeAddChild(long props, long child);
    static native void nativeAddChildrenOf(long handle, long other);
    static native void nativeSetEnterFadeDuration(long handle, int duration);
    static native int nativeGetEnterFadeDuration(long handle);
    static native void nativeSetExitFadeDuration(long handle, int duration);
    static native int nativeGetExitFadeDuration(long handle);
    static native void nativeSkipAnimation(long handle);
}
