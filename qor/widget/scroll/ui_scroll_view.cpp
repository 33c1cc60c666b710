// The content of a scroll view and its limits, the commands of the application, and the focus. For
// drags, wheel, crown and accessibility see ui_scroll_view_input.cpp.
#include "qor/widget/scroll/ui_scroll_view.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "qor/component/cursor_in_view.h"
#include "qor/component/focus_scroll_limit.h"
#include "qor/component/part_to_show.h"
#include "qor/component/window_focus.h"
#include "qor/component/window_scene_manager.h"
#include "qor/device/barrierfree_records.h"
#include "qor/widget/scroll/scroll_points.h"

namespace KIVO::QOR {
namespace {

/// Returns the position from 0 to `limit` that is nearest. A limit below 0 counts as 0.
int ClampToLimit(int64_t position, int limit) {
    return static_cast<int>(std::clamp<int64_t>(position, 0, std::max(limit, 0)));
}

Vector2<int> ClampToLimits(const Vector2<int>& position, const Vector2<int>& limits) {
    return {ClampToLimit(position.x, limits.x), ClampToLimit(position.y, limits.y)};
}

Vector2<int> Sum(const Vector2<int>& a, const Vector2<int>& b) {
    return {SaturatingAdd(a.x, b.x), SaturatingAdd(a.y, b.y)};
}

bool HaveSameDirection(const Vector2<int>& a, const Vector2<int>& b) {
    return int64_t{a.x} * b.x >= 0 && int64_t{a.y} * b.y >= 0;
}

/// Returns how far the position lies beyond the limit, or before 0 as a negative number.
int GetExcess(int position, int limit) {
    return position - ClampToLimit(position, limit);
}

/// Returns where a view that was scrolled by `distance` goes when the end of its range moves. If
/// the content has become shorter, the view goes back to the new end, and does not stay blank.
/// Content that was pulled beyond the old end springs back later.
int StayWithinNewEnd(int distance, int oldEnd, int newEnd) {
    return newEnd < distance && distance <= oldEnd ? newEnd : distance;
}

Vector2<int> GetLeftTopMargins(const UIComponent& content) {
    return {X_AXIS.Margins(content).before, Y_AXIS.Margins(content).before};
}

Vector2<int> GetPosition(const UIComponent& component) {
    return {component.GetLeft(), component.GetTop()};
}

/// Goes up to the view. Returns false if a container on the way has to scroll to show the part, or
/// is being dragged. A dragged list may not have moved its items yet.
bool GoUpWithoutScrolling(PartToShow& part, const UIScrollView& view) {
    while (part.GoToParent()) {
        const UIComponentContainer& container = part.GetContainer();
        if (&container == &view) {
            return true;
        }
        if (part.GetMoveDistance() != Vector2<int>() ||
            container.GetScrollState() == UIComponent::ScrollState::DRAGGING) {
            return false;
        }
    }
    return false;
}

/// Returns whether an animation shows the component away from its final position in the view.
bool IsAnimatedWithin(const UIComponent& component, const UIScrollView& view) {
    const UIComponent* current = &component;
    while (current != &view && current->GetAnimationOffset() == Vector2<int>()) {
        current = current->GetParent();
    }
    return current != &view;
}

}  // namespace

UIScrollView::UIScrollView() {
    SetClassName("UIScrollView");
    UIComponentContainer::SetLayoutManager(&scrollLayoutManager_);
    ClipScrolledContent();
    SetRotationDeadZoneEnabled(true);  // a slight turn of the crown does not scroll
}

void UIScrollView::SetFillComponentPort(bool fill) {
    if (auto* manager = QorDynamicCast<UIScrollLayoutManager>(GetLayoutManager())) {
        manager->SetFillComponentPort(fill);
    }
}

bool UIScrollView::GetFillViewport() const {
    const auto* manager = QorDynamicCast<UIScrollLayoutManager>(GetLayoutManager());
    return manager != nullptr && manager->IsFillComponentPort();
}

// The content. ------------------------------------------------------------------------------------

Vector2<int> UIScrollView::GetScrollContentSize() const {
    const UIComponent* content = GetChildAt(0);
    if (content == nullptr) {
        return {GetWidth(), GetHeight()};
    }
    // During a layout, the content may not have its new size yet, but has been measured.
    const auto sizeOf = [this, content](LayoutAxis axis) {
        const int size = layingOut_ ? axis.MeasuredSize(*content) : axis.Length(content->GetRect());
        return SaturatingAdd(size, axis.Margins(*content).Sum());
    };
    return {sizeOf(X_AXIS), sizeOf(Y_AXIS)};
}

Vector2<int> UIScrollView::GetScrollRange() const {
    if (!IsScrollable()) {
        return {};
    }
    const Vector2<int> range =
        GetScrollContentSize() - Vector2<int>(GetContentWidth(), GetContentHeight());
    return {std::max(range.x, 0), std::max(range.y, 0)};
}

bool UIScrollView::IsVerticalMode() const {
    // If the content is not wider than the view, only its margins and the paddings make it scroll
    // sideways. Such content still counts as vertical if it also scrolls vertically.
    const Vector2<int> range = GetScrollRange();
    return range.x == 0 || (range.y > 0 && GetChildAt(0)->GetWidth() <= GetWidth());
}

Vector2<int> UIScrollView::GetUnscrolledPosition(const UIComponent& content) const {
    return GetLeftTopMargins(content) + alignmentShift_;
}

Vector2<int> UIScrollView::UpdateScrollLimits() {
    const Vector2<int> range = GetScrollRange();
    if (layingOut_) {
        return range;
    }
    // Content that is pulled beyond a pause still counts as being at the pause.
    const Vector2<int> position = ScrollOf(*this) - overscroll_;
    return {pausesX_.UpdateLimit(position.x, range.x), pausesY_.UpdateLimit(position.y, range.y)};
}

int UIScrollView::GetOverBorderVal(int x, int y) const {
    const LayoutAxis main = GetMainAxis();
    return GetReboundEffect() ? GetExcess(main.Of(x, y), main.Of(GetScrollRange())) : 0;
}

void UIScrollView::KeepDistanceToStart() {
    const Vector2<int> range = GetScrollRange();
    const Vector2<int> oldRange = std::exchange(lastRange_, range);
    const bool isRtl = IsLayoutRtl();
    const bool wasRtl = std::exchange(wasRtl_, isRtl);
    const int oldDistance = wasRtl ? SaturatingSubtract(oldRange.x, scrollX_) : scrollX_;
    const int distance = StayWithinNewEnd(oldDistance, oldRange.x, range.x);
    const Vector2<int> position(isRtl ? SaturatingSubtract(range.x, distance) : distance,
                                StayWithinNewEnd(scrollY_, oldRange.y, range.y));
    const Vector2<int> offset = position - ScrollOf(*this);
    if (offset == Vector2<int>()) {
        return;
    }
    // From right to left, the scroll position changes with the width of the content, although the
    // view shows the same.
    const bool showsSame = wasRtl && isRtl && distance == oldDistance && offset.y == 0;
    if (showsSame) {
        scroller_.Shift(offset);  // a running scroll goes on
        UIComponent::ScrollTo(position.x, position.y);
    } else {
        MoveTo(position);
    }
}

void UIScrollView::BeforeLayout() {
    layingOut_ = true;
    if (jump_) {  // until now, the scroll position was the goal of the jump: see DeferJumpTo
        scrollX_ = jump_->start.x;
        scrollY_ = jump_->start.y;
    }
}

void UIScrollView::OnLayout(const RectT<int>& rect) {
    const Vector2<int> viewportSize(GetContentWidth(), GetContentHeight());
    const Vector2<int> lastSize = std::exchange(lastViewportSize_, viewportSize);
    // In touch mode, a tap may have opened something in the content. The user wants to see that,
    // and not the component that had the focus before.
    const bool keepsFocusInView = viewportSize != lastSize || !IsInTouchMode();
    UIComponent* focused = keepsFocusInView ? FindVisibleFocus(lastSize) : nullptr;
    KeepDistanceToStart();
    UIStackLayout::OnLayout(rect);
    UIComponent* content = GetChildAt(0);
    if (content == nullptr) {
        return;
    }
    // The alignment applies only to content that is smaller than the view. It would move the start
    // of larger content to where no scroll reaches it.
    const Vector2<int> shift =
        GetPosition(*content) + ScrollOf(*this) - GetLeftTopMargins(*content);
    alignmentShift_ = {std::max(shift.x, 0), std::max(shift.y, 0)};
    content->SetPosition(GetUnscrolledPosition(*content) - ScrollOf(*this));
    // If another component got the focus during this layout, AfterLayout scrolls to that.
    if (focused != nullptr && FindFocusHolder(*this) == focused) {
        KeepInView(*focused, /*atOnce=*/viewportSize != lastSize);
    }
}

void UIScrollView::AfterLayout() {
    UIStackLayout::AfterLayout();

    // 1. Allow drags along the axes on which the content is larger than the view. If there is none,
    // allow vertical drags.
    if (IsScrollable()) {
        const Vector2<int> range = GetScrollRange();
        const DragMode ifWider = range.y > 0 ? DragMode::BOTH : DragMode::HORIZONTAL;
        SetDragMode(range.x > 0 ? ifWider : DragMode::VERTICAL);
    }

    // 2. Run the commands that have waited for the layout. Then scroll to the focus, unless that
    // was requested before the last command.
    const uint64_t lastCommandNumber = std::exchange(lastCommandNumber_, 0);
    const bool ranCommands = RunPendingCommands();
    // A scroll bar that was enabled or disabled changes the size of the viewport.
    const bool scrollBarsChanged = std::exchange(scrollBarConfigChanged_, false);
    if ((std::exchange(focusScrollPending_, false) || scrollBarsChanged) && HasFocus() &&
        FindFocus()->GetFocusRequestNumber() >= lastCommandNumber) {
        ScrollToFocus();
    }

    // 3. Keep a running scroll and the content within the new range.
    if (!ranCommands) {
        KeepScrollTargetInRange();
    }
    layingOut_ = false;
    UpdateLayerAttributes();  // the scroll bars show the new range
    ScrollIntoRange();
}

void UIScrollView::KeepScrollTargetInRange() {
    const Vector2<int> offset = GetRemainingScroll();
    const Vector2<int> target = ScrollOf(*this) + offset;
    if (offset != Vector2<int>() && target != ClampToLimits(target, GetScrollRange())) {
        SmoothScrollBy(offset.x, offset.y);  // ends at the limit of the range
    }
}

void UIScrollView::RemoveFromScene() {
    // Content that is pulled beyond its range goes back now. Outside a window, the range is not
    // known.
    if (IsAttachedToWindow() && !jump_) {
        MoveTo(ClampToLimits(ScrollOf(*this), GetScrollRange()));
    }
    UIStackLayout::RemoveFromScene();
}

// Jumps, smooth scrolls and flings. ---------------------------------------------------------------

bool UIScrollView::DeferCommand() {
    if (layingOut_) {  // this command replaces those that wait for the layout
        jump_.reset();
        smoothScroll_ = nullptr;
        return false;
    }
    // The next step of a running scroll or a drag does not wait. But while a jump waits, the steps
    // of a drag are added to it.
    const bool isStep = scroller_.IsStepping() || (scroller_.IsDragging() && !jump_);
    const bool isLaidOut = IsAttachedToWindow() && !NeedLayout();
    if (isStep || isLaidOut) {
        return false;
    }
    lastCommandNumber_ = ID::GenerateID();
    return true;
}

bool UIScrollView::DeferJump() {
    if (!scroller_.IsStepping()) {
        CursorInView::Suspend(*this);  // the view does not scroll back to a text cursor for now
    }
    return DeferCommand();
}

bool UIScrollView::DeferJumpTo(const Vector2<int>& target) {
    if (!DeferJump()) {
        return false;
    }
    if (scroller_.IsDragging()) {
        // This is a step of a drag, which goes on from where the stored jump will end.
        AddToJump({SaturatingSubtract(target.x, scrollX_), SaturatingSubtract(target.y, scrollY_)});
        return true;
    }
    scroller_.Interrupt();
    smoothScroll_ = nullptr;
    jump_ = {jump_ ? jump_->start : ScrollOf(*this), target, {}};
    // The scroll position is the goal from now on, although the content has not moved. BeforeLayout
    // sets the position back, and RunPendingCommands moves the content.
    scrollX_ = target.x;
    scrollY_ = target.y;
    return true;
}

bool UIScrollView::DeferJumpBy(const Vector2<int>& distance) {
    if (!DeferJump()) {
        return false;
    }
    AddToJump(distance);
    return true;
}

void UIScrollView::AddToJump(const Vector2<int>& distance) {
    scroller_.Interrupt();
    smoothScroll_ = nullptr;
    if (!jump_) {
        jump_ = {ScrollOf(*this), /*target=*/std::nullopt, {}};
    }
    // The range may cut off each distance, so only those in the same direction can be added up.
    std::vector<Vector2<int>>& distances = jump_->distances;
    if (!distances.empty() && HaveSameDirection(distances.back(), distance)) {
        distances.back() = Sum(distances.back(), distance);
    } else {
        distances.push_back(distance);
    }
    const Vector2<int> goal = Sum(ScrollOf(*this), distance);  // see DeferJumpTo
    scrollX_ = goal.x;
    scrollY_ = goal.y;
}

void UIScrollView::DropPendingCommands() {
    smoothScroll_ = nullptr;
    if (const auto jump = std::exchange(jump_, std::nullopt)) {
        scrollX_ = jump->start.x;
        scrollY_ = jump->start.y;
    }
}

bool UIScrollView::RunPendingCommands() {
    const auto jump = std::exchange(jump_, std::nullopt);
    if (jump) {
        Vector2<int> goal = jump->target.value_or(ScrollOf(*this));
        for (const Vector2<int>& distance : jump->distances) {
            goal = Sum(ClampToLimits(goal, GetScrollRange()), distance);
        }
        MoveTo(goal);
    }
    const auto scroll = std::exchange(smoothScroll_, nullptr);
    CallIfSet(scroll);
    return jump || scroll;
}

void UIScrollView::ScrollTo(int x, int y) {
    // Two scroll views can follow each other, if each calls ScrollTo of the other when it scrolls.
    // If the other one had to wait for its layout, it now reports the last step of this view back.
    // That must not end the running scroll.
    const UIComponentContainer* scene = GetSceneRoot();
    const bool isEcho = scroller_.IsActive() && scene != nullptr && scene->IsInLayout();
    if (isEcho && Vector2(x, y) == ScrollOf(*this)) {
        return;
    }
    if (!DeferJumpTo({x, y})) {
        MoveTo({x, y});
    }
}

void UIScrollView::ScrollBy(int dx, int dy) {
    if (!DeferJumpBy({dx, dy})) {
        UIStackLayout::ScrollBy(dx, dy);
    }
}

void UIScrollView::MoveTo(const Vector2<int>& position) {
    UIComponent* content = GetChildAt(0);
    if (content == nullptr) {
        return;
    }
    const LayoutAxis main = GetMainAxis();
    const Vector2<int> limits = UpdateScrollLimits();

    // 1. Let the crown tick for the distance, and at the ends.
    const int start = main.Of(scrollX_, scrollY_);
    scroller_.crownTicks.Count(*this, SaturatingSubtract(main.Of(position), start),
                               /*atStart=*/start <= 0, /*atEnd=*/start >= main.Of(limits));

    // 2. Find out where the content goes, and how far that pulls it beyond its end. Only a drag can
    // begin to pull it. The spring then brings it back.
    const Vector2<int> target = ClampTarget(position, limits);
    const bool mayBePulled = GetReboundEffect() && (scroller_.IsDragging() || IsOverscrolled());
    overscroll_ =
        mayBePulled ? main.Join(GetExcess(main.Of(target), main.Of(limits)), 0) : Vector2<int>();

    // 3. Find out whether a running scroll goes on along the other axis.
    const LayoutAxis cross = main.Cross();
    const bool isCutOffAcross = cross.Of(target) != cross.Of(position);
    const bool hasArrivedAcross = cross.Of(target) == cross.Of(scroller_.GetFinal());
    const bool continuesOnCrossAxis = scroller_.IsActive() && !isCutOffAcross && !hasArrivedAcross;

    // 4. Move the content.
    content->SetPosition(GetUnscrolledPosition(*content) - target);
    if (scroller_.IsStepping() || scroller_.IsDragging()) {
        scroller_.ResetScrollBarFadeTimer();
    } else {
        scroller_.UpdateFadeCounts();
    }
    UIComponent::ScrollTo(target.x, target.y);

    // 5. Set borderReached_, which stops the scroller, if neither axis can go on. Without rebound,
    // the end of the main axis is enough, unless the scroll continues on the other axis.
    const bool endsOnMainAxis =
        main.Of(target) != main.Of(position) || main.Of(target) == main.Of(limits);
    borderReached_ = IsEndedByExcess(position - target) ||
                     (!GetReboundEffect() && endsOnMainAxis && !continuesOnCrossAxis);
    if (!scroller_.IsStepping()) {
        scroller_.Interrupt();  // its next step would undo this move
    }
}

bool UIScrollView::IsEndedByExcess(const Vector2<int>& excess) const {
    return excess != Vector2<int>() && (excess.x != 0 || scroller_.AxisX().IsFinished()) &&
           (excess.y != 0 || scroller_.AxisY().IsFinished());
}

Vector2<int> UIScrollView::ClampTarget(Vector2<int> target, const Vector2<int>& limits) const {
    const bool canBePulled = GetReboundEffect() && !scroller_.nonTouchScroller.IsDraggingByWheel();
    if (!canBePulled && !scrollingBack_) {
        return ClampToLimits(target, limits);
    }
    // After these scrolls, no spring would bring the content back into the range.
    const bool isFlingWithoutSpring = scroller_.IsFlinging() && !scroller_.IsPhysical();
    const bool isCommand = !scroller_.IsDragging() && !scroller_.IsStepping();
    if (isFlingWithoutSpring || layingOut_ || isCommand) {
        target = ClampToLimits(target, GetScrollRange());
    }
    const LayoutAxis main = GetMainAxis();
    return main.Join(main.Of(target), main.Cross().Of(ClampToLimits(target, limits)));
}

void UIScrollView::SmoothScroll(Target target, std::optional<int> x, std::optional<int> y) {
    CursorInView::Suspend(*this);
    if (DeferCommand()) {
        smoothScroll_ = [=, this] { SmoothScroll(target, x, y); };
        return;
    }
    if (IsScrollable()) {
        const auto getDistance = [target](int scroll, std::optional<int> value, int range) {
            const int64_t start = target == BY ? scroll : 0;
            return value ? SaturatingSubtract(ClampToLimit(start + *value, range), scroll) : 0;
        };
        const Vector2<int> range = GetScrollRange();
        scroller_.ScrollSmoothlyBy(ScrollOf(*this), {getDistance(scrollX_, x, range.x),
                                                     getDistance(scrollY_, y, range.y)});
    }
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, /*force=*/false);
}

