// The life of a container, its layout, its transition, its clips, and what it passes on to its
// children.
#include "qor/component/ui_component_container.h"

#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/i_component_transition.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/component/window_insets.h"

namespace KIVO::QOR {

namespace {

/// Makes the layer keep its present clip mode, instead of following its parent.
void KeepClipMode(UILayer& layer) {
    layer.SetClipMode(layer.GetClipMode());
}

}  // namespace

UIComponentContainer::UIComponentContainer() {
    SetClassName("UIComponentContainer");
    UIComponentContainer::SetLayoutManager(&defaultLayoutManager_);
    LogDebug("UIComponentContainer ctor ID( %d ) %p", static_cast<int>(GetUniqueId()),
             static_cast<void*>(this));
}

UIComponentContainer::~UIComponentContainer() {
    destroying_ = true;
    // If the focus is in this container, leave the parent while the links from the root still lead
    // to the focus.
    if (GetParent() != nullptr && HasFocus()) {
        GetParent()->RemoveComponent(this);
    }
    if (UIComponent* focused = GetFocusedChild()) {
        DropFocusOf(*focused);
    }
    UIComponentContainer::RemoveFromScene();
    for (UIComponent* child : std::exchange(children_, {})) {
        child->SetParent(nullptr);
        child->GetLayerGroup().LeaveParent();
    }
    UIComponentContainer::SetLayoutManager(nullptr);
    UIComponentContainer::SetComponentTransition(nullptr);
}

// Walking the children. ---------------------------------------------------------------------------

UIComponentContainer::Links UIComponentContainer::LinkVirtualChildren(size_t first, size_t last) {
    last = std::min(last, GetVirtualChildCount());
    Links links;
    links.reserve(last > first ? last - first : 0);
    for (size_t i = first; i < last; ++i) {
        links.emplace_back(GetVirtualChildAt(i));
    }
    return links;
}

template <typename Visitor>
void UIComponentContainer::ForEachInheritingChild(const Visitor& visit) {
    ForEachChild([&](UIComponent& child) {
        if (child.IsLayoutDirectionInherited()) {
            visit(child);
        }
    });
}

template <typename Visitor>
void UIComponentContainer::ForEachVirtualChildInFrame(const Visitor& visit) {
    // Unlike ForEachVirtualChild, this does not copy the list of children.
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        if (UIComponent* child = GetVirtualChildAt(i)) {
            visit(*child);
        }
    }
}

// Measuring and layout. ---------------------------------------------------------------------------

void UIComponentContainer::SetLayoutManager(UILayoutManager* manager) {
    if (manager == layoutManager_) {
        return;
    }
    if (UILayoutManager* old = std::exchange(layoutManager_, manager)) {
        old->SetComponentContainer(nullptr);
    }
    if (manager == nullptr) {
        return;
    }
    if (UIComponentContainer* other = manager->GetComponentContainer(); other && other != this) {
        other->SetLayoutManager(nullptr);
    }
    manager->SetComponentContainer(this);
    RequestLayout();
}

void UIComponentContainer::VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const {
    if (IsInstanceOf<UIFloatingLayoutConfig>(&config)) {
        child.SetLayoutConfig(&config);
    } else if (layoutManager_ != nullptr) {
        layoutManager_->VerifyLayoutConfig(child, config);
    }
}

void UIComponentContainer::SetAutoLayout(bool enabled) {
    if (layoutManager_ != nullptr) {
        layoutManager_->SetAutoLayout(enabled);
    }
}

bool UIComponentContainer::GetAutoLayout() const {
    return layoutManager_ != nullptr && layoutManager_->GetAutoLayout();
}

void UIComponentContainer::SetColumnType(int type) {
    if (layoutManager_ != nullptr) {
        layoutManager_->SetColumnType(type);
    }
}

int UIComponentContainer::GetColumnType() const {
    return layoutManager_ != nullptr ? layoutManager_->GetColumnType() : -1;
}

void UIComponentContainer::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    // The layout manager also reads margins and rules of children that it has not measured yet, or
    // does not measure at all.
    if (IsLayoutDirectionResolved()) {
        for (size_t i = 0; i < children_.size(); ++i) {  // a callback may remove a child
            children_[i]->ResolveRtlPropertiesIfNeeded();
        }
    }
    if (layoutManager_ != nullptr) {
        layoutManager_->OnMeasure(widthSpec, heightSpec);
    }
}

void UIComponentContainer::OnLayout(const RectT<int>& rect) {
    OnLayout(rect, /*first=*/0, /*last=*/0);
}

void UIComponentContainer::OnLayout(const RectT<int>& rect, size_t first, size_t last) {
    UIComponent::OnLayout(rect);
    const RectT<int> content(rect.x, rect.y, GetContentWidth(), GetContentHeight());
    if (CallIfSet(arrangeCallback_, 0, 0, content.width, content.height) ||
        layoutManager_ == nullptr) {
        return;
    }
    const bool isRange = first != 0 && last != 0;  // a 0 stands for all children
    if (isRange) {
        layoutManager_->OnLayout(content, first, last);
    } else {
        layoutManager_->OnLayout(content);
    }
}

