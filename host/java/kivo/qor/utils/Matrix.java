package kivo.qor.utils;

/**
 * A transformation in the plane: it moves, scales, turns and skews points. It has 3 x 3 values, in rows. The constants
 * are the indexes of the first eight; the last one is 1.
 *
 * <p>The methods with `set` replace the matrix. Those with `pre` add a transformation that happens before the present
 * ones, those with `post` one that happens after them. Angles are in degrees, clockwise; `px` and `py` are the point
 * that stays in its place, by default the origin.
 */
public final class Matrix extends NativeObject {
    /** The horizontal scale. */
    public static final int SCALE_X = 0;
    /** The horizontal skew. */
    public static final int SKEW_X = 1;
    /** The horizontal move in pixels. */
    public static final int TRANSLATE_X = 2;
    /** The vertical skew. */
    public static final int SKEW_Y = 3;
    /** The vertical scale. */
    public static final int SCALE_Y = 4;
    /** The vertical move in pixels. */
    public static final int TRANSLATE_Y = 5;
    /** The horizontal perspective. */
    public static final int PERSPECTIVE_X = 6;
    /** The vertical perspective. */
    public static final int PERSPECTIVE_Y = 7;

    /** For `setRectToRect`: stretches the rectangle. */
    public static final int STRETCH = 0;
    /** For `setRectToRect`: keeps the proportions, and aligns the left or upper edges. */
    public static final int FIT_START = 1;
    /** For `setRectToRect`: keeps the proportions, and aligns the centres. */
    public static final int FIT_CENTER = 2;
    /** For `setRectToRect`: keeps the proportions, and aligns the right or lower edges. */
    public static final int FIT_END = 3;

    /** Creates a matrix that changes nothing. */
    public Matrix() {
        super(nativeGetMatrixHandle(), MatrixCleaner::nativeMatrixRelease);
    }

    /** Creates a matrix with these nine values. */
    public Matrix(float[] values) {
        super(nativeGetMatrixHandleWithArray(values), MatrixCleaner::nativeMatrixRelease);
    }

    /** Creates a copy of a matrix. */
    public Matrix(Matrix other) {
        super(nativeGetMatrixHandleWithMatrix(other.handle), MatrixCleaner::nativeMatrixRelease);
        keepAlive(other);
    }

    /** Copies another matrix. */
    public void set(Matrix other) {
        nativeSetMatrix(handle, other.handle);
        keepAlive(other);
    }

    /** Resets the matrix, which then changes nothing. */
    public void reset() {
        nativeReset(handle);
        keepAlive();
    }

    /** Sets the nine values. */
    public void setValues(float[] values) {
        nativeSetMatrixData(handle, values);
        keepAlive();
    }

    /** {@return the nine values} */
    public float[] getValues() {
        float[] values = new float[9];
        nativeGetMatrixData(handle, values);
        keepAlive();
        return values;
    }

    /** Sets one value, for example that with the index SCALE_X. */
    public void set(int index, float value) {
        nativeSetMatrixValue(handle, index, value);
        keepAlive();
    }

    /** Returns one value, for example that with the index SCALE_X. */
    public float get(int index) {
        return kept(nativeGet(handle, index));
    }

    /** Moves by this distance in pixels. */
    public void setTranslate(float dx, float dy) {
        nativeSetTranslate(handle, dx, dy);
        keepAlive();
    }

    /** Scales by these factors. */
    public void setScale(float sx, float sy) {
        nativeSetScale(handle, sx, sy);
        keepAlive();
    }

    /** Scales around a point. */
    public void setScale(float sx, float sy, float px, float py) {
        nativeSetScaleWithPoint(handle, sx, sy, px, py);
        keepAlive();
    }

    /** Turns by this angle. */
    public void setRotate(float degrees) {
        setRotate(degrees, /*px=*/0, /*py=*/0);
    }

    /** Turns around a point. */
    public void setRotate(float degrees, float px, float py) {
        nativeSetRotate(handle, degrees, px, py);
        keepAlive();
    }

    /** Skews: adds `kx` times y to x, and `ky` times x to y. */
    public void setSkew(float kx, float ky) {
        nativeSetSkew(handle, kx, ky);
        keepAlive();
    }

    /** Skews around a point. */
    public void setSkew(float kx, float ky, float px, float py) {
        nativeSetSkewWithPoint(handle, kx, ky, px, py);
        keepAlive();
    }

    /** Moves first. */
    public void preTranslate(float dx, float dy) {
        nativePreTranslate(handle, dx, dy);
        keepAlive();
    }

    /** Scales first. */
    public void preScale(float sx, float sy) {
        nativePreScale(handle, sx, sy);
        keepAlive();
    }

    /** Scales around a point first. */
    public void preScale(float sx, float sy, float px, float py) {
        nativePreScaleWithPoint(handle, sx, sy, px, py);
        keepAlive();
    }

    /** Turns first. */
    public void preRotate(float degrees) {
        nativePreRotate(handle, degrees);
        keepAlive();
    }