void UIScrollView::Fling(const Vector2<int>& velocity) {
    CursorInView::Suspend(*this);
    if (DeferCommand()) {
        smoothScroll_ = [=, this] { Fling(velocity); };
        return;
    }
    StartFling(velocity);
}

void UIScrollView::StartFling(const Vector2<int>& velocity) {
    if (jump_) {
        smoothScroll_ = [=, this] { StartFling(velocity); };
        return;
    }
    DropPendingCommands();
    if (!IsScrollable()) {  // the content was removed during the drag
        scroller_.Rest();
        return;
    }
    scroller_.FlingContent(ScrollOf(*this), velocity, GetScrollRange());
}

bool UIScrollView::ApplyReboundEffect() {
    return scroller_.SpringBack(ScrollOf(*this)) || ScrollIntoRange();
}

bool UIScrollView::ScrollIntoRange() {
    if (scroller_.IsActive()) {
        return true;
    }
    // The sizes of the view and its content are only known after their first layout in a window.
    if (scroller_.IsDragging() || IsOverscrolled() || jump_ || !IsScrollable() ||
        !IsAttachedToWindow() || !GetChildAt(0)->IsAttachedToWindow()) {
        return false;
    }
    const Vector2<int> position = ScrollOf(*this);
    const Vector2<int> offset = ClampToLimits(position, GetScrollRange()) - position;
    if (offset == Vector2<int>()) {
        return false;
    }
    scrollingBack_ = true;
    scroller_.ScrollSmoothlyBy(position, offset);
    return true;
}

