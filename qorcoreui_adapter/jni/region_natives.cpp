/*
 * Gives the host Skia's integer regions: creating, combining, moving and testing them, and
 * converting them to and from paths. A handle points directly to an SkRegion, which lives from
 * nativeGetRegionHandle to nativeRegionRelease. SELF looks up the regions, logs an error for
 * handle 0, and makes the native return false or do nothing. Natives with several arguments join
 * their checks with `&&`, so the first failure ends the call before the region is changed, and
 * only that failure is logged.
 */
#include <algorithm>
#include <limits>

#include "include/core/SkRegion.h"
#include "kivo_qor_render_Region.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<SkRegion> SELF{"Region jni: SkRegion is nullptr"};
/// Begins the messages about rectangles of the host.
constexpr const char* LOG_PREFIX = "Region";
constexpr const char* NO_REGION_OR_RECT = "Region jni: SkRegion or rect is nullptr";
constexpr const char* NO_REGION_OR_PATH = "Region jni: SkRegion or path is nullptr";
constexpr const char* NO_REGION_OR_SK_PATH = "Region jni: SkRegion or SkPath is nullptr";

/// Converts the host's number of an operation. Returns false if there is no such operation.
bool ToOp(jint number, SkRegion::Op& op) {
    // The check comes before the cast. On failure `op` stays unset, so callers must not use it
    // unless ToOp returned true.
    if (number < 0 || number > SkRegion::kLastOp) {
        return false;
    }
    op = static_cast<SkRegion::Op>(number);
    return true;
}

/// Limits the offset of a region that reaches from `low` to `high` on this axis. The largest int
/// marks the end of Skia's data for a region, so no coordinate may have this value.
int PinOffset(int offset, int low, int high) {
    // 64 bits are needed since the differences below can leave the range of int: with `low` = 100,
    // -LIMIT - low is -2147483746.
    constexpr int64_t LIMIT = std::numeric_limits<int>::max() - 1;
    // With `low` at the smallest int, -2147483648, the difference is 2. Without the minimum, such
    // a region would be pushed by 2 even for offset 0.
    const int64_t lowest = std::min<int64_t>(-LIMIT - low, 0);  // 0 if it lies lower already
    // For example, with `high` = 100 the largest offset is 2147483546, which moves that edge to
    // 2147483646, just below the reserved value. The result fits an int, because clamping moves
    // `offset` towards 0 at most.
    return static_cast<int>(std::clamp<int64_t>(offset, lowest, LIMIT - high));
}

