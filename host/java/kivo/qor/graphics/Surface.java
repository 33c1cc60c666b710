package kivo.qor.graphics;

import kivo.qor.utils.NativeObject;

/**
 * A native surface of the device. On the desktop there is none: the handle is 0, and the methods do
 * nothing.
 */
public final class Surface extends NativeObject {
    /** Creates a surface. */
    public Surface() {
        super(nativeGetSurfaceHandle(), SurfaceCleaner::nativeRelease);
    }

    /** {@return 0, as there is no native surface on the desktop} */
    public static native long nativeGetSurfaceHandle();
    /** Does nothing on the desktop, and returns true. */
    public static native boolean nativeBindToTextureHolder(long handle, long textureHolder);
    /** Does nothing on the desktop, and returns true. */
    public static native boolean nativeShowRawImage(
            long handle, byte[] pixels, int format, int width, int height);
    /** Does nothing on the desktop, and returns true. */
    public static native boolean nativeMarshalling(long handle, long parcel);
    /** Does nothing on the desktop, and returns true. */
    public static native boolean nativeUnMarshalling(long handle, long parcel);
    /** Does nothing on the desktop. */
    public static native void nativeSyncCanvasDrawCalls(long handle);
    /** Does nothing on the desktop. */
    public static native void nativeClearRecordOp(long handle);

    static final class SurfaceCleaner {
        static native void nativeRelease(long handle);
    }
}