void UIScrollView::OnScrollerFinished() {
    if (IsOverscrolled() && GetScrollState() == ScrollState::DRAGGING) {
        return;  // a finger holds the pulled content, which springs back once the finger is lifted
    }
    if (IsOverscrolled()) {  // the spring was stopped before its end: jump there
        MoveTo(ScrollOf(*this) - overscroll_);
    }
    scrollingBack_ = false;
    overscroll_ = {};
    UpdateLayerAttributes();
    if (ScrollIntoRange()) {
        return;
    }
    if (!WasLastBarrierfreeEventToast()) {  // this event would interrupt the toast that is read out
        SendBarrierfreeEvent(BarrierfreeEvent::SCROLLED, /*force=*/false);
    }
    if (GetScrollState() == ScrollState::SETTLING) {
        SetScrollState(ScrollState::IDLE);
    }
}

void UIScrollView::ShowScrollBars() {
    scrollBarsShown_ = true;
    UpdateLayerAttributes();
    // When the view left its last window, the scroller stopped the fade timer.
    scroller_.UpdateFadeCounts();
    if (!scroller_.IsActive()) {
        // The listeners get the states SETTLING and IDLE, as for a scroll that ends at once.
        SetScrollState(ScrollState::SETTLING);
        OnScrollerFinished();
    }
}

