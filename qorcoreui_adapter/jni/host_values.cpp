/*
 * Moves rectangles, points, pixel maps and font metrics between host objects and native values.
 * Readers and writers check for null, obtain field ids from caches that last as long as the
 * library, and then access the fields by id. Objects for the host come from HostClass, which looks
 * up a class and its constructor once and keeps them. A missing field or class leaves the virtual
 * machine's exception pending, so a caller should return to the host soon after a failure.
 */
#include "qorcoreui_adapter/jni/host_values.h"

#include <atomic>

#include "base/logger.h"
#include "platform/image/pixel_map_manager.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/jni/host_fields.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR::HostValues {
namespace {

using RectFields = HostFields<4>;

// The order left, top, right, bottom fixes which id stands at which index below: ids[2] is the
// right edge. Float and int rectangles need separate caches, because a field lookup must match the
// type.
RectFields g_rectFields({{{"left", "F"}, {"top", "F"}, {"right", "F"}, {"bottom", "F"}}});
RectFields g_intRectFields({{{"left", "I"}, {"top", "I"}, {"right", "I"}, {"bottom", "I"}}});
HostFields g_pointFields(std::array<HostField, 1>{{{"position", "[F"}}});
HostFields g_pixelMapHolderFields(std::array<HostField, 1>{{{"mNativePlatformBitmapPtr", "J"}}});
InheritedField g_pixelMapField("nativeImagePixelMap", "J");

/// Finds the ids of the rectangle fields of `object`. Logs an error and returns false if it is null
/// or lacks a field.
bool FindRectFields(JNIEnv* env, jobject object, const char* logPrefix, RectFields& fields,
                    RectFields::Ids& ids) {
    // FindOf asks the object for its class, which needs an object that is not null, so this test
    // comes first.
    if (object == nullptr) {
        LogError("%s jni: Get rectangle java class failed", logPrefix);
        return false;
    }
    if (!fields.FindOf(env, object, ids)) {
        LogError("%s jni: Get rectangle java field failed", logPrefix);
        return false;
    }
    return true;
}

/// Returns the array with x and y of `point`, which may not be null. Logs an error and returns null
/// if the point has no such array, or if the array has less than two elements.
jfloatArray FindPosition(JNIEnv* env, jobject point, const PointMessages& messages) {
    std::array<jfieldID, 1> ids;
    if (!RequireTrue(g_pointFields.FindOf(env, point, ids), messages.noField)) {
        return nullptr;
    }
    const auto position = static_cast<jfloatArray>(env->GetObjectField(point, ids[0]));
    // Checking the length here lets callers copy two elements without an
    // ArrayIndexOutOfBoundsException.
    return RequireTrue(HasElements(env, position, 2), messages.tooShort) ? position : nullptr;
}

/// A host class of which the engine creates objects. It is looked up with the first object, and
/// stays loaded from then on.
class HostClass {
public:
    // `name` has the form that FindClass takes, with slashes between packages and a dollar sign
    // before a nested class. The strings are not copied and must outlive the object; literals do.
    constexpr HostClass(const char* name, const char* signature)
        : name_(name), signature_(signature) {}

    /// Creates an object. If the host lacks the class or the constructor, returns null and leaves
    /// the virtual machine's error pending.
    template <typename... Arguments>
    jobject New(JNIEnv* env, Arguments... arguments) {
        const bool isFound = class_ != nullptr || Find(env);
        // The arguments go through C varargs, where nothing checks them against `signature_`.
        // Their number and types must match it: four ints for "(IIII)V", five floats for
        // "(FFFFF)V".
        return isFound ? env->NewObject(class_, constructor_, arguments...) : nullptr;
    }

private:
    /// Looks up the class and its constructor. Two threads may do this at the same time: both
    /// find the same.
    bool Find(JNIEnv* env) {
        const jclass found = env->FindClass(name_);
        if (found == nullptr) {
            return false;
        }
        // Stored before `class_`, because New takes a class that is not null as the sign that both
        // are ready. In the reverse order, another thread could create an object with a null
        // constructor.
        constructor_ = env->GetMethodID(found, "<init>", signature_);
        if (constructor_ != nullptr) {
            // FindClass returns a local reference, which ends with the native call. The global one
            // can be used by later calls and other threads, and keeps the class loaded, without
            // which the constructor's id would become invalid.
            class_ = static_cast<jclass>(env->NewGlobalRef(found));
        }
        env->DeleteLocalRef(found);
        return class_ != nullptr;
    }

    const char* name_;
    const char* signature_;  // of the constructor
    std::atomic<jmethodID> constructor_{nullptr};
    std::atomic<jclass> class_{nullptr};
};

HostClass g_rectClass("kivo/qor/utils/Rect", "(IIII)V");
HostClass g_fontMetricsClass("kivo/qor/render/Paint$FontMetrics", "(FFFFF)V");

}  // namespace

