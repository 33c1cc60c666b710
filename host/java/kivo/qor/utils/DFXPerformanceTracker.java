package kivo.qor.utils;

/** Marks what is to be measured, for a tracer. This build has none. */
public final class DFXPerformanceTracker {
    private DFXPerformanceTracker() {}

    public static native void nativeDfxBegin(String name);
    public static native void nativeDfxEnd(String name);
}
