// Measuring and laying out the window of a data container, and the range in which it scrolls.
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "qor/layer/ui_element_layer.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qor/widget/scroll/scroll_points.h"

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
    if (std::exchange(changePassPending_, false)) {
        OnChanged();
    }
    if (!boundary_.components.empty() && boundary_.components.front()->GetBackground() == nullptr) {
        ForceReload();  // the element of the lines has ended: plain ones take their place
    }
    if (reloadPending_) {
        EndRemoval();
        LoadWindow();
        if (pendingScrollItem_ == NONE) {
            return;
        }
    }
    // All that is cached: on the way to an item, that is the old window too.
    UIComponentContainer::OnMeasureContent(widthSpec, heightSpec);
}

void UIBaseDataComponent::LoadWindow() {
    UILayoutManager* manager = GetLayoutManager();
    if (manager == nullptr) {
        return;
    }
    baseItemPos_ = baseBeforeLoad_.value_or(baseItemPos_);
    baseBeforeLoad_ = baseItemPos_;
    idle_ = false;
    measureCountdown_ = itemsBeforeHolder_ + extraItems_ + 1;
    boundarySkips_ = boundary_.between ? boundary_.header + boundary_.footer : 0;
    holderEnd_.reset();
    Load(baseItemPos_);
    manager->SetViewPortFilledCallback(
        [this](size_t measured) { return OnViewPortFilled(measured); });
    UIComponentContainer::OnMeasureContent(specs_.x, specs_.y);
    manager->SetViewPortFilledCallback(nullptr);
    if (!baseBeforeLoad_) {  // a callback has moved the window again
        loading_ = false;
        return;
    }
    CompleteLoad();
    trailingExtraItems_ = extraItems_ - std::min(measureCountdown_, extraItems_);
}

bool UIBaseDataComponent::OnViewPortFilled(size_t measured) {
    if (boundarySkips_ > 0) {
        --boundarySkips_;
        return false;
    }
    if (boundary_.between && (measured % 2 == 0) == (boundary_.header == boundary_.footer)) {
        return false;  // the window ends with a line exactly when there is a footer
    }
    if (measureCountdown_ == extraItems_ + 1 && !reachedEnd_) {
        // The holder has to be able to leave the viewport before the window moves.
        const LayoutAxis axis = GetMainAxis();
        const int64_t length = axis.Of(GetLayoutManager()->GetRequestedContentSize());
        if (!holderEnd_ || length - *holderEnd_ < MeasureSpec::GetSize(axis.Of(specs_))) {
            return false;
        }
    }
    if (measureCountdown_ == 0 || --measureCountdown_ == 0) {
        return true;
    }
    return reachedEnd_ && measureCountdown_ <= extraItems_;
}

// Layout. -----------------------------------------------------------------------------------------

void UIBaseDataComponent::OnSizeChanged(int, int, int, int) {
    if (scroller_.IsActive() && IsOverscrolled()) {
        scrollPosition_ = ClampToRange(scrollPosition_);
    }
    StopScroll();
    ForceReload();
}

void UIBaseDataComponent::OnLayout(const RectT<int>& rect) {
    fadeLayer_->SetRect({0, 0, GetWidth(), GetHeight()});
    if (reloadPending_ && !baseBeforeLoad_) {  // the window has moved since it was measured
        if (GetLayoutManager() != nullptr) {
            RequestLayout();  // what was asked for during the measuring ends with this layout
        }
        UIComponent::OnLayout(rect);
        return;
    }
    if (reloadPending_) {
        LayOutMovedWindow();
        FinishReload();
        return;
    }
    const Vector2<int> oldSize = contentSize_;
    LayOutWindow();
    SetComponentPortPosition(scrollPosition_);
    if (pendingScrollItem_ != NONE) {
        if (!scroller_.IsActive()) {
            ScrollToItemPrivate(pendingScrollItem_);
        }
    } else if (contentSize_ != oldSize && !cache_.empty()) {
        ForceReload();  // items have changed their lengths
    }
}

void UIBaseDataComponent::LayOutWindow() {
    HideUnusedBoundaries();
    UIComponentContainer::OnLayout({0, 0, GetContentWidth(), GetContentHeight()});
    UpdateMetaData();
}

