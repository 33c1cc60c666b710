#pragma once

#include <memory>

#include "qor/device/barrierfree_records.h"

namespace KIVO::QOR {

class UIComponent;

/// Describes the nodes of a component that has parts which are no components.
class BarrierfreeNodeProvider {
public:
    /// The virtual id of the component itself.
    static constexpr int HOST_ID = -1;

    virtual ~BarrierfreeNodeProvider() = default;
    virtual void FillBarrierfreeNodeInfo(int virtualId, BarrierfreeNodeInfo& info) = 0;
};

/// Speaks for a component towards the accessibility service. What is not overridden goes to the
/// component's own operation of the same name with the suffix Impl.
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
    /// Null by default.
    virtual std::shared_ptr<BarrierfreeNodeProvider> GetBarrierfreeNodeProvider(
        UIComponent& component);
};

}  // namespace KIVO::QOR
