// The functions of Scroller that know UIComponent. All others go through ScrollerOwner.

#include "qor/component/ui_component.h"
#include "qor/scroll/scroller.h"

namespace KIVO::QOR {
namespace {

/// Passes all calls to a component. The scroller deletes this object as soon as the component is
/// destroyed, so only the destructor has to check whether the component still exists.
class ComponentAsOwner : public ScrollerOwner {
public:
    explicit ComponentAsOwner(UIComponent& component) : component_(&component) {}
    ~ComponentAsOwner() override {
        if (component_) {
            component_->RemoveOnComponentDetachedFromWindowCallback(detachKey_);
        }
    }

    /// Ends the run of the scroller whenever the component leaves its window.
    void ResetWhenDetached(Scroller& scroller) {
        detachKey_ = component_->AddOnComponentDetachedFromWindowCallback(
            [link = SharedDataPointer<Scroller>(&scroller)](UIComponent*) {
                if (link) {
                    link->ResetAnimation();
                }
            });
    }

    void ScrollTo(const Vector2<int>& position) override {
        component_->ScrollTo(position.x, position.y);
    }
    void OnScrollerFinished() override { component_->OnScrollerFinished(); }
    int GetOverBorderVal(const Vector2<int>& position) const override {
        return component_->GetOverBorderVal(position.x, position.y);
    }
    bool IsBorderReached() const override { return component_->IsBorderReached(); }

    bool HasScrollBar() const override {
        return component_->IsHorizontalScrollBarEnabled() ||
               component_->IsVerticalScrollBarEnabled();
    }
    std::optional<Fading> GetScrollbarFading() const override {
        if (!component_->IsScrollbarFadingEnabled()) {
            return std::nullopt;
        }
        return Fading{component_->GetScrollbarFadingDelay(),
                      component_->GetScrollbarFadingDuration()};
    }
    void ApplyScrollbarAlpha(uint8_t alpha) override { component_->ApplyScrollbarAlpha(alpha); }

private:
    SharedDataPointer<UIComponent> component_;
    long detachKey_ = -1;
};

}  // namespace

Scroller::Scroller(UIComponent& component)
    : Scroller(std::make_unique<ComponentAsOwner>(component)) {
    component.GetDestroyNotificator().AddDestroyListener(this);
    static_cast<ComponentAsOwner&>(*owner_).ResetWhenDetached(*this);
}

Vector2<int> Scroller::UpdateTouchEventForOverscroll(const UIComponent& component,
                                                     const Vector2<int>& delta,
                                                     const OverscrollParams& params) {
    if (component.GetWidth() == 0 || component.GetHeight() == 0) {
        return delta;  // Damp would divide by 0
    }
    return {params.Damp(component.GetWidth(), component.GetOverscroll().x, delta.x),
            params.Damp(component.GetHeight(), component.GetOverscroll().y, delta.y)};
}

}  // namespace KIVO::QOR
