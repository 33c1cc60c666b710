// The central scroll mode of a data container, and how it shows its items and its edges. The
// indexes in this file are virtual ones, unless they come from GetItems: they also count the lines
// between the items, which are called boundary lines.
#include <algorithm>
#include <climits>
#include <cmath>
#include <utility>

#include "base/logger.h"
#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {
namespace {

// Scale and alpha fall by PARABOLA_DROP at a distance of PARABOLA_DISTANCE_VP from the centre.
constexpr float PARABOLA_DROP = 0.34f;
constexpr float PARABOLA_DISTANCE_VP = 76;
constexpr float CENTER_SCALE = 1.12f;

/// Returns the scale or alpha of an item at this offset from the centre: `peak` in the centre, and
/// less with the square of the distance. Empty for a list that scrolls along both axes or none.
std::optional<float> CalcParabola(const UIBaseDataComponent& list, const Vector2<int>& offset,
                                  float peak) {
    if (list.IsHorizontalScrollable() == list.IsVerticalScrollable()) {
        return std::nullopt;
    }
    const double distance = LayoutAxis(list.IsVerticalScrollable()).Of(offset) /
                            double{list.GetDensity() * PARABOLA_DISTANCE_VP};
    return static_cast<float>(std::max(0.0, peak - PARABOLA_DROP * distance * distance));
}

/// Returns the scale of an item by the list's zoom factor: 1 in the centre, and less outside.
/// `half` is half the size of the item.
Vector2<float> CalcCentralItemZoom(const UIBaseDataComponent& list, const Vector2<int>& offset,
                                   const Vector2<int>& half) {
    const Vector2<float> factor = list.GetCenterZoomFactor();
    if (!(factor.x > 0 && factor.y > 0) || (NearlyEqual(factor.x, 1) && NearlyEqual(factor.y, 1))) {
        return {1, 1};
    }
    // 0 if the item is in the centre of the list, 1 if it no longer covers that point.
    Vector2<float> away(std::fabs(static_cast<float>(offset.x) / half.x),
                        std::fabs(static_cast<float>(offset.y) / half.y));
    if (away.x > 1 || away.y > 1) {
        away = {1, 1};
    } else if (list.IsHorizontalScrollable() != list.IsVerticalScrollable()) {
        away.x = away.y = LayoutAxis(list.IsVerticalScrollable()).Of(away);
    }
    // The scale goes from 1 in the centre to 1 / factor.
    return {away.x / factor.x + 1 - away.x, away.y / factor.y + 1 - away.y};
}

/// Scales an item, and in OVAL mode also fades it, by its distance from `centre`, the centre of the
/// viewport.
void ApplyItemEffects(const UIBaseDataComponent& list, UIComponent& item,
                      const ItemGeometry::Place& place, const Vector2<int>& centre) {
    const Vector2<int> offset = centre - place.Center();
    const Vector2<int> half = place.Half();
    float scale = 1;
    if (list.GetModeInternal() == UIComponent::Mode::OVAL) {
        const auto providerAllows = [&](bool (UIBaseItemProvider::*query)(size_t) const) {
            return place.position == ItemGeometry::NONE || list.GetProvider() == nullptr ||
                   (list.GetProvider()->*query)(place.position);
        };
        if (providerAllows(&UIBaseItemProvider::IsScaleInCentralScrollMode)) {
            scale = CalcParabola(list, offset, CENTER_SCALE).value_or(1);
        }
        if (providerAllows(&UIBaseItemProvider::IsAlphaVariesInCentralScrollMode)) {
            const std::optional<float> alpha = CalcParabola(list, offset, /*peak=*/1);
            if (!alpha) {
                LogError("CalcParabolicAlpha unknown scroll mode");
            }
            item.SetAlpha(alpha.value_or(1));
        }
        // The item keeps the breadth that the layout has given it.
        if (list.IsHorizontalScrollable()) {
            item.SetHeight(2 * half.y);
        } else if (list.IsVerticalScrollable()) {
            item.SetWidth(2 * half.x);
        }
    }
    const Vector2<float> zoom = CalcCentralItemZoom(list, offset, half);
    item.ResetPivot();
    item.SetOptionalScale(scale * zoom.x, scale * zoom.y);
}

}  // namespace

// The item in the centre. -------------------------------------------------------------------------

