#pragma once

#include <jni.h>

#include "qor/jni/widget/host_proxy.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "qorcoreui_adapter/host/global_wrapper.h"

namespace KIVO::QOR {

/// The engine's side of a host ListAdornment. All its calls pass the same host ListState and the
/// same host Rect, and fill them anew each time.
class UIListAdornmentProxy final : public UIListAdornment, private HostProxy {
public:
    /// Uses `host`, the present call into the host, to create the ListState and the Rect.
    UIListAdornmentProxy(const HostCall& host, jobject hostAdornment);
    ~UIListAdornmentProxy() override;

    void OnDraw(CanvasHolder* canvas, UIListComponent* list,
                std::shared_ptr<UIState> state) override;
    void OnDrawOver(CanvasHolder* canvas, UIListComponent* list,
                    std::shared_ptr<UIState> state) override;
    /// Leaves `offsets` as they are if the host can't be called, or throws.
    void GetItemOffsets(UIAround* offsets, UIComponent* child, UIListComponent* list,
                        std::shared_ptr<UIState> state) override;

private:
    void Draw(const char* hook, jmethodID method, CanvasHolder* canvas, UIListComponent* list,
              const UIState* state) const;

    // These functions write their own names to the log, so the names stay as they are.

    void FillUIStateJavaObject(JNIEnv* env, const UIState& state) const;
    void FillUIRectJavaObject(JNIEnv* env, const UIAround& offsets) const;
    static void ConvertRectJavaObjectToNative(JNIEnv* env, UIAround& offsets, jobject hostRect);

    const GlobalWrapper uiStateObj_;
    const GlobalWrapper uiRectObj_;
    const jmethodID beforeDraw_, afterDraw_, itemOffsets_;
};

}  // namespace KIVO::QOR
