#include "kivo_qor_components_RoundProgressBar.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/progress/ui_round_progress_bar.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIRoundProgressBar> SELF;
constexpr ListenerField DRAW_TASK{"mIndeterminateDrawTask",
                                  "Lkivo/qor/components/Component$DrawTask;"};

}  // namespace

#define NATIVE_CLASS kivo_qor_components_RoundProgressBar

STATIC_NATIVE(jlong, nativeGetRoundProgressBarHandle) {
    return ToHandle(new UIRoundProgressBar());
}

SETTER(nativeSetStartAngle, jfloat, SetStartAngle)
GETTER(nativeGetStartAngle, jfloat, GetStartAngle)
SETTER(nativeSetMaxAngle, jfloat, SetMaxAngle)
GETTER(nativeGetMaxAngle, jfloat, GetMaxAngle)

NATIVE(void, nativeAddIndeterminateLayerDrawTask, jlong handle, jobject task, jlong canvas) {
    if (UIRoundProgressBar* ring = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, DRAW_TASK, task != nullptr);
        ring->SetDrawTaskOverIndeterminateLayer(
            hostListener.Method("onDraw",
                                "(Lkivo/qor/components/Component;Lkivo/qor/render/Canvas;)V"),
            task != nullptr ? FromHandle<CanvasHolder>(canvas) : nullptr);
    }
}

}  // namespace KIVO::QOR
