// The links that lead from the root to the focused component, and the search for the next one.
#include <algorithm>
#include <deque>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR {

namespace {

using FocusSide = UIComponent::FocusSide;

/// A rectangle in coordinates that depend on the side of an arrow key, so that the search needs no
/// code for each side. On the way to that side, `near` is the edge that comes first, and `far` the
/// opposite one. Both grow towards that side. `low` and `high` are the two other edges.
struct TurnedRect {
    TurnedRect(const RectT<int>& rect, FocusSide side) {
        const RectT<int> turned = Turned(rect, side);
        const int64_t begin = turned.x;
        const int64_t end = begin + turned.width;
        near = LeadsBack(side) ? -end : begin;
        far = LeadsBack(side) ? -begin : end;
        low = turned.y;
        high = low + turned.height;
    }
    RectT<int> ToRect(FocusSide side) const {
        return Turned({SaturatedInt(LeadsBack(side) ? -far : near), SaturatedInt(low),
                       SaturatedInt(far - near), SaturatedInt(high - low)},
                      side);
    }

    bool IsInLineWith(const TurnedRect& other) const {
        return high > other.low && low < other.high;
    }
    /// Compares `low` and `high` only: returns whether the two rectangles overlap by at least half
    /// the length of the shorter one.
    bool IsMainlyInLineWith(const TurnedRect& other) const {
        const int64_t overlap = std::min(high, other.high) - std::max(low, other.low);
        return 2 * overlap >= std::min(high - low, other.high - other.low);
    }

    /// Returns whether no part of the rectangle lies in the view. A line on the edge of the view
    /// counts as in it.
    bool IsOutOf(const TurnedRect& view) const {
        const auto isOut = [](int64_t begin, int64_t end, int64_t viewBegin, int64_t viewEnd) {
            const bool isLine = begin == end;
            return isLine ? begin < viewBegin || begin > viewEnd
                          : end <= viewBegin || begin >= viewEnd;
        };
        return isOut(near, far, view.near, view.far) || isOut(low, high, view.low, view.high);
    }
    /// Cuts the rectangle of the focused component to the visible part of a view that scrolls it.
    void CutFocusedTo(const TurnedRect& view) {
        if (!IsOutOf(view)) {
            CutToOverlap(view);
            return;
        }
        // The component has scrolled out of the view. It becomes the whole far edge of the view,
        // and so is in line with all that lies beside the view.
        near = far = view.far;
        low = view.low;
        high = view.high;
    }
    /// Cuts the rectangle of a candidate to the visible part of a view that scrolls it.
    void CutCandidateTo(const TurnedRect& view, const TurnedRect& focused) {
        const bool isViewAhead = view.near >= focused.far;
        // In a view beside the focused component, a candidate that has hardly come into view counts
        // as out of it. Otherwise, Right at the end of a list could lead to the list below it.
        const bool isViewBeside = !isViewAhead && !view.IsInLineWith(focused);
        if (!IsOutOf(view) && !(isViewBeside && IsMostlyBeyond(view))) {
            CutToOverlap(view);
            return;
        }
        // The candidate has scrolled out of the view, and becomes a line on one of its edges: the
        // far one, behind all that is visible there, or the near one, where the key finds nothing.
        const bool viewReachesFurther = view.far > focused.far && view.IsInLineWith(focused);
        const bool canBeFound = isViewAhead || (viewReachesFurther && near >= focused.far);
        near = far = canBeFound ? view.far : view.near;
        CutAcross(view);
    }

    int64_t near;
    int64_t far;
    int64_t low;
    int64_t high;

private:
    /// Compares `near` and `far` only: returns whether less than half of the rectangle lies in the
    /// view.
    bool IsMostlyBeyond(const TurnedRect& view) const {
        const int64_t visible = std::min(far, view.far) - std::max(near, view.near);
        return 2 * visible < std::min(far - near, view.far - view.near);
    }
    void CutToOverlap(const TurnedRect& view) {
        near = std::max(near, view.near);
        far = std::min(far, view.far);
        CutAcross(view);
    }
    void CutAcross(const TurnedRect& view) {
        low = std::clamp(low, view.low, view.high);
        high = std::clamp(high, view.low, view.high);
    }

