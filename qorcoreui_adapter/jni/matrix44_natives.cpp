#include "base/logger.h"
#include "include/core/SkM44.h"
#include "kivo_qor_utils_Matrix44.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr int SIZE = 4;

/// What a matrix does besides nothing.
enum Type : int { IDENTITY = 0, TRANSLATE = 1, SCALE = 2, AFFINE = 4, PERSPECTIVE = 8 };

/// Null, with a log line, for 0.
SkM44* MatrixOf(jlong handle) {
    if (handle == 0) {
        LogError("Matrix44 jni: SkMatrix44 is nullptr");
    }
    return FromHandle<SkM44>(handle);
}

int TypeOf(const SkM44& matrix) {
    if (matrix.row(3) != SkV4{0, 0, 0, 1}) {
        return TRANSLATE | SCALE | AFFINE | PERSPECTIVE;
    }
    int type = IDENTITY;
    for (int row = 0; row < 3; ++row) {
        for (int col = 0; col < SIZE; ++col) {
            const float value = matrix.rc(row, col);
            if (row == col) {
                type |= value != 1 ? SCALE : IDENTITY;
            } else if (value != 0) {
                type |= col == 3 ? TRANSLATE : AFFINE;
            }
        }
    }
    return type;
}

bool IsElement(jint row, jint col) {
    return row >= 0 && row < SIZE && col >= 0 && col < SIZE;
}

float Get(jlong handle, jint row, jint col) {
    const SkM44* matrix = MatrixOf(handle);
    return matrix != nullptr && IsElement(row, col) ? matrix->rc(row, col) : 0;
}

void Set(jlong handle, jint row, jint col, float value) {
    SkM44* matrix = MatrixOf(handle);
    if (matrix != nullptr && IsElement(row, col)) {
        matrix->setRC(row, col, value);
    }
}

double Determinant(const SkM44& matrix) {
    // By pairs of columns, upper and lower half each.
    const auto minor = [&matrix](int row, int a, int b) {
        return double{matrix.rc(row, a)} * matrix.rc(row + 1, b) -
               double{matrix.rc(row, b)} * matrix.rc(row + 1, a);
    };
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
    const SkM44* matrix = MatrixOf(src);
    return matrix != nullptr ? ToHandle(new SkM44(*matrix)) : 0;
}

STATIC_NATIVE(jlong, nativeGetMatrix44HandleWithTwoMatrix, jlong a, jlong b) {
    const SkM44* first = MatrixOf(a);
    const SkM44* second = first != nullptr ? MatrixOf(b) : nullptr;
    return second != nullptr ? ToHandle(new SkM44(*first, *second)) : 0;
}

/// A query that is true when the matrix does nothing but what `types` allows.
#define ONLY(name, types)                                              \
    STATIC_NATIVE(jboolean, name, jlong handle) {                      \
        const SkM44* matrix = MatrixOf(handle);                        \
        return matrix != nullptr && (TypeOf(*matrix) & ~(types)) == 0; \
    }
ONLY(nativeIsIdentity, IDENTITY)
ONLY(nativeIsTranslate, TRANSLATE)
ONLY(nativeIsScaleTranslate, SCALE | TRANSLATE)
ONLY(nativeIsScale, SCALE)
#undef ONLY

STATIC_NATIVE(jboolean, nativeHasPerspective, jlong handle) {
    const SkM44* matrix = MatrixOf(handle);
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
    Set(handle, row, col, static_cast<float>(value));
}

/// The native's name, its arguments, and what becomes of `matrix`.
#define CHANGE(name, parameters, ...)                                   \
    STATIC_NATIVE(void, name, jlong handle QOR_PARAMETERS parameters) { \
        if (SkM44* matrix = MatrixOf(handle)) {                         \
            __VA_ARGS__;                                                \
        }                                                               \
    }

CHANGE(nativeSetIdentity, (), matrix->setIdentity())
CHANGE(nativeReset, (), matrix->setIdentity())
CHANGE(nativeTranspose, (), *matrix = matrix->transpose())
CHANGE(nativeSetTranslate, (jfloat dx, jfloat dy, jfloat dz), matrix->setTranslate(dx, dy, dz))
CHANGE(nativePreTranslate, (jfloat dx, jfloat dy, jfloat dz), matrix->preTranslate(dx, dy, dz))
CHANGE(nativePostTranslate, (jfloat dx, jfloat dy, jfloat dz), matrix->postTranslate(dx, dy, dz))
CHANGE(nativeSetScale, (jfloat sx, jfloat sy, jfloat sz), matrix->setScale(sx, sy, sz))
CHANGE(nativePreScale, (jfloat sx, jfloat sy, jfloat sz), matrix->preScale(sx, sy, sz))
CHANGE(nativePostScale, (jfloat sx, jfloat sy, jfloat sz),
       matrix->postConcat(SkM44::Scale(sx, sy, sz)))
CHANGE(nativeSetScaleWithScale, (jfloat scale), matrix->setScale(scale, scale, scale))
CHANGE(nativePreScaleWithScale, (jfloat scale), matrix->preScale(scale, scale, scale))
CHANGE(nativePostScaleWithScale, (jfloat scale),
       matrix->postConcat(SkM44::Scale(scale, scale, scale)))
CHANGE(nativeSetRotateDegreesAbout, (jfloat x, jfloat y, jfloat z, jfloat degrees),
       matrix->setRotate({x, y, z}, degrees * 3.1415927f / 180))
CHANGE(nativeSetRotateAbout, (jfloat x, jfloat y, jfloat z, jfloat radians),
       matrix->setRotate({x, y, z}, radians))
CHANGE(nativeSetRotateAboutUnit, (jfloat x, jfloat y, jfloat z, jfloat radians),
       matrix->setRotateUnit({x, y, z}, radians))
#undef CHANGE

STATIC_NATIVE(void, nativeSetConcat, jlong handle, jlong a, jlong b) {
    SkM44* matrix = MatrixOf(handle);
    const SkM44* first = matrix != nullptr ? MatrixOf(a) : nullptr;
    const SkM44* second = first != nullptr ? MatrixOf(b) : nullptr;
    if (second != nullptr) {
        matrix->setConcat(*first, *second);
    }
}

STATIC_NATIVE(void, nativePreConcat, jlong handle, jlong other) {
    SkM44* matrix = MatrixOf(handle);
    const SkM44* factor = matrix != nullptr ? MatrixOf(other) : nullptr;
    if (factor != nullptr) {
        matrix->preConcat(*factor);
    }
}

STATIC_NATIVE(void, nativePostConcat, jlong handle, jlong other) {
    SkM44* matrix = MatrixOf(handle);
    const SkM44* factor = matrix != nullptr ? MatrixOf(other) : nullptr;
    if (factor != nullptr) {
        matrix->postConcat(*factor);
    }
}

STATIC_NATIVE(jboolean, nativeInvert, jlong handle, jlong inverse) {
    const SkM44* matrix = MatrixOf(handle);
    SkM44* output = matrix != nullptr ? MatrixOf(inverse) : nullptr;
    return output != nullptr && matrix->invert(output);
}

STATIC_NATIVE(jdouble, nativeDeterminant, jlong handle) {
    const SkM44* matrix = MatrixOf(handle);
    return matrix != nullptr ? Determinant(*matrix) : -1;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_utils_Matrix44_00024Matrix44Cleaner

STATIC_NATIVE(void, nativeMatrix44Release, jlong handle) {
    delete MatrixOf(handle);
}