// Limits each axis by the bounds of the whole region, so all its rectangles move by the same
// distance and the shape is kept. `destination` may be `region` itself.
void Translate(const SkRegion& region, int dx, int dy, SkRegion* destination) {
    const SkIRect& bounds = region.getBounds();
    region.translate(PinOffset(dx, bounds.fLeft, bounds.fRight),
                     PinOffset(dy, bounds.fTop, bounds.fBottom), destination);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Region

STATIC_NATIVE(jlong, nativeGetRegionHandle) {
    return ToHandle(new SkRegion());
}

STATIC_NATIVE(void, nativeSetRect, jlong handle, jint left, jint top, jint right, jint bottom) {
    if (SkRegion* region = SELF(handle)) {
        region->setRect({left, top, right, bottom});
    }
}

STATIC_NATIVE(jboolean, nativeSetRectReturnBoolean, jlong handle, jint left, jint top, jint right,
              jint bottom) {
    SkRegion* region = SELF(handle);
    // setRect returns false for an empty rectangle, such as one with left = right, and the region
    // is then empty too. So false does not mean that the old region was kept.
    return region != nullptr && region->setRect({left, top, right, bottom});
}

STATIC_NATIVE(jboolean, nativeQuickContains, jlong handle, jint left, jint top, jint right,
              jint bottom) {
    const SkRegion* region = SELF(handle);
    // True only if the region is a single rectangle that contains the given one. A complex region
    // gives false even where it covers the rectangle.
    return region != nullptr && region->quickContains({left, top, right, bottom});
}

STATIC_NATIVE(jboolean, nativeQuickRejectWithRect, jlong handle, jint left, jint top, jint right,
              jint bottom) {
    const SkRegion* region = SELF(handle);
    // Compares with the bounds of the region, so true proves that the two do not overlap, but
    // false does not prove that they do: the rectangle may lie in the gap of an L-shaped region.
    return region != nullptr && region->quickReject(SkIRect{left, top, right, bottom});
}

// For handle 0, this native and the getters below log the message of SELF and return false.
CALL(jboolean, nativeContains, contains, jint, jint)
GETTER(nativeIsEmpty, jboolean, isEmpty)
GETTER(nativeIsRect, jboolean, isRect)
GETTER(nativeIsComplex, jboolean, isComplex)

// Writes the moved region to `dstRegion`. Does nothing if that is 0.
STATIC_NATIVE(void, nativeTranslate, jlong handle, jint dx, jint dy, jlong dstRegion) {
    if (SkRegion* region = SELF(handle)) {
        Translate(*region, dx, dy, FromHandle<SkRegion>(dstRegion));
    }
}

STATIC_NATIVE(void, nativeTranslateWithoutRegion, jlong handle, jint dx, jint dy) {
    if (SkRegion* region = SELF(handle)) {
        Translate(*region, dx, dy, region);
    }
}

// Despite its name, always returns null: the host gets no text for a region.
STATIC_NATIVE(jstring, nativeToString, jlong handle) {
    SELF(handle);  // only logs an error for handle 0
    return nullptr;
}

STATIC_NATIVE(void, nativeSetRegion, jlong handle, jlong jSource) {
    SkRegion* region = nullptr;
    SkRegion* source = nullptr;
    if (SELF.Find(handle, region) && SELF.Find(jSource, source)) {
        *region = *source;
    }
}

// The log message names a rectangle, although there is none. It stays: tools read the log.
STATIC_NATIVE(jboolean, nativeQuickRejectWithRegion, jlong handle, jlong jOther) {
    SkRegion* region = nullptr;
    SkRegion* other = nullptr;
    // Compares only the bounds of both regions, so false may also be returned for regions that do
    // not touch.
    return SELF.Find(handle, region, NO_REGION_OR_RECT) &&
           SELF.Find(jOther, other, NO_REGION_OR_RECT) && region->quickReject(*other);
}

// Operations. ------------------------------------------------------------------------------------

STATIC_NATIVE(jboolean, nativeOpWithRect, jlong handle, jint left, jint top, jint right,
              jint bottom, jint jOp) {
    SkRegion* region = nullptr;
    SkRegion::Op op;
    // Skia's op returns whether the result has any area. So false has two meanings: an invalid
    // argument, which leaves the region as it was, or an empty result. Intersecting 0..10 with
    // 20..30 on one axis empties the region and returns false.
    return SELF.Find(handle, region) && ToOp(jOp, op) && region->op({left, top, right, bottom}, op);
}

STATIC_NATIVE(jboolean, nativeOpWithRegion, jlong handle, jlong jOther, jint jOp) {
    SkRegion* region = nullptr;
    SkRegion* other = nullptr;
    SkRegion::Op op;
    return SELF.Find(handle, region) && SELF.Find(jOther, other) && ToOp(jOp, op) &&
           region->op(*other, op);
}

// Replaces the region by the result of `a` and `b`; its old content plays no part unless it is
// also one of them. The order matters for a difference, which is `a` without `b`.
STATIC_NATIVE(jboolean, nativeOpWith2Region, jlong handle, jlong regionA, jlong regionB, jint jOp) {
    SkRegion* region = nullptr;
    SkRegion* a = nullptr;
    SkRegion* b = nullptr;
    SkRegion::Op op;
    return SELF.Find(handle, region) && SELF.Find(regionA, a) && SELF.Find(regionB, b) &&
           ToOp(jOp, op) && region->op(*a, *b, op);
}

STATIC_NATIVE(jboolean, nativeOpWithRectAndRegion, jlong handle, jobject jRect, jlong jOther,
              jint jOp) {
    SkRegion* region = nullptr;
    SkRegion* other = nullptr;
    SkIRect rect;
    SkRegion::Op op;
    // The rectangle is read only after the null check, and it is the first operand: a difference
    // gives `rect` without `other`.
    return SELF.Find(handle, region, NO_REGION_OR_RECT) &&
           RequireTrue(jRect != nullptr, NO_REGION_OR_RECT) &&
           SELF.Find(jOther, other, NO_REGION_OR_RECT) &&
           RequireTrue(HostValues::ReadRect(env, jRect, LOG_PREFIX, rect),
                       "Region jni: get rect from java object failed") &&
           ToOp(jOp, op) && region->op(rect, *other, op);
}

// Bounds and paths. ------------------------------------------------------------------------------

STATIC_NATIVE(jboolean, nativeGetBounds, jlong handle, jobject out) {
    SkRegion* region = nullptr;
    // The bounds are written before the test for emptiness, so for an empty region `out` receives
    // the empty bounds although the native returns false.
    return SELF.Find(handle, region, NO_REGION_OR_RECT) &&
           RequireTrue(out != nullptr, NO_REGION_OR_RECT) &&
           HostValues::WriteRect(env, out, LOG_PREFIX, region->getBounds()) && !region->isEmpty();
}

STATIC_NATIVE(jboolean, nativeGetBoundaryPath, jlong handle, jlong jPath) {
    SkRegion* region = nullptr;
    QORPath* path = nullptr;
    // getBoundaryPath fills this local path and returns false for an empty region. The host's path
    // is set only after success, so otherwise it keeps its content.
    SkPath boundary;
    if (!SELF.Find(handle, region, NO_REGION_OR_PATH) ||
        !RequireObject(jPath, path, NO_REGION_OR_PATH) || !region->getBoundaryPath(&boundary)) {
        return JNI_FALSE;
    }
    static_cast<QORPathSkia*>(path)->SetSkiaPath(boundary);
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativeSetPath, jlong handle, jlong jPath, jlong clipRegion) {
    SkRegion* region = nullptr;
    QORPath* path = nullptr;
    SkRegion* clip = nullptr;
    if (!SELF.Find(handle, region, NO_REGION_OR_SK_PATH) ||
        !RequireObject(jPath, path, NO_REGION_OR_SK_PATH) ||
        !SELF.Find(clipRegion, clip, NO_REGION_OR_SK_PATH)) {
        return JNI_FALSE;
    }
    // Passes a copy of `clip`, which may be the same object as `region`.
    return region->setPath(QORPathSkia::Of(*path), SkRegion(*clip));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_Region_00024RegionCleaner

STATIC_NATIVE(void, nativeRegionRelease, jlong handle) {
    // For handle 0, SELF returns null, and deleting null does nothing.
    delete SELF(handle, "JNI: SkRegion is nullptr");
}