bool ReadRect(JNIEnv* env, jobject source, const char* logPrefix, Rect& rect) {
    RectFields::Ids ids;
    if (!FindRectFields(env, source, logPrefix, g_rectFields, ids)) {
        return false;
    }
    const float left = env->GetFloatField(source, ids[0]);
    const float top = env->GetFloatField(source, ids[1]);
    const float right = env->GetFloatField(source, ids[2]);
    const float bottom = env->GetFloatField(source, ids[3]);
    // Equal edges count as no area: left 5 and right 5 are refused. `rect` is not touched on
    // failure.
    if (left >= right || top >= bottom) {
        LogError("%s jni: Get rectangle java invalid field(left %f top %f right %f bottom %f)",
                 logPrefix, left, top, right, bottom);
        return false;
    }
    // Converts edges to position and size: 5, 5, 25, 15 become Rect(5, 5, 20, 10).
    rect = Rect(left, top, right - left, bottom - top);
    return true;
}

bool WriteRect(JNIEnv* env, jobject target, const char* logPrefix, const SkRect& rect) {
    RectFields::Ids ids;
    if (!FindRectFields(env, target, logPrefix, g_rectFields, ids)) {
        return false;
    }
    // Edges are written as they are, even if they enclose no area. The float version of ReadRect
    // would refuse to read such a rectangle back.
    env->SetFloatField(target, ids[0], rect.fLeft);
    env->SetFloatField(target, ids[1], rect.fTop);
    env->SetFloatField(target, ids[2], rect.fRight);
    env->SetFloatField(target, ids[3], rect.fBottom);
    return true;
}

bool ReadRect(JNIEnv* env, jobject source, const char* logPrefix, SkIRect& rect) {
    RectFields::Ids ids;
    if (!FindRectFields(env, source, logPrefix, g_intRectFields, ids)) {
        return false;
    }
    // SkIRect stores edges, so nothing is subtracted, and reversed or equal edges reach the caller
    // unchanged.
    rect = SkIRect::MakeLTRB(env->GetIntField(source, ids[0]), env->GetIntField(source, ids[1]),
                             env->GetIntField(source, ids[2]), env->GetIntField(source, ids[3]));
    return true;
}

bool WriteRect(JNIEnv* env, jobject target, const char* logPrefix, const SkIRect& rect) {
    RectFields::Ids ids;
    if (!FindRectFields(env, target, logPrefix, g_intRectFields, ids)) {
        return false;
    }
    env->SetIntField(target, ids[0], rect.fLeft);
    env->SetIntField(target, ids[1], rect.fTop);
    env->SetIntField(target, ids[2], rect.fRight);
    env->SetIntField(target, ids[3], rect.fBottom);
    return true;
}

bool ReadPoint(JNIEnv* env, jobject source, const PointMessages& messages, QORPoint& point) {
    if (source == nullptr) {
        LogError("jclass is a nullptr");
        return false;
    }
    const jfloatArray position = FindPosition(env, source, messages);
    if (position == nullptr) {
        return false;
    }
    float values[2];
    env->GetFloatArrayRegion(position, 0, 2, values);
    point = {values[0], values[1]};
    return true;
}

bool WritePoint(JNIEnv* env, jobject target, const PointMessages& messages, const QORPoint& point) {
    if (target == nullptr) {
        LogError("Canvas jni: Get point java class failed");
        return false;
    }
    const jfloatArray position = FindPosition(env, target, messages);
    if (position == nullptr) {
        return false;
    }
    const float values[] = {point.x, point.y};
    // Writes into the host's existing array, so others who hold that array see the new point.
    // Elements after the second keep their values.
    env->SetFloatArrayRegion(position, 0, 2, values);
    return true;
}

PlatformBitmap* ReadPixelMapHolder(JNIEnv* env, jobject source, const char* logPrefix) {
    if (source == nullptr) {
        LogError("%s jni: jBitmap is null", logPrefix);
        return nullptr;
    }
    std::array<jfieldID, 1> ids;
    // Without the field the result is null and the NoSuchFieldError stays pending. Unlike for a
    // null source, nothing is logged here.
    return g_pixelMapHolderFields.FindOf(env, source, ids)
               ? FromHandle<PlatformBitmap>(env->GetLongField(source, ids[0]))
               : nullptr;
}

Media::PixelMap* ReadPixelMap(JNIEnv* env, jobject source, const char* messageIfNull) {
    if (source == nullptr) {
        LogError("%s", messageIfNull);
        return nullptr;
    }
    const jfieldID field = g_pixelMapField.FindOf(env, source);
    // GetLongField needs a valid id, so a missing field is treated as manager 0, which leads to
    // null below.
    const jlong manager = field != nullptr ? env->GetLongField(source, field) : 0;
    // Get() hands out a plain pointer and no share in the pixels. It is good only while the
    // manager holds them, so a caller must not keep it beyond the host object's life.
    return manager == 0 ? nullptr : FromHandle<Media::PixelMapManager>(manager)->pixelMap.Get();
}

jobject NewRect(JNIEnv* env, int left, int top, int right, int bottom) {
    return g_rectClass.New(env, left, top, right, bottom);
}

jobject NewFontMetrics(JNIEnv* env, const QORPaint::FontMetrics& metrics) {
    // The order is that of the host's constructor. As the five values are all floats, a swap would
    // go unnoticed by the compiler and by JNI.
    return g_fontMetricsClass.New(env, metrics.top, metrics.ascent, metrics.descent, metrics.bottom,
                                  metrics.leading);
}

}  // namespace KIVO::QOR::HostValues
