package kivo.qor.testkit;

/** Sends events to components without a window. TestEngine loads the library with these natives. */
public final class Events {
    // The kinds of `sample`: a DragInfo, a ScaleInfo, and two types of multimodal events.
    public static final int DRAG_INFO = -1;
    public static final int SCALE_INFO = -2;
    public static final int COMPUTER_VISION = 2;
    public static final int SENSOR = 3;

    private Events() {}

    /**
     * Sends an event to a component and returns the component's result. The kinds of events and their data are in
     * events.cpp. With `onNativeThread`, the component gets the event on a thread that Java does not know.
     */
    public static native int fire(
            long component, String kind, Object hostEvent, boolean onNativeThread);

    /** Returns a host object with sample data: for DRAG_INFO, SCALE_INFO or a type of multimodal event. */
    public static native Object sample(int kind);

    /**
     * Calls a listener as the engine does, and returns its result, or -1 if the engine finds no
     * such listener or method. The listener is an IntSupplier in a field of `host`, which
     * CallbackHelper finds by `handle`. `isStatic` tells whether the field is static. `method` is
     * `getAsInt`, or the name of a method that the listener lacks.
     */
    public static native int callListener(long handle, Object host, String field, boolean isStatic, String method);

    /** Measures, lays out and draws a tree of components. The first call makes `root` the root of a 100 x 100 scene. */
    public static native void traverse(long root);

    /** Sets the font variations of a Text. A host can set them only with a style. */
    public static native void setFontVariations(long text, String variations);

    /** Clicks a ClickRichStyle or UrlRichStyle. Touches a TouchRichStyle, and returns the result of its listener. */
    public static native boolean fireAtStyle(
            long style, long component, Object hostEvent, boolean fromMouse);

    /** Returns how many bytes of the native heap are in use. */
    public static native long bytesInUse();
}
