// The content and the four drawers of a slide drawer: their children, sizes and places.
#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/logger.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/component/window_focus.h"
#include "qor/layout/layout_config_conversion.h"
#include "qor/widget/drawer/ui_slide_drawer.h"

namespace KIVO::QOR {
namespace {

/// Returns whether a child of the container has the size MATCH_PARENT on this axis. Also searches
/// the containers inside that have the size MATCH_CONTENT.
bool HasChildThatMatchesParent(LayoutAxis axis, const UIComponentContainer& container) {
    for (size_t i = 0; i < container.GetChildCount(); ++i) {
        const UIComponent& child = *container.GetChildAt(i);
        const auto* inner = QorDynamicCast<UIComponentContainer>(&child);
        const int size = axis.ConfiguredSize(child);
        if (size == MATCH_PARENT || (size == MATCH_CONTENT && inner != nullptr &&
                                     HasChildThatMatchesParent(axis, *inner))) {
            return true;
        }
    }
    return false;
}

/// Returns the outermost container between the component and `content` that can scroll it into
/// view. Returns the component if there is none.
const UIComponent& FindOutermostView(const UIComponent& component, const UIComponent& content) {
    const UIComponent* view = &component;
    for (const UIComponent* inner = &component; inner != &content; inner = inner->GetParent()) {
        const UIComponentContainer* around = inner->GetParent();
        const bool scrolls = !around->GetViewport(*inner).IsEmpty();
        view = scrolls ? around : view;
    }
    return *view;
}

/// Returns the left or the top of the component.
int StartOf(LayoutAxis axis, const UIComponent& component) {
    return axis.Of(component.GetLeft(), component.GetTop());
}

}  // namespace

UISlideDrawer::UISlideDrawer() {
    SetClassName("UISlideDrawer");
    displayModes_.fill(DisplayMode::WITH_ANIMATION);
    const auto append = [this](UIDirectionalLayout& layout) {
        layout.SetOrientation(UILayoutManager::HORIZONTAL);
        UIComponentContainer::AddComponent(&layout, /*index=*/-1, /*config=*/nullptr);
    };
    std::ranges::for_each(drawers_, append);
    append(content_);
    SetClickable(true);
}

UISlideDrawer::~UISlideDrawer() {
    scroller_.AbortAnimation();
    // The drawers and the content are members, which are destroyed before the list of children.
    UIComponentContainer::RemoveRemoveAllComponents();
}

void UISlideDrawer::GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) {
    const auto oldCount = static_cast<ptrdiff_t>(list.size());
    UIComponentContainer::GetFocusableList(list, current);
    const LayoutAxis axis = OpeningOf(direction_).axis;
    const RectT<int> view = GetRectOnScreen();
    // Returns whether the rectangle would be in view if it were moved back by `offset`.
    const auto isInViewAt = [&](const RectT<int>& rect, int offset) {
        const int start =
            SaturatingSubtract(axis.Of(rect.x, rect.y), offset, axis.Of(view.x, view.y));
        return start < axis.Length(view) && SaturatingAdd(start, axis.Length(rect)) > 0;
    };
    const auto isLeftOut = [&](UIComponent* each) {
        if (each == current) {
            return false;  // the search for the next focus starts from there
        }
        if (!content_.HasChild(each)) {  // in a drawer, or floating
            return scroller_.IsClosing() && DrawerOf(direction_).HasChild(each);
        }
        // Leave out what only the present offset of the content has moved out of view. A component
        // in a scroll view can be scrolled into view, so the place of that view counts.
        const RectT<int> rect = FindOutermostView(*each, content_).GetRectOnScreen();
        return !isInViewAt(rect, 0) && isInViewAt(rect, GetCurrentOffset());
    };
    list.erase(std::remove_if(list.begin() + oldCount, list.end(), isLeftOut), list.end());
}

// Children. ---------------------------------------------------------------------------------------

void UISlideDrawer::VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const {
    if (IsInstanceOf<UIFloatingLayoutConfig>(&config)) {
        child.SetLayoutConfig(&config);
    } else {
        VerifyLayoutConfigAs<UISlideDrawerConfig>(child, config);
    }
}

void UISlideDrawer::DrawerLayout::VerifyLayoutConfig(UIComponent& child,
                                                     UILayoutConfig& config) const {
    VerifyLayoutConfigAs<UISlideDrawerConfig>(child, config);
}

