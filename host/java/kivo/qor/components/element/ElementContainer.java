package kivo.qor.components.element;

import java.util.ArrayList;
import java.util.List;

/** Shows one of its children, and fades from one to the next. */
public class ElementContainer extends Element {
    /** Kept alive here: the engine holds only their addresses. */
    final List<Element> mChildren = new ArrayList<>();

    public ElementContainer() {
        this(nativeGetElementContainerHandle());
        mProps = new ElementContainerSharedProps(this, null);
    }

    ElementContainer(long handle) {
        super(handle);
    }

    /** Returns the index of the child, or -1. */
    public int addChild(Element child) {
        mChildren.add(child);
        return nativeAddChild(handleOf(mProps), handleOf(child));
    }

    /** Adds the children of another container, with its empty places. */
    final void addChildrenOf(ElementContainer other) {
        mChildren.addAll(other.mChildren);
        nativeAddChildrenOf(handle, other.handle);
    }

    public static native long nativeGetElementContainerHandle();
    public static native boolean nativeSelectElement(long handle, int index);
    /** Returns the index of the child, or -1. */
    public static native int nativeAddChild(long props, long child);
    private static native void nativeAddChildrenOf(long handle, long other);
    /** Milliseconds; 0 switches at once. */
    public static native void nativeSetEnterFadeDuration(long handle, int duration);
    /** {@return what {@link #nativeSetEnterFadeDuration} sets} */
    public static native int nativeGetEnterFadeDuration(long handle);
    public static native void nativeSetExitFadeDuration(long handle, int duration);
    /** {@return what {@link #nativeSetExitFadeDuration} sets} */
    public static native int nativeGetExitFadeDuration(long handle);
    public static native void nativeSkipAnimation(long handle);

    public static class ElementContainerSharedProps extends SharedProps {
        /** With the settings of `source`, which may be null, and without children. */
        public ElementContainerSharedProps(
                ElementContainer element, ElementContainerSharedProps source) {
            this(nativeGetElementPropsHandle(element.handle, handleOf(source), true), element);
        }

        ElementContainerSharedProps(long handle, ElementContainer element) {
            super(handle);
            element.mProps = this;
            element.mChildren.clear();
        }

        public static native long nativeGetElementPropsHandle(
                long element, long props, boolean copy);
    }
}
