package kivo.qor.utils;

/**
 * A transformation in space, with 4 x 4 values. The static methods work on the matrix with the given handle. Rows and
 * columns count from 0.
 */
public final class Matrix44 extends NativeObject {
    /** Creates a matrix that changes nothing. */
    public Matrix44() {
        super(nativeGetMatrix44Handle(), Matrix44Cleaner::nativeMatrix44Release);
    }

    /** Creates a native matrix that changes nothing. */
    public static native long nativeGetMatrix44Handle();
    /** Creates a copy of a native matrix. */
    public static native long nativeGetMatrix44HandleWithSrcMatrix(long src);
    /** Creates a native matrix that applies `b` first and then `a`. */
    public static native long nativeGetMatrix44HandleWithTwoMatrix(long a, long b);

    /** {@return whether the matrix changes nothing} */
    public static native boolean nativeIsIdentity(long handle);
    /** {@return whether the matrix only moves} */
    public static native boolean nativeIsTranslate(long handle);
    /** {@return whether the matrix only scales and moves} */
    public static native boolean nativeIsScaleTranslate(long handle);
    /** {@return whether the matrix only scales} */
    public static native boolean nativeIsScale(long handle);
    /** {@return whether the matrix has a perspective} */
    public static native boolean nativeHasPerspective(long handle);

    /** {@return the value in this place; 0 outside the matrix} */
    public static native float nativeGet(long handle, int row, int col);
    /** {@return the same as `nativeGet`} */
    public static native float nativeGetFloat(long handle, int row, int col);
    /** {@return the same as `nativeGet`} */
    public static native double nativeGetDouble(long handle, int row, int col);
    /** Sets one value. Does nothing outside the matrix. */
    public static native void nativeSet(long handle, int row, int col, float value);
    /** Does the same as `nativeSet`. */
    public static native void nativeSetFloat(long handle, int row, int col, float value);
    /** Does the same as `nativeSet`: the value is stored as a float. */
    public static native void nativeSetDouble(long handle, int row, int col, double value);

    /** Makes it a matrix that changes nothing. */
    public static native void nativeSetIdentity(long handle);
    /** Does the same as `nativeSetIdentity`. */
    public static native void nativeReset(long handle);

    // The methods with Set replace the whole matrix by a new transformation. Those with Pre keep the present one, and
    // let the new one happen before it. Those with Post let the new one happen after it.

    /** Replaces the matrix by a move. */
    public static native void nativeSetTranslate(long handle, float dx, float dy, float dz);
    /** Adds a move before the present transformation. */
    public static native void nativePreTranslate(long handle, float dx, float dy, float dz);
    /** Adds a move after the present transformation. */
    public static native void nativePostTranslate(long handle, float dx, float dy, float dz);
    /** Replaces the matrix by a scaling around the origin. */
    public static native void nativeSetScale(long handle, float sx, float sy, float sz);
    /** Adds a scaling before the present transformation. */
    public static native void nativePreScale(long handle, float sx, float sy, float sz);
    /** Adds a scaling after the present transformation. */
    public static native void nativePostScale(long handle, float sx, float sy, float sz);
    /** Like `nativeSetScale`, with the same factor in all three directions. */
    public static native void nativeSetScaleWithScale(long handle, float scale);
    /** Like `nativePreScale`, with the same factor in all three directions. */
    public static native void nativePreScaleWithScale(long handle, float scale);
    /** Like `nativePostScale`, with the same factor in all three directions. */
    public static native void nativePostScaleWithScale(long handle, float scale);
    /** Replaces the matrix by a turn around the axis from the origin to this point, by an angle in degrees. */
    public static native void nativeSetRotateDegreesAbout(
            long handle, float x, float y, float z, float degrees);
    /** Like `nativeSetRotateDegreesAbout`, by an angle in radians. */
    public static native void nativeSetRotateAbout(
            long handle, float x, float y, float z, float radians);
    /** Like `nativeSetRotateAbout`, for a point at the distance 1 from the origin. */
    public static native void nativeSetRotateAboutUnit(
            long handle, float x, float y, float z, float radians);
    /** Replaces the matrix by one that applies `b` first and then `a`. */
    public static native void nativeSetConcat(long handle, long a, long b);
    /** Adds the transformation of `other` before the present one. */
    public static native void nativePreConcat(long handle, long other);
    /** Adds the transformation of `other` after the present one. */
    public static native void nativePostConcat(long handle, long other);
    /** Writes the inverse into `inverse`. Returns false if there is none. */
    public static native boolean nativeInvert(long handle, long inverse);
    /** Exchanges rows and columns. */
    public static native void nativeTranspose(long handle);
    /** {@return the determinant} */
    public static native double nativeDeterminant(long handle);

    static final class Matrix44Cleaner {
        static native void nativeMatrix44Release(long handle);
    }
}
