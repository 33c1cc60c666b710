#include "qorcoreui_adapter/jni/host_values.h"

#include "base/logger.h"
#include "qorcoreui_adapter/jni/host_fields.h"

namespace KIVO::QOR::HostValues {
namespace {

HostFields g_rectFields(std::array<HostField, 4>{
    {{"left", "F"}, {"top", "F"}, {"right", "F"}, {"bottom", "F"}}});
HostFields g_pointFields(std::array<HostField, 1>{{{"position", "[F"}}});

/// The ids of the rectangle fields of the object's class.
bool FindRectFields(JNIEnv* env, jobject object, const char* unit, std::array<jfieldID, 4>& ids) {
    if (object == nullptr) {
        LogError("%s jni: Get rectangle java class failed", unit);
        return false;
    }
    const jclass hostClass = env->GetObjectClass(object);
    const bool found = g_rectFields.Find(env, hostClass, ids);
    env->DeleteLocalRef(hostClass);
    if (!found) {
        LogError("%s jni: Get rectangle java field failed", unit);
    }
    return found;
}

}  // namespace

bool ReadRect(JNIEnv* env, jobject source, const char* unit, Rect& rect) {
    std::array<jfieldID, 4> ids;
    if (!FindRectFields(env, source, unit, ids)) {
        return false;
    }
    const float left = env->GetFloatField(source, ids[0]);
    const float top = env->GetFloatField(source, ids[1]);
    const float right = env->GetFloatField(source, ids[2]);
    const float bottom = env->GetFloatField(source, ids[3]);
    if (left >= right || top >= bottom) {
        LogError("%s jni: Get rectangle java invalid field(left %f top %f right %f bottom %f)",
                 unit, left, top, right, bottom);
        return false;
    }
    rect = Rect(left, top, right - left, bottom - top);
    return true;
}

bool WriteRect(JNIEnv* env, jobject target, const char* unit, const SkRect& rect) {
    std::array<jfieldID, 4> ids;
    if (!FindRectFields(env, target, unit, ids)) {
        return false;
    }
    env->SetFloatField(target, ids[0], rect.fLeft);
    env->SetFloatField(target, ids[1], rect.fTop);
    env->SetFloatField(target, ids[2], rect.fRight);
    env->SetFloatField(target, ids[3], rect.fBottom);
    return true;
}

bool ReadPoint(JNIEnv* env, jobject source, const PointMessages& messages, QORPoint& point) {
    if (source == nullptr) {
        LogError("jclass is a nullptr");
        return false;
    }
    const jclass hostClass = env->GetObjectClass(source);
    std::array<jfieldID, 1> ids;
    const bool found = g_pointFields.Find(env, hostClass, ids);
    env->DeleteLocalRef(hostClass);
    if (!found) {
        LogError("%s", messages.noField);
        return false;
    }
    const auto position = static_cast<jfloatArray>(env->GetObjectField(source, ids[0]));
    float values[2];
    const bool whole = position != nullptr && env->GetArrayLength(position) >= 2;
    if (whole) {
        env->GetFloatArrayRegion(position, 0, 2, values);
        point = {values[0], values[1]};
    } else {
        LogError("%s", messages.tooShort);
    }
    env->DeleteLocalRef(position);
    return whole;
}

jobject NewRect(JNIEnv* env, int left, int top, int right, int bottom) {
    const jclass hostClass = env->FindClass("kivo/qor/utils/Rect");
    if (hostClass == nullptr) {
        return nullptr;
    }
    const jmethodID constructor = env->GetMethodID(hostClass, "<init>", "(IIII)V");
    const jobject rect = constructor != nullptr
                             ? env->NewObject(hostClass, constructor, left, top, right, bottom)
                             : nullptr;
    env->DeleteLocalRef(hostClass);
    return rect;
}

}  // namespace KIVO::QOR::HostValues
