// Measuring and laying out the window of a data container, and the range in which it scrolls.
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_focus.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {
namespace {

/// After a step that has left a rest. The search turns back only while it gets nearer, so it ends.
bool IsWorthAnotherWindow(int64_t step, int64_t rest) {
    return step * rest > 0 || std::abs(rest) < std::abs(step);
}

}  // namespace

// Measuring. --------------------------------------------------------------------------------------

void UIBaseDataComponent::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    specs_ = {widthSpec, heightSpec};
    if (boundary_.HaveLostElement()) {
        ForceReload();  // the element of the lines has ended: plain ones take their place
    }
    if (changePassPending_) {
        RunChangePass();
    }
    if (reloadPending_) {
        LoadWindow();
        if (destination_.item == NONE) {
            return;
        }
    }
    // All that is cached: on the way to an item, that is the old window too.
    MeasureItems();
}

void UIBaseDataComponent::MeasureItems() {
    UIComponentContainer::OnMeasureContent(specs_.x, specs_.y);
    const LayoutAxis axis = GetMainAxis();
    const int room = GetAvailableSize();
    if (MeasureSpec::GetMode(axis.Of(specs_)) != MeasureSpec::UNSPECIFIED || room == 0 ||
        !IsInstanceOf<UIDirectionalLayoutManager>(GetLayoutManager())) {  // others build them all
        return;
    }
    Vector2<int> size = MeasuredViewport();
    int& length = axis.IsVertical() ? size.y : size.x;
    length = std::min(length, room);
    SetContentMeasuredDimension(size.x, size.y);
}

int UIBaseDataComponent::GetAvailableSize() const {
    const LayoutAxis axis = GetMainAxis();
    const uint32_t spec = axis.Of(specs_);
    const int room = MeasureSpec::GetSize(spec);
    if (MeasureSpec::GetMode(spec) != MeasureSpec::UNSPECIFIED) {
        return room;
    }
    const UISceneManager* scene = GetSceneManager();
    const int screenful = scene != nullptr ? axis.Of(scene->GetWidth(), scene->GetHeight()) : 0;
    return std::max({room, screenful / 2, axis.SuggestedMinimum(*this)});
}

void UIBaseDataComponent::LoadWindow() {
    UILayoutManager* manager = GetLayoutManager();
    if (manager == nullptr) {
        return;
    }
    idle_ = false;
    boundary_.BeginLoad();
    holderEnd_.reset();
    window_.BeginLoad();
    manager->SetViewPortFilledCallback(
        [this](size_t measured) { return OnViewPortFilled(measured); });
    MeasureItems();
    manager->SetViewPortFilledCallback(nullptr);
    if (window_.EndLoad() && destination_.offset) {
        destination_.offset = Vector2<int>(INT_MAX, INT_MAX);
    }
}

bool UIBaseDataComponent::OnViewPortFilled(size_t measured) {
    if (!boundary_.MayEndAfter(measured)) {
        return false;
    }
    // The holder has to be able to leave the viewport before the window moves.
    const UILayoutManager& manager = *GetLayoutManager();
    const int64_t before =
        window_.NeedsRoomForHolder() ? holderEnd_.value_or(INT_MAX) : manager.GetFirstItemLength();
    const int64_t length = GetMainAxis().Of(manager.GetRequestedContentSize());
    return length - before >= GetAvailableSize() && window_.CountFilled();
}

// Layout. -----------------------------------------------------------------------------------------

void UIBaseDataComponent::OnSizeChanged(int, int, int, int) {
    if (scroller_.IsActive() && IsOverscrolled()) {
        scrollPosition_ = ClampToRange(scrollPosition_);
    }
    RestoreStateBeforeScrolling();
    if (!reloadPending_ || !window_.IsLoaded()) {  // or else it was loaded for this size
        ReloadForViewport();
    }
}

void UIBaseDataComponent::ReloadForViewport() {
    const bool recenters = GetCentralScrollMode() && !reloadPending_ && destination_.item == NONE;
    const size_t centre = recenters ? GetCentrePosition() : NONE;
    destination_.recenters |= recenters;  // the size may be the old one again before the layout
    ForceReload();
    if (const size_t target = centre != NONE ? centre : destination_.item; target != NONE) {
        UpdateHolder(target, true);
    }
}

void UIBaseDataComponent::OnLayout(const RectT<int>& rect) {
    fadeLayer_->SetRect({0, 0, GetWidth(), GetHeight()});
    if (!reloadPending_ && !geometry_.empty() && geometry_.GetViewport() != MeasuredViewport()) {
        ReloadForViewport();  // other paddings
    }
    if (reloadPending_ && !window_.IsLoaded()) {  // the window has moved since it was measured
        UIComponent::OnLayout(rect);
        return;
    }
    if (reloadPending_) {
        LayOutMovedWindow();
        FinishReload();
        return;
    }
    const Vector2<int> oldSize = geometry_.GetContentSize();
    LayOutWindow();
    SetComponentPortPosition(scrollPosition_);
    if (destination_.item != NONE) {
        if (!scroller_.IsActive()) {
            ScrollToItemPrivate(destination_.item);
        }
    } else if (geometry_.GetContentSize() != oldSize && !GetItems().empty()) {
        ForceReload();  // items have changed their lengths
    }
    ScrollAfterLayout();
}