    static bool LeadsBack(FocusSide side) {
        return side == UIComponent::FOCUS_LEFT || side == UIComponent::FOCUS_UP;
    }
    static RectT<int> Turned(const RectT<int>& rect, FocusSide side) {
        const bool vertical = side == UIComponent::FOCUS_UP || side == UIComponent::FOCUS_DOWN;
        return vertical ? RectT<int>(rect.y, rect.x, rect.height, rect.width) : rect;
    }
};

/// Returns where `component` lies now, for a comparison with `other`.
RectT<int> GetPresentPlace(UIComponentContainer& tree, UIComponent& component, UIComponent& other,
                           FocusSide side) {
    RectT<int> rect = tree.GetRectForFocus(component);
    const bool vertical = side == UIComponent::FOCUS_UP || side == UIComponent::FOCUS_DOWN;
    if (component.GetParent() == nullptr) {
        // If the root has the focus, the search begins one pixel before its left or top edge, seen
        // in the direction of the search. So to the right and down, all other components lie ahead.
        // To the left and up, only those do that have scrolled out beyond this edge.
        const int before =
            side == UIComponent::FOCUS_LEFT || side == UIComponent::FOCUS_UP ? 1 : -1;
        rect = vertical ? RectT<int>(rect.x, rect.y + before, rect.width, 0)
                        : RectT<int>(rect.x + before, rect.y, 0, rect.height);
    } else if (!component.IsShown() && rect.Overlaps(tree.GetRectForFocus(other))) {
        // `component` is hidden, and `other` now lies where it was. The search begins at the start
        // of that place, so that `other` lies ahead.
        if (vertical) {
            rect.height = 0;
        } else {
            rect.x += component.IsLayoutRtl() ? rect.width : 0;
            rect.width = 0;
        }
    }
    return rect;
}

/// Returns the place of `component` after the running scrolls, for a comparison with `other`. Calls
/// `cut(place, view)` for each view that scrolls `component` and does not contain `other`.
template <typename Cut>
RectT<int> GetPlaceAfterScrolls(UIComponentContainer& tree, UIComponent& component,
                                UIComponent& other, FocusSide side, const Cut& cut) {
    RectT<int> rect = GetPresentPlace(tree, component, other, side);
    const UIComponent* inner = &component;
    for (UIComponentContainer* view = component.GetParent();
         view != nullptr && !view->HasChild(&other); view = view->GetParent()) {
        if (!view->GetViewport(*inner).IsEmpty()) {
            const Vector2<int> remaining = view->GetRemainingScroll();
            rect.x = SaturatingSubtract(rect.x, remaining.x);
            rect.y = SaturatingSubtract(rect.y, remaining.y);
            TurnedRect turned(rect, side);
            cut(turned, TurnedRect(tree.GetRectForFocus(*view), side));
            rect = turned.ToRect(side);
        }
        inner = view;
    }
    return rect;
}

RectT<int> GetFocusedPlace(UIComponentContainer& tree, UIComponent& focused, UIComponent& candidate,
                           FocusSide side) {
    return GetPlaceAfterScrolls(
        tree, focused, candidate, side,
        [](TurnedRect& place, const TurnedRect& view) { place.CutFocusedTo(view); });
}

RectT<int> GetCandidatePlace(UIComponentContainer& tree, UIComponent& candidate,
                             UIComponent& focused, const RectT<int>& focusedPlace, FocusSide side) {
    const TurnedRect from(focusedPlace, side);
    return GetPlaceAfterScrolls(
        tree, candidate, focused, side,
        [&](TurnedRect& place, const TurnedRect& view) { place.CutCandidateTo(view, from); });
}

/// Returns whether the side is left, up, right or down.
bool RequireArrow(FocusSide side, const char* operation) {
    if (side == UIComponent::FOCUS_LEFT || side == UIComponent::FOCUS_UP ||
        side == UIComponent::FOCUS_RIGHT || side == UIComponent::FOCUS_DOWN) {
        return true;
    }
    LogError("UIComponentContainer::%s: invalid side %d", operation, static_cast<int>(side));
    return false;
}

}  // namespace

// The links. --------------------------------------------------------------------------------------

// A link changes before the listeners are called, because they may move the focus again. Here,
// the parameter `focused` is the component that gets the focus, or null.

