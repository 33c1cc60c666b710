package kivo.qor.utils;

/**
 * A transformation in the plane: it moves, scales, turns and skews points. It has 3 x 3 values, in rows: scale x, skew
 * x, translate x, skew y, scale y, translate y, perspective x, perspective y, 1.
 *
 * <p>The methods with Set replace the matrix. Those with Pre add a transformation that happens before the present ones,
 * those with Post one that happens after them. Angles are in degrees, clockwise; `px` and `py` are the point that stays
 * in its place.
 */
public final class Matrix extends NativeObject {
    /** Creates a matrix that changes nothing. */
    public Matrix() {
        super(nativeGetMatrixHandle(), MatrixCleaner::nativeMatrixRelease);
    }

    /** Creates a native matrix that changes nothing. */
    public static native long nativeGetMatrixHandle();
    /** Creates a native matrix with these nine values. */
    public static native long nativeGetMatrixHandleWithArray(float[] values);
    /** Creates a copy of a native matrix. */
    public static native long nativeGetMatrixHandleWithMatrix(long source);
    /** Writes the nine values into `out`. */
    public static native void nativeGetMatrixData(long handle, float[] out);
    /** Sets the nine values. */
    public static native void nativeSetMatrixData(long handle, float[] data);
    /** Copies another matrix. If `source` is 0, resets this one. */
    public static native void nativeSetMatrix(long handle, long source);
    /** Sets the value with this index, from 0 to 8. */
    public static native void nativeSetMatrixValue(long handle, int index, float value);
    /** {@return the value with this index, from 0 to 8} */
    public static native float nativeGet(long handle, int index);
    /** Has the engine find out anew what kind of transformation this is. The other methods do so themselves. */
    public static native void nativeDirtyMatrixTypeCache(long handle);

    /** {@return the horizontal scale} */
    public static native float nativeGetScaleX(long handle);
    /** {@return the horizontal skew} */
    public static native float nativeGetSkewX(long handle);
    /** {@return the horizontal move in pixels} */
    public static native float nativeGetTranslateX(long handle);
    /** {@return the vertical skew} */
    public static native float nativeGetSkewY(long handle);
    /** {@return the vertical scale} */
    public static native float nativeGetScaleY(long handle);
    /** {@return the vertical move in pixels} */
    public static native float nativeGetTranslateY(long handle);
    /** {@return the horizontal perspective} */
    public static native float nativeGetPerspX(long handle);
    /** {@return the vertical perspective} */
    public static native float nativeGetPerspY(long handle);
    /** Sets the horizontal scale, and leaves the rest. */
    public static native void nativeSetScaleX(long handle, float value);
    /** Sets the horizontal skew, and leaves the rest. */
    public static native void nativeSetSkewX(long handle, float value);
    /** Sets the horizontal move in pixels, and leaves the rest. */
    public static native void nativeSetTranslateX(long handle, float value);
    /** Sets the vertical skew, and leaves the rest. */
    public static native void nativeSetSkewY(long handle, float value);
    /** Sets the vertical scale, and leaves the rest. */
    public static native void nativeSetScaleY(long handle, float value);
    /** Sets the vertical move in pixels, and leaves the rest. */
    public static native void nativeSetTranslateY(long handle, float value);
    /** Sets the horizontal perspective, and leaves the rest. */
    public static native void nativeSetPerspX(long handle, float value);
    /** Sets the vertical perspective, and leaves the rest. */
    public static native void nativeSetPerspY(long handle, float value);

    /** Resets the matrix, which then changes nothing. */
    public static native void nativeReset(long handle);
    /** Moves by this distance in pixels. */
    public static native void nativeSetTranslate(long handle, float dx, float dy);
    /** Scales around the origin. */
    public static native void nativeSetScale(long handle, float sx, float sy);
    /** Scales around a point. */
    public static native void nativeSetScaleWithPoint(
            long handle, float sx, float sy, float px, float py);
    /** Turns around a point. */
    public static native void nativeSetRotate(long handle, float degrees, float px, float py);
    /** Turns around the origin by the angle with this sine and cosine. */
    public static native void nativeSetSinCos(long handle, float sinValue, float cosValue);
    /** Turns around a point by the angle with this sine and cosine. */
    public static native void nativeSetSinCosWithPxAndPy(
            long handle, float sinValue, float cosValue, float px, float py);
    /** Skews around the origin. */
    public static native void nativeSetSkew(long handle, float kx, float ky);
    /** Skews around a point. */
    public static native void nativeSetSkewWithPoint(
            long handle, float kx, float ky, float px, float py);
    /** Scales around the origin, and then moves. */
    public static native void nativeSetScaleTranslate(
            long handle, float sx, float sy, float tx, float ty);