void UIComponentContainer::BeforeLayout() {
    if (IComponentTransition* transition = GetActiveTransition()) {
        transition->SetupChangingAnimation();
    }
}

void UIComponentContainer::AfterLayout() {
    if (IComponentTransition* transition = GetActiveTransition()) {
        transition->RunTransition();
    }
    CallIfSet(preDrawCallback_);
}

// The transition. ---------------------------------------------------------------------------------

void UIComponentContainer::SetComponentTransition(IComponentTransition* transition) {
    if (IComponentTransition* old = std::exchange(transition_, nullptr)) {
        old->StopTransition();
        old->AttachToLayout(nullptr);
    }
    ClearAllDisappearing();  // StopTransition may leave children whose animation has not begun
    if (transition == nullptr) {
        return;
    }
    if (UIComponentContainer* other = transition->GetAttachedLayout(); other && other != this) {
        other->SetComponentTransition(nullptr);
    }
    transition->StopTransition();
    transition->AttachToLayout(this);
    transition_ = transition;
}

IComponentTransition* UIComponentContainer::GetActiveTransition() const {
    return transitionSuppressed_ || movingChild_ != nullptr ? nullptr : transition_;
}

// Clipping. ---------------------------------------------------------------------------------------

void UIComponentContainer::SetClipToPaddingBoundsEnabled(bool enabled) {
    if (enabled == clipToPaddingBounds_) {
        return;
    }
    clipToPaddingBounds_ = enabled;
    // Without a padding, this only stores the setting, and a padding that is set later does not
    // apply it. Callers may rely on that.
    if (HasPadding()) {
        ClipToPaddingBounds(enabled);
    }
}

void UIComponentContainer::SetClipToChildBoundsEnabled(bool enabled) {
    if (enabled == clipToChildBounds_) {
        return;
    }
    clipToChildBounds_ = enabled;
    if (HasPadding()) {
        ClipToChildBounds(enabled);
    } else {
        RefreshClipWithNoPadding();
    }
}

void UIComponentContainer::ClipToPaddingBounds(bool clip) {
    // Without this, the children could follow the new clip mode of the content group.
    ForEachVirtualChild([](UIComponent& child) { KeepClipMode(child.layerGroup_); });
    contentGroup_.SetClipEnable(clip);
    Invalidate();
}

void UIComponentContainer::ClipToChildBounds(bool clip) {
    ForEachVirtualChild([clip](UIComponent& child) {
        UILayerGroup& group = child.layerGroup_;
        group.SetClipMode(clip ? UILayer::CLIP_ALWAYS : UILayer::CLIP_NEVER);
        // The layers in the group could follow its new clip mode, so they get modes of their own.
        for (size_t i = 0; i < group.GetChildrenCount(); ++i) {
            UILayer& layer = *group.GetChildByIndex(i);
            if (layer.IsGroup()) {
                KeepClipMode(layer);
            } else {
                layer.SetClipMode(UILayer::CLIP_ALWAYS);
            }
        }
    });
    Invalidate();
}

void UIComponentContainer::RefreshClipWithNoPadding() {
    ClipToPaddingBounds(false);
    ClipToChildBounds(clipToChildBounds_);
    ForEachVirtualChild([](UIComponent& child) {
        auto* container = QorDynamicCast<UIComponentContainer>(&child);
        if (container != nullptr && !container->HasPadding()) {
            container->RefreshClipWithNoPadding();
        }
    });
}

// What is passed on to the children. --------------------------------------------------------------

void UIComponentContainer::SetVisibility(unsigned visibility) {
    if (visibility == GetVisibility()) {
        return;
    }
    UIComponent::SetVisibility(visibility);
    ForEachVirtualChild([=, this](UIComponent& child) {
        // False if a callback has changed the visibility again.
        if (GetVisibility() == (visibility & VISIBILITY_MASK)) {
            child.SetVisibilityOfTree(AreAncestorsVisible() && visibility == VISIBLE);
            child.OnParentVisibilityChanged(visibility);
        }
    });
}

void UIComponentContainer::SetVisibilityOfTree(bool shown) {
    if (shown == AreAncestorsVisible()) {
        return;
    }
    UIComponent::SetVisibilityOfTree(shown);
    ForEachVirtualChild([this](UIComponent& child) {
        // Not `shown`: a callback may have changed the visibility again.
        child.SetVisibilityOfTree(AreAncestorsVisible() && GetVisibility() == VISIBLE);
    });
}

void UIComponentContainer::SetEnabled(bool enabled) {
    const Links children(children_.begin(), children_.end());
    UIComponent::SetEnabled(enabled);  // a child that a listener adds here keeps its own state
    VisitRemaining(children, [=, this](UIComponent& child) {
        if (IsEnabled() == enabled) {  // false if a callback has changed the state again
            child.SetEnabled(enabled);
        }
    });
}

