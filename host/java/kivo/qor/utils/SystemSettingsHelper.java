package kivo.qor.utils;

/** Settings for the whole program. Use it on the UI thread. */
public final class SystemSettingsHelper {
    private SystemSettingsHelper() {}

    /** Sets whether a component with a listener for gestures, such as a click, uses up its touches. On by default. */
    public static native void nativeBindTouchWithGesture(boolean bound);
    /** {@return whether components with gestures use up their touches} */
    public static native boolean nativeIsTouchBoundWithGesture();
}
