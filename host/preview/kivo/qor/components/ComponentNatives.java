package kivo.qor.components;

import kivo.qor.utils.Rect;

/** Calls natives for a component that only has a handle. The engine makes some without a host object. */
public final class ComponentNatives {
    /** The natives use only the handle, so they can be called on any container. */
    private static final ComponentContainer ANY = new ComponentContainer();

    private ComponentNatives() {}

    public static int getWidth(long component) {
        return ANY.nativeGetWidth(component);
    }

    public static int getHeight(long component) {
        return ANY.nativeGetHeight(component);
    }

    public static boolean getVisibleRectOnScreen(long component, Rect out) {
        return ANY.nativeGetVisibleRectOnScreen(component, out, new int[2]);
    }

    /** Returns the handle of the component that has the focus now, or 0. It can be a part without a host object. */
    public static long findFocus(Component root) {
        return root.nativeFindFocus(root.getHandle());
    }

    public static boolean requestFocus(long component) {
        return ANY.nativeRequestFocus(component);
    }
}
