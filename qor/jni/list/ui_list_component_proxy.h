#pragma once

#include <jni.h>

#include "qor/jni/widget/host_proxy.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

/// The list of a host ListComponent, which it tells of its items, its bouncing and its flings.
class UIListComponentProxy final : public UIListComponent, private HostProxy {
public:
    explicit UIListComponentProxy(JNIEnv* env);
    ~UIListComponentProxy() override;

    void OnChildBoundToWindow(UIComponent* child) override;
    void OnChildUnboundFromWindow(UIComponent* child) override;
    void OnBounceBackStart(UIComponent* list, int x, int y) override;
    void OnBounceBackChange(UIComponent* list, int x, int y) override;
    void OnBounceBackEnd(UIComponent* list, int x, int y) override;

private:
    /// The methods of the host class and its listeners; looked up once for all lists.
    struct HostMembers;

    void InitOnChildBoundStatusChangeCallback();
    void InitOnCachePolicyCallback();
    void InitOnFlingCallback();
    void ReportBounce(const char* hook, jmethodID method, UIComponent* list, int x, int y) const;

    const HostMembers& members_;
    // The list files the functions under the addresses of these.
    const std::shared_ptr<OnChildBoundStateChangeCallbacks> onChildBoundStateChangeCallbacks_ =
        std::make_shared<OnChildBoundStateChangeCallbacks>();
    const std::shared_ptr<OnCachePolicyCallbacks> onCachePolicyCallbacks_ =
        std::make_shared<OnCachePolicyCallbacks>();
    const std::shared_ptr<OnFlingCallbacks> onFlingCallbacks_ =
        std::make_shared<OnFlingCallbacks>();
};

}  // namespace KIVO::QOR
