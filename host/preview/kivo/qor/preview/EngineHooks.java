package kivo.qor.preview;

import kivo.qor.utils.NativeLibraries;

/** Natives with which the scripts read the engine's clock and replace its CallbackHelper. */
final class EngineHooks {
    static {
        NativeLibraries.load("qor_preview");
    }

    private EngineHooks() {}

    /** Returns the engine's time of day, in milliseconds since 1970. */
    static native long getTimeOfDay();

    /** Makes the engine call the static methods of this class instead of those of CallbackHelper. */
    static native void setCallbackHelper(Class<?> helper);
}
