package kivo.qor.utils;

/** Settings for the whole program. Use it on the UI thread. */
public final class SystemSettingsHelper {
    static {
        NativeLibraries.loadOnce();
    }

    private SystemSettingsHelper() {}

    /**
     * Sets whether a component with a listener for gestures, such as clicks, always consumes its touches. If not, its
     * touch listener decides. On by default.
     */
    public static void setTouchBoundWithGesture(boolean bound) {
        nativeBindTouchWithGesture(bound);
    }

    /** {@return whether a component with a listener for gestures always consumes its touches} */
    public static boolean isTouchBoundWithGesture() {
        return nativeIsTouchBoundWithGesture();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeBindTouchWithGesture(boolean bound);
    static native boolean nativeIsTouchBoundWithGesture();
}
