package kivo.qor.window.wmc;

/** Connects a window to a service for voice and gestures. The desktop has none, so no such events arrive. */
public class QORWindow {
    /** Makes a connection and returns its native handle. Release it with `nativeDestroyMultiModel`. */
    native long nativeInitMultimodal();
    /** Does nothing on the desktop, and returns true. */
    native boolean nativeSetWindowtoken(Object token);
    /** Does nothing on the desktop. */
    native void nativeSetMultiModel(long window, long model);
    /** Releases a connection. */
    native void nativeDestroyMultiModel(long model);
}