    /** Turns around a point first. */
    public void preRotate(float degrees, float px, float py) {
        nativePreRotateWithPoint(handle, degrees, px, py);
        keepAlive();
    }

    /** Skews first. */
    public void preSkew(float kx, float ky) {
        nativePreSkew(handle, kx, ky);
        keepAlive();
    }

    /** Skews around a point first. */
    public void preSkew(float kx, float ky, float px, float py) {
        nativePreSkewWithPoint(handle, kx, ky, px, py);
        keepAlive();
    }

    /** Applies another matrix first. */
    public void preConcat(Matrix other) {
        nativePreConcat(handle, other.handle);
        keepAlive(other);
    }

    /** Moves afterwards. */
    public void postTranslate(float dx, float dy) {
        nativePostTranslate(handle, dx, dy);
        keepAlive();
    }

    /** Scales afterwards. */
    public void postScale(float sx, float sy) {
        nativePostScale(handle, sx, sy);
        keepAlive();
    }

    /** Scales around a point afterwards. */
    public void postScale(float sx, float sy, float px, float py) {
        nativePostScaleWithPoint(handle, sx, sy, px, py);
        keepAlive();
    }

    /** Turns afterwards. */
    public void postRotate(float degrees) {
        nativePostRotate(handle, degrees);
        keepAlive();
    }

    /** Turns around a point afterwards. */
    public void postRotate(float degrees, float px, float py) {
        nativePostRotateWithPoint(handle, degrees, px, py);
        keepAlive();
    }

    /** Skews afterwards. */
    public void postSkew(float kx, float ky) {
        nativePostSkew(handle, kx, ky);
        keepAlive();
    }

    /** Skews around a point afterwards. */
    public void postSkew(float kx, float ky, float px, float py) {
        nativePostSkewWithPoint(handle, kx, ky, px, py);
        keepAlive();
    }

    /** Applies another matrix afterwards. */
    public void postConcat(Matrix other) {
        nativePostConcat(handle, other.handle);
        keepAlive(other);
    }

    /**
     * Finds the matrix that brings the rectangle `from` into `to`. `fit` is STRETCH or one of the FIT constants.
     * Returns false, and changes nothing, if there is none, as for an empty rectangle.
     */
    public boolean setRectToRect(RectFloat from, RectFloat to, int fit) {
        return kept(!from.isEmpty() && !to.isEmpty() && nativeSetRectToRect(handle, from, to, fit));
    }

    /**
     * Finds the matrix that moves up to four points to new places. Each array has an x and a y for each point. Returns
     * false if there is none.
     */
    public boolean setPolyToPoly(float[] from, float[] to) {
        return kept(nativeSetPolyToPoly(handle, from, /*srcIndex=*/0, to, /*dstIndex=*/0, from.length / 2));
    }

    /** Returns the matrix that undoes this one, or null if there is none. */
    public Matrix getInverse() {
        Matrix inverse = new Matrix();
        return kept(nativeInvert(handle, inverse.handle)) ? inverse : null;
    }

    /** Returns the places to which these points are moved. There is an x and a y for each. */
    public float[] mapPoints(float... points) {
        float[] moved = points.clone();
        nativeMapPoints(handle, moved, /*dstIndex=*/0, points, /*srcIndex=*/0, points.length / 2);
        keepAlive();
        return moved;
    }

    /** Returns the rectangle around the transformed one. */
    public RectFloat mapRect(RectFloat rect) {
        if (rect.isEmpty()) {  // a line or a point, which the native refuses
            float[] ends = mapPoints(rect.left, rect.top, rect.right, rect.bottom);
            return new RectFloat(Math.min(ends[0], ends[2]), Math.min(ends[1], ends[3]),
                    Math.max(ends[0], ends[2]), Math.max(ends[1], ends[3]));
        }
        RectFloat mapped = new RectFloat(0, 0, 0, 0);
        nativeMapRect(handle, mapped, rect);
        keepAlive();
        return mapped;
    }

    /** {@return how large a circle of this radius becomes on average} */
    public float mapRadius(float radius) {
        return kept(nativeMapRadius(handle, radius));
    }

    /** {@return the smallest factor by which lengths change; -1 with a perspective} */
    public float getMinScale() {
        return kept(nativeGetMinScale(handle));
    }

    /** {@return the greatest factor by which lengths change; -1 with a perspective} */
    public float getMaxScale() {
        return kept(nativeGetMaxScale(handle));
    }

    /** {@return whether the matrix changes nothing} */
    public boolean isIdentity() {
        return kept(nativeIsIdentity(handle));
    }

    /** {@return whether upright rectangles stay upright rectangles} */
    public boolean rectStaysRect() {
        return kept(nativeRectStaysRect(handle));
    }

    /** {@return whether right angles stay right angles} */
    public boolean preservesRightAngles() {
        return kept(nativePreservesRightAngles(handle));
    }

