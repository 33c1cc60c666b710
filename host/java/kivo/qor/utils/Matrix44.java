package kivo.qor.utils;

/** A 4 x 4 transform. */
public final class Matrix44 extends NativeObject {
    /** The identity. */
    public Matrix44() {
        super(nativeGetMatrix44Handle(), Matrix44Cleaner::nativeMatrix44Release);
    }

    public static native long nativeGetMatrix44Handle();
    public static native long nativeGetMatrix44HandleWithSrcMatrix(long src);
    public static native long nativeGetMatrix44HandleWithTwoMatrix(long a, long b);

    /** {@return what {@link #nativeSetIdentity} sets} */
    public static native boolean nativeIsIdentity(long handle);
    /** {@return what {@link #nativeSetTranslate} sets} */
    public static native boolean nativeIsTranslate(long handle);
    public static native boolean nativeIsScaleTranslate(long handle);
    /** {@return what {@link #nativeSetScale} sets} */
    public static native boolean nativeIsScale(long handle);
    public static native boolean nativeHasPerspective(long handle);

    /** {@return what {@link #nativeSet} sets} */
    public static native float nativeGet(long handle, int row, int col);
    /** {@return what {@link #nativeSetFloat} sets} */
    public static native float nativeGetFloat(long handle, int row, int col);
    /** {@return what {@link #nativeSetDouble} sets} */
    public static native double nativeGetDouble(long handle, int row, int col);
    public static native void nativeSet(long handle, int row, int col, float value);
    public static native void nativeSetFloat(long handle, int row, int col, float value);
    public static native void nativeSetDouble(long handle, int row, int col, double value);

    public static native void nativeSetIdentity(long handle);
    public static native void nativeReset(long handle);
    public static native void nativeSetTranslate(long handle, float dx, float dy, float dz);
    public static native void nativePreTranslate(long handle, float dx, float dy, float dz);
    public static native void nativePostTranslate(long handle, float dx, float dy, float dz);
    public static native void nativeSetScale(long handle, float sx, float sy, float sz);
    public static native void nativePreScale(long handle, float sx, float sy, float sz);
    public static native void nativePostScale(long handle, float sx, float sy, float sz);
    public static native void nativeSetScaleWithScale(long handle, float scale);
    public static native void nativePreScaleWithScale(long handle, float scale);
    public static native void nativePostScaleWithScale(long handle, float scale);
    public static native void nativeSetRotateDegreesAbout(
            long handle, float x, float y, float z, float degrees);
    public static native void nativeSetRotateAbout(
            long handle, float x, float y, float z, float radians);
    /** The axis is of length 1. */
    public static native void nativeSetRotateAboutUnit(
            long handle, float x, float y, float z, float radians);
    public static native void nativeSetConcat(long handle, long a, long b);
    public static native void nativePreConcat(long handle, long other);
    public static native void nativePostConcat(long handle, long other);
    public static native boolean nativeInvert(long handle, long inverse);
    public static native void nativeTranspose(long handle);
    public static native double nativeDeterminant(long handle);

    static final class Matrix44Cleaner {
        static native void nativeMatrix44Release(long handle);
    }
}
