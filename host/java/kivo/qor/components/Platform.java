package kivo.qor.components;

/** What the engine was built for. */
final class Platform {
    private Platform() {}

    // Natives. ------------------------------------------------------------------------------------

    static native int nativeGetPlatformType();
}
