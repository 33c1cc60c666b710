package kivo.qor.components;

/** Hears what happens in the tree of the component in whose field mComponentTreeObserver it is. */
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