// The focus. --------------------------------------------------------------------------------------

UIComponent* UIScrollView::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (!IsArrow(side) || focused == nullptr || focused == this || !HasChild(focused)) {
        return nullptr;
    }
    GetSceneRoot()->Update();  // a key before this one may have scrolled since the last frame
    UIComponent* next = FindNearestFocusableComponent(focused, side);
    // On an axis along which the view does not scroll, only a component right beside the focus is
    // preferred. Others may be further away than a component outside the view.
    const LayoutAxis axis(side == FOCUS_UP || side == FOCUS_DOWN);
    return next != nullptr && (axis.Of(GetScrollRange()) > 0 ||
                               IsOverlap(focused->GetRectOnScreen(), next->GetRectOnScreen(), side))
               ? next
               : nullptr;
}

Vector2<int> UIScrollView::GetRemainingScroll() const {
    if (jump_) {
        return ScrollOf(*this) - jump_->start;
    }
    return scroller_.IsScrollingToTarget() ? scroller_.GetFinal() - ScrollOf(*this)
                                           : Vector2<int>();
}

RectT<int> UIScrollView::GetViewport(const UIComponent& child) const {
    if (&child != GetChildAt(0)) {
        return {};
    }
    const Vector2<int> leftTop = GetRemainingScroll();
    return {leftTop.x, leftTop.y, GetContentWidth(), GetContentHeight()};
}

