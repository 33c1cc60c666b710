package kivo.qor.testkit;

/** An output for a window, and the window's entry points that are no natives of a class. */
public final class TestOutput {
    static {
        System.load(System.getProperty("qor.testkit"));
    }

    private TestOutput() {}

    public static native long pixelFunction();

    /**
     * Waits for the render thread, which has to run. Returns x, y, width and height of the last frame
     * and the pixel at that corner; nothing when none came since the last call.
     */
    public static native int[] takeFrame();

    public static native void setRendering(long window, boolean on);

    public static native void setWindowOffset(long window, int x, int y);

    /** Returns the one that the window keeps. */
    public static native Object saveAbility(long window, Object ability);
}
