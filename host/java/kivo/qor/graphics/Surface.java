package kivo.qor.graphics;

import kivo.qor.utils.NativeObject;

/** A native surface of the device. On the desktop there is none: the handle is 0. */
public final class Surface extends NativeObject {
    /** Creates a surface. */
    public Surface() {
        super(nativeGetSurfaceHandle(), SurfaceCleaner::nativeRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetSurfaceHandle();
    // The next ones do nothing on the desktop.
    static native boolean nativeBindToTextureHolder(long handle, long textureHolder);
    static native boolean nativeShowRawImage(long handle, byte[] pixels, int format, int width, int height);
    static native boolean nativeMarshalling(long handle, long parcel);
    static native boolean nativeUnMarshalling(long handle, long parcel);
    static native void nativeSyncCanvasDrawCalls(long handle);
    static native void nativeClearRecordOp(long handle);

    static final class SurfaceCleaner {
        static native void nativeRelease(long handle);
    }
}
