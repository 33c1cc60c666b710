#pragma once

#include <jni.h>

#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// Value objects of the host, read from and written into any class that has the fields. A failure
/// is logged and answered with false or null.
namespace HostValues {

/// Float fields left, top, right and bottom. `unit` begins the log lines. A rectangle without area
/// is refused.
bool ReadRect(JNIEnv* env, jobject source, const char* unit, Rect& rect);
/// Into the same four fields.
bool WriteRect(JNIEnv* env, jobject target, const char* unit, const SkRect& rect);

/// What a unit says of a point that it cannot read.
struct PointMessages {
    const char* noField;
    const char* tooShort;
};

/// The first two elements of the float array "position".
bool ReadPoint(JNIEnv* env, jobject source, const PointMessages& messages, QORPoint& point);

/// A new host rectangle of whole pixels; null when the host has no such class.
jobject NewRect(JNIEnv* env, int left, int top, int right, int bottom);

}  // namespace HostValues

}  // namespace KIVO::QOR
