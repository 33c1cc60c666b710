#include "kivo_qor_components_listcomponent_ListLinearLayoutManager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIListLinearLayoutManager> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_listcomponent_ListLinearLayoutManager

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIListLinearLayoutManager());
}

SETTER(nativeSetLayoutOrientation, jint, SetLayoutOrientation)
GETTER(nativeGetLayoutOrientation, jint, GetLayoutOrientation)
SETTER(nativeSetLoadFromEnd, jboolean, SetLoadFromEnd)
GETTER(nativeGetLoadFromEnd, jboolean, GetLoadFromEnd)
SETTER(nativeSetReverseLayoutChild, jboolean, SetReverseLayoutChild)
GETTER(nativeGetReverseLayoutChild, jboolean, GetReverseLayoutChild)

CALL(void, nativeScrollToPositionWithOffset, ScrollToPositionWithOffset, jint, jint)

SETTER(nativeSetSmoothScrollbarEnabled, jboolean, SetSmoothScrollbarEnabled)
GETTER(nativeIsSmoothScrollbarEnabled, jboolean, IsSmoothScrollbarEnabled)
SETTER(nativeSetInitialPrefetchItemCount, jint, SetInitialPrefetchItemCount)
GETTER(nativeGetInitialPrefetchItemCount, jint, GetInitialPrefetchItemCount)

SETTER(nativeSetMaxScale, jfloat, SetMaxScale)
GETTER(nativeGetMaxScale, jfloat, GetMaxScale)
SETTER(nativeSetMinScale, jfloat, SetMinScale)
GETTER(nativeGetMinScale, jfloat, GetMinScale)
// Despite its name, sets a number: how much the scale and the alpha of an item change with its
// distance from the middle of the list.
SETTER(nativeSetInterpolator, jfloat, SetInterpolator)
// Despite its name, returns the number that nativeSetInterpolator sets.
GETTER(nativeGetInterpolator, jfloat, GetInterpolator)

// These natives return -1 for handle 0.
namespace positions {

constexpr Receiver<UIListLinearLayoutManager> SELF{.numberForHandleZero = -1};

GETTER(nativeFindFirstVisibleChildViewPosition, jint, FindFirstVisibleChildViewPosition)
GETTER(nativeFindFirstCompletelyVisibleChildViewPosition, jint,
       FindFirstCompletelyVisibleChildViewPosition)
GETTER(nativeFindLastVisibleChildViewPosition, jint, FindLastVisibleChildViewPosition)
GETTER(nativeFindLastCompletelyVisibleChildViewPosition, jint,
       FindLastCompletelyVisibleChildViewPosition)

}  // namespace positions
