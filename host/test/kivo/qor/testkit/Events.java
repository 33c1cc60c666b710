package kivo.qor.testkit;

/** Makes the engine tell components of things, without a window. TestEngine loads it. */
public final class Events {
    public static final int DRAG_INFO = -1;
    public static final int SCALE_INFO = -2;

    private Events() {}

    /** The kinds, and what their events hold, are in events.cpp. Returns as the component does. */
    public static native int fire(
            long component, String kind, Object hostEvent, boolean onStrangeThread);

    /** The host object for one of the two above, or for a kind of multimodal event. */
    public static native Object sample(int kind);

    /** Installs a method of the IntSupplier in that field as a listener, and calls it. */
    public static native int ask(long key, Object host, String field, boolean isStatic, String method);

    /** Measures, lays out and draws a tree, which is the root of a scene of 100 x 100 from then on. */
    public static native void traverse(long root);

    /** As a style does: the host has no native for it. */
    public static native void setFontVariations(long text, String variations);

    /** Clicks a link style, or touches a touch style and returns as it does. */
    public static native boolean fireAtStyle(
            long style, long component, Object hostEvent, boolean fromMouse);

    /** How much of the process's native heap is in use. */
    public static native long bytesInUse();
}
