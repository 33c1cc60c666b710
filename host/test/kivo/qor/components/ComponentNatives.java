package kivo.qor.components;

/** Calls natives for a component that only has a handle. For tests in other packages. */
public final class ComponentNatives {
    /** The natives use only the handle, so they can be called on any container. */
    private static final ComponentContainer ANY = new ComponentContainer();

    private ComponentNatives() {}

    public static long create() {
        return Component.nativeGetComponentHandle();
    }

    public static int getId(long component) {
        return ANY.nativeGetId(component);
    }

    public static void applyStyle(long component, long style) {
        ANY.nativeApplyStyle(component, style);
    }

    public static void estimateSize(Component component, int widthSpec, int heightSpec) {
        component.nativeEstimateSize(component.getHandle(), widthSpec, heightSpec);
    }

    public static void arrange(long component, int x, int y, int width, int height) {
        ANY.nativeArrange(component, x, y, width, height);
    }

    public static void draw(long component, long canvas) {
        ANY.nativeDraw(component, canvas);
    }

    public static long getComponentAt(long container, int index) {
        return ANY.nativeGetComponentAt(container, index);
    }
}