void UIScrollView::ScrollAtOnce(const Vector2<int>& by) {
    if (by != Vector2<int>()) {
        // While a jump waits, the scroll position is already its goal.
        const Vector2<int> offset = jump_ ? by : GetRemainingScroll() + by;
        if (!DeferJumpBy(offset)) {
            // ScrollTo of a UINestedScrollView would first shrink the header above it, which may
            // have just opened for the focus.
            MoveTo(Sum(ScrollOf(*this), offset));
        }
    } else if (scroller_.IsFlinging()) {
        scroller_.Interrupt();  // even a distance of 0 ends a fling
    }
}

void UIScrollView::ScrollByFocusChange() {
    if (scroller_.IsFlinging() && GetFocusCause(*this) == FocusCause::SUCCESSOR) {
        return;  // nobody has asked for this focus, so the fling goes on
    }
    if (layingOut_) {
        focusScrollPending_ = true;
    } else if (DeferCommand()) {
        focusScrollPending_ = true;
        lastCommandNumber_ = 0;  // the focus was requested after all stored commands
    } else {
        ScrollToFocus();
    }
}

UIComponent* UIScrollView::FindVisibleFocus(const Vector2<int>& viewportSize) {
    UIComponent* focused = FindFocusHolder(*this);
    const auto& manager = GetWindowSceneManager();
    const bool isScrolledByHost =
        manager != nullptr && manager->GetCursorInView().IsSuspended(*this);
    const bool leadsElsewhere = scroller_.IsDragging() || scroller_.IsFlinging() || jump_ ||
                                smoothScroll_ || isScrolledByHost;
    if (focused == nullptr || leadsElsewhere) {
        return nullptr;
    }
    PartToShow part(*focused);
    if (!GoUpWithoutScrolling(part, *this)) {
        return nullptr;
    }
    const RectT<int>& present = part.GetViewport();
    const RectT<int> viewport(present.x, present.y, viewportSize.x, viewportSize.y);
    return viewport.Contains(part.GetPart()) ? focused : nullptr;
}

