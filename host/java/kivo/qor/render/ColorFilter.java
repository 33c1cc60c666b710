package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/** Changes the colours that a paint draws: blends one colour over them. */
public final class ColorFilter extends NativeObject {
    public ColorFilter(int argb, int blendMode) {
        super(nativeGetBlendModeColorFilterHandle(argb, blendMode), ColorFilterCleaner::nativeColorFilterRelease);
    }

    public static native long nativeGetBlendModeColorFilterHandle(int color, int mode);

    static final class ColorFilterCleaner {
        static native void nativeColorFilterRelease(long handle);
    }
}
