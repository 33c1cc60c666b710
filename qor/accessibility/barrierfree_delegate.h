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
/// default, all functions but the last call the component's function of the same name with the
/// suffix Impl.
class BarrierfreeDelegate {
public:
    virtual ~BarrierfreeDelegate() = default;

    /// Completes and sends an event of the component. Takes the event over if it is sent.
    virtual void SendBarrierfreeEvent(UIComponent& component,
                                      std::unique_ptr<BarrierfreeEvent>& event);
    /// Describes the component in the event.
    virtual void InitBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event);
    /// Adds the texts of the component, and of those below it, to the event. Returns true to stop
    /// collecting texts.
    virtual bool DispatchBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event);
    /// Adds only the component's own texts.
    virtual void FillDispatchBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event);
    /// Describes the component itself in `info`.
    virtual void InitBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info);
    /// Performs an action that the service has requested. Returns false for an unknown action.
    virtual bool PerformBarrierfreeAction(UIComponent& component, BarrierfreeAction& action);
    /// Called when the service asks for a description. By default, this comes from the node
    /// provider or, if there is none, from InitBarrierfreeNodeInfo.
    virtual void FillBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info);
    /// Returns null by default: the component describes itself.
    virtual std::shared_ptr<BarrierfreeNodeProvider> GetBarrierfreeNodeProvider(
        UIComponent& component);
};

}  // namespace KIVO::QOR
