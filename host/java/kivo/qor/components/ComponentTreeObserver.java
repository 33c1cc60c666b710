package kivo.qor.components;

/** Is told of events in the tree of a component, once it is in the component's field mComponentTreeObserver. */
public class ComponentTreeObserver {
    protected void dispatchOnWindowFocusChanged(boolean focused) {}

    protected void dispatchOnWindowAttached() {}

    protected void dispatchOnWindowDetached() {}

    protected void dispatchOnScrollChanged() {}

    /** Either may be null. */
    protected void dispatchOnGlobalFocusChanged(Component before, Component now) {}

    protected void dispatchOnGlobalLayout() {}

    /** Each call lets the component's observer hear every event once more. Always 1. */
    public static native long nativeGetComponentTreeObserverHandle(Component component, long handle);
}