void UISlideDrawer::DrawerLayout::SetClosed(bool closed) {
    closed_ = closed;
    const UIComponentContainer* slideDrawer = GetParent();
    SetVisibilityOfTree(slideDrawer != nullptr && slideDrawer->GetVisibility() == VISIBLE &&
                        slideDrawer->AreAncestorsVisible());
}

void UISlideDrawer::DrawerLayout::GiveUpFocus() {
    if (UIComponent* const focused = HasFocus() ? FindFocus() : nullptr) {
        ClearFocus();
        WindowFocus::SetPlace(WindowFocus::Place::At(focused, WindowFocus::Place::START));
    }
}

void UISlideDrawer::DrawerLayout::SetVisibilityOfTree(bool shown) {
    UIDirectionalLayout::SetVisibilityOfTree(shown && !closed_);
}

bool UISlideDrawer::DrawerLayout::RemoveComponentInLayout(UIComponent* child) {
    auto* slideDrawer = QorDynamicCast<UISlideDrawer>(GetParent());
    const bool removed = UIDirectionalLayout::RemoveComponentInLayout(child);
    if (slideDrawer != nullptr && removed) {
        slideDrawer->ChangeDragMode();
    }
    return removed;
}

void UISlideDrawer::BringChildToFront(UIComponent* child) {
    UIComponentContainer* parent = child != nullptr ? child->GetParent() : nullptr;
    if (parent != nullptr && parent->GetParent() == this) {
        parent->BringChildToFront(child);
    } else {
        UIComponentContainer::BringChildToFront(child);
    }
}

UIDirectionalLayout& UISlideDrawer::ChooseParentFor(const UIComponent& child) {
    const SlideDirection direction = GetConfigOrDefaults<UISlideDrawerConfig>(child).direction;
    return IsSide(direction) ? DrawerOf(direction) : content_;
}

bool UISlideDrawer::AddComponent(UIComponent* child, int /*index*/, UILayoutConfig* config) {
    if (child == nullptr) {
        return false;
    }
    // If the child was the shadow of a drag that has ended, it floats until this call.
    ReleaseDroppedShadow(*child);
    if (IsInstanceOf<UIFloatingLayoutConfig>(config != nullptr ? config
                                                               : child->GetLayoutConfig())) {
        // A floating child lies in front of the content.
        return UIComponentContainer::AddComponent(child, /*index=*/-1, config);
    }
    // Any other `config` is ignored: the child's own configuration names its drawer.
    if (!AddChildTo(child, ChooseParentFor(*child))) {
        return false;
    }
    child->SetOnLayoutConfigChangedCallback(
        [slideDrawer = SharedDataPointer<UIComponent>(this), this, child](UILayoutConfig*) {
            if (slideDrawer) {  // the child may outlive it
                OnChildConfigChanged(*child);
            }
        });
    return true;
}

bool UISlideDrawer::AddChildTo(UIComponent* child, UIDirectionalLayout& parent) {
    const bool added = parent.AddComponent(child, /*index=*/-1);
    resetPending_ |= added;
    if (&parent != &content_) {
        ChangeDragMode();
    }
    return added;
}

void UISlideDrawer::OnChildConfigChanged(UIComponent& child) {
    UIComponentContainer* parent = child.GetParent();
    UIDirectionalLayout& newParent = ChooseParentFor(child);
    if (parent == nullptr || parent->GetParent() != this || parent == &newParent) {
        return;
    }
    parent->RemoveComponent(&child);
    AddChildTo(&child, newParent);
}

bool UISlideDrawer::RemoveComponentInLayout(UIComponent* child) {
    UIComponentContainer* parent = child != nullptr ? child->GetParent() : nullptr;
    const auto isToBeRemoved = [child](const UIComponent& layout) { return &layout == child; };
    const bool isOwnLayout =
        isToBeRemoved(content_) || std::ranges::any_of(drawers_, isToBeRemoved);
    if (parent == this && !isOwnLayout) {
        // The child floats, or did when it was added: its configuration may have changed since.
        return UIComponentContainer::RemoveComponentInLayout(child);
    }
    // The slide drawer keeps its own layouts. Any other child is in one of them.
    if (parent == nullptr || parent->GetParent() != this ||
        !parent->RemoveComponentInLayout(child)) {
        return false;
    }
    resetPending_ = true;
    parent->RequestLayout();
    return true;
}

