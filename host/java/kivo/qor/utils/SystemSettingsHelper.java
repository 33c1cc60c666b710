package kivo.qor.utils;

/** Settings for the whole program. Use it on the UI thread. */
public final class SystemSettingsHelper {
    private SystemSettingsHelper() {}

    /**
     * Sets whether a component with a listener for gestures, such as clicks, always consumes its touches. If not, its
     * touch listener decides. On by default.
     */
    public static native void nativeBindTouchWithGesture(boolean bound);
    /** {@return whether a component with a listener for gestures always consumes its touches} */
    public static native boolean nativeIsTouchBoundWithGesture();
}
