#pragma once

#include <memory>

#include "qor/device/barrierfree_records.h"

namespace KIVO::QOR {

class UIComponent;

/// Describes a component to the accessibility service, in place of the component itself. The engine
/// asks only for HOST_ID. Other virtual ids stand for parts that are not components.
class BarrierfreeNodeProvider {
public:
    /// The virtual id of the component itself.
    static constexpr int HOST_ID = -1;

    virtual ~BarrierfreeNodeProvider() = default;
    virtual void FillBarrierfreeNodeInfo(int virtualId, BarrierfreeNodeInfo& info) = 0;
};

/// Changes how a component sends events to the accessibility service and answers its requests. By
/// default, each function calls the component's function of the same name with the suffix Impl.
class BarrierfreeDelegate {
public:
    virtual ~BarrierfreeDelegate() = default;

    virtual void SendBarrierfreeEvent(UIComponent& component,
                                      std::unique_ptr<BarrierfreeEvent>& event);
    virtual void InitBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event);
    virtual bool DispatchBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event);
    virtual void FillDispatchBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event);
    virtual void InitBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info);
    virtual bool PerformBarrierfreeAction(UIComponent& component, BarrierfreeAction& action);
    virtual void FillBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info);
    /// Returns null by default: the component describes itself.
    virtual std::shared_ptr<BarrierfreeNodeProvider> GetBarrierfreeNodeProvider(
        UIComponent& component);
};

}  // namespace KIVO::QOR
