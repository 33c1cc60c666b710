package kivo.qor.utils;

/** What the engine says about its references. */
public final class MemoryCleanerRegistry {
    private MemoryCleanerRegistry() {}

    /** 0: this build counts none. */
    public static native int nativeGetRefCount();
}
