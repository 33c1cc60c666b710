package kivo.qor.components;

/** Calls natives for a component that only has a handle. The engine makes some without a host object. */
public final class ComponentNatives {
    /** The natives use only the handle, so they can be called on any container. */
    private static final ComponentContainer ANY = new ComponentContainer();

    private ComponentNatives() {}

    public static long getParent(long component) {
        return ANY.nativeGetParent(component);
    }

    public static long getComponentAt(long container, int index) {
        return ANY.nativeGetComponentAt(container, index);
    }

    public static int getVisibility(long component) {
        return ANY.nativeGetVisibility(component);
    }

    public static int getWidth(long component) {
        return ANY.nativeGetWidth(component);
    }

    public static int getHeight(long component) {
        return ANY.nativeGetHeight(component);
    }

    public static int[] getLocationOnScreen(long component) {
        int[] location = new int[2];
        ANY.nativeGetLocationOnScreen(component, location);
        return location;
    }

    /** Returns the handle of the component that has the focus now, or 0. It can be a part without a host object. */
    public static long findFocus(Component root) {
        return root.nativeFindFocus(root.getHandle());
    }

    /** Scrolls the content to its start. Does nothing for a component that does not scroll. */
    public static void scrollToStart(Component component) {
        component.nativeScrollTo(component.getHandle(), 0, 0);
    }
}
