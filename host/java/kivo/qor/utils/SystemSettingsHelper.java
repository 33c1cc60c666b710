package kivo.qor.utils;

/** Switches for the whole process. For the UI thread. */
public final class SystemSettingsHelper {
    private SystemSettingsHelper() {}

    /** On at first: a component that has gestures consumes its touches. */
    public static native void nativeBindTouchWithGesture(boolean bound);
    public static native boolean nativeIsTouchBoundWithGesture();
}
