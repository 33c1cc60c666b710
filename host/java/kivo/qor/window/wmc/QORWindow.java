package kivo.qor.window.wmc;

/** A window's link to the voice and gesture service. The desktop has none, so nothing comes. */
public class QORWindow {
    /** The handle of a new model, for nativeDestroyMultiModel to end. */
    public native long nativeInitMultimodal();
    public native boolean nativeSetWindowtoken(Object token);
    public native void nativeSetMultiModel(long window, long model);
    public native void nativeDestroyMultiModel(long model);
}