UIComponent* UIComponentContainer::FindFocus() {
    if (IsFocused()) {
        return this;
    }
    if (focusedChild_) {
        return focusedChild_->FindFocus();
    }
    LogDebug("can not find focus in %s", GetDescription());
    return nullptr;
}

void UIComponentContainer::ClearFocus() {
    if (UIComponent* child = std::exchange(focusedChild_, {}).Get()) {
        child->ClearFocus();
    } else {
        UIComponent::ClearFocus();
    }
}

void UIComponentContainer::UnFocus(UIComponent* focused) {
    if (UIComponent* child = std::exchange(focusedChild_, {}).Get()) {
        child->UnFocus(focused);
    } else {
        UIComponent::UnFocus(focused);
    }
}

void UIComponentContainer::RequestChildFocus(UIComponent& child, UIComponent* focused) {
    UIComponent* const old = std::exchange(focusedChild_, &child).Get();
    const auto stillWanted = [&] { return focusedChild_ == &child; };
    UIComponent::UnFocus(focused);  // this container may have had the focus itself
    if (stillWanted() && old != nullptr && old != &child) {
        old->UnFocus(focused);
    }
    if (stillWanted() && GetParent() != nullptr) {
        GetParent()->RequestChildFocus(*this, focused);
    }
    // A focus that comes back does not scroll: the user may have scrolled away from it.
    if (stillWanted() && GetFocusCause(*this) != FocusCause::RETURN) {
        ScrollByFocusChange();
    }
}

void UIComponentContainer::ClearChildFocus(UIComponent& /*child*/) {
    for (UIComponentContainer* above = this; above != nullptr; above = above->GetParent()) {
        above->focusedChild_ = nullptr;
    }
}

bool UIComponentContainer::ClearFocusOf(UIComponent& child) {
    child.ClearFocus();
    if (child.GetParent() == this && child.HasFocus()) {
        DropFocusOf(child);  // a listener has given the focus back to the child
    }
    return child.GetParent() == this;
}

void UIComponentContainer::DropFocusOf(UIComponent& child) {
    if (UIComponent* focused = child.FindFocus()) {
        focused->ClearFocusDecorations();
    }
    child.UnFocus(/*focused=*/nullptr);
}

void UIComponentContainer::OfferFocusToRoot(UIComponent& oldChild) {
    if (focusedChild_ == &oldChild && oldChild.GetParent() != this) {
        ClearChildFocus(oldChild);  // the link still leads to the removed child
    }
    UIComponentContainer* top = this;
    while (top->GetParent() != nullptr) {
        top = top->GetParent();
    }
    if (top->focusedChild_ && top->FindFocus() != nullptr) {
        return;  // another component has taken the focus meanwhile, and keeps it
    }
    ClearChildFocus(*this);
    if (!RootComponentRequestFocus()) {
        NotifyGlobalFocusCleared(oldChild);
    }
}

void UIComponentContainer::SetFocusBlocked(bool blocked) {
    if (blocked == focusBlocked_) {
        return;
    }
    // Find the component in this container that has the focus or is about to get it.
    UIComponent* const pending = FindPendingFocus();
    UIComponent* holder = nullptr;
    if (HasChild(pending)) {
        holder = pending;
    } else if (HasFocus()) {
        holder = FindFocus();
    }
    focusBlocked_ = blocked;
    if (!blocked) {
        Invalidate();  // the frame gives the focus back
        return;
    }
    if (holder == nullptr) {
        return;
    }
    RememberLostFocus(*holder);
    if (holder == pending) {
        WindowFocus::Of(*this)->SetPending(nullptr);
    }
    ClearFocus();
}

// The order of focus. -----------------------------------------------------------------------------

void UIComponentContainer::GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) {
    // No key leads into a blocked page, but a key can start from `current` in there.
    if (focusBlocked_) {
        if (this == current) {
            list.push_back(this);
        } else {
            AddFocusedToList(list, current);
        }
        return;
    }
    const bool comesLast = descendantFocusability_ == FOCUS_AFTER_DESCENDANTS;
    if (!comesLast && (this == current || CanTakeFocus())) {
        list.push_back(this);
    }
    if (descendantFocusability_ == FOCUS_BLOCK_DESCENDANTS) {
        AddFocusedToList(list, current);
        return;
    }
    const size_t countBefore = list.size();
    // ForEachVirtualChild would copy the list of children. With thousands of components, the copy
    // takes longer than the rest of the search.
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        UIComponent* child = GetVirtualChildAt(i);
        if (auto* container = QorDynamicCast<UIComponentContainer>(child)) {
            container->GetFocusableList(list, current);
        } else if (child != nullptr && (child == current || child->CanTakeFocus())) {
            list.push_back(child);
        }
    }
    if (comesLast && (this == current || (list.size() == countBefore && CanTakeFocus()))) {
        list.push_back(this);
    }
}

