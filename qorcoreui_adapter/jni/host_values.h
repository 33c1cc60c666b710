#pragma once

#include <jni.h>

#include "include/core/SkBlendMode.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class PlatformBitmap;

/// Value objects of the host, read from and written into any class that has the fields. A failure
/// is logged, and the function returns false or null.
///
/// An object takes up to two local references, which the virtual machine drops as the native
/// returns: to delete them one by one would make the reading a third slower. Whoever reads
/// in a loop, or outside a native, pushes a local frame.
namespace HostValues {

/// Float fields left, top, right and bottom. `unit` begins the log lines. A rectangle without area
/// is refused.
bool ReadRect(JNIEnv* env, jobject source, const char* unit, Rect& rect);
/// Into the same four fields.
bool WriteRect(JNIEnv* env, jobject target, const char* unit, const SkRect& rect);

/// Int fields left, top, right and bottom. A rectangle without area is as good as any.
bool ReadRect(JNIEnv* env, jobject source, const char* unit, SkIRect& rect);
bool WriteRect(JNIEnv* env, jobject target, const char* unit, const SkIRect& rect);

/// What a unit says of a point that it cannot read or write.
struct PointMessages {
    const char* noField;
    const char* tooShort;
};

/// The first two elements of the float array "position".
bool ReadPoint(JNIEnv* env, jobject source, const PointMessages& messages, QORPoint& point);
/// Into the same two elements.
bool WritePoint(JNIEnv* env, jobject target, const PointMessages& messages, const QORPoint& point);

/// The bitmap behind a host's PixelMapHolder; null when there is none. `unit` begins the log lines.
PlatformBitmap* ReadPixelMapHolder(JNIEnv* env, jobject source, const char* unit);

/// The pixels behind a host's PixelMap, which the host object keeps; null when there are none.
/// `noObject` is logged for a null object.
Media::PixelMap* ReadPixelMap(JNIEnv* env, jobject source, const char* noObject);

/// Whether there is a blend mode of that number.
inline bool IsBlendMode(jint mode) {
    return mode >= 0 && mode <= static_cast<jint>(SkBlendMode::kLastMode);
}

// New host objects; null when the host lacks their class.

/// A rectangle of whole pixels.
jobject NewRect(JNIEnv* env, int left, int top, int right, int bottom);
jobject NewFontMetrics(JNIEnv* env, const QORPaint::FontMetrics& metrics);

}  // namespace HostValues

}  // namespace KIVO::QOR