void UIComponentContainer::NotifyWindowFocusChange(bool hasFocus) {
    UIComponent::NotifyWindowFocusChange(hasFocus);
    ForEachVirtualChild([=](UIComponent& child) { child.NotifyWindowFocusChange(hasFocus); });
}

void UIComponentContainer::OnModeInternalChanged(Mode mode) {
    ForEachChild([mode](UIComponent& child) {
        if (child.GetMode() == Mode::INHERIT) {
            child.OnModeInternalChanged(mode);
        }
    });
}

void UIComponentContainer::InvalidateRecursive() {
    if (GetVirtualChildCount() == 0) {
        UIComponent::InvalidateRecursive();
        return;
    }
    ForEachVirtualChild([](UIComponent& child) { child.InvalidateRecursive(); });
}

void UIComponentContainer::SetGroupInvalidate() {
    ForEachVirtualChild([](UIComponent& child) {
        child.MarkRedrawRequested();
        if (auto* container = QorDynamicCast<UIComponentContainer>(&child)) {
            container->SetGroupInvalidate();
        }
    });
}

void UIComponentContainer::UpdateChildSize(int limit, int columns, float columnWidth) {
    ForEachChild([=](UIComponent& child) { child.UpdateChildSize(limit, columns, columnWidth); });
}

void UIComponentContainer::OnDraw() {
    UIComponent::OnDraw();
    ForEachVirtualChildInFrame([](UIComponent& child) { child.Draw(); });
}

void UIComponentContainer::AfterUpdate() {
    ForEachVirtualChildInFrame([](UIComponent& child) {
        if (child.GetVisibility() != HIDDEN) {
            child.AfterUpdate();
        }
    });
    UIComponent::AfterUpdate();
}

void UIComponentContainer::AfterAddToScene(UISceneManager* manager) {
    leavingScene_ = false;
    UIComponent::AfterAddToScene(manager);
    ForEachChild([this, manager](UIComponent& child) {
        if (GetSceneManager() == manager) {  // a callback may have taken the container out again
            child.AfterAddToScene(manager);
        }
    });
}

void UIComponentContainer::RemoveFromScene() {
    if (!IsAddedToScene()) {
        return;
    }
    leavingScene_ = true;
    layerGroup_.RemoveFromSceneGraph();
    ForEachChild([this](UIComponent& child) {
        if (leavingScene_) {  // a callback may have put the container back
            child.RemoveFromScene();
        }
    });
    ClearAllDisappearing();
    if (leavingScene_) {
        UIComponent::RemoveFromScene();
    }
}

bool UIComponentContainer::ResolveRtlPropertiesIfNeeded() {
    if (!UIComponent::ResolveRtlPropertiesIfNeeded()) {
        return false;
    }
    ForEachInheritingChild([](UIComponent& child) { child.ResolveRtlPropertiesIfNeeded(); });
    return true;
}

bool UIComponentContainer::ResolveLayoutDirection() {
    if (!UIComponent::ResolveLayoutDirection()) {
        return false;
    }
    ForEachInheritingChild([](UIComponent& child) { child.ResolveLayoutDirection(); });
    return true;
}

void UIComponentContainer::ResolvePadding() {
    UIComponent::ResolvePadding();
    ForEachInheritingChild([](UIComponent& child) {
        if (!child.IsPaddingResolved()) {
            child.ResolvePadding();
        }
    });
}

void UIComponentContainer::ResolveLayoutConfig() {
    UIComponent::ResolveLayoutConfig();
    ForEachChild([](UIComponent& child) { child.ResolveLayoutConfig(); });
}

void UIComponentContainer::ResolveElements() {
    UIComponent::ResolveElements();
    ForEachInheritingChild([](UIComponent& child) {
        if (!child.AreElementsResolved()) {
            child.ResolveElements();
        }
    });
}

void UIComponentContainer::ResetResolvedLayoutDirection() {
    UIComponent::ResetResolvedLayoutDirection();
    ForEachInheritingChild([](UIComponent& child) { child.ResetResolvedLayoutDirection(); });
}

void UIComponentContainer::ResetResolvedPadding() {
    UIComponent::ResetResolvedPadding();
    ForEachInheritingChild([](UIComponent& child) { child.ResetResolvedPadding(); });
}

void UIComponentContainer::ResetResolvedElements() {
    UIComponent::ResetResolvedElements();
    ForEachInheritingChild([](UIComponent& child) { child.ResetResolvedElements(); });
}

void UIComponentContainer::DispatchWindowInsets(WindowInsets& insets) {
    OnApplyWindowInsets(insets);
    ForEachVirtualChild([&insets](UIComponent& child) {
        if (!insets.IsAllConsumed()) {
            child.DispatchWindowInsets(insets);
        }
    });
}

void UIComponentContainer::DispatchComputeInternalInsets(InternalInsetsInfo& info) {
    OnComputeInternalInsets(info);
    ForEachVirtualChildInFrame(
        [&](UIComponent& child) { child.DispatchComputeInternalInsets(info); });
}

}  // namespace KIVO::QOR