bool UIComponentContainer::AddFocusedToList(std::vector<UIComponent*>& list, UIComponent* current) {
    for (size_t i = 0; current != nullptr && i < GetVirtualChildCount(); ++i) {
        UIComponent* child = GetVirtualChildAt(i);
        if (child == current) {
            list.push_back(current);
            return true;
        }
        auto* container = QorDynamicCast<UIComponentContainer>(child);
        if (container != nullptr && container->AddFocusedToList(list, current)) {
            return true;
        }
    }
    return false;
}

// The search. -------------------------------------------------------------------------------------

UIComponent* UIComponentContainer::FindNearestFocusableComponent(UIComponent* focused,
                                                                 FocusSide side) {
    if (focused == nullptr) {
        LogError("focused is null");
        return nullptr;
    }
    if (GetSceneManager() == nullptr) {
        LogError("manager is null.");
        return nullptr;
    }
    if (side == FOCUS_IN) {
        return FindInFocusableComponentBfs(focused);
    }
    if (side == FOCUS_OUT) {
        return FindOutFocusableComponent(focused);
    }
    std::vector<UIComponent*> list;
    GetFocusableList(list, focused);
    if (side == FOCUS_NEXT || side == FOCUS_PREVIOUS) {
        return FindNextPreviousFocusable(focused, side, list);
    }

    // An arrow leads neither to the focused component itself nor to a container around it.
    std::erase_if(list, [focused](UIComponent* each) {
        const auto* around = QorDynamicCast<UIComponentContainer>(each);
        return each == focused || (around != nullptr && around->HasChild(focused));
    });
    UIComponent* best = nullptr;
    for (UIComponent* candidate : list) {
        UpdateNearestCandidateComponent(best, *focused, candidate, side);
    }
    if (best == nullptr && IsInSmartWindow()) {
        for (UIComponent* candidate : list) {
            UpdateNearestCandidateComponentTwice(best, *focused, candidate, side);
        }
    }
    return best;
}

UIComponent* UIComponentContainer::FindInFocusableComponentBfs(UIComponent* ancestor) {
    std::deque<UIComponentContainer*> queue;
    if (auto* container = QorDynamicCast<UIComponentContainer>(ancestor)) {
        queue.push_back(container);
    }
    for (; !queue.empty(); queue.pop_front()) {
        for (size_t i = 0; i < queue.front()->GetVirtualChildCount(); ++i) {
            UIComponent* child = queue.front()->GetVirtualChildAt(i);
            if (child == nullptr) {
                LogDebug("The viewChild is null.");
            } else if (IsInBlockedPage(*child)) {
                continue;
            } else if (child->CanTakeFocus() && child->IsAddedToScene()) {
                LogDebug("The new focus component is %s.", child->GetDescription());
                return child;
            } else if (auto* container = QorDynamicCast<UIComponentContainer>(child)) {
                queue.push_back(container);
            }
        }
    }
    return nullptr;
}

UIComponent* UIComponentContainer::FindOutFocusableComponent(UIComponent* from) {
    UIComponent* above = from != nullptr ? from->GetParent() : nullptr;
    while (above != nullptr && !above->CanTakeFocus()) {
        above = above->GetParent();
    }
    return above;
}

UIComponent* UIComponentContainer::FindNextPreviousFocusable(UIComponent* focused, FocusSide side,
                                                             std::vector<UIComponent*>& list) {
    if (list.empty()) {
        return nullptr;
    }
    const size_t index = std::ranges::find(list, focused) - list.begin();
    if (side == FOCUS_NEXT) {
        return index + 1 < list.size() ? list[index + 1] : list.front();
    }
    return index > 0 ? list[index - 1] : list.back();
}