void UIBaseDataComponent::LayOutMovedWindow() {
    reloadPending_ = false;
    baseBeforeLoad_.reset();
    const Vector2<int> step = std::exchange(pendingDragDelta_, {}).value_or(Vector2<int>());
    if (pendingScrollItem_ == NONE) {
        ReleaseIrrelevantItems();
    }

    // 1. The first item that both windows have is to stay where it is on the screen.
    std::optional<Anchor> anchor;
    for (size_t i = 0; i < cache_.size() && !anchor; ++i) {
        anchor = GetAnchor(cache_[i].position);
    }
    const size_t oldBase = laidOutBase_;
    LayOutWindow();

    // 2. Without one, the view begins at the end of the range from which the window has come.
    const size_t index = anchor ? FindGeometry(anchor->position) : NONE;
    const bool adjust = std::exchange(dataChangeAdjust_, false);
    const bool stays = oldBase == baseItemPos_ && pendingScrollItem_ == NONE;
    if (!stays && index == NONE) {
        recenterPending_ |=
            GetCentralScrollMode() && !flinging_ && !scroller_.IsDragging() && !pendingOffset_;
        SetComponentPortPosition(oldBase != NONE && oldBase > baseItemPos_ ? rangeMax_ : rangeMin_);
        return;
    }
    if (!stays) {
        scrollPosition_ = geometry_[index].corner - anchor->offset;
    }
    if (const LayoutAxis axis = GetMainAxis();
        adjust && !stays && GetHolder() != maxBase_ &&
        axis.Of(scrollPosition_ - geometry_[index].corner) > axis.Of(geometry_[index].size)) {
        scrollPosition_ = geometry_[index].corner;  // it has shrunk out of sight
    }

    // 3. The step that has moved the window is made now.
    const Vector2<int> target = SaturatedSum(scrollPosition_, step);
    MoveComponentPortTo(target, false);
    if (flinging_ && GetCentralScrollMode()) {
        lastScrollerPosition_ += scrollPosition_ - target;
    }

    // 4. The window was only a guess: what it could not take of a drag is left for the next one.
    const Vector2<int> rest = SaturatedDifference(target, scrollPosition_);
    if (IsWorthAnotherWindow(GetMainAxis().Of(step), GetMainAxis().Of(rest)) && !flinging_ &&
        !nestedScrolling_ && !pendingOffset_ && pendingScrollItem_ == NONE) {
        DeferStep(rest, true);
    }
}

void UIBaseDataComponent::FinishReload() {
    AmendCentralScrollFling();
    if (const auto offset = std::exchange(pendingOffset_, {})) {
        MoveComponentPortTo(SaturatedSum(holderOrigin_, *offset), true);
    }
    LoadItemsBeforeCenter();
    ShowScrollBars();
    UpdateShadowLayer();
    const bool springsBack =
        !scroller_.IsDragging() && !scroller_.IsActive() && ApplyReboundEffect();
    if (!springsBack && pendingScrollItem_ != NONE) {
        recenterPending_ = false;
        ScrollToItemPrivate(pendingScrollItem_);
    }
    if (UIComponent* from = GetCachedComponent(std::exchange(pendingFocusItem_, NONE))) {
        from->FindRequestNextFocus(pendingFocusSide_);
    }
    if (!reloadPending_ && std::exchange(focusScrollPending_, false)) {
        ScrollByFocusChange();
    }
    if (!reloadPending_) {
        HandleCentralModeInLayout();
    }
}

void UIBaseDataComponent::LayOutAgain(bool load, size_t anchorPosition) {
    const std::optional<Anchor> anchor = GetAnchor(anchorPosition);
    const bool wasIdle = std::exchange(idle_, false);
    if (load) {
        LoadWindow();
    }
    reloadPending_ = false;
    baseBeforeLoad_.reset();
    if (pendingScrollItem_ == NONE) {
        ReleaseIrrelevantItems();
    }
    UIComponentContainer::OnMeasureContent(specs_.x, specs_.y);
    LayOutWindow();
    idle_ = wasIdle;
    UpdateShadowLayer();
    const size_t index = anchor ? FindGeometry(anchorPosition) : NONE;
    SetComponentPortPosition(
        ClampToRange(index != NONE ? geometry_[index].corner - anchor->offset : rangeMin_));
}