bool UISlideDrawer::RemoveRemoveAllComponents() {
    content_.RemoveRemoveAllComponents();
    for (DrawerLayout& drawer : drawers_) {
        drawer.RemoveRemoveAllComponents();
    }
    resetPending_ = true;
    RequestLayout();
    ChangeDragMode();
    return true;
}

void UISlideDrawer::ChangeDragMode() {
    const bool horizontal = HasDrawer(SlideDirection::START) || HasDrawer(SlideDirection::END);
    const bool vertical = HasDrawer(SlideDirection::TOP) || HasDrawer(SlideDirection::BOTTOM);
    if (!slideEnabled_ || (!horizontal && !vertical)) {
        SetDragMode(DragMode::NONE);
    } else if (horizontal && vertical) {
        SetDragMode(DragMode::BOTH);
    } else {
        SetDragMode(horizontal ? DragMode::HORIZONTAL : DragMode::VERTICAL);
    }
}

// Padding. ----------------------------------------------------------------------------------------

void UISlideDrawer::WarnOfPadding(const std::array<int, SIDE_COUNT>& paddings) const {
    for (size_t i = 0; i < SIDE_COUNT; ++i) {
        if (paddings[i] != 0 && displayModes_[i] == DisplayMode::NO_ANIMATION) {
            LogWarn("Using NO_ANIMATION display mode and padding together is not recommended");
            return;
        }
    }
}

void UISlideDrawer::SetPadding(int left, int top, int right, int bottom) {
    WarnOfPadding({IsLayoutRtl() ? right : left, top, IsLayoutRtl() ? left : right, bottom});
    content_.SetPadding(left, top, right, bottom);
}

void UISlideDrawer::SetPaddingRelative(int start, int top, int end, int bottom) {
    WarnOfPadding({start, top, end, bottom});
    content_.SetPaddingRelative(start, top, end, bottom);
}

// Measuring and layout. ---------------------------------------------------------------------------

void UISlideDrawer::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    content_.Measure(widthSpec, heightSpec);
    for (DrawerLayout& drawer : drawers_) {
        const auto specOf = [&](LayoutAxis axis) {
            const bool exact = HasChildThatMatchesParent(axis, drawer);
            return MeasureSpec::Make(axis.MeasuredSize(content_),
                                     exact ? MeasureSpec::EXACTLY : MeasureSpec::UNSPECIFIED);
        };
        drawer.Measure(specOf(X_AXIS), specOf(Y_AXIS));
    }
    SetContentMeasuredDimension(content_.GetMeasuredWidth(), content_.GetMeasuredHeight());
}

void UISlideDrawer::OnLayout(const RectT<int>& rect) {
    // 1. Lay out the content and the drawers.
    const LayoutAxis axis = OpeningOf(direction_).axis;
    const UIComponent& drawer = DrawerOf(direction_);
    const int oldDrawerSize = axis.Of(drawer.GetWidth(), drawer.GetHeight());
    const int oldContentSize = axis.Of(content_.GetWidth(), content_.GetHeight());
    UIComponentContainer::OnLayout(rect);

    // 2. Place them for their new sizes: closed, open, or on the way between.
    const bool rtlChanged = std::exchange(wasRtl_, IsLayoutRtl()) != IsLayoutRtl();
    // If the drawer has shrunk, the content may be beyond the new open place. SlideByDragInfo would
    // refuse each step from there.
    const int distance = GetSlideDistance(direction_);
    const bool isBeyondOpenPlace = std::abs(GetCurrentOffset()) > distance;
    const bool isMoving = state_ == DrawerState::MIDDLE;
    const bool isReset = std::exchange(resetPending_, false);
    const bool isEmptyNow = isBeyondOpenPlace && distance == 0;
    // After a change of the layout direction, an open drawer stays open, but a moving one closes.
    const bool closes = isReset || state_ == DrawerState::CLOSE || isEmptyNow ||
                        (isBeyondOpenPlace && scroller_.IsClosing()) || (rtlChanged && isMoving);
    if (closes) {
        ResetSlideDrawer();
    } else if (rtlChanged || isBeyondOpenPlace) {
        PlaceOpen();
    } else {
        FollowSizes(oldDrawerSize, oldContentSize);
    }

    // 3. Open the drawer that was planned to open once the slide drawer is in a window.
    if (plan_ && IsAddedToScene()) {
        const Plan plan = *std::exchange(plan_, std::nullopt);
        if (!RunOpen(plan.side, plan.ms)) {
            // The drawer was planned to open. It now counts as closed again.
            UpdateClosedDrawers();
        }
    }
}

