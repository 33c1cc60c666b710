#include "kivo_qor_components_listcomponent_ListGridLayoutManager.h"
#include "qor/list/layout/grid/ui_lane_info_helper.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIListGridLayoutManager> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_listcomponent_ListGridLayoutManager

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIListGridLayoutManager());
}

SETTER(nativeSetLaneInfoHelper, jlong, SetLaneInfoHelper)
GETTER(nativeGetLaneInfoHelper, jlong, GetLaneInfoHelper)
SETTER(nativeSetLaneCount, jint, SetLaneCount)
GETTER(nativeGetLaneCount, jint, GetLaneCount)
SETTER(nativeSetLoadFromEnd, jboolean, SetLoadFromEnd)
SETTER(nativeSetReckonScrollbarInfoWithLanes, jboolean, SetReckonScrollbarInfoWithLanes)
GETTER(nativeIsReckonScrollbarInfoWithLanes, jboolean, IsReckonScrollbarInfoWithLanes)