    /** {@return whether shapes keep their proportions} */
    public boolean isSimilarity() {
        return kept(nativeIsSimilarity(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetMatrixHandle();
    static native long nativeGetMatrixHandleWithArray(float[] values);
    static native long nativeGetMatrixHandleWithMatrix(long source);
    static native void nativeGetMatrixData(long handle, float[] out);
    static native void nativeSetMatrixData(long handle, float[] data);
    static native void nativeSetMatrix(long handle, long source);
    static native void nativeSetMatrixValue(long handle, int index, float value);
    static native float nativeGet(long handle, int index);
    static native void nativeDirtyMatrixTypeCache(long handle);
    static native float nativeGetScaleX(long handle);
    static native float nativeGetSkewX(long handle);
    static native float nativeGetTranslateX(long handle);
    static native float nativeGetSkewY(long handle);
    static native float nativeGetScaleY(long handle);
    static native float nativeGetTranslateY(long handle);
    static native float nativeGetPerspX(long handle);
    static native float nativeGetPerspY(long handle);
    static native void nativeSetScaleX(long handle, float value);
    static native void nativeSetSkewX(long handle, float value);
    static native void nativeSetTranslateX(long handle, float value);
    static native void nativeSetSkewY(long handle, float value);
    static native void nativeSetScaleY(long handle, float value);
    static native void nativeSetTranslateY(long handle, float value);
    static native void nativeSetPerspX(long handle, float value);
    static native void nativeSetPerspY(long handle, float value);
    static native void nativeReset(long handle);
    static native void nativeSetTranslate(long handle, float dx, float dy);
    static native void nativeSetScale(long handle, float sx, float sy);
    static native void nativeSetScaleWithPoint(long handle, float sx, float sy, float px, float py);
    static native void nativeSetRotate(long handle, float degrees, float px, float py);
    static native void nativeSetSinCos(long handle, float sinValue, float cosValue);
    static native void nativeSetSinCosWithPxAndPy(long handle, float sinValue, float cosValue, float px,
            float py);
    static native void nativeSetSkew(long handle, float kx, float ky);
    static native void nativeSetSkewWithPoint(long handle, float kx, float ky, float px, float py);
    static native void nativeSetScaleTranslate(long handle, float sx, float sy, float tx, float ty);
    static native boolean nativePreTranslate(long handle, float dx, float dy);
    static native boolean nativePreScale(long handle, float sx, float sy);
    static native boolean nativePreScaleWithPoint(long handle, float sx, float sy, float px, float py);
    static native boolean nativePreRotate(long handle, float degrees);
    static native boolean nativePreRotateWithPoint(long handle, float degrees, float px, float py);
    static native boolean nativePreSkew(long handle, float kx, float ky);
    static native void nativePreSkewWithPoint(long handle, float kx, float ky, float px, float py);
    static native boolean nativePostTranslate(long handle, float dx, float dy);
    static native boolean nativePostScale(long handle, float sx, float sy);
    static native boolean nativePostScaleWithPoint(long handle, float sx, float sy, float px, float py);
    static native void nativePostRotate(long handle, float degrees);
    static native boolean nativePostRotateWithPoint(long handle, float degrees, float px, float py);
    static native boolean nativePostSkew(long handle, float kx, float ky);
    static native boolean nativePostSkewWithPoint(long handle, float kx, float ky, float px, float py);
    static native boolean nativePreConcat(long handle, long other);
    static native boolean nativePostConcat(long handle, long other);
    static native boolean nativeSetConcat(long handle, long a, long b);
    static native void nativeMultiply(long handle, long other);
    static native boolean nativeInvert(long handle, long output);
    static native boolean nativePostIDiv(long handle, int divx, int divy);
    static native boolean nativeIsIdentity(long handle);
    static native boolean nativeIsScaleTranslate(long handle);
    static native boolean nativeIsTranslate(long handle);
    static native boolean nativePreservesAxisAlignment(long handle);
    static native boolean nativeRectStaysRect(long handle);
    static native boolean nativeHasPerspective(long handle);
    static native boolean nativeIsSimilarity(long handle);
    static native boolean nativePreservesRightAngles(long handle);
    static native boolean nativeIsFixedStepInX(long handle);
    static native boolean nativeIsFinite(long handle);
    static native boolean nativeCheapEqualTo(long handle, long other);
    static native float nativeMapRadius(long handle, float radius);
    static native float nativeGetMinScale(long handle);
    static native float nativeGetMaxScale(long handle);
    static native void nativeMapPoints(long handle, float[] dst, int dstIndex, float[] src, int srcIndex,
            int pointCount);
    static native boolean nativeSetPolyToPoly(long handle, float[] src, int srcIndex, float[] dst,
            int dstIndex, int pointCount);
    static native boolean nativeMapRect(long handle, Object dst, Object src);
    static native void nativeMapRectScaleTranslate(long handle, Object dst, Object src);
    static native boolean nativeSetRectToRect(long handle, Object src, Object dst, int scaleToFit);

    static final class MatrixCleaner {
        static native void nativeMatrixRelease(long handle);
    }
}
