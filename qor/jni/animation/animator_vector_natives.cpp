/*
 * Lets the host create an animator for vector graphics and give it the change from one SVG path to
 * another. The path data arrives as an array of strings and an array of lengths, which are checked
 * and parsed before the animator sees them. If any step fails, the animator is not called.
 */
#include <algorithm>
#include <string>

#include "kivo_qor_animation_AnimatorVector.h"
#include "qor/animation/view_vector_animator.h"
#include "qor/component/ui_component.h"
#include "qor/element/vector_element_utils.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<ViewVectorAnimator> SELF;

/// Indices in the host's array of strings. FROM and TO are also indices in its array of lengths.
enum PathString : jsize { FROM, TO, NAME, STRING_COUNT };

// `index` must lie within the array, as JNI raises an exception otherwise. The caller checks the
// array for STRING_COUNT elements first.
std::string ReadString(JNIEnv* env, jobjectArray strings, PathString index) {
    return JStringToString(env, static_cast<jstring>(env->GetObjectArrayElement(strings, index)));
}

/// Parses the first `length` characters of an SVG path. If that fails, returns false and logs an
/// error with `shapeName`.
bool Parse(const std::string& text, jint length, const char* shapeName,
           ViewVectorAnimator::Data& data) {
    // A negative length counts as 0, so -5 asks for no characters. The log below still shows the
    // -5.
    const auto [failed, reason] =
        VectorElementUtils::GetPathDataFromString(data, text, std::max(length, 0));
    if (failed) {
        LogError("parser %s error[%s]-%d", shapeName, text.c_str(), length);
    }
    return !failed;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_animation_AnimatorVector

STATIC_NATIVE(jlong, nativeGetVectorAnimatorHandle) {
    return ToHandle(new ViewVectorAnimator());
}

SETTER(nativeSetTarget, jlong, SetTarget)
CALL(void, nativeResetAnimator, Reset)
SETTER(nativeSetVectorRotation, jfloat, SetVectorRotation)
GETTER(nativeGetVectorRotation, jfloat, GetVectorRotation)

STATIC_NATIVE(void, nativeSetVectorPathData, jlong handle, jlong element, jlong path,
              jobjectArray strings, jintArray lengthArray) {
    // One length each for FROM and TO; the name has none.
    jint lengths[2];
    if (handle == 0 || element == 0 || path == 0 || !HasElements(env, strings, STRING_COUNT) ||
        !ReadFirstElements(env, lengthArray, lengths)) {
        return;
    }
    const std::string fromText = ReadString(env, strings, FROM);
    const std::string toText = ReadString(env, strings, TO);
    ViewVectorAnimator::Data from;
    ViewVectorAnimator::Data to;
    // If the first path fails, the second is not parsed, so at most one error is logged.
    if (!Parse(fromText, lengths[FROM], "fdatapath", from) ||
        !Parse(toText, lengths[TO], "tdatapath", to)) {
        return;
    }
    const std::string name = ReadString(env, strings, NAME);
    LogDebug("updatePath pathname[%s][%s]->[%s]", name.c_str(), fromText.c_str(), toText.c_str());
    // The handles can be dereferenced because zero was ruled out at the top.
    SELF(handle)->UpdateVectorPathData(*FromHandle<VectorElement::Path>(path), from, to,
                                       *FromHandle<VectorElement>(element), name);
}
