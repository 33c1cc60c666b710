#include "kivo_qor_components_listcomponent_ListLayoutManager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIListLayoutManager> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_listcomponent_ListLayoutManager

SETTER(nativeSetPrefetchWorkerEnabled, jboolean, SetPrefetchWorkerEnabled)
GETTER(nativeIsPrefetchWorkerEnabled, jboolean, IsPrefetchWorkerEnabled)
GETTER(nativeCanScrollHorizontally, jboolean, CanScrollHorizontally)
GETTER(nativeCanScrollVertically, jboolean, CanScrollVertically)
GETTER(nativeIsSmoothScrolling, jboolean, IsSmoothScrolling)
