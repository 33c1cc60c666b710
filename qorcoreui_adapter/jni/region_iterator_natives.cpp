/*
 * Steps through the rectangles of a region for the host. nativeGetIteratorHandle creates a
 * RegionWalk, nativeNext writes one rectangle per call until it returns false, and
 * nativeRegionIteratorRelease deletes the walk.
 */
#include "include/core/SkRegion.h"
#include "kivo_qor_render_RegionIterator.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

/// Iterates over the rectangles of a region. It uses a copy, so that the region may change
/// meanwhile.
class RegionWalk {
public:
    explicit RegionWalk(const SkRegion& region) : region_(region), rects_(region_) {}
    // The iterator points to region_ of its own walk, so a copied walk would iterate over the
    // region of another one.
    RegionWalk(const RegionWalk&) = delete;

    SkRegion::Iterator& Rects() { return rects_; }

private:
    SkRegion region_;
    // Must stay below region_: members are initialised in the order of their declaration, and the
    // iterator needs the finished copy.
    SkRegion::Iterator rects_;
};

}  // namespace

#define NATIVE_CLASS kivo_qor_render_RegionIterator

STATIC_NATIVE(jlong, nativeGetIteratorHandle, jlong jRegion) {
    SkRegion* region = nullptr;
    return RequireObject(jRegion, region, "Region iterator jni: SkRegion is nullptr")
               ? ToHandle(new RegionWalk(*region))
               : 0;
}

STATIC_NATIVE(jboolean, nativeNext, jlong handle, jobject out) {
    constexpr const char* MESSAGE = "Region iterator jni: region iterator or rect is nullptr";
    RegionWalk* walk = nullptr;
    if (!RequireObject(handle, walk, MESSAGE) || !RequireTrue(out != nullptr, MESSAGE)) {
        return JNI_FALSE;
    }
    SkRegion::Iterator& rects = walk->Rects();
    // The iterator advances only after a successful write, so a rectangle that could not be
    // written comes again in the next call.
    if (rects.done() || !HostValues::WriteRect(env, out, "Region iterator", rects.rect())) {
        return JNI_FALSE;
    }
    rects.next();
    return JNI_TRUE;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_RegionIterator_00024RegionIteratorCleaner

STATIC_NATIVE(void, nativeRegionIteratorRelease, jlong handle) {
    RegionWalk* walk = nullptr;
    if (RequireObject(handle, walk, "Region iterator jni: region iterator is nullptr")) {
        delete walk;
    }
}