void UIBaseDataComponent::LayOutWindow() {
    boundary_.HideUnused(GetItemCount());
    laidOutBase_ = NONE;  // the items are on their way to where the scroll position counts from
    KeepReorderedItemsInPlace([&] {
        UIComponentContainer::OnLayout({0, 0, GetContentWidth(), GetContentHeight()});
    });
    UpdateMetaData();
}

void UIBaseDataComponent::LayOutMovedWindow() {
    reloadPending_ = false;
    window_.EndPass();
    const Vector2<int> step = std::exchange(destination_.step, {}).value_or(Vector2<int>());

    // 1. The first item in sight is to stay where it is on the screen, or else the first that both
    // windows have. In central scroll mode that is the one in the centre, when this has moved.
    const bool recenters =
        GetCentralScrollMode() && destination_.item == NONE && !geometry_.empty() &&
        (destination_.recenters || geometry_.GetViewport() != MeasuredViewport());
    std::optional<ItemGeometry::Anchor> anchor;
    if (const size_t centre = recenters ? GetCentrePosition() : NONE; centre != NONE) {
        anchor = geometry_.GetAnchor(centre, scrollPosition_, true);
    }
    if (destination_.item == NONE) {
        destination_.showsFocus |= KeepsFocusInView();
        ReleaseIrrelevantItems();
    }
    if (const size_t first = geometry_.FindFirstVisible(scrollPosition_);
        !anchor && GetCachedComponent(first) != nullptr) {
        anchor = geometry_.GetAnchor(first, scrollPosition_);
    }
    for (size_t i = 0; i < GetItemCount() && !anchor; ++i) {
        anchor = geometry_.GetAnchor(GetItems()[i].position, scrollPosition_);
    }
    const size_t oldBase = laidOutBase_;
    LayOutWindow();
    destination_.recenters |= anchor && anchor->centered;
    if (anchor && destination_.recenters && !destination_.HasRequestedPosition()) {
        LoadItemsBefore(*anchor);
    }

    // 2. Without one, the view begins at the end of the range from which the window has come.
    const std::optional<Vector2<int>> restored = anchor ? geometry_.Restore(*anchor) : std::nullopt;
    const bool adjust = std::exchange(fillItemsReleased_, false);
    const bool stays = !recenters && oldBase == window_.GetBase() && destination_.item == NONE;
    if (!stays && !restored) {
        destination_.recenters |= GetCentralScrollMode() && !scrollsAcrossWindows_ &&
                                  !scroller_.IsDragging() && !destination_.offset;
        const bool fromEnd = oldBase != NONE && oldBase > window_.GetBase();
        SetComponentPortPosition(fromEnd ? geometry_.GetMax() : geometry_.GetMin());
        return;
    }
    if (restored) {
        ShiftScroller(*restored - scrollPosition_);
        scrollPosition_ = *restored;
    }
    if (const LayoutAxis axis = GetMainAxis(); adjust && !stays && !window_.IsAtEnd()) {
        const ItemGeometry::Place& item = *geometry_.Find(anchor->position);
        if (axis.Of(scrollPosition_ - item.corner) > axis.Of(item.size)) {
            scrollPosition_ = item.corner;  // it has shrunk out of sight
        }
    }

    // 3. The step that has moved the window is made now.
    const Vector2<int> target = scrollPosition_ + step;
    MoveComponentPortTo(target, false);
    if (scrollsAcrossWindows_ && GetCentralScrollMode()) {
        lastScrollerPosition_ += scrollPosition_ - target;
    }

    // 4. The window was only a guess: what it could not take is left for the next one. In central
    // scroll mode the scroller makes up for it.
    const Vector2<int> rest = target - scrollPosition_;
    const bool madeUpFor = scrollsAcrossWindows_ && GetCentralScrollMode();
    if (IsWorthAnotherWindow(GetMainAxis().Of(step), GetMainAxis().Of(rest)) && !madeUpFor &&
        !nestedScrolling_ && !destination_.HasRequestedPosition()) {
        DeferStep(rest, true);
    }
}

bool UIBaseDataComponent::KeepsFocusInView() const {
    UIComponent* item = GetFocusedChild();
    const Vector2<int> viewport = geometry_.GetViewport();
    return item != nullptr && viewport != MeasuredViewport() && !IsUserTypingIn(*item) &&
           !GetCentralScrollMode() && !destination_.offset &&
           GetScrollState() == ScrollState::IDLE &&
           RectT<int>(0, 0, viewport.x, viewport.y).Contains(item->GetRect());
}

