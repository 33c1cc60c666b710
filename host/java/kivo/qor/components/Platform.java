package kivo.qor.components;

/** What the engine was built for. */
public final class Platform {
    private Platform() {}

    /** 3, the desktop. */
    public static native int nativeGetPlatformType();
}
