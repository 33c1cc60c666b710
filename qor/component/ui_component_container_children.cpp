// The list of children: adding, removing, finding and reordering.
//
// AddComponent
// - puts the child into the list: ConfigureNewChild and InsertIntoChildren,
// - gives it its layers, its parent and its scene: AcceptComponent,
// - and lets the transition animate it: AfterAddComponent.
//
// RemoveComponent
// - takes the focus from the child: ClearFocusOf,
// - takes the child off the list: RemoveFromChildren,
// - and takes it out of the scene, at once or after its animation: DismissChild.
//
// Nearly every step calls listeners, which may change the list. So many steps check again where the
// child is.
#include <algorithm>
#include <cstdint>
#include <utility>

#include "base/find_from_ends.h"
#include "base/logger.h"
#include "qor/component/focus_keeper.h"
#include "qor/component/i_component_transition.h"
#include "qor/component/input_state.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qorcoreui/geometry2d/qor_shapes.h"

namespace KIVO::QOR {

namespace {

bool RequireChild(const UIComponent* child) {
    if (child == nullptr) {
        LogError("invalid input.");
    }
    return child != nullptr;
}

/// Called for a new child. If it inherits its layout direction, lets it resolve that again, unless
/// it already has the direction of the container.
void ResetInheritedDirection(const UIComponentContainer& container, UIComponent& child) {
    if (child.IsLayoutDirectionInherited() &&
        (container.NeedRtlPropertiesResolution() || child.NeedRtlPropertiesResolution() ||
         child.GetLayoutDirection() != container.GetLayoutDirection())) {
        child.ResetRtlProperties();
    }
}

int DepthOf(const UIComponent* component) {
    return component->GetLayerGroup().zOrder;
}

/// Searches the component and all below it.
UIComponent* FindById(UIComponent& component, int userId) {
    if (component.GetId() == userId) {
        return &component;
    }
    auto* container = QorDynamicCast<UIComponentContainer>(&component);
    for (size_t i = 0; container != nullptr && i < container->GetVirtualChildCount(); ++i) {
        UIComponent* child = container->GetVirtualChildAt(i);
        UIComponent* found = child != nullptr ? FindById(*child, userId) : nullptr;
        if (found != nullptr) {
            return found;
        }
    }
    return nullptr;
}

}  // namespace

// Adding. -----------------------------------------------------------------------------------------

bool UIComponentContainer::AddComponent(UIComponent* child, int index, UILayoutConfig* config) {
    LogDebug("UIComponentContainer::AddComponent this: %p, child: %p", static_cast<void*>(this),
             static_cast<void*>(child));
    LogDebug("UIComponentContainer::AddComponent %s", GetDescription());
    return AddComponent(child, index, config, /*requestLayout=*/true);
}

bool UIComponentContainer::AddComponent(UIComponent* child, int width, int height) {
    UIMarginLayoutConfig config(width, height);
    return AddComponent(child, /*index=*/-1, &config);
}

bool UIComponentContainer::AddComponent(UIComponent* child, int index, UILayoutConfig* config,
                                        bool requestLayout) {
    if (!ConfigureNewChild(child, index, config)) {
        return false;
    }
    const UIComponent* const next = InsertIntoChildren(*child, index);
    AcceptComponent(child, next);
    // A child may bring the focus along. Its new ancestors have to store that.
    if (child->GetParent() == this && child->HasFocus() && child != focusedChild_) {
        RequestChildFocus(*child, child->FindFocus());
    }
    if (child->GetParent() != this) {  // a listener has taken it away
        return true;
    }
    ResetInheritedDirection(*this, *child);
    OnComponentAdded(child);
    AfterAddComponent(child);
    Invalidate();
    if (requestLayout) {
        RequestLayout();
    }
    return true;
}

bool UIComponentContainer::PrepareToAdopt(UIComponent* child, int index) {
    if (child == nullptr) {
        return false;
    }
    if (IsWithin(*child)) {
        LogError("Child is the same as parent.");
        return false;
    }
    if (!CheckThread(/*throwException=*/true)) {
        return false;
    }
    if (index >= 0 && static_cast<size_t>(index) > children_.size()) {
        LogError("Wrong index.");
        return false;
    }
    ReleaseDroppedShadow(*child);  // a shadow that was just dropped is still a child of the root
    return child->CheckSingleParent(/*throwException=*/true, this);
}

void UIComponentContainer::ReleaseDroppedShadow(UIComponent& child) {
    UIComponentContainer* const root = child.GetParent();
    if (root == nullptr || root->GetDragShadow() != &child) {
        return;
    }
    InputState::Drag& drag = root->EditInputState().drag;
    const bool isDropped = !drag.source || drag.source->GetRootOfRunningDrag() == nullptr;
    if (isDropped) {
        drag.RemoveShadow(*root);
    }
}

bool UIComponentContainer::EndDisappearance(UIComponent& child) {
    if (child.disappearingFrom_ == nullptr) {
        return true;
    }
    child.disappearingFrom_->ClearDisappearingComponent(&child);
    // Check again: a listener may have added the child to another container.
    return PrepareToAdopt(&child, /*index=*/-1);
}

bool UIComponentContainer::ConfigureNewChild(UIComponent* child, int index,
                                             UILayoutConfig* config) {
    if (!PrepareToAdopt(child, index) || !EndDisappearance(*child)) {
        return false;
    }
    VerifyLayoutConfig(*child, config != nullptr ? *config : *child->GetLayoutConfig());
    // Check again: the new configuration may have called a listener that has added the child.
    return child->CheckSingleParent(/*throwException=*/true, this);
}

UIComponent* UIComponentContainer::InsertIntoChildren(UIComponent& child, int index) {
    // Floating children stay at the end of the list.
    const size_t end = children_.size() - (IsFloating(child) ? 0 : CountFloatingChildren(*this));
    size_t newIndex = index < 0 ? end : std::min<size_t>(index, end);
    const int oldIndex = child.GetParent() == this ? IndexOfChild(&child) : -1;
    if (oldIndex >= 0) {
        children_.erase(children_.begin() + oldIndex);
        newIndex -= static_cast<size_t>(oldIndex) < newIndex ? 1 : 0;
    }
    UIComponent* const next = GetChildAt(newIndex);
    children_.insert(children_.begin() + static_cast<ptrdiff_t>(newIndex), &child);
    return next;
}

void UIComponentContainer::AcceptComponent(UIComponent* child, const UIComponent* before) {
    if (child == nullptr || !child->CheckSingleParent(/*throwException=*/true, this) ||
        !EndDisappearance(*child)) {
        return;
    }
    InsertChildLayer(*child, before);
    child->SetParent(this);
    const bool hasStayedInScene = IsMoving(*child) && child->IsAddedToScene();
    if (IsAddedToScene() && !leavingScene_ && !hasStayedInScene) {
        child->AddToScene(GetSceneManager());
    }
}

void UIComponentContainer::AfterAddComponent(UIComponent* child) {
    if (IComponentTransition* transition = GetActiveTransition();
        transition != nullptr && !IsFloating(*child)) {
        transition->SetupAppearingAnimation(child);
    }
}

int UIComponentContainer::InsertChildLayer(UIComponent& child, const UIComponent* before) {
    child.GetLayerGroup().LeaveParent();
    if (GetParent() == nullptr && IsFloating(child)) {
        // Above the content layer, which would clip it at the padding.
        child.layerGroup_.slot = INT8_MAX;
        layerGroup_.InsertChild(child.layerGroup_, /*index=*/-1);
        return -1;
    }
    const int index = before != nullptr ? contentGroup_.GetChildIndex(before->layerGroup_) : -1;
    contentGroup_.InsertChild(child.layerGroup_, index);
    if (DepthOf(&child) != 0) {
        SortChildInDirectionZ();
    }
    return index;
}

// Removing. ---------------------------------------------------------------------------------------

bool UIComponentContainer::RemoveComponent(UIComponent* child) {
    // If the child has the focus, the next key starts from the gap that the child leaves.
    const bool isLeaving = child != nullptr && child->GetParent() == this && !IsMoving(*child);
    const std::vector<WindowFocus::Place> gaps =
        isLeaving ? TakeFocusGaps(*child) : std::vector<WindowFocus::Place>();
    if (!RemoveComponentInLayout(child)) {
        return false;
    }
    std::ranges::for_each(gaps, WindowFocus::SetPlace);
    RequestLayout();
    Invalidate();
    return true;
}

bool UIComponentContainer::RemoveComponentInLayout(UIComponent* child) {
    if (!RequireChild(child) || child->GetParent() != this) {
        return false;
    }
    if (IsMoving(*child)) {  // it is added again at once, and keeps its scene and its focus
        children_.erase(children_.begin() + IndexOfChild(child));
        child->SetParent(nullptr);
        OnComponentRemoved(child);
        return true;
    }
    const bool hadFocus = focusedChild_ == child;
    if (hadFocus) {
        LogDebug("RemoveComponentInLayout trigger ClearFocus");
        if (!ClearFocusOf(*child)) {
            return true;  // a listener has removed the child already
        }
    }
    RemoveFromChildren(*child);
    DismissChild(*child, hadFocus, /*mayAnimate=*/true);
    return true;
}

void UIComponentContainer::RemoveComponentAt(size_t index) {
    if (index >= children_.size()) {
        LogError("invalid parameter for RemoveComponentAt(index)");
        return;
    }
    RemoveComponent(children_[index]);
}

void UIComponentContainer::RemoveComponents(size_t firstIndex, size_t count) {
    if (firstIndex >= children_.size()) {
        LogError("invalid parameter for RemoveComponents");
        return;
    }
    if (count == 0) {
        return;
    }
    const auto first = children_.begin() + static_cast<ptrdiff_t>(firstIndex);
    const size_t removedCount = std::min(count, children_.size() - firstIndex);
    const Links toRemove(first, first + static_cast<ptrdiff_t>(removedCount));
    VisitRemaining(toRemove, [this](UIComponent& child) { RemoveComponentInLayout(&child); });
    RequestLayout();
    Invalidate();
}

bool UIComponentContainer::RemoveRemoveAllComponents() {
    UIComponent* focused = nullptr;
    ForEachChild([&](UIComponent& child) {
        if (focusedChild_ == &child) {
            focused = &child;
            if (!ClearFocusOf(child)) {
                return;  // a listener has removed the child already
            }
        }
        RemoveFromChildren(child);
        DismissChild(child, /*hadFocus=*/false, /*mayAnimate=*/false);
    });
    if (focused != nullptr) {  // only now, when all children have left
        OfferFocusToRoot(*focused);
    }
    RequestLayout();
    Invalidate();
    return true;
}

void UIComponentContainer::RemoveFromChildren(UIComponent& child) {
    if (const auto found = FindFromEnds(children_, &child); found != children_.end()) {
        children_.erase(found);
    }
    ForgetHoveredChild(&child);
    child.SetParent(nullptr);
}

void UIComponentContainer::DeleteChildLayer(UIComponent& child) {
    if (IsAddedToScene()) {
        child.layerGroup_.Invalidate();  // draws again what it covered
    }
    child.GetLayerGroup().LeaveParent();
    child.layerGroup_.RemoveFromSceneGraph();
}

void UIComponentContainer::DismissChild(UIComponent& child, bool hadFocus, bool mayAnimate) {
    // `disappearing_` holds the child until ClearDisappearingComponent takes it out of the scene:
    // after the animation, or at once if there is none.
    if (!disappearing_.empty()) {
        disappearing_.back().offersFocus = false;
    }
    disappearing_.push_back({&child, hadFocus});
    child.disappearingFrom_ = this;
    IComponentTransition* const transition = GetActiveTransition();
    const bool isAnimated = mayAnimate && !child.destroying_ && IsAddedToScene() &&
                            !IsFloating(child) && transition != nullptr &&
                            transition->IsTransitionEnabled(IComponentTransition::DISAPPEARING);
    if (!isAnimated) {
        ClearDisappearingComponent(&child);
        return;
    }
    transition->SetupDisappearingAnimation(&child);
    if (transitionSuppressed_) {  // by a callback during SetupDisappearingAnimation
        ClearDisappearingComponent(&child);
    }
    const bool hasLeft = FindDisappearing(&child) == disappearing_.end();  // it may no longer exist
    if (hadFocus && !hasLeft) {
        OfferFocusToRoot(child);
    }
}

std::vector<UIComponentContainer::DisappearingChild>::iterator
UIComponentContainer::FindDisappearing(const UIComponent* child) {
    return std::ranges::find(disappearing_, child, &DisappearingChild::component);
}

void UIComponentContainer::ClearDisappearingComponent(UIComponent* child) {
    const auto found = FindDisappearing(child);
    if (!RequireChild(child) || found == disappearing_.end()) {
        return;
    }
    const bool offersFocus = found->offersFocus;
    disappearing_.erase(found);
    child->disappearingFrom_ = nullptr;
    DeleteChildLayer(*child);
    child->RemoveFromScene();
    if (offersFocus) {
        OfferFocusToRoot(*child);
    }
    OnComponentRemoved(child);
}

void UIComponentContainer::ClearAllDisappearing() {
    while (!disappearing_.empty()) {
        disappearing_.front().offersFocus = false;
        ClearDisappearingComponent(disappearing_.front().component);
    }
}

// Recycling. --------------------------------------------------------------------------------------

void UIComponentContainer::BoundComponentToParent(UIComponent* child, int index,
                                                  UILayoutConfig* config) {
    LogDebug("UIViewGroup:%s IN:%p, %d", __func__, static_cast<void*>(child), index);
    const int count = static_cast<int>(children_.size());
    LogDebug("UIViewGroup:%s insertIndex:%d, %d", __func__, index < 0 ? count : index, count);
    if (!ConfigureNewChild(child, index, config)) {
        return;
    }
    const UIComponent* const next = InsertIntoChildren(*child, index);
    const int layerIndex = InsertChildLayer(*child, next);
    LogDebug("UIViewGroup:%s insertLayerIndex:%d", __func__, layerIndex);
    child->SetParent(this);
    child->layerGroup_.AddToScene();
    ResetInheritedDirection(*this, *child);
    UpdateFocusOfBoundChild(*child);
}

void UIComponentContainer::UpdateFocusOfBoundChild(UIComponent& child) {
    // 1. The child has lost the focus: its ancestors forget it.
    const bool isStillLinked = focusedChild_ == &child;
    if (isStillLinked && !child.HasFocus()) {
        ClearChildFocus(child);
        return;
    }
    // 2. The child has the focus, but its page is blocked: StoreRequestIfBlocked stores the request
    // until the page is unblocked.
    UIComponent* const focused = child.HasFocus() ? child.FindFocus() : nullptr;
    if (focused != nullptr && WindowFocus::StoreRequestIfBlocked(*focused)) {
        DropFocusOf(child);
        return;
    }
    // 3. The child has got the focus: its ancestors store that, and scroll the child into view. If
    // it only returns with the focus that it had, they don't: the user may have scrolled away.
    const bool isUnchanged = isStillLinked && GetInputState().unboundFocus == focused;
    if (focused != nullptr && !isUnchanged) {
        RequestChildFocus(child, focused);
    }
}

void UIComponentContainer::UnboundComponentFromParent(UIComponent* child) {
    LogDebug("UIViewGroup:%s IN:%p", __func__, static_cast<void*>(child));
    if (!RequireChild(child) || child->GetParent() != this) {
        return;
    }
    if (focusedChild_ == child) {  // BoundComponentToParent checks whether the focus has changed
        EditInputState().unboundFocus = child->FindFocus();
    }
    RemoveFromChildren(*child);
    DeleteChildLayer(*child);
}

void UIComponentContainer::RemoveUnboundedComponent(UIComponent* child) {
    LogDebug("UIViewGroup:%s IN:%p", __func__, static_cast<void*>(child));
    if (!RequireChild(child)) {
        return;
    }
    const auto isUnbound = [child] {
        return child->GetParent() == nullptr && child->disappearingFrom_ == nullptr;
    };
    if (!isUnbound()) {
        return;
    }
    const bool hadFocus = focusedChild_ == child;
    if (hadFocus) {
        DropFocusOf(*child);
    }
    if (isUnbound()) {  // a focus listener may have bound the child again
        DismissChild(*child, hadFocus, /*mayAnimate=*/true);
    }
}

// Finding. ----------------------------------------------------------------------------------------

UIComponent* UIComponentContainer::GetChildById(long id) const {
    const int index = GetChildIndexByID(id);
    return index >= 0 ? children_[index] : nullptr;
}

int UIComponentContainer::GetChildIndexByID(long id) const {
    const auto found =
        std::ranges::find(children_, static_cast<uint64_t>(id), &UIComponent::GetUniqueId);
    return found != children_.end() ? static_cast<int>(found - children_.begin()) : -1;
}

int UIComponentContainer::IndexOfChild(const UIComponent* child) const {
    if (child == nullptr) {
        LogError("UIComponentContainer::IndexOfChild: child param == nullptr");
        return -1;
    }
    const auto found = FindFromEnds(children_, child);
    return found != children_.end() ? static_cast<int>(found - children_.begin()) : -1;
}

bool UIComponentContainer::HasChild(UIComponent* component) const {
    while (component != nullptr && component != this) {
        component = component->GetParent();
    }
    return component != nullptr;
}

UIComponent* UIComponentContainer::FindComponentById(int userId) {
    UIComponent* found = FindById(*this, userId);
    if (found == nullptr) {
        LogError("can not find component, id:%d.", userId);
    }
    return found;
}

// The order of drawing. ---------------------------------------------------------------------------

void UIComponentContainer::BringChildToFront(UIComponent* child) {
    if (child == nullptr) {
        LogError("UIComponentContainer::BringChildToFront: component param == nullptr");
        return;
    }
    SuppressTransition();
    // From now on, layouts no longer call the transition. So its running animations end here, and
    // those that it has prepared do not start.
    if (transition_ != nullptr) {
        transition_->StopTransition();
    }
    if (transition_ != nullptr) {  // a callback may have removed it
        transition_->AbandonSetup();
    }
    MoveChild(*child, /*index=*/-1);
}

void UIComponentContainer::BringChildToRear(UIComponent* child) {
    if (child == nullptr) {
        LogError("UIComponentContainer::BringChildToRear: component param == nullptr");
        return;
    }
    MoveChild(*child, /*index=*/0);
}

void UIComponentContainer::MoveChild(UIComponent& child, int index) {
    const UIComponent* const previous = std::exchange(movingChild_, &child);
    RemoveComponent(&child);
    AddComponent(&child, index, /*config=*/nullptr);
    movingChild_ = previous;
    RequestLayout();
    Invalidate();
}

std::vector<UIComponent*> UIComponentContainer::GetVirtualChildrenByZOrder() {
    std::vector<UIComponent*> children;
    children.reserve(GetVirtualChildCount());
    for (size_t i = GetVirtualChildCount(); i-- > 0;) {
        if (UIComponent* child = GetVirtualChildAt(i)) {
            children.push_back(child);
        }
    }
    if (std::ranges::any_of(children, DepthOf)) {
        std::ranges::stable_sort(children, std::ranges::greater(), DepthOf);
    }
    return children;
}

UIComponent* UIComponentContainer::FindZOrderedComponentByPoint(int x, int y) {
    const QorVec2 middleOfPixel(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
    for (UIComponent* child : GetVirtualChildrenByZOrder()) {
        if (child->IsHotZoneHit(middleOfPixel) && child->IsDropTarget() && child->IsShown()) {
            auto* container = QorDynamicCast<UIComponentContainer>(child);
            return container != nullptr ? container->FindZOrderedComponentByPoint(x, y) : child;
        }
    }
    return this;
}

void UIComponentContainer::SortChildInDirectionZ() {
    contentGroup_.sortChildren = true;
    contentGroup_.SetDirty();
}

}  // namespace KIVO::QOR
