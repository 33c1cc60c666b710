package kivo.qor.preview;

import kivo.qor.utils.NativeLibraries;

/** What the scripts change in the engine. */
final class EngineHooks {
    static {
        NativeLibraries.load("qor_preview");
    }

    private EngineHooks() {}

    /** Milliseconds since 1970. */
    static native long getTimeOfDay();

    /** The engine calls the static methods of this class from now on, and not CallbackHelper's. */
    static native void setCallbackHelper(Class<?> helper);
}
