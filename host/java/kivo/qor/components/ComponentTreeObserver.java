package kivo.qor.components;

/**
 * A listener for events in the tree of a component. Override the methods that you need, and pass the object to
 * {@link Component#setComponentTreeObserver}.
 */
public class ComponentTreeObserver {
    /** Called when the window has got or lost the focus. */
    protected void dispatchOnWindowFocusChanged(boolean focused) {}

    /** Called when the component has come into a window. */
    protected void dispatchOnWindowAttached() {}

    /** Called when the component has left its window. */
    protected void dispatchOnWindowDetached() {}

    /** Called when the component has scrolled. */
    protected void dispatchOnScrollChanged() {}

    /**
     * Called when this component gets the focus, and when it loses the focus and no other component
     * gets it. `now` is this component, also in the second case. `before` may be null.
     */
    protected void dispatchOnGlobalFocusChanged(Component before, Component now) {}

    /** Called after a layout of the window, if this component is its root. */
    protected void dispatchOnGlobalLayout() {}

    // Natives. ------------------------------------------------------------------------------------

    /**
     * Despite its name, subscribes the component's observer, and always returns 1. `handle` is that
     * of the component. After two calls, each event is reported twice.
     */
    static native long nativeGetComponentTreeObserverHandle(Component component, long handle);
}