void UIBaseDataComponent::SetCentralScrollMode(bool central) {
    if (central == GetCentralScrollMode()) {
        return;
    }
    UIComponentContainer::SetCentralScrollMode(central);
    pendingScroll_.centerNearest = central;
    ForceReload();
    if (central || pendingScroll_.HasRequestedPosition()) {
        return;
    }
    // Outside central scroll mode, the view can't begin before the origin item. The origin item may
    // be the item that was in the centre. So the first visible item replaces it, and the view stays
    // where it is.
    if (const size_t first = geometry_.FindFirstVisible(scrollPosition_); first != NONE) {
        ReloadAt(first);
    }
}

size_t UIBaseDataComponent::GetItemIndexAtPosition(const Vector2<int>& point) const {
    return FindRestingItem(geometry_.MirrorCorner(point, /*width=*/0));
}

size_t UIBaseDataComponent::FindRestingItem(const Vector2<int>& point) const {
    if (provider_ == nullptr) {
        LogError("GetItemIndexAtPosition error: provider_ is nullptr");
        return NONE;
    }
    size_t best = 0;
    double least = HUGE_VAL;
    for (size_t i = 0; i < geometry_.size(); ++i) {
        const ItemGeometry::Place place = geometry_[i];
        const UIComponent* item = GetCachedComponent(place.position);
        // IsSnapInCentralScrollMode may call the host, which may remove the provider.
        if (item == nullptr || item->GetVisibility() == HIDDEN || !item->IsFocusable() ||
            provider_ == nullptr || !provider_->IsSnapInCentralScrollMode(place.position)) {
            continue;
        }
        const Vector2<int> offset = place.Center() - scrollPosition_ - point;
        if (const double distance = std::hypot(offset.x, offset.y); distance < least) {
            least = distance;
            best = i;
        }
    }
    return best;
}

auto UIBaseDataComponent::FindItemNearestToCenter() const -> const Position2Component* {
    const std::vector<Position2Component>& items = GetItems();
    const auto centre = std::ranges::min_element(items, {}, [this](const auto& item) {
        const size_t index = geometry_.IndexOf(item.position);
        return index != NONE
                   ? std::abs(GetMainAxis().Of(GetClosestToCenterComponentDistance(index)))
                   : INT_MAX;
    });
    return centre != items.end() ? &*centre : nullptr;
}

bool UIBaseDataComponent::IsCollapsed() const {
    return IsAttachedToWindow() && GetMainAxis().ContentSize(*this) <= 0;
}

void UIBaseDataComponent::GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) {
    if (IsCollapsed()) {
        if (current != nullptr && current->IsWithin(*this)) {
            list.push_back(current);  // a key may start there
        }
        return;
    }
    const auto oldCount = static_cast<ptrdiff_t>(list.size());
    UIComponentContainer::GetFocusableList(list, current);
    if (IsScrollingInWidenedWindow()) {
        // The end of the scroll releases the items that it has passed.
        const auto isPassed = [&](UIComponent* each) {
            const UIComponent* item = FindItemAround(each);
            return item != nullptr && item != FindItemAround(current) &&
                   !GetViewport(*item).Overlaps(item->GetRect());
        };
        list.erase(std::remove_if(list.begin() + oldCount, list.end(), isPassed), list.end());
    }
    const bool isFromOutside = current != nullptr && !current->IsWithin(*this);
    const auto* centre =
        GetCentralScrollMode() && isFromOutside ? FindItemNearestToCenter() : nullptr;
    if (centre == nullptr || centre->component == nullptr) {
        return;
    }
    // If the item in the centre can't take the focus, the others stay in the list.
    const auto isInCentre = [&](const UIComponent* each) {
        return each->IsWithin(*centre->component);
    };
    const auto added = list.begin() + oldCount;
    if (std::any_of(added, list.end(), isInCentre)) {
        const auto isOther = [&](const UIComponent* each) {
            return each != this && !isInCentre(each);
        };
        list.erase(std::remove_if(added, list.end(), isOther), list.end());
    }
}

size_t UIBaseDataComponent::GetCenterItemPosition() const {
    const size_t index = GetCentralScrollMode() ? GetCenterItemIndex() : NONE;
    return index < geometry_.size() ? geometry_[index].position : NONE;
}

