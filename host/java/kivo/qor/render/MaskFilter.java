package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/** Changes the coverage of what a paint draws before it is coloured. */
public final class MaskFilter extends NativeObject {
    // What a blur leaves.
    public static final int BLUR_ALL = 0;
    public static final int BLUR_OUTSIDE = 2;
    public static final int BLUR_INSIDE = 3;

    /** Takes over a native mask filter. */
    public MaskFilter(long handle) {
        super(handle, MaskFilterCleaner::nativeMaskFilterRelease);
    }

    public static MaskFilter blur(int style, float radius) {
        return new MaskFilter(nativeGetBlurMaskFilterHandle(style, radius));
    }

    /** Styles: 0 blurs all, 1 keeps the shape whole, 2 blurs only outside it, 3 only inside. */
    public static native long nativeGetBlurMaskFilterHandle(int style, float radius);
    /**
     * Lights the shape as if it were raised. `direction` has three values: where the light falls to
     * in x and y, and how high it stands. `ambient` runs from 0 to 1, `specular` from 0 to 16.
     */
    public static native long nativeGetEmbossMaskFilterHandle(
            float[] direction, float ambient, float specular, float blurRadius);
    /** The table has a new coverage for each of the 256. */
    public static native long nativeGetTableMaskFilterHandle(byte[] table);

    static final class MaskFilterCleaner {
        static native void nativeMaskFilterRelease(long handle);
    }
}
