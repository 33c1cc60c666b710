/*
 * Lets the host create, inspect, change and release 4 x 4 Skia matrices through jlong handles. A
 * create native allocates an SkM44 that the host owns until the cleaner's native deletes it; the
 * natives between work on it in place. Type checks first reduce a matrix to bits, then compare
 * these with the permitted ones. For handle 0, natives change nothing and return a neutral value
 * such as 0 or false, except for the determinant, which gives -1. There is no locking here, so
 * threads that share a matrix must take turns.
 */
#include "include/core/SkM44.h"
#include "kivo_qor_utils_Matrix44.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

// Rows and columns both run from 0 to SIZE - 1.
constexpr int SIZE = 4;

/// Bits for the transformations that a matrix combines. AFFINE stands for rotating and skewing.
enum Type : int { IDENTITY = 0, TRANSLATE = 1, SCALE = 2, AFFINE = 4, PERSPECTIVE = 8 };

/// Finds the matrix behind a handle. For handle 0, logs this message. A native that reads one
/// matrix calls SELF(handle). One that reads several joins calls of SELF.Find, so that only the
/// first missing matrix is logged.
constexpr Receiver<SkM44> SELF{"Matrix44 jni: SkMatrix44 is nullptr"};

/// Returns the bits of all transformations that the matrix may contain. With a perspective, these
/// are all: its other elements are not examined then.
int TypeOf(const SkM44& matrix) {
    // Without perspective the last row is exactly 0, 0, 0, 1. The loop below relies on this and
    // examines only the upper three rows.
    if (matrix.row(3) != SkV4{0, 0, 0, 1}) {
        return TRANSLATE | SCALE | AFFINE | PERSPECTIVE;
    }
    int type = IDENTITY;
    for (int row = 0; row < 3; ++row) {
        for (int col = 0; col < SIZE; ++col) {
            const float value = matrix.rc(row, col);
            // Comparisons are exact, so a diagonal element of 1.0001 counts as scaling. Turning by
            // 90 degrees about z, with ideal values, puts 0 on two diagonal places and 1 and -1
            // beside them, which gives SCALE | AFFINE, or 6.
            if (row == col) {
                type |= value != 1 ? SCALE : IDENTITY;
            } else if (value != 0) {
                // Column 3 holds the offsets, as vectors are multiplied from the right.
                type |= col == 3 ? TRANSLATE : AFFINE;
            }
        }
    }
    return type;
}

/// Returns whether the matrix is a combination of transformations in `types`. False for handle 0.
bool HasOnlyTypes(jlong handle, int types) {
    const SkM44* matrix = SELF(handle);
    // Any bit outside `types` fails the test. With SCALE | TRANSLATE, or 3, a pure scale of type 2
    // passes, while type 6 leaves 4 and fails. The identity has no bits and passes each of these
    // tests, so nativeIsTranslate is true for it too.
    return matrix != nullptr && (TypeOf(*matrix) & ~types) == 0;
}

bool IsElement(jint row, jint col) {
    return row >= 0 && row < SIZE && col >= 0 && col < SIZE;
}

float Get(jlong handle, jint row, jint col) {
    const SkM44* matrix = SELF(handle);
    // A position outside the matrix also gives 0, without a log message. The check must come
    // before rc, which would otherwise read past the 16 elements.
    return matrix != nullptr && IsElement(row, col) ? matrix->rc(row, col) : 0;
}

void Set(jlong handle, jint row, jint col, float value) {
    SkM44* matrix = SELF(handle);
    if (matrix != nullptr && IsElement(row, col)) {
        matrix->setRC(row, col, value);
    }
}

