package kivo.qor.preview;

import kivo.qor.utils.NativeLibraries;

/** Natives with which the scripts read the engine's clock, and replace the class that finds its Java objects. */
final class EngineHooks {
    static {
        NativeLibraries.load("qor_preview");
    }

    private EngineHooks() {}

    /** Returns the engine's time of day, in milliseconds since 1970. */
    static native long getTimeOfDay();

    /** Makes the engine find Java objects with the static methods of `helper`, not with those of CallbackHelper. */
    static native void setCallbackHelper(Class<?> helper);
}
