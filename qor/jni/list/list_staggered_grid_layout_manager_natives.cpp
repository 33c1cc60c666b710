#include <functional>
#include <vector>

#include "kivo_qor_components_listcomponent_ListStaggeredGridLayoutManager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

using Manager = UIListStaggeredGridLayoutManager;

constexpr Receiver<Manager> SELF;

/// Calls `find`, which writes one position for each lane, and returns `out`. Elements of `out`
/// beyond the last lane keep their values.
jintArray FindPositions(JNIEnv* env, jlong handle, jintArray out,
                        void (Manager::*find)(std::vector<int>&) const) {
    if (const Manager* manager = SELF(handle)) {
        std::vector<int> positions = ReadArray(env, out);
        std::invoke(find, manager, positions);
        WriteArray(env, out, positions.data(), positions.size());
    }
    return out;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_listcomponent_ListStaggeredGridLayoutManager

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new Manager());
}

SETTER(nativeSetGapStrategy, jint, SetGapStrategy)
GETTER(nativeGetGapStrategy, jint, GetGapStrategy)
SETTER(nativeSetLaneCount, jint, SetLaneCount)
SETTER(nativeSetReverseLayoutChild, jboolean, SetReverseLayoutChild)
GETTER(nativeGetReverseLayoutChild, jboolean, GetReverseLayoutChild)
SETTER(nativeSetLayoutOrientation, jint, SetLayoutOrientation)
GETTER(nativeGetLayoutOrientation, jint, GetLayoutOrientation)
CALL(void, nativeScrollToPositionWithOffset, ScrollToPositionWithOffset, jint, jint)

NATIVE(jint, nativeGetLaneCount, jlong handle) {
    const Manager* manager = SELF(handle);
    // Handle 0 counts as a manager with one lane.
    return manager != nullptr ? manager->GetLaneCount() : 1;
}

NATIVE(jintArray, nativeFindFirstShowItemPositions, jlong handle, jintArray positions) {
    return FindPositions(env, handle, positions, &Manager::FindFirstShowItemPositions);
}

NATIVE(jintArray, nativeFindFirstFullyShowItemPositions, jlong handle, jintArray positions) {
    return FindPositions(env, handle, positions, &Manager::FindFirstFullyShowItemPositions);
}

NATIVE(jintArray, nativeFindLastShowItemPositions, jlong handle, jintArray positions) {
    return FindPositions(env, handle, positions, &Manager::FindLastShowItemPositions);
}

NATIVE(jintArray, nativeFindLastFullyShowItemPositions, jlong handle, jintArray positions) {
    return FindPositions(env, handle, positions, &Manager::FindLastFullyShowItemPositions);
}