Vector2<int> UIBaseDataComponent::GetClosestToCenterComponentDistance(size_t index) const {
    if (index >= geometry_.size()) {
        LogError("%s error: index(%zu) >= size(%zu)", __func__, index, geometry_.size());
        return {};
    }
    return AlongScrollAxes(geometry_[index].Center() - scrollPosition_ -
                           geometry_.GetHalfViewport());
}

bool UIBaseDataComponent::ScrollToCenterItem() {
    if (!GetCentralScrollMode() || geometry_.empty()) {
        return false;
    }
    if (IsReloadPending()) {
        pendingScroll_.centerNearest = true;
    } else {
        BringToCenter(GetCenterItemIndex());
    }
    return true;
}

void UIBaseDataComponent::BringToCenter(size_t index) {
    const Vector2<int> target = scrollPosition_ + GetClosestToCenterComponentDistance(index);
    // If the present window does not reach far enough, the next layout centres the item.
    if (index < geometry_.size() && geometry_[index].position != NONE && MoveWindowToward(target)) {
        pendingScroll_.itemToCenter = geometry_[index].position;
    } else if (target != scrollPosition_ || GetScrollState() != ScrollState::IDLE) {
        SmoothScrollTo(target);
    }
}

void UIBaseDataComponent::LoadItemsBefore(const ItemGeometry::Anchor& anchor) {
    while (!window_.IsAtStart()) {
        const std::optional<Vector2<int>> viewStart = geometry_.Restore(anchor);
        const ItemGeometry::Place* firstItem = geometry_.Find(window_.GetBase());
        if (!viewStart || firstItem == nullptr ||
            GetMainAxis().Of(*viewStart - firstItem->corner) >= 0) {
            return;  // the view begins inside the window
        }
        // Begin the window one item earlier. It may lose items at its end, so the earlier one of
        // these two stays in place: the anchor, or the item in the centre.
        const size_t anchorIndex = geometry_.IndexOf(anchor.position);
        const size_t stayingIndex = std::min(GetCenterItemIndex(), anchorIndex);
        const auto staying = geometry_.GetAnchor(geometry_[stayingIndex].position, scrollPosition_);
        ReloadAt(window_.GetOriginItem() - 1);
        LoadAndLayOut();  // LayOutAgain would limit the view to the window, and report that
        const auto restored = staying ? geometry_.Restore(*staying) : std::nullopt;
        RestoreView(restored.value_or(geometry_.GetMin()));
    }
}

void UIBaseDataComponent::HandleCentralModeInLayout() {
    const size_t index = geometry_.IndexOf(std::exchange(pendingScroll_.itemToCenter, NONE));
    const bool recenter = std::exchange(pendingScroll_.centerNearest, false);
    if (!GetCentralScrollMode() || scroller_.IsDragging() || scrollMayMoveWindow_) {
        return;
    }
    if (index != NONE) {
        BringToCenter(index);
    } else if (recenter) {
        ScrollToCenterItem();
    }
}

// Flings that end on an item. ---------------------------------------------------------------------

void UIBaseDataComponent::AmendCentralScrollFling() {
    if (centralFling_.IsAmended() || !scrollMayMoveWindow_ || !GetCentralScrollMode() ||
        geometry_.size() < 2 || IsReloadPending()) {
        return;
    }
    // 1. Find the point that will be in the centre of the view at the end of the fling.
    const LayoutAxis axis = GetMainAxis();
    const Vector2<int> remaining = centralFling_.GetEnd() - lastScrollerPosition_;
    const Vector2<int> pointInView = remaining + geometry_.GetHalfViewport();
    const int pointInWindow = axis.Of(pointInView + scrollPosition_);
    const int start = axis.Of(centralFling_.GetStart());
    const int end = axis.Of(centralFling_.GetEnd());
    const bool endsOutsideWindow = start < end ? pointInWindow > axis.Of(geometry_.back().Center())
                                               : pointInWindow < axis.Of(geometry_.front().corner);
    if (start == end || endsOutsideWindow) {
        return;
    }

    // 2. Shorten the fling by the gap between this point and the centre of the nearest item.
    const size_t index = FindRestingItem(pointInView);
    if (const int gap = axis.Of(remaining - GetClosestToCenterComponentDistance(index)); gap != 0) {
        centralFling_.Amend(lastScrollerPosition_, gap);
        const char name = axis.Of('X', 'Y');
        LogDebug("amend central scroll start%c=%d, gap%c=%d", name, axis.Of(lastScrollerPosition_),
                 name, gap);
    }
}

