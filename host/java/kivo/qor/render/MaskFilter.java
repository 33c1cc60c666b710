package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/** Blurs what a paint draws, or changes its edges in another way. Set it with `Paint.setMaskFilter`. */
public final class MaskFilter extends NativeObject {
    /** Blurs the whole shape. */
    public static final int BLUR_ALL = 0;
    /** Adds a blur around the shape. */
    public static final int BLUR_AROUND = 1;
    /** Shows only the blur outside the shape. */
    public static final int BLUR_OUTSIDE = 2;
    /** Shows only the blur inside the shape. */
    public static final int BLUR_INSIDE = 3;

    private MaskFilter(long handle) {
        super(handle, MaskFilterCleaner::nativeMaskFilterRelease);
    }

    /**
     * Creates a blur. `style` is one of the BLUR constants, and `radius` tells how far it reaches, in pixels.
     *
     * <p>When something changes on top of a blur with a radius of more than 90 pixels, that place becomes paler than
     * the blur around it. To prevent this, call `invalidate` on the component with the blur too.
     */
    public static MaskFilter blur(int style, float radius) {
        return new MaskFilter(nativeGetBlurMaskFilterHandle(style, radius));
    }

    /**
     * Lights the shape as if it were raised. `direction` has three values: the x and y of the direction in which the
     * light falls, and the height from which it comes. `ambient` is from 0 to 1, `specular` from 0 to 16, `blurRadius`
     * in pixels.
     */
    public static MaskFilter emboss(float[] direction, float ambient, float specular, float blurRadius) {
        return new MaskFilter(nativeGetEmbossMaskFilterHandle(direction, ambient, specular, blurRadius));
    }

    /** Creates a filter from 256 bytes: the new opacity for each opacity from 0 to 255. */
    public static MaskFilter table(byte[] opacities) {
        return new MaskFilter(nativeGetTableMaskFilterHandle(opacities));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetBlurMaskFilterHandle(int style, float radius);
    static native long nativeGetEmbossMaskFilterHandle(float[] direction, float ambient, float specular,
            float blurRadius);
    static native long nativeGetTableMaskFilterHandle(byte[] table);

    static final class MaskFilterCleaner {
        static native void nativeMaskFilterRelease(long handle);
    }
}