void UIScrollView::KeepInView(UIComponent& focused, bool atOnce) {
    PartToShow part(focused);
    const Vector2<int> offset = part.GoUpTo(*this) ? part.GetMoveDistance() : Vector2<int>();
    if (offset == Vector2<int>()) {
        return;
    }
    const Vector2<int> position = Sum(ScrollOf(*this), offset);
    if (!atOnce && IsAnimatedWithin(focused, *this)) {
        // The animation begins at the old position of the component, which is in view. The view
        // scrolls while the component moves to the new one.
        const Vector2<int> distance = Sum(GetRemainingScroll(), offset);
        SmoothScrollBy(distance.x, distance.y);
    } else if (!atOnce && scroller_.IsScrollingToTarget() &&
               position == ClampToLimits(position, GetScrollRange())) {
        // Move the content, and let the running scroll go on from there.
        scroller_.Shift(offset);
        GetChildAt(0)->SetPosition(GetUnscrolledPosition(*GetChildAt(0)) - position);
        UIComponent::ScrollTo(position.x, position.y);
    } else {
        ScrollAtOnce(offset);
    }
}

void UIScrollView::ScrollToFocus() {
    UIComponent* focused = FindFocus();
    if (focused == nullptr) {
        return;
    }
    PartToShow part(*focused);
    if (!part.GoUpTo(*this)) {
        return;
    }
    if (part.GetMoveDistance() != Vector2<int>()) {
        const Vector2<int> offset = GetRemainingScroll() + part.GetMoveDistance();
        const FocusScrollLimit limit(*this, scroller_);
        SmoothScrollBy(offset.x, offset.y);
    } else if (scroller_.IsFlinging() && !scroller_.IsStepping()) {
        scroller_.Interrupt();  // the fling would move the focused component out of view
    }
}

}  // namespace KIVO::QOR
