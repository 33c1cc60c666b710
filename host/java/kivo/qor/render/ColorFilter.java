package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/** Changes the colours of a paint: blends one colour over everything it draws. See {@link Paint#setColorFilter}. */
public final class ColorFilter extends NativeObject {
    /** Creates a filter with this colour and a blend mode of {@link Paint}. */
    public ColorFilter(int argb, int blendMode) {
        super(nativeGetBlendModeColorFilterHandle(argb, blendMode), ColorFilterCleaner::nativeColorFilterRelease);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetBlendModeColorFilterHandle(int color, int mode);

    static final class ColorFilterCleaner {
        static native void nativeColorFilterRelease(long handle);
    }
}