void UISlideDrawer::OnWidthChanged(int width) {
    resetPending_ = true;
    UIComponentContainer::OnWidthChanged(width);
}

// A new height does not close a drawer that is in use: the height also changes when the keyboard
// appears, maybe for a text field in that drawer.
void UISlideDrawer::OnHeightChanged(int height) {
    resetPending_ |= !IsInUseInScene();
    UIComponentContainer::OnHeightChanged(height);
}

// Places. -----------------------------------------------------------------------------------------

void UISlideDrawer::MoveDrawer(SlideDirection side, int64_t position) {
    UIDirectionalLayout& drawer = DrawerOf(side);
    const LayoutAxis axis = OpeningOf(side).axis;
    // The left position of a drawer at the top or bottom.
    const int left = IsLayoutRtl() ? GetMeasuredWidth() - drawer.GetMeasuredWidth() : 0;
    drawer.SetPosition(axis.Join(SaturatedInt(position), axis.Of(content_.GetTop(), left)));
}

void UISlideDrawer::PlaceClosed() {
    content_.SetPosition({0, 0});
    for (const SlideDirection side : SIDES) {
        const auto [axis, isLeftOrTop] = OpeningOf(side);
        MoveDrawer(side,
                   isLeftOrTop ? -axis.MeasuredSize(DrawerOf(side)) : axis.MeasuredSize(*this));
    }
}

void UISlideDrawer::PlaceOpen() {
    const auto [axis, isLeftOrTop] = OpeningOf(direction_);
    content_.SetPosition(axis.Join(GetOpenOffset(), 0));
    SetDefaultPositionExcept(direction_);
    MoveDrawer(direction_, isLeftOrTop ? 0 : axis.MeasuredSize(content_) + GetOpenOffset());
}

void UISlideDrawer::SetDefaultPositionExcept(SlideDirection excluded) {
    for (const SlideDirection side : SIDES) {
        if (side != excluded) {
            const auto [axis, isLeftOrTop] = OpeningOf(side);
            const int64_t start = StartOf(axis, content_);
            MoveDrawer(side, isLeftOrTop ? start - axis.MeasuredSize(DrawerOf(side))
                                         : start + axis.MeasuredSize(content_));
        }
    }
}

void UISlideDrawer::ApplyDisplayModeIfNeeded() {
    SetDefaultPositionExcept(direction_);
    if (GetDisplayMode(direction_) == DisplayMode::WITH_ANIMATION) {
        return;
    }
    const auto [axis, isLeftOrTop] = OpeningOf(direction_);
    const int64_t freeSpace = axis.MeasuredSize(content_) - axis.MeasuredSize(DrawerOf(direction_));
    MoveDrawer(direction_, StartOf(axis, content_) + (isLeftOrTop ? 0 : freeSpace));
}

void UISlideDrawer::FollowSizes(int oldDrawerSize, int oldContentSize) {
    SetDefaultPositionExcept(direction_);
    const auto [axis, isLeftOrTop] = OpeningOf(direction_);
    const UIComponent& drawer = DrawerOf(direction_);
    const int offset = GetCurrentOffset();
    int64_t start = StartOf(axis, drawer);
    const unsigned oldDistance = std::min<unsigned>(oldDrawerSize, maximumSlideDistance_);
    // Whether the drawer is where PlaceOpen puts it. A drawer that is larger than the maximum
    // distance may have come to another place when it slid open.
    const bool wasPlacedOpen = std::cmp_equal(std::abs(offset), oldDistance) &&
                               start == (isLeftOrTop ? 0 : int64_t{oldContentSize} + offset);
    if (state_ == DrawerState::OPEN && wasPlacedOpen) {
        PlaceOpen();
        return;
    }
    // A drawer beside the content keeps the edge that touches the content. A drawer under the
    // content keeps its outer edge.
    const bool isBesideContent = GetDisplayMode(direction_) == DisplayMode::WITH_ANIMATION;
    const bool keepsRightOrLowerEdge = isBesideContent ? isLeftOrTop : !isLeftOrTop;
    if (keepsRightOrLowerEdge) {
        start -= axis.MeasuredSize(drawer) - oldDrawerSize;
    }
    if (!isLeftOrTop) {  // the drawer follows the right or lower edge of the content
        start += axis.MeasuredSize(content_) - oldContentSize;
    }
    MoveDrawer(direction_, start);
}

}  // namespace KIVO::QOR
