package kivo.qor.components;

/** What the engine was built for. */
public final class Platform {
    private Platform() {}

    /** Returns 3, which stands for the desktop. */
    public static native int nativeGetPlatformType();
}