void UIComponentContainer::UpdateNearestCandidateComponent(UIComponent*& best, UIComponent& focused,
                                                           UIComponent* candidate, FocusSide side) {
    if (candidate == nullptr || !RequireArrow(side, __func__)) {
        return;
    }
    const RectT<int> from = GetFocusedPlace(*this, focused, *candidate, side);
    const RectT<int> candidateRect = GetCandidatePlace(*this, *candidate, focused, from, side);
    if (TurnedRect(candidateRect, side).near < TurnedRect(from, side).far) {
        return;  // the candidate does not lie wholly on this side
    }
    if (best == nullptr) {
        best = candidate;
        return;
    }
    const RectT<int> bestRect = GetCandidatePlace(*this, *best, focused, from, side);
    if (IsBetterCandidate(from, bestRect, candidateRect, side)) {
        best = candidate;
        return;
    }
    if (IsBetterCandidate(from, /*best=*/candidateRect, /*candidate=*/bestRect, side)) {
        return;
    }

    // Both are equally good so far.
    const TurnedRect row(from, side);
    const TurnedRect turned(candidateRect, side);
    const TurnedRect turnedBest(bestRect, side);
    // Both are only lines on the edge of a view.
    const bool haveScrolledOut = turned.near == turned.far && turnedBest.near == turnedBest.far;
    const bool isInRow = turned.IsMainlyInLineWith(row);
    const bool isBestInRow = turnedBest.IsMainlyInLineWith(row);
    if (!haveScrolledOut && isInRow != isBestInRow) {
        // The other one is in the next row, but reaches a little into this row.
        best = isInRow ? candidate : best;
    } else if (IsNearer(GetRectForFocus(*best), GetRectForFocus(*candidate), side)) {
        best = candidate;
    }
}

bool UIComponentContainer::IsBetterCandidate(const RectT<int>& focused, const RectT<int>& best,
                                             const RectT<int>& candidate, FocusSide side) const {
    const bool inLine = IsOverlap(focused, candidate, side);
    return inLine != IsOverlap(focused, best, side) ? inLine : IsNearer(best, candidate, side);
}

bool UIComponentContainer::IsOverlap(const RectT<int>& focused, const RectT<int>& other,
                                     FocusSide side) const {
    return RequireArrow(side, __func__) &&
           TurnedRect(other, side).IsInLineWith(TurnedRect(focused, side));
}

bool UIComponentContainer::IsNearer(const RectT<int>& best, const RectT<int>& candidate,
                                    FocusSide side) const {
    return RequireArrow(side, __func__) &&
           TurnedRect(candidate, side).near < TurnedRect(best, side).near;
}

// The second search, for which `Twice` stands in these names. It is made only in a smart window, if
// the first one finds nothing, and compares the far edges.

void UIComponentContainer::UpdateNearestCandidateComponentTwice(UIComponent*& best,
                                                                UIComponent& focused,
                                                                UIComponent* candidate,
                                                                FocusSide side) {
    if (candidate == nullptr || !RequireArrow(side, __func__)) {
        return;
    }
    const RectT<int> fromRect = GetFocusedPlace(*this, focused, *candidate, side);
    const RectT<int> toRect = GetCandidatePlace(*this, *candidate, focused, fromRect, side);
    const TurnedRect from(fromRect, side);
    const TurnedRect to(toRect, side);
    const bool reachesFurther = to.far > from.far && to.near >= from.near;
    if (!reachesFurther) {
        return;
    }
    if (best == nullptr ||
        IsBetterCandidateTwice(fromRect, GetCandidatePlace(*this, *best, focused, fromRect, side),
                               toRect, side)) {
        best = candidate;
    }
}

bool UIComponentContainer::IsBetterCandidateTwice(const RectT<int>& focused, const RectT<int>& best,
                                                  const RectT<int>& candidate,
                                                  FocusSide side) const {
    const bool inLine = IsOverlap(focused, candidate, side);
    return inLine != IsOverlap(focused, best, side) ? inLine : IsNearerTwice(best, candidate, side);
}

bool UIComponentContainer::IsNearerTwice(const RectT<int>& best, const RectT<int>& candidate,
                                         FocusSide side) const {
    return RequireArrow(side, __func__) &&
           TurnedRect(candidate, side).far < TurnedRect(best, side).far;
}

}  // namespace KIVO::QOR
