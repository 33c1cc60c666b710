#pragma once

#include <jni.h>

#include "qor/jni/widget/host_proxy.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

/// The list behind a host ListComponent. Notifies the host when items are attached, detached or
/// recycled, and of overscroll and flings.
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
    /// The methods of the host's ListComponent and its listeners, looked up once for all lists.
    struct HostMembers;

    void InitOnChildBoundStatusChangeCallback();
    void InitOnCachePolicyCallback();
    void InitOnFlingCallback();
    void ReportBounce(const char* hook, jmethodID method, UIComponent* list, int x, int y) const;

    const HostMembers& members_;
    // The groups of callbacks that this class adds to the list. The list copies their functions,
    // and knows the copies by the address of the group. So the groups exist as long as the list, or
    // another group could get the same address.
    const std::shared_ptr<OnChildBoundStateChangeCallbacks> onChildBoundStateChangeCallbacks_ =
        std::make_shared<OnChildBoundStateChangeCallbacks>();
    const std::shared_ptr<OnCachePolicyCallbacks> onCachePolicyCallbacks_ =
        std::make_shared<OnCachePolicyCallbacks>();
    const std::shared_ptr<OnFlingCallbacks> onFlingCallbacks_ =
        std::make_shared<OnFlingCallbacks>();
};

}  // namespace KIVO::QOR