// Showing an item. --------------------------------------------------------------------------------

void UIBaseDataComponent::OnModeInternalChanged(Mode mode) {
    UIComponentContainer::OnModeInternalChanged(mode);
    SetComponentPortPosition(scrollPosition_);
}

void UIBaseDataComponent::ShowOneItem(size_t index) {
    if (index >= geometry_.size()) {
        return;
    }
    ItemGeometry::Place placed = geometry_[index];
    // The virtual index may be out of date: the window may have moved since the last layout.
    UIComponent* const item = placed.position != NONE   ? GetCachedComponent(placed.position)
                              : boundary_.IsLine(index) ? GetVirtualChildAt(index)
                                                        : nullptr;
    if (item == nullptr) {
        return;
    }
    placed.corner -= scrollPosition_;
    item->SetPosition(geometry_.MirrorCorner(placed.corner, placed.size.x));
    const Vector2<int> half = placed.Half();
    const Vector2<int> center = placed.corner + half;
    const Vector2<int> halfViewport = geometry_.GetHalfViewport();
    const bool haveSizes = halfViewport.x != 0 && halfViewport.y != 0 && half.x != 0 && half.y != 0;
    const bool isInView = center.x >= -half.x && center.y >= -half.y &&
                          placed.corner.x < GetContentWidth() &&
                          placed.corner.y < GetContentHeight();
    if (haveSizes && isInView) {
        ApplyItemEffects(*this, *item, placed, halfViewport);
    }
}

// The crown. --------------------------------------------------------------------------------------

void UIBaseDataComponent::HandleRotationVibrationEffect(const Vector2<int>& delta) {
    if (!scroller_.crownTicks.IsRotating() || !IsVibrationEffectEnabled()) {
        return;
    }
    if (GetCentralScrollMode()) {
        HandleCentralScrollModeVibration();
    } else {
        scroller_.crownTicks.Count(*this, GetMainAxis().Of(delta), IsViewAtStart(), IsViewAtEnd());
    }
}

void UIBaseDataComponent::HandleCentralScrollModeVibration() {
    const size_t index = GetCenterItemIndex();
    const size_t position = index < geometry_.size() ? geometry_[index].position : NONE;
    const size_t last = std::exchange(lastCenterItem_, position);
    if (last != NONE && position != NONE && position != last) {
        if (!scroller_.nonTouchScroller.IsDragging()) {
            scroller_.crownTicks.EndRotation();  // the fling after a turn ticks only once
        }
        const bool atBorder = position == 0 || position + 1 == GetTotalCount();
        PerformVibrationEffect(atBorder ? CROWN_EFFECT_STRONG : CROWN_EFFECT_WEAK);
    }
}

// The fade of the edges. --------------------------------------------------------------------------

void UIBaseDataComponent::SetShaderColor(const Colors::RgbColor& color) {
    if (color == shaderColor_) {
        return;
    }
    shaderColor_ = color;
    Colors::RgbColor clear = color;
    clear.SetAlpha(0);
    fadeShape_->SetColors({color, clear, color});
    fadeLayer_->AdjustToContainer(/*adjust=*/true);
    fadeLayer_->SetElement(fadeShape_.get(), GetComponentState(), GetLayoutDirection());
    UpdateFadeLayer();
}

void UIBaseDataComponent::UpdateFadeLayer() {
    if (fadeLayer_->GetParent() != nullptr) {
        RemoveLayer(*fadeLayer_);
    }
    if (shaderColor_.GetAlpha() == 0) {
        return;
    }
    const bool oneAxis = IsHorizontalScrollable() != IsVerticalScrollable();
    fadeShape_->SetShaderType(oneAxis ? ShapeElement::LINEAR_GRADIENT
                                      : ShapeElement::RADIAL_GRADIENT);
    fadeShape_->SetGradientOrientation(
        GetMainAxis().Of(ShapeElement::LEFT_TO_RIGHT, ShapeElement::TOP_TO_BOTTOM));
    AddLayer(*fadeLayer_);  // again above all other layers
}

}  // namespace KIVO::QOR
