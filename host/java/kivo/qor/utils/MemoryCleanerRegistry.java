package kivo.qor.utils;

/** Says how many references the engine has. */
public final class MemoryCleanerRegistry {
    private MemoryCleanerRegistry() {}

    /** {@return 0, as this version does not count them} */
    public static native int nativeGetRefCount();
}
