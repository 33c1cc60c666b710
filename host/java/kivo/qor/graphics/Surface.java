package kivo.qor.graphics;

import kivo.qor.utils.NativeObject;

/** A native surface. The desktop has none: its handle is 0, and all succeeds without an effect. */
public final class Surface extends NativeObject {
    public Surface() {
        super(nativeGetSurfaceHandle(), SurfaceCleaner::nativeRelease);
    }

    public static native long nativeGetSurfaceHandle();
    public static native boolean nativeBindToTextureHolder(long handle, long textureHolder);
    public static native boolean nativeShowRawImage(
            long handle, byte[] pixels, int format, int width, int height);
    public static native boolean nativeMarshalling(long handle, long parcel);
    public static native boolean nativeUnMarshalling(long handle, long parcel);
    public static native void nativeSyncCanvasDrawCalls(long handle);
    public static native void nativeClearRecordOp(long handle);

    static final class SurfaceCleaner {
        static native void nativeRelease(long handle);
    }
}
