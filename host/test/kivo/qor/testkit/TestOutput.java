package kivo.qor.testkit;

/** Receives the frames of a window, and calls functions of the window that no host class declares as natives. */
public final class TestOutput {
    static {
        System.load(System.getProperty("qor.testkit"));
    }

    private TestOutput() {}

    /** Returns the native function that receives frames, for `nativeCreateOutputMultiplatformBuffer`. */
    public static native long pixelFunction();

    /**
     * Waits until the render thread, which a window must have started, has drawn. Returns x, y, width and height of the
     * last frame, and its upper left pixel. Returns an empty array if there has been no frame since the last call.
     */
    public static native int[] takeFrame();

    public static native void setRendering(long window, boolean on);

    public static native void setWindowOffset(long window, int x, int y);

    /**
     * Gives the window an ability, which is an object for the accessibility client. Returns the one that the window
     * keeps: the first.
     */
    public static native Object saveAbility(long window, Object ability);
}
