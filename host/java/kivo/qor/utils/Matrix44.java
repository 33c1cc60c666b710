package kivo.qor.utils;

/**
 * A transformation in space, with 4 x 4 values. The methods with Set replace the matrix. Those with Pre add a
 * transformation that happens before the present ones, those with Post one that happens after them. Rows and columns
 * count from 0.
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
    /** {@return the value in this place; 0 outside the matrix} */
    public static native float nativeGetFloat(long handle, int row, int col);
    /** {@return the value in this place; 0 outside the matrix} */
    public static native double nativeGetDouble(long handle, int row, int col);
    /** Sets the value in this place. */
    public static native void nativeSet(long handle, int row, int col, float value);
    /** Sets the value in this place. */
    public static native void nativeSetFloat(long handle, int row, int col, float value);
    /** Sets the value in this place, which is stored as a float. */
    public static native void nativeSetDouble(long handle, int row, int col, double value);

    /** Resets the matrix, which then changes nothing. */
    public static native void nativeSetIdentity(long handle);
    /** Resets the matrix, which then changes nothing. */
    public static native void nativeReset(long handle);
    /** Moves by this distance. */
    public static native void nativeSetTranslate(long handle, float dx, float dy, float dz);
    /** Moves first. */
    public static native void nativePreTranslate(long handle, float dx, float dy, float dz);
    /** Moves afterwards. */
    public static native void nativePostTranslate(long handle, float dx, float dy, float dz);
    /** Scales around the origin. */
    public static native void nativeSetScale(long handle, float sx, float sy, float sz);
    /** Scales first. */
    public static native void nativePreScale(long handle, float sx, float sy, float sz);
    /** Scales afterwards. */
    public static native void nativePostScale(long handle, float sx, float sy, float sz);
    /** Scales by the same factor in all three directions. */
    public static native void nativeSetScaleWithScale(long handle, float scale);
    /** Scales by the same factor in all three directions first. */
    public static native void nativePreScaleWithScale(long handle, float scale);
    /** Scales by the same factor in all three directions afterwards. */
    public static native void nativePostScaleWithScale(long handle, float scale);
    /** Turns around the axis from the origin to this point, by an angle in degrees. */
    public static native void nativeSetRotateDegreesAbout(
            long handle, float x, float y, float z, float degrees);
    /** Turns around the axis from the origin to this point, by an angle in radians. */
    public static native void nativeSetRotateAbout(
            long handle, float x, float y, float z, float radians);
    /** Turns around an axis of length 1, by an angle in radians. */
    public static native void nativeSetRotateAboutUnit(
            long handle, float x, float y, float z, float radians);
    /** Applies `b` first and then `a`. */
    public static native void nativeSetConcat(long handle, long a, long b);
    /** Applies another matrix first. */
    public static native void nativePreConcat(long handle, long other);
    /** Applies another matrix afterwards. */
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