// Adds six products, each of a minor from the upper two rows and one from the lower two. For a
// scale by 2, 3, 4 only the first counts: minor(0, 0, 1) is 2 * 3 = 6, minor(2, 2, 3) is 4 * 1 =
// 4, so the result is 24.
double Determinant(const SkM44& matrix) {
    // The determinant of the 2 x 2 matrix in the columns `a` and `b` of `row` and the row below.
    const auto minor = [&matrix](int row, int a, int b) {
        // Widening the first factor makes the multiplication run in double, which holds the
        // product of two floats exactly. In float, rounding could swamp the difference of two
        // nearly equal products.
        return double{matrix.rc(row, a)} * matrix.rc(row + 1, b) -
               double{matrix.rc(row, b)} * matrix.rc(row + 1, a);
    };
    // Laplace expansion along the upper two rows.
    return minor(0, 0, 1) * minor(2, 2, 3) - minor(0, 0, 2) * minor(2, 1, 3) +
           minor(0, 0, 3) * minor(2, 1, 2) + minor(0, 1, 2) * minor(2, 0, 3) -
           minor(0, 1, 3) * minor(2, 0, 2) + minor(0, 2, 3) * minor(2, 0, 1);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_utils_Matrix44

STATIC_NATIVE(jlong, nativeGetMatrix44Handle) {
    return ToHandle(new SkM44());
}

STATIC_NATIVE(jlong, nativeGetMatrix44HandleWithSrcMatrix, jlong src) {
    const SkM44* matrix = SELF(src);
    // The copy has its own storage: later changes to either matrix, or its release, do not affect
    // the other.
    return matrix != nullptr ? ToHandle(new SkM44(*matrix)) : 0;
}

STATIC_NATIVE(jlong, nativeGetMatrix44HandleWithTwoMatrix, jlong a, jlong b) {
    SkM44* first = nullptr;
    SkM44* second = nullptr;
    if (!SELF.Find(a, first) || !SELF.Find(b, second)) {
        return 0;
    }
    // The order matters: `first` stands on the left, so a vector passes through `second` before
    // `first`.
    return ToHandle(new SkM44(*first, *second));  // their product
}

STATIC_NATIVE(jboolean, nativeIsIdentity, jlong handle) {
    return HasOnlyTypes(handle, IDENTITY);
}
STATIC_NATIVE(jboolean, nativeIsTranslate, jlong handle) {
    return HasOnlyTypes(handle, TRANSLATE);
}
STATIC_NATIVE(jboolean, nativeIsScaleTranslate, jlong handle) {
    return HasOnlyTypes(handle, SCALE | TRANSLATE);
}
STATIC_NATIVE(jboolean, nativeIsScale, jlong handle) {
    return HasOnlyTypes(handle, SCALE);
}

STATIC_NATIVE(jboolean, nativeHasPerspective, jlong handle) {
    const SkM44* matrix = SELF(handle);
    return matrix != nullptr && (TypeOf(*matrix) & PERSPECTIVE) != 0;
}

STATIC_NATIVE(jfloat, nativeGet, jlong handle, jint row, jint col) {
    return Get(handle, row, col);
}
STATIC_NATIVE(jfloat, nativeGetFloat, jlong handle, jint row, jint col) {
    return Get(handle, row, col);
}
STATIC_NATIVE(jdouble, nativeGetDouble, jlong handle, jint row, jint col) {
    return Get(handle, row, col);
}
STATIC_NATIVE(void, nativeSet, jlong handle, jint row, jint col, jfloat value) {
    Set(handle, row, col, value);
}
STATIC_NATIVE(void, nativeSetFloat, jlong handle, jint row, jint col, jfloat value) {
    Set(handle, row, col, value);
}
STATIC_NATIVE(void, nativeSetDouble, jlong handle, jint row, jint col, jdouble value) {
    // Elements are floats, so precision is lost here: after setting 0.1, nativeGetDouble returns
    // about 0.1000000015.
    Set(handle, row, col, static_cast<float>(value));
}

CALL(void, nativeSetIdentity, setIdentity)
CALL(void, nativeReset, setIdentity)

STATIC_NATIVE(void, nativeTranspose, jlong handle) {
    if (SkM44* matrix = SELF(handle)) {
        *matrix = matrix->transpose();
    }
}

CALL(void, nativeSetTranslate, setTranslate, jfloat, jfloat, jfloat)
CALL(void, nativePreTranslate, preTranslate, jfloat, jfloat, jfloat)
CALL(void, nativePostTranslate, postTranslate, jfloat, jfloat, jfloat)
CALL(void, nativeSetScale, setScale, jfloat, jfloat, jfloat)
CALL(void, nativePreScale, preScale, jfloat, jfloat, jfloat)

STATIC_NATIVE(void, nativePostScale, jlong handle, jfloat sx, jfloat sy, jfloat sz) {
    if (SkM44* matrix = SELF(handle)) {
        // Puts the scale on the left, so it acts after the existing matrix and scales its offsets
        // too. With an offset of 5 and a scale of 2, the offset becomes 10, whereas preScale would
        // leave it at 5.
        matrix->postConcat(SkM44::Scale(sx, sy, sz));
    }
}

STATIC_NATIVE(void, nativeSetScaleWithScale, jlong handle, jfloat scale) {
    if (SkM44* matrix = SELF(handle)) {
        matrix->setScale(scale, scale, scale);
    }
}

STATIC_NATIVE(void, nativePreScaleWithScale, jlong handle, jfloat scale) {
    if (SkM44* matrix = SELF(handle)) {
        matrix->preScale(scale, scale, scale);
    }
}

STATIC_NATIVE(void, nativePostScaleWithScale, jlong handle, jfloat scale) {
    if (SkM44* matrix = SELF(handle)) {
        matrix->postConcat(SkM44::Scale(scale, scale, scale));
    }
}

STATIC_NATIVE(void, nativeSetRotateDegreesAbout, jlong handle, jfloat x, jfloat y, jfloat z,
              jfloat degrees) {
    if (SkM44* matrix = SELF(handle)) {
        // Skia expects radians: 90 degrees become about 1.5708. The axis may have any length above
        // zero, as setRotate normalizes it; a zero axis gives the identity.
        matrix->setRotate({x, y, z}, degrees * 3.1415927f / 180);
    }
}

STATIC_NATIVE(void, nativeSetRotateAbout, jlong handle, jfloat x, jfloat y, jfloat z,
              jfloat radians) {
    if (SkM44* matrix = SELF(handle)) {
        matrix->setRotate({x, y, z}, radians);
    }
}

STATIC_NATIVE(void, nativeSetRotateAboutUnit, jlong handle, jfloat x, jfloat y, jfloat z,
              jfloat radians) {
    if (SkM44* matrix = SELF(handle)) {
        // Skips the normalization, so the host must pass an axis of length 1, such as (0, 0, 1).
        matrix->setRotateUnit({x, y, z}, radians);
    }
}

STATIC_NATIVE(void, nativeSetConcat, jlong handle, jlong a, jlong b) {
    SkM44* matrix = nullptr;
    SkM44* first = nullptr;
    SkM44* second = nullptr;
    if (SELF.Find(handle, matrix) && SELF.Find(a, first) && SELF.Find(b, second)) {
        matrix->setConcat(*first, *second);
    }
}

STATIC_NATIVE(void, nativePreConcat, jlong handle, jlong other) {
    SkM44* matrix = nullptr;
    SkM44* factor = nullptr;
    if (SELF.Find(handle, matrix) && SELF.Find(other, factor)) {
        // The factor goes on the right and so acts before the existing matrix; in nativePostConcat
        // it goes on the left and acts after it.
        matrix->preConcat(*factor);
    }
}

STATIC_NATIVE(void, nativePostConcat, jlong handle, jlong other) {
    SkM44* matrix = nullptr;
    SkM44* factor = nullptr;
    if (SELF.Find(handle, matrix) && SELF.Find(other, factor)) {
        matrix->postConcat(*factor);
    }
}

STATIC_NATIVE(jboolean, nativeInvert, jlong handle, jlong inverse) {
    SkM44* matrix = nullptr;
    SkM44* output = nullptr;
    // False if a handle is 0 or the matrix has no inverse. In the latter case Skia leaves `output`
    // as it was, so the host must test the result before using it.
    return SELF.Find(handle, matrix) && SELF.Find(inverse, output) && matrix->invert(output);
}

STATIC_NATIVE(jdouble, nativeDeterminant, jlong handle) {
    const SkM44* matrix = SELF(handle);
    // A mirroring matrix can have the determinant -1 as well, so this value alone does not tell
    // the host that the handle was 0.
    return matrix != nullptr ? Determinant(*matrix) : -1;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_utils_Matrix44_00024Matrix44Cleaner

STATIC_NATIVE(void, nativeMatrix44Release, jlong handle) {
    // Deletes at once, on the calling thread. Handle 0 gives null, which delete ignores. The host
    // must not use the handle afterwards.
    delete SELF(handle);
}
