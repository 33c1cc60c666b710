package kivo.qor.utils;

/** A 3 x 3 transform. Values are in rows: scale x, skew x, translate x, skew y, scale y, ... */
public final class Matrix extends NativeObject {
    /** The identity. */
    public Matrix() {
        super(nativeGetMatrixHandle(), MatrixCleaner::nativeMatrixRelease);
    }

    public static native long nativeGetMatrixHandle();
    public static native long nativeGetMatrixHandleWithArray(float[] values);
    public static native long nativeGetMatrixHandleWithMatrix(long source);
    public static native void nativeGetMatrixData(long handle, float[] out);
    public static native void nativeSetMatrixData(long handle, float[] data);
    public static native void nativeSetMatrix(long handle, long source);
    public static native void nativeSetMatrixValue(long handle, int index, float value);
    public static native float nativeGet(long handle, int index);
    public static native void nativeDirtyMatrixTypeCache(long handle);

    /** {@return what {@link #nativeSetScaleX} sets} */
    public static native float nativeGetScaleX(long handle);
    /** {@return what {@link #nativeSetSkewX} sets} */
    public static native float nativeGetSkewX(long handle);
    /** {@return what {@link #nativeSetTranslateX} sets} */
    public static native float nativeGetTranslateX(long handle);
    /** {@return what {@link #nativeSetSkewY} sets} */
    public static native float nativeGetSkewY(long handle);
    /** {@return what {@link #nativeSetScaleY} sets} */
    public static native float nativeGetScaleY(long handle);
    /** {@return what {@link #nativeSetTranslateY} sets} */
    public static native float nativeGetTranslateY(long handle);
    /** {@return what {@link #nativeSetPerspX} sets} */
    public static native float nativeGetPerspX(long handle);
    /** {@return what {@link #nativeSetPerspY} sets} */
    public static native float nativeGetPerspY(long handle);
    public static native void nativeSetScaleX(long handle, float value);
    public static native void nativeSetSkewX(long handle, float value);
    public static native void nativeSetTranslateX(long handle, float value);
    public static native void nativeSetSkewY(long handle, float value);
    public static native void nativeSetScaleY(long handle, float value);
    public static native void nativeSetTranslateY(long handle, float value);
    public static native void nativeSetPerspX(long handle, float value);
    public static native void nativeSetPerspY(long handle, float value);

    public static native void nativeReset(long handle);
    public static native void nativeSetTranslate(long handle, float dx, float dy);
    public static native void nativeSetScale(long handle, float sx, float sy);
    public static native void nativeSetScaleWithPoint(
            long handle, float sx, float sy, float px, float py);
    public static native void nativeSetRotate(long handle, float degrees, float px, float py);
    public static native void nativeSetSinCos(long handle, float sinValue, float cosValue);
    public static native void nativeSetSinCosWithPxAndPy(
            long handle, float sinValue, float cosValue, float px, float py);
    public static native void nativeSetSkew(long handle, float kx, float ky);
    public static native void nativeSetSkewWithPoint(
            long handle, float kx, float ky, float px, float py);
    public static native void nativeSetScaleTranslate(
            long handle, float sx, float sy, float tx, float ty);

    public static native boolean nativePreTranslate(long handle, float dx, float dy);
    public static native boolean nativePreScale(long handle, float sx, float sy);
    public static native boolean nativePreScaleWithPoint(
            long handle, float sx, float sy, float px, float py);
    public static native boolean nativePreRotate(long handle, float degrees);
    public static native boolean nativePreRotateWithPoint(
            long handle, float degrees, float px, float py);
    public static native boolean nativePreSkew(long handle, float kx, float ky);
    public static native void nativePreSkewWithPoint(
            long handle, float kx, float ky, float px, float py);
    public static native boolean nativePostTranslate(long handle, float dx, float dy);
    public static native boolean nativePostScale(long handle, float sx, float sy);
    public static native boolean nativePostScaleWithPoint(
            long handle, float sx, float sy, float px, float py);
    public static native void nativePostRotate(long handle, float degrees);
    public static native boolean nativePostRotateWithPoint(
            long handle, float degrees, float px, float py);
    public static native boolean nativePostSkew(long handle, float kx, float ky);
    public static native boolean nativePostSkewWithPoint(
            long handle, float kx, float ky, float px, float py);

    public static native boolean nativePreConcat(long handle, long other);
    public static native boolean nativePostConcat(long handle, long other);
    public static native boolean nativeSetConcat(long handle, long a, long b);
    public static native void nativeMultiply(long handle, long other);
    public static native boolean nativeInvert(long handle, long output);
    public static native boolean nativePostIDiv(long handle, int divx, int divy);

    public static native boolean nativeIsIdentity(long handle);
    /** {@return what {@link #nativeSetScaleTranslate} sets} */
    public static native boolean nativeIsScaleTranslate(long handle);
    /** {@return what {@link #nativeSetTranslate} sets} */
    public static native boolean nativeIsTranslate(long handle);
    public static native boolean nativePreservesAxisAlignment(long handle);
    public static native boolean nativeRectStaysRect(long handle);
    public static native boolean nativeHasPerspective(long handle);
    public static native boolean nativeIsSimilarity(long handle);
    public static native boolean nativePreservesRightAngles(long handle);
    public static native boolean nativeIsFixedStepInX(long handle);
    public static native boolean nativeIsFinite(long handle);
    public static native boolean nativeCheapEqualTo(long handle, long other);
    public static native float nativeMapRadius(long handle, float radius);
    public static native float nativeGetMinScale(long handle);
    public static native float nativeGetMaxScale(long handle);

    /** Indices count floats, the count points. The destination comes first. */
    public static native void nativeMapPoints(
            long handle, float[] dst, int dstIndex, float[] src, int srcIndex, int pointCount);
    /** Here the source comes first. */
    public static native boolean nativeSetPolyToPoly(
            long handle, float[] src, int srcIndex, float[] dst, int dstIndex, int pointCount);
    /** Writes into dst. */
    public static native boolean nativeMapRect(long handle, Object dst, Object src);
    public static native void nativeMapRectScaleTranslate(long handle, Object dst, Object src);
    public static native boolean nativeSetRectToRect(
            long handle, Object src, Object dst, int scaleToFit);

    static final class MatrixCleaner {
        static native void nativeMatrixRelease(long handle);
    }
}