    /** Moves first. */
    public static native boolean nativePreTranslate(long handle, float dx, float dy);
    /** Scales first. */
    public static native boolean nativePreScale(long handle, float sx, float sy);
    /** Scales around a point first. */
    public static native boolean nativePreScaleWithPoint(
            long handle, float sx, float sy, float px, float py);
    /** Turns first. */
    public static native boolean nativePreRotate(long handle, float degrees);
    /** Turns around a point first. */
    public static native boolean nativePreRotateWithPoint(
            long handle, float degrees, float px, float py);
    /** Skews first. */
    public static native boolean nativePreSkew(long handle, float kx, float ky);
    /** Skews around a point first. */
    public static native void nativePreSkewWithPoint(
            long handle, float kx, float ky, float px, float py);
    /** Moves afterwards. */
    public static native boolean nativePostTranslate(long handle, float dx, float dy);
    /** Scales afterwards. */
    public static native boolean nativePostScale(long handle, float sx, float sy);
    /** Scales around a point afterwards. */
    public static native boolean nativePostScaleWithPoint(
            long handle, float sx, float sy, float px, float py);
    /** Turns afterwards. */
    public static native void nativePostRotate(long handle, float degrees);
    /** Turns around a point afterwards. */
    public static native boolean nativePostRotateWithPoint(
            long handle, float degrees, float px, float py);
    /** Skews afterwards. */
    public static native boolean nativePostSkew(long handle, float kx, float ky);
    /** Skews around a point afterwards. */
    public static native boolean nativePostSkewWithPoint(
            long handle, float kx, float ky, float px, float py);

    /** Applies another matrix first. Returns false for 0. */
    public static native boolean nativePreConcat(long handle, long other);
    /** Applies another matrix afterwards. Returns false for 0. */
    public static native boolean nativePostConcat(long handle, long other);
    /** Applies `b` first and then `a`. Returns false if one of them is 0. */
    public static native boolean nativeSetConcat(long handle, long a, long b);
    /** Does the same as {@link #nativePreConcat}, but returns nothing. */
    public static native void nativeMultiply(long handle, long other);
    /** Writes the inverse into `output`. Returns false if there is none. */
    public static native boolean nativeInvert(long handle, long output);
    /** Afterwards divides x by `divx` and y by `divy`. Returns false if one of them is 0. */
    public static native boolean nativePostIDiv(long handle, int divx, int divy);

    /** {@return whether the matrix changes nothing} */
    public static native boolean nativeIsIdentity(long handle);
    /** {@return whether the matrix only scales and moves} */
    public static native boolean nativeIsScaleTranslate(long handle);
    /** {@return whether the matrix only moves} */
    public static native boolean nativeIsTranslate(long handle);
    /** {@return whether upright rectangles stay upright rectangles} */
    public static native boolean nativePreservesAxisAlignment(long handle);
    /** {@return whether upright rectangles stay upright rectangles} */
    public static native boolean nativeRectStaysRect(long handle);
    /** {@return whether the matrix has a perspective} */
    public static native boolean nativeHasPerspective(long handle);
    /** {@return whether shapes keep their proportions} */
    public static native boolean nativeIsSimilarity(long handle);
    /** {@return whether right angles stay right angles} */
    public static native boolean nativePreservesRightAngles(long handle);
    /** {@return whether there is no perspective along the x axis} */
    public static native boolean nativeIsFixedStepInX(long handle);
    /** {@return whether all nine values are finite numbers} */
    public static native boolean nativeIsFinite(long handle);
    /** {@return whether both matrices have exactly the same values} */
    public static native boolean nativeCheapEqualTo(long handle, long other);
    /** {@return how large a circle of this radius becomes on average} */
    public static native float nativeMapRadius(long handle, float radius);
    /** {@return the smallest factor by which lengths change; -1 with a perspective} */
    public static native float nativeGetMinScale(long handle);
    /** {@return the greatest factor by which lengths change; -1 with a perspective} */
    public static native float nativeGetMaxScale(long handle);

    /**
     * Transforms points, each an x and a y. The destination comes first. Indices count floats, `pointCount` counts
     * points.
     */
    public static native void nativeMapPoints(
            long handle, float[] dst, int dstIndex, float[] src, int srcIndex, int pointCount);
    /**
     * Finds the matrix that moves up to four points to new places. The source comes first. Returns false if there is
     * none.
     */
    public static native boolean nativeSetPolyToPoly(
            long handle, float[] src, int srcIndex, float[] dst, int dstIndex, int pointCount);
    /**
     * Writes into `dst` the rectangle around the transformed `src`, which must not be empty. Both are a {@link
     * RectFloat}. Returns whether the transformed shape is exactly that rectangle.
     */
    public static native boolean nativeMapRect(long handle, Object dst, Object src);
    /** Like {@link #nativeMapRect}, for a matrix that only scales and moves. */
    public static native void nativeMapRectScaleTranslate(long handle, Object dst, Object src);
    /**
     * Finds the matrix that brings `src` into `dst`; both are a {@link RectFloat}. If `scaleToFit`
     * is 0, it stretches `src`; with 1 to 3 it keeps the proportions, and places `src` at the
     * start, the centre or the end of `dst`. Returns false if one of them is empty.
     */
    public static native boolean nativeSetRectToRect(
            long handle, Object src, Object dst, int scaleToFit);

    static final class MatrixCleaner {
        static native void nativeMatrixRelease(long handle);
    }
}