void UIBaseDataComponent::AfterLayout() {
    idle_ = true;
    RunInsertion();
    UIComponentContainer::AfterLayout();
    if (std::exchange(changeDeferred_, false)) {
        OnChanged();
    }
}

// The geometry. -----------------------------------------------------------------------------------

void UIBaseDataComponent::UpdateMetaData() {
    const Vector2<int> viewport(GetContentMeasuredWidth(), GetContentMeasuredHeight());
    const UILayoutManager* manager = GetLayoutManager();
    const Vector2<int> requested = manager ? manager->GetRequestedContentSize() : viewport;
    contentSize_ = viewport + AlongScrollAxes(requested - viewport);
    halfViewport_ = {viewport.x / 2, viewport.y / 2};
    laidOutBase_ = cache_.empty() ? NONE : baseItemPos_;
    geometry_.assign(cache_.empty() ? 0 : GetVirtualChildCount(), {});
    for (size_t i = 0; i < geometry_.size(); ++i) {
        if (const UIComponent* child = GetVirtualChildAt(i)) {
            const Vector2<int> size(child->GetMeasuredWidth(), child->GetMeasuredHeight());
            geometry_[i] = {MirrorCorner({child->GetLeft(), child->GetTop()}, size.x), size,
                            boundary_.IsLine(i) ? NONE : cache_[boundary_.FromVirtual(i)].position};
        }
    }
    CalcScrollRange();
}

size_t UIBaseDataComponent::FindGeometry(size_t position) const {
    const auto found = std::ranges::find(geometry_, position, &ItemGeometry::position);
    return position != NONE && found != geometry_.end() ? found - geometry_.begin() : NONE;
}

std::optional<UIBaseDataComponent::Anchor> UIBaseDataComponent::GetAnchor(size_t position) const {
    const size_t index = FindGeometry(position);
    if (index == NONE) {
        return std::nullopt;
    }
    return Anchor{position, geometry_[index].corner - scrollPosition_};
}

void UIBaseDataComponent::CalcScrollRange() {
    holderOrigin_ = rangeMin_ = rangeMax_ = {};
    if (geometry_.empty()) {
        return;
    }
    const auto find = [this](size_t position) {
        const size_t index = FindGeometry(position);
        return index != NONE ? &geometry_[index] : nullptr;
    };
    const auto snaps = [this](const ItemGeometry* item) {
        return GetCentralScrollMode() && item != nullptr && provider_ != nullptr &&
               provider_->IsSnapInCentralScrollMode(item->position);
    };
    const LayoutAxis axis = GetMainAxis();
    const Vector2<int> viewport(GetContentMeasuredWidth(), GetContentMeasuredHeight());
    const bool gliding = pendingScrollItem_ != NONE;
    const bool atEnd = GetHolder() == maxBase_;
    Vector2<int> min;
    Vector2<int> max = contentSize_ - viewport;

    // 1. The extra items lie outside.
    if (const ItemGeometry* holder = itemsBeforeHolder_ > 0 ? find(GetHolder()) : nullptr) {
        holderOrigin_ = AlongScrollAxes(holder->corner);
    }
    if (!GetCentralScrollMode() && !gliding) {
        min = holderOrigin_;
        if (const ItemGeometry* extra =
                atEnd ? nullptr : find(nextItemPos_ - trailingExtraItems_)) {
            max = extra->corner - viewport;
        }
    }
    max = {std::max(max.x, 0), std::max(max.y, 0)};

    // 2. The ends of the data have their offsets, or come to the centre.
    if (GetHolder() == 0 || (gliding && find(0) != nullptr)) {
        min = snaps(find(0)) ? find(0)->Center() - halfViewport_
                             : SaturatedDifference(min, axis.Join(contentStartOffset_, 0));
    }
    if (const ItemGeometry* last = find(count_ - 1); atEnd || (gliding && last != nullptr)) {
        max = snaps(last) ? last->Center() - halfViewport_
                          : SaturatedSum(max, axis.Join(contentEndOffset_, 0));
    }
    rangeMax_ = AlongScrollAxes(max);
    min = AlongScrollAxes(min);
    rangeMin_ = {std::min(min.x, rangeMax_.x), std::min(min.y, rangeMax_.y)};
}

}  // namespace KIVO::QOR
