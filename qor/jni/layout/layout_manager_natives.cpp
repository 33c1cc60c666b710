#include "kivo_qor_components_LayoutManager.h"
#include "qor/component/ui_layout_manager.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UILayoutManager> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_LayoutManager

SETTER(nativeSetOrientation, jint, SetOrientation)
GETTER(nativeGetOrientation, jint, GetOrientation)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_LayoutManager_00024LayoutManagerCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}
