package kivo.qor.utils;

/** Says how many references the engine has. This version does not count them, and returns 0. */
final class MemoryCleanerRegistry {
    private MemoryCleanerRegistry() {}

    // Natives. ------------------------------------------------------------------------------------

    static native int nativeGetRefCount();
}
