#pragma once

#include <jni.h>

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

#include "base/logger.h"

namespace KIVO::QOR {

/// For a type of host array: the type of its elements, and the JNI functions that read, write and
/// create such arrays.
template <typename Array>
struct JniArray;
/// For a type of elements: the type of the host arrays that hold them.
template <typename Element>
struct JniArrayOf;

#define QOR_JNI_ARRAY(array, element, Name)                            \
    template <>                                                        \
    struct JniArray<array> {                                           \
        using Element = element;                                       \
        static constexpr auto Read = &JNIEnv::Get##Name##ArrayRegion;  \
        static constexpr auto Write = &JNIEnv::Set##Name##ArrayRegion; \
        static constexpr auto New = &JNIEnv::New##Name##Array;         \
    };                                                                 \
    template <>                                                        \
    struct JniArrayOf<element> {                                       \
        using Type = array;                                            \
    };
QOR_JNI_ARRAY(jbooleanArray, jboolean, Boolean)
QOR_JNI_ARRAY(jbyteArray, jbyte, Byte)
QOR_JNI_ARRAY(jcharArray, jchar, Char)
QOR_JNI_ARRAY(jshortArray, jshort, Short)
QOR_JNI_ARRAY(jintArray, jint, Int)
QOR_JNI_ARRAY(jlongArray, jlong, Long)
QOR_JNI_ARRAY(jfloatArray, jfloat, Float)
QOR_JNI_ARRAY(jdoubleArray, jdouble, Double)
#undef QOR_JNI_ARRAY

/// Returns false if the array is null or has less than `count` elements.
inline bool HasElements(JNIEnv* env, jarray array, size_t count) {
    return array != nullptr && static_cast<size_t>(env->GetArrayLength(array)) >= count;
}

/// Returns all elements. Null has none.
template <typename Array>
std::vector<typename JniArray<Array>::Element> ReadArray(JNIEnv* env, Array array) {
    std::vector<typename JniArray<Array>::Element> elements;
    if (array != nullptr) {
        elements.resize(env->GetArrayLength(array));
        (env->*JniArray<Array>::Read)(array, 0, static_cast<jsize>(elements.size()),
                                      elements.data());
    }
    return elements;
}

/// Copies `count` elements, beginning with the element at `offset`. Returns null if the host's
/// array is null or does not hold them all. T may be any type that has the size of the elements.
template <typename T, typename Array>
std::unique_ptr<T[]> CopyRange(JNIEnv* env, Array array, int64_t offset, int64_t count) {
    using Element = typename JniArray<Array>::Element;
    static_assert(sizeof(T) == sizeof(Element));
    if (offset < 0 || count < 0 || !HasElements(env, array, offset + count)) {
        return nullptr;
    }
    std::unique_ptr<T[]> elements(new T[count]);
    (env->*JniArray<Array>::Read)(array, static_cast<jsize>(offset), static_cast<jsize>(count),
                                  reinterpret_cast<Element*>(elements.get()));
    return elements;
}

/// Reads the first N elements. If the array is null or shorter, returns false and leaves `elements`
/// as they are.
template <typename Array, size_t N>
bool ReadFirstElements(JNIEnv* env, Array array, typename JniArray<Array>::Element (&elements)[N]) {
    if (!HasElements(env, array, N)) {
        return false;
    }
    (env->*JniArray<Array>::Read)(array, 0, N, elements);
    return true;
}

/// Writes `count` elements to the beginning of the array. If the array is null or shorter, returns
/// false and writes nothing.
template <typename Array>
bool WriteArray(JNIEnv* env, Array array, const typename JniArray<Array>::Element* elements,
                size_t count) {
    if (!HasElements(env, array, count)) {
        return false;
    }
    (env->*JniArray<Array>::Write)(array, 0, static_cast<jsize>(count), elements);
    return true;
}

// These create host arrays. They return null if the host has no memory; its OutOfMemoryError is
// pending then.

/// If `failure` is not null, it is logged when the array can't be created.
template <typename Element, typename Array = typename JniArrayOf<Element>::Type>
Array NewArray(JNIEnv* env, std::span<const Element> elements, const char* failure = nullptr) {
    const Array array = (env->*JniArray<Array>::New)(static_cast<jsize>(elements.size()));
    if (array != nullptr) {
        WriteArray(env, array, elements.data(), elements.size());
    } else if (failure != nullptr) {
        LogError("%s", failure);
    }
    return array;
}

template <typename Element>
auto NewArray(JNIEnv* env, std::initializer_list<Element> elements, const char* failure = nullptr) {
    return NewArray<Element>(env, std::span(elements.begin(), elements.size()), failure);
}

// These two do the same as NewArray. Callers outside the engine may rely on their names.

jintArray NintArray2JintArray(JNIEnv* env, const std::vector<int>& elements);
jlongArray NlongArray2JLongArray(JNIEnv* env, const std::vector<unsigned long>& elements);

}  // namespace KIVO::QOR
