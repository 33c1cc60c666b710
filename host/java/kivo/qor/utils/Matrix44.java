package kivo.qor.utils;

/**
 * A transformation in space, with 4 x 4 values. Rows and columns count from 0. The methods with `set` replace the
 * matrix. Those with `pre` add a transformation that happens before the present ones, those with `post` one that
 * happens after them.
 */
public final class Matrix44 extends NativeObject {
    /** Creates a matrix that changes nothing. */
    public Matrix44() {
        super(nativeGetMatrix44Handle(), Matrix44Cleaner::nativeMatrix44Release);
    }

    /** Creates a copy of a matrix. */
    public Matrix44(Matrix44 other) {
        super(nativeGetMatrix44HandleWithSrcMatrix(other.handle), Matrix44Cleaner::nativeMatrix44Release);
        keepAlive(other);
    }

    /** Resets the matrix, which then changes nothing. */
    public void reset() {
        nativeReset(handle);
        keepAlive();
    }

    /** Sets one value. Does nothing outside the matrix. */
    public void set(int row, int column, float value) {
        nativeSet(handle, row, column, value);
        keepAlive();
    }

    /** {@return the value in this place; 0 outside the matrix} */
    public float get(int row, int column) {
        return kept(nativeGet(handle, row, column));
    }

    /** Moves by these distances. */
    public void setTranslate(float dx, float dy, float dz) {
        nativeSetTranslate(handle, dx, dy, dz);
        keepAlive();
    }

    /** Scales around the origin. */
    public void setScale(float sx, float sy, float sz) {
        nativeSetScale(handle, sx, sy, sz);
        keepAlive();
    }

    /** Turns around the axis from the origin to this point, by an angle in degrees. */
    public void setRotate(float degrees, float x, float y, float z) {
        nativeSetRotateDegreesAbout(handle, x, y, z, degrees);
        keepAlive();
    }

    /** Moves first. */
    public void preTranslate(float dx, float dy, float dz) {
        nativePreTranslate(handle, dx, dy, dz);
        keepAlive();
    }

    /** Scales first. */
    public void preScale(float sx, float sy, float sz) {
        nativePreScale(handle, sx, sy, sz);
        keepAlive();
    }

    /** Applies another matrix first. */
    public void preConcat(Matrix44 other) {
        nativePreConcat(handle, other.handle);
        keepAlive(other);
    }

    /** Moves afterwards. */
    public void postTranslate(float dx, float dy, float dz) {
        nativePostTranslate(handle, dx, dy, dz);
        keepAlive();
    }

    /** Scales afterwards. */
    public void postScale(float sx, float sy, float sz) {
        nativePostScale(handle, sx, sy, sz);
        keepAlive();
    }

    /** Applies another matrix afterwards. */
    public void postConcat(Matrix44 other) {
        nativePostConcat(handle, other.handle);
        keepAlive(other);
    }

    /** Exchanges rows and columns. */
    public void transpose() {
        nativeTranspose(handle);
        keepAlive();
    }

    /** Returns the matrix that undoes this one, or null if there is none. */
    public Matrix44 getInverse() {
        Matrix44 inverse = new Matrix44();
        return kept(nativeInvert(handle, inverse.handle)) ? inverse : null;
    }

    /** {@return the determinant} */
    public double getDeterminant() {
        return kept(nativeDeterminant(handle));
    }

    /** {@return whether the matrix changes nothing} */
    public boolean isIdentity() {
        return kept(nativeIsIdentity(handle));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetMatrix44Handle();
    static native long nativeGetMatrix44HandleWithSrcMatrix(long src);
    static native long nativeGetMatrix44HandleWithTwoMatrix(long a, long b);
    static native boolean nativeIsIdentity(long handle);
    static native boolean nativeIsTranslate(long handle);
    static native boolean nativeIsScaleTranslate(long handle);
    static native boolean nativeIsScale(long handle);
    static native boolean nativeHasPerspective(long handle);
    static native float nativeGet(long handle, int row, int col);
    static native float nativeGetFloat(long handle, int row, int col);
    static native double nativeGetDouble(long handle, int row, int col);
    static native void nativeSet(long handle, int row, int col, float value);
    static native void nativeSetFloat(long handle, int row, int col, float value);
    static native void nativeSetDouble(long handle, int row, int col, double value);
    static native void nativeSetIdentity(long handle);
    static native void nativeReset(long handle);
    static native void nativeSetTranslate(long handle, float dx, float dy, float dz);
    static native void nativePreTranslate(long handle, float dx, float dy, float dz);
    static native void nativePostTranslate(long handle, float dx, float dy, float dz);
    static native void nativeSetScale(long handle, float sx, float sy, float sz);
    static native void nativePreScale(long handle, float sx, float sy, float sz);
    static native void nativePostScale(long handle, float sx, float sy, float sz);
    static native void nativeSetScaleWithScale(long handle, float scale);
    static native void nativePreScaleWithScale(long handle, float scale);
    static native void nativePostScaleWithScale(long handle, float scale);
    static native void nativeSetRotateDegreesAbout(long handle, float x, float y, float z, float degrees);
    static native void nativeSetRotateAbout(long handle, float x, float y, float z, float radians);
    static native void nativeSetRotateAboutUnit(long handle, float x, float y, float z, float radians);
    static native void nativeSetConcat(long handle, long a, long b);
    static native void nativePreConcat(long handle, long other);
    static native void nativePostConcat(long handle, long other);
    static native boolean nativeInvert(long handle, long inverse);
    static native void nativeTranspose(long handle);
    static native double nativeDeterminant(long handle);

    static final class Matrix44Cleaner {
        static native void nativeMatrix44Release(long handle);
    }
}
