package kivo.qor.utils;

/** Marks parts of a program for a tracer. Only a special build of the engine has one; in others this does nothing. */
public final class DFXPerformanceTracker {
    static {
        NativeLibraries.loadOnce();
    }

    private DFXPerformanceTracker() {}

    /** Marks the beginning of a part. */
    public static void begin(String name) {
        nativeDfxBegin(name);
    }

    /** Marks the end of a part. */
    public static void end(String name) {
        nativeDfxEnd(name);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native void nativeDfxBegin(String name);
    static native void nativeDfxEnd(String name);
}
