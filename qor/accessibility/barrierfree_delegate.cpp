/*
 * Supplies the defaults of a delegate, which hand each request back to the component. A subclass
 * can therefore override a single function and keep the component's own behaviour for the rest, or
 * call the default from its override to extend it.
 */
#include "qor/accessibility/barrierfree_delegate.h"

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void BarrierfreeDelegate::SendBarrierfreeEvent(UIComponent& component,
                                               std::unique_ptr<BarrierfreeEvent>& event) {
    component.SendBarrierfreeEventImpl(event);
}

void BarrierfreeDelegate::InitBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event) {
    component.InitBarrierfreeEventImpl(event);
}

bool BarrierfreeDelegate::DispatchBarrierfreeEvent(UIComponent& component,
                                                   BarrierfreeEvent& event) {
    // The result must be passed on: true ends the collection of texts for later siblings too.
    return component.DispatchBarrierfreeEventImpl(event);
}

void BarrierfreeDelegate::FillDispatchBarrierfreeEvent(UIComponent& component,
                                                       BarrierfreeEvent& event) {
    component.FillDispatchBarrierfreeEventImpl(event);
}

void BarrierfreeDelegate::InitBarrierfreeNodeInfo(UIComponent& component,
                                                  BarrierfreeNodeInfo& info) {
    component.InitBarrierfreeNodeInfoImpl(info);
}

bool BarrierfreeDelegate::PerformBarrierfreeAction(UIComponent& component,
                                                   BarrierfreeAction& action) {
    return component.PerformBarrierfreeActionImpl(action);
}

void BarrierfreeDelegate::FillBarrierfreeNodeInfo(UIComponent& component,
                                                  BarrierfreeNodeInfo& info) {
    // Still reaches GetBarrierfreeNodeProvider, so a delegate that overrides only that function
    // takes effect.
    component.FillBarrierfreeNodeInfoImpl(info);
}

std::shared_ptr<BarrierfreeNodeProvider> BarrierfreeDelegate::GetBarrierfreeNodeProvider(
    UIComponent& /*component*/) {
    return nullptr;
}

}  // namespace KIVO::QOR