void UIBaseDataComponent::FinishReload() {
    AmendCentralScrollFling();
    if (const auto offset = std::exchange(destination_.offset, {})) {
        MoveComponentPortTo(geometry_.GetHolderOrigin() + *offset, true);
    }
    if (GetCentralScrollMode() && destination_.item != NONE) {
        LoadItemsBefore({destination_.item, true, {}});
    }
    ShowScrollBars();
    UpdateShadowLayer();
    // A spring that is under way may lead to where the data ended before.
    const bool endsInRange = scroller_.IsScrollingToTarget() &&
                             GetDistanceBeyondData(scroller_.GetFinal()) == Vector2<int>();
    const bool isDueBack = !scroller_.IsActive() || (IsOverscrolled() && !endsInRange);
    const bool springsBack = !scroller_.IsDragging() && isDueBack && ApplyReboundEffect();
    if (!springsBack && destination_.item != NONE) {
        destination_.recenters =
            geometry_.Find(destination_.item) == nullptr;  // it has gone meanwhile
        ScrollToItemPrivate(destination_.item);
    }
    if (FindPendingFocus() != this) {
        destination_.key.item = NONE;
    }
    if (destination_.key.item == NONE) {
        ScrollAfterLayout();
    }
}

void UIBaseDataComponent::ScrollAfterLayout() {
    if (!reloadPending_ && std::exchange(destination_.showsFocus, false)) {
        ScrollByFocusChange();
    }
    if (!reloadPending_) {
        HandleCentralModeInLayout();
    }
}

void UIBaseDataComponent::LayOutAgain(bool load, size_t anchorPosition) {
    const auto anchor = geometry_.GetAnchor(anchorPosition, scrollPosition_);
    const bool wasIdle = std::exchange(idle_, false);
    if (load) {
        LoadWindow();
    }
    reloadPending_ = false;
    window_.EndPass();
    if (destination_.item == NONE) {
        ReleaseIrrelevantItems();
    }
    MeasureItems();
    LayOutWindow();
    idle_ = wasIdle;
    UpdateShadowLayer();
    const auto restored = anchor ? geometry_.Restore(*anchor) : std::nullopt;
    if (restored) {
        ShiftScroller(*restored - scrollPosition_);
    }
    SetComponentPortPosition(ClampToRange(restored.value_or(geometry_.GetMin())));
}

void UIBaseDataComponent::AfterLayout() {
    if (!reloadPending_) {
        itemTransition_.Run();
    }
    UIComponentContainer::AfterLayout();
    idle_ = true;
    // What was asked for since the measuring ends with this layout.
    if (GetLayoutManager() != nullptr && (reloadPending_ || changePassPending_)) {
        RequestLayout();
    }
}

// The geometry. -----------------------------------------------------------------------------------

Vector2<int> UIBaseDataComponent::MeasuredViewport() const {
    return {GetContentMeasuredWidth(), GetContentMeasuredHeight()};
}

void UIBaseDataComponent::UpdateMetaData() {
    const UILayoutManager* manager = GetLayoutManager();
    const Vector2<int> viewport = MeasuredViewport();
    geometry_.Begin(GetScrollAxes(), viewport,
                    manager != nullptr ? manager->GetRequestedContentSize() : viewport);
    laidOutBase_ = GetItems().empty() ? NONE : window_.GetBase();
    const size_t count = GetItems().empty() ? 0 : GetVirtualChildCount();
    for (size_t i = 0; i < count; ++i) {
        ItemGeometry::Place place;
        if (const UIComponent* child = GetVirtualChildAt(i)) {
            place.size = {child->GetMeasuredWidth(), child->GetMeasuredHeight()};
            place.corner =
                geometry_.MirrorCorner({child->GetLeft(), child->GetTop()}, place.size.x);
            place.position = GetCachedComponentPosition(child);
        }
        geometry_.Add(place);
    }
    CalcScrollRange();
}

void UIBaseDataComponent::CalcScrollRange() {
    if (geometry_.empty()) {
        return;
    }
    ItemGeometry::Limits limits;
    limits.wholeWindow = GetCentralScrollMode() || destination_.item != NONE;
    const auto end = [&](size_t position, bool reached, int offset) {
        const bool exists = geometry_.Find(position) != nullptr;
        const bool snaps = GetCentralScrollMode() && exists && provider_ != nullptr &&
                           provider_->IsSnapInCentralScrollMode(position);
        reached |= limits.wholeWindow && exists;
        return ItemGeometry::End{reached, snaps ? position : NONE, offset};
    };
    limits.holder = window_.GetItemsBeforeHolder() > 0 ? window_.GetHolder() : NONE;
    limits.viewportEnd = window_.IsAtEnd() ? NONE : window_.GetViewportEnd();
    limits.start = end(0, window_.IsAtStart(), contentStartOffset_);
    limits.end = end(GetTotalCount() - 1, window_.IsAtEnd(), contentEndOffset_);
    geometry_.SetRange(limits);
}

}  // namespace KIVO::QOR
