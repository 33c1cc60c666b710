#pragma once

#include <jni.h>

#include "include/core/SkBlendMode.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class PlatformBitmap;

/// Functions that read, write and create value objects of the host, such as rectangles and points.
/// An object that is read or written may be of any class that has the required fields. On failure,
/// the functions return false or null.
///
/// Reading or writing an object leaves up to two local references, which end when the native
/// returns. Deleting them earlier would make reading an object slower by a third. To read objects
/// in a loop or outside a native, push a local frame.
namespace HostValues {

/// Reads the float fields left, top, right and bottom. Returns false if the rectangle has no area.
/// Log messages begin with `logPrefix`, here and below.
bool ReadRect(JNIEnv* env, jobject source, const char* logPrefix, Rect& rect);
/// Writes the float fields left, top, right and bottom.
bool WriteRect(JNIEnv* env, jobject target, const char* logPrefix, const SkRect& rect);

/// Reads the int fields left, top, right and bottom. The rectangle may be without area.
bool ReadRect(JNIEnv* env, jobject source, const char* logPrefix, SkIRect& rect);
bool WriteRect(JNIEnv* env, jobject target, const char* logPrefix, const SkIRect& rect);

/// The log messages for a point that can't be read or written.
struct PointMessages {
    const char* noField;   // The object has no field `position`.
    const char* tooShort;  // The array in that field is null or has less than two elements.
};

/// Reads x and y, the first two elements of the float array `position`.
bool ReadPoint(JNIEnv* env, jobject source, const PointMessages& messages, QORPoint& point);
/// Writes the first two elements of the float array `position`.
bool WritePoint(JNIEnv* env, jobject target, const PointMessages& messages, const QORPoint& point);

/// Returns the bitmap of a PixelMapHolder, or null if it has none.
PlatformBitmap* ReadPixelMapHolder(JNIEnv* env, jobject source, const char* logPrefix);

/// Returns the pixels of a host's PixelMap, or null if it has none. The host object keeps them
/// alive. Logs `messageIfNull` if `source` is null.
Media::PixelMap* ReadPixelMap(JNIEnv* env, jobject source, const char* messageIfNull);

/// Returns whether `mode` is the number of an SkBlendMode.
inline bool IsBlendMode(jint mode) {
    return mode >= 0 && mode <= static_cast<jint>(SkBlendMode::kLastMode);
}

// These create host objects. They return null if the host lacks the class.

jobject NewRect(JNIEnv* env, int left, int top, int right, int bottom);
jobject NewFontMetrics(JNIEnv* env, const QORPaint::FontMetrics& metrics);

}  // namespace HostValues

}  // namespace KIVO::QOR
