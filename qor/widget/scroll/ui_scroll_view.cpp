// The content of a scroll view, its limits, and the scrolls that run by themselves.
#include "qor/widget/scroll/ui_scroll_view.h"

#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "qor/component/cursor_in_view.h"
#include "qor/component/focus_pace.h"
#include "qor/component/sought_part.h"
#include "qor/component/window_focus.h"
#include "qor/component/window_scene_manager.h"
#include "qor/device/barrierfree_records.h"
#include "qor/widget/scroll/scroll_points.h"

namespace KIVO::QOR {
namespace {

/// A limit below 0 counts as 0.
int Within(int64_t position, int limit) {
    return static_cast<int>(std::clamp<int64_t>(position, 0, std::max(limit, 0)));
}

Vector2<int> Within(const Vector2<int>& position, const Vector2<int>& limits) {
    return {Within(position.x, limits.x), Within(position.y, limits.y)};
}

Vector2<int> Sum(const Vector2<int>& a, const Vector2<int>& b) {
    return {SaturatingAdd(a.x, b.x), SaturatingAdd(a.y, b.y)};
}

/// Returns whether the steps do not oppose each other on any axis. Then both lead as far as their
/// sum, also when each is clamped to the range.
bool HaveSameDirection(const Vector2<int>& a, const Vector2<int>& b) {
    return int64_t{a.x} * b.x >= 0 && int64_t{a.y} * b.y >= 0;
}

/// Negative before the start.
int Beyond(int position, int limit) {
    return position - Within(position, limit);
}

Vector2<int> MarginsBefore(const UIComponent& content) {
    return {X_AXIS.Margins(content).before, Y_AXIS.Margins(content).before};
}

Vector2<int> PlaceOf(const UIComponent& component) {
    return {component.GetLeft(), component.GetTop()};
}

/// Goes up to the view. Returns false if a container in it has to scroll to show the part, or is
/// being dragged: a list may apply the step of a drag only in its layout.
bool RiseWithoutScrolling(SoughtPart& part, const UIScrollView& view) {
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
    const UIComponent* each = &component;
    while (each != &view && each->GetAnimationOffset() == Vector2<int>()) {
        each = each->GetParent();
    }
    return each != &view;
}

/// Returns the part with all that lies before the first component of the content that takes the
/// focus, or behind the last. No key leads there: a heading would stay out of view.
RectT<int> AddEndsWithoutFocus(const RectT<int>& part, UIComponent& focused, UIComponent& content) {
    std::vector<UIComponent*> order;
    if (auto* container = QorDynamicCast<UIComponentContainer>(&content)) {
        container->GetFocusableList(order, &focused);
    }
    const RectT<int> all = content.GetRect();
    const int first = content.IsLayoutRtl() ? all.Right() : all.x;
    const int last = content.IsLayoutRtl() ? all.x : all.Right();
    RectT<int> sought = part;
    if (!order.empty() && order.front() == &focused) {
        sought = sought.JoinRect({std::min(first, part.x), all.y, std::abs(part.x - first), 1});
    }
    if (!order.empty() && order.back() == &focused) {
        sought =
            sought.JoinRect({std::min(last, part.x), all.Bottom() - 1, std::abs(part.x - last), 1});
    }
    return sought;
}

}  // namespace

UIScrollView::UIScrollView() {
    SetClassName("UIScrollView");
    UIComponentContainer::SetLayoutManager(&scrollLayoutManager_);
    ClipScrolledContent();
    SetRotationDeadZoneEnabled(true);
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
    // What overhangs by margins or paddings alone does not make a column a row.
    const Vector2<int> range = GetScrollRange();
    return range.x == 0 || (range.y > 0 && GetChildAt(0)->GetWidth() <= GetWidth());
}

Vector2<int> UIScrollView::RestingPlaceOf(const UIComponent& content) const {
    return MarginsBefore(content) + alignmentShift_;
}

Vector2<int> UIScrollView::ComputeScrollLimits() {
    const Vector2<int> range = GetScrollRange();
    if (layingOut_) {
        return range;
    }
    const Vector2<int> place = ScrollOf(*this) - overscroll_;
    return {pausesX_.UpdateLimit(place.x, range.x), pausesY_.UpdateLimit(place.y, range.y)};
}

int UIScrollView::GetOverBorderVal(int x, int y) const {
    const LayoutAxis main = GetMainAxis();
    return GetReboundEffect() ? Beyond(main.Of(x, y), main.Of(GetScrollRange())) : 0;
}

void UIScrollView::StayOnContent() {
    const Vector2<int> lastRange = std::exchange(lastRange_, GetScrollRange());
    const bool wasRtl = std::exchange(wasRtl_, IsLayoutRtl());
    const int distance = wasRtl ? SaturatingSubtract(lastRange.x, scrollX_) : scrollX_;
    // Content that has become shorter than where it shows would leave the view blank. One that is
    // pulled beyond its end springs back.
    const auto stay = [](int place, int last, int now) {
        return now < place && place <= last ? now : place;
    };
    const int x = stay(distance, lastRange.x, lastRange_.x);
    const Vector2<int> place(wasRtl_ ? SaturatingSubtract(lastRange_.x, x) : x,
                             stay(scrollY_, lastRange.y, lastRange_.y));
    const Vector2<int> offset = place - ScrollOf(*this);
    if (offset == Vector2<int>()) {
        return;
    }
    if (wasRtl && wasRtl_ && x == distance && offset.y == 0) {
        scroller_.Shift(offset);  // it has not moved for who reads from the right
        UIComponent::ScrollTo(place.x, place.y);
    } else {
        MoveTo(place);
    }
}

void UIScrollView::BeforeLayout() {
    layingOut_ = true;
    if (jump_) {
        scrollX_ = jump_->start.x;
        scrollY_ = jump_->start.y;
    }
}

void UIScrollView::OnLayout(const RectT<int>& rect) {
    const Vector2<int> size(GetContentWidth(), GetContentHeight());
    const Vector2<int> lastSize = std::exchange(lastSize_, size);
    // What a finger opens is to be seen, and not what it has touched before.
    const bool keepsFocus = size != lastSize || !IsInTouchMode();
    UIComponent* focused = keepsFocus ? FindFocusShownIn(lastSize) : nullptr;
    StayOnContent();
    UIStackLayout::OnLayout(rect);
    UIComponent* content = GetChildAt(0);
    if (content == nullptr) {
        return;
    }
    // A larger content that is aligned to the middle or the end would lose its start.
    const Vector2<int> shift = PlaceOf(*content) + ScrollOf(*this) - MarginsBefore(*content);
    alignmentShift_ = {std::max(shift.x, 0), std::max(shift.y, 0)};
    content->SetPosition(RestingPlaceOf(*content) - ScrollOf(*this));
    if (focused != nullptr && FindFocus() == focused) {  // another has a scroll of its own
        KeepInView(*focused, size != lastSize);
    }
}

void UIScrollView::AfterLayout() {
    UIStackLayout::AfterLayout();
    if (IsScrollable()) {
        const Vector2<int> range = GetScrollRange();
        const DragMode ifWider = range.y > 0 ? DragMode::BOTH : DragMode::HORIZONTAL;
        SetDragMode(range.x > 0 ? ifWider : DragMode::VERTICAL);
    }
    const uint64_t commandTurn = std::exchange(commandTurn_, 0);
    const bool wasAwaited = RunPendingCommands();
    // A scroll bar that comes or goes changes the room.
    const bool roomChanged = std::exchange(scrollBarConfigChanged_, false);
    if ((std::exchange(focusIsSought_, false) || roomChanged) && HasFocus() &&
        FindFocus()->GetFocusTurn() >= commandTurn) {
        ScrollToFocus();
    }
    if (!wasAwaited) {
        const Vector2<int> offset = GetRemainingScroll();
        const Vector2<int> end = ScrollOf(*this) + offset;
        if (offset != Vector2<int>() && end != Within(end, GetScrollRange())) {
            SmoothScrollBy(offset.x, offset.y);  // which no longer leads so far
        }
    }
    layingOut_ = false;
    UpdateLayerAttributes();  // the scroll bars show the new range
    ScrollIntoRange();
}

void UIScrollView::RemoveFromScene() {
    if (IsAttachedToWindow() && !jump_) {  // without it the view no longer knows its range
        MoveTo(Within(ScrollOf(*this), GetScrollRange()));
    }
    UIStackLayout::RemoveFromScene();
}

// Moving it. --------------------------------------------------------------------------------------

bool UIScrollView::DeferCommand() {
    if (layingOut_) {
        jump_.reset();
        smoothScroll_ = nullptr;
    }
    const bool isByHand = scroller_.IsStepping() || (scroller_.IsDragging() && !jump_);
    const bool waits = !layingOut_ && !isByHand && (!IsAttachedToWindow() || NeedLayout());
    commandTurn_ = waits ? ID::GenerateID() : commandTurn_;
    return waits;
}

bool UIScrollView::DeferJump(const std::optional<Vector2<int>>& place, const Vector2<int>& offset) {
    if (!scroller_.IsStepping()) {
        CursorInView::Forget(*this);
    }
    if (!DeferCommand()) {
        return false;
    }
    if (place && scroller_.IsDragging()) {  // a finger leads on from where the jump will end
        return DeferJump(std::nullopt, {SaturatingSubtract(place->x, scrollX_),
                                        SaturatingSubtract(place->y, scrollY_)});
    }
    scroller_.Interrupt();
    smoothScroll_ = nullptr;
    if (!jump_ || place) {
        jump_ = {jump_ ? jump_->start : ScrollOf(*this), place, {}};
    }
    std::vector<Vector2<int>>& deltas = jump_->deltas;
    if (!place && !deltas.empty() && HaveSameDirection(deltas.back(), offset)) {
        deltas.back() = Sum(deltas.back(), offset);
    } else if (!place) {
        deltas.push_back(offset);
    }
    const Vector2<int> goal = place ? *place : Sum(ScrollOf(*this), offset);
    scrollX_ = goal.x;
    scrollY_ = goal.y;
    return true;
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
        for (const Vector2<int>& offset : jump->deltas) {
            goal = Sum(Within(goal, GetScrollRange()), offset);
        }
        MoveTo(goal);
    }
    const auto scroll = std::exchange(smoothScroll_, nullptr);
    CallIfSet(scroll);
    return jump || scroll;
}

void UIScrollView::ScrollTo(int x, int y) {
    // A view that follows this one tells it of its own last step, once that has waited for a
    // layout.
    const UIComponentContainer* scene = GetSceneRoot();
    const bool isEcho = scroller_.IsActive() && scene != nullptr && scene->IsInLayout();
    if (isEcho && Vector2(x, y) == ScrollOf(*this)) {
        return;
    }
    if (!DeferJump(Vector2(x, y), {})) {
        MoveTo({x, y});
    }
}

void UIScrollView::ScrollBy(int dx, int dy) {
    if (!DeferJump(std::nullopt, {dx, dy})) {
        UIStackLayout::ScrollBy(dx, dy);
    }
}

void UIScrollView::MoveTo(const Vector2<int>& place) {
    UIComponent* content = GetChildAt(0);
    if (content == nullptr) {
        return;
    }
    const LayoutAxis main = GetMainAxis();
    const Vector2<int> limits = ComputeScrollLimits();
    const int from = main.Of(scrollX_, scrollY_);
    scroller_.crownTicks.Count(*this, SaturatingSubtract(main.Of(place), from), from <= 0,
                               from >= main.Of(limits));

    const Vector2<int> target = ClampTarget(place, limits);
    const LayoutAxis cross = main.Cross();
    const bool goesOnAcross = scroller_.IsActive() && cross.Of(target) == cross.Of(place) &&
                              cross.Of(target) != cross.Of(scroller_.GetFinal());
    content->SetPosition(RestingPlaceOf(*content) - target);
    if (scroller_.IsStepping() || scroller_.IsDragging()) {
        scroller_.ResetScrollBarFadeTimer();
    } else {
        scroller_.UpdateFadeCounts();
    }
    UIComponent::ScrollTo(target.x, target.y);
    const int reached = main.Of(target);
    borderReached_ = IsEndedByExcess(place - target) ||
                     (!GetReboundEffect() && !goesOnAcross &&
                      (reached != main.Of(place) || reached == main.Of(limits)));
    if (!scroller_.IsStepping()) {
        scroller_.Interrupt();  // or else its next step would take this back
    }
}

bool UIScrollView::IsEndedByExcess(const Vector2<int>& excess) const {
    return excess != Vector2<int>() && (excess.x != 0 || scroller_.AxisX().IsFinished()) &&
           (excess.y != 0 || scroller_.AxisY().IsFinished());
}

Vector2<int> UIScrollView::ClampTarget(Vector2<int> target, const Vector2<int>& limits) {
    if (!scrollingBack_ && (!GetReboundEffect() || scroller_.turn.IsDraggingByWheel())) {
        overscroll_ = {};
        return Within(target, limits);
    }
    // No spring brings these back: a spline fling runs past the end and then jumps to it, and a
    // layout or a command asks for places beyond the end to mean the end.
    const bool splineFling = scroller_.IsGliding() && !scroller_.IsPhysical();
    const bool isCommand = !scroller_.IsDragging() && !scroller_.IsStepping();
    if (splineFling || layingOut_ || isCommand) {
        target = Within(target, GetScrollRange());
    }
    const LayoutAxis main = GetMainAxis();
    if (GetReboundEffect() && (scroller_.IsDragging() || IsOverscrolled())) {
        overscroll_ = main.Join(Beyond(main.Of(target), main.Of(limits)), 0);
    }
    return main.Join(main.Of(target), main.Cross().Of(Within(target, limits)));
}

void UIScrollView::SmoothScroll(Target target, std::optional<int> x, std::optional<int> y) {
    CursorInView::Forget(*this);
    if (DeferCommand()) {
        smoothScroll_ = [=, this] { SmoothScroll(target, x, y); };
        return;
    }
    if (IsScrollable()) {
        const auto wayOf = [target](int scroll, std::optional<int> to, int range) {
            const int64_t start = target == BY ? scroll : 0;
            return to ? SaturatingSubtract(Within(start + *to, range), scroll) : 0;
        };
        const Vector2<int> range = GetScrollRange();
        scroller_.Settle(ScrollOf(*this),
                         {wayOf(scrollX_, x, range.x), wayOf(scrollY_, y, range.y)});
    }
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, false);
}

void UIScrollView::Fling(const Vector2<int>& velocity) {
    CursorInView::Forget(*this);
    if (DeferCommand()) {
        smoothScroll_ = [=, this] { Fling(velocity); };
        return;
    }
    FlingAfterDrag(velocity);
}

void UIScrollView::FlingAfterDrag(const Vector2<int>& velocity) {
    if (jump_) {
        smoothScroll_ = [=, this] { FlingAfterDrag(velocity); };
        return;
    }
    DropPendingCommands();
    if (!IsScrollable()) {  // the content has left the finger
        scroller_.Rest();
        return;
    }
    scroller_.Glide(ScrollOf(*this), velocity, GetScrollRange());
}

bool UIScrollView::ApplyReboundEffect() {
    return scroller_.SpringBack(ScrollOf(*this)) || ScrollIntoRange();
}

bool UIScrollView::ScrollIntoRange() {
    if (scroller_.IsActive()) {
        return true;
    }
    // Without their frames the sizes of view and content mean nothing.
    if (scroller_.IsDragging() || jump_ || !IsScrollable() || !IsAttachedToWindow() ||
        !GetChildAt(0)->IsAttachedToWindow()) {
        return false;
    }
    const Vector2<int> place = ScrollOf(*this);
    const Vector2<int> offset = Within(place, GetScrollRange()) - place;
    if (offset == Vector2<int>()) {
        return false;
    }
    scrollingBack_ = true;
    scroller_.Settle(place, offset);
    return true;
}

void UIScrollView::OnScrollerFinished() {
    if (IsOverscrolled()) {  // a spring back that is cut short is at its end
        MoveTo(ScrollOf(*this) - overscroll_);
    }
    scrollingBack_ = false;
    overscroll_ = {};
    UpdateLayerAttributes();
    if (ScrollIntoRange()) {
        return;
    }
    if (!WasLastBarrierfreeEventToast()) {  // which the end of a scroll is not to cut short
        SendBarrierfreeEvent(BarrierfreeEvent::SCROLLED, false);
    }
    if (GetScrollState() == ScrollState::SETTLING) {
        SetScrollState(ScrollState::IDLE);
    }
}

void UIScrollView::ShowScrollBars() {
    scrollBarsShown_ = true;
    UpdateLayerAttributes();
    if (scroller_.IsActive()) {
        scroller_.UpdateFadeCounts();
        return;
    }
    SetScrollState(ScrollState::SETTLING);
    OnScrollerFinished();
}

// The focus. --------------------------------------------------------------------------------------

UIComponent* UIScrollView::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (side > FOCUS_DOWN || focused == nullptr || focused == this || !HasChild(focused)) {
        return nullptr;
    }
    GetSceneRoot()->Update();  // a key before this one may have scrolled since the last frame
    UIComponent* next = FindNearestFocusableComponent(focused, side);
    // Across the way it scrolls, what lies beside the focus around the view is nearer than what
    // lies elsewhere in it.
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
    const Vector2<int> corner = GetRemainingScroll();
    return {corner.x, corner.y, GetContentWidth(), GetContentHeight()};
}

void UIScrollView::ScrollAtOnce(const Vector2<int>& by) {
    if (by != Vector2<int>()) {
        const Vector2<int> offset = jump_ ? by : GetRemainingScroll() + by;
        if (!DeferJump(std::nullopt, offset)) {
            MoveTo(Sum(ScrollOf(*this), offset));  // alone: a header that opens would close again
        }
    } else if (scroller_.IsGliding()) {
        scroller_.Interrupt();
    }
}

void UIScrollView::ScrollByFocusChange() {
    if (scroller_.IsGliding() && IsFocusGoingToSuccessor(*this)) {
        return;
    }
    if (layingOut_) {
        focusIsSought_ = true;  // the layout ends with this
    } else if (DeferCommand()) {
        focusIsSought_ = true;
        commandTurn_ = 0;  // whatever was asked for before, the focus comes after it
    } else {
        ScrollToFocus();
    }
}

UIComponent* UIScrollView::FindFocusShownIn(const Vector2<int>& size) {
    UIComponent* focused = HasFocus() ? FindFocus() : nullptr;
    const auto& manager = GetWindowSceneManager();
    const bool isSentAway = manager != nullptr && manager->GetCursorInView().IsSuspended(*this);
    const bool isMoved =
        scroller_.IsDragging() || scroller_.IsGliding() || jump_ || smoothScroll_ || isSentAway;
    if (focused == nullptr || isMoved) {
        return nullptr;
    }
    SoughtPart part(*focused);
    if (!RiseWithoutScrolling(part, *this)) {
        return nullptr;
    }
    const RectT<int>& window = part.GetWindow();
    const RectT<int> shown(window.x, window.y, size.x, size.y);
    return shown.Contains(part.GetPart()) ? focused : nullptr;
}

void UIScrollView::KeepInView(UIComponent& focused, bool atOnce) {
    SoughtPart part(focused);
    const Vector2<int> offset = part.GoUpTo(*this) ? part.GetMoveDistance() : Vector2<int>();
    if (offset == Vector2<int>()) {
        return;
    }
    const Vector2<int> place = Sum(ScrollOf(*this), offset);
    if (!atOnce && IsAnimatedWithin(focused, *this)) {  // it still shows where it was
        const Vector2<int> rest = Sum(GetRemainingScroll(), offset);
        SmoothScrollBy(rest.x, rest.y);
    } else if (!atOnce && scroller_.IsScrollingToTarget() &&
               place == Within(place, GetScrollRange())) {
        scroller_.Shift(offset);
        GetChildAt(0)->SetPosition(RestingPlaceOf(*GetChildAt(0)) - place);
        UIComponent::ScrollTo(place.x, place.y);
    } else {
        ScrollAtOnce(offset);
    }
}

void UIScrollView::ScrollToFocus() {
    UIComponent* focused = FindFocus();
    if (focused == nullptr) {
        return;
    }
    SoughtPart part(*focused);
    if (!part.GoUpTo(*this)) {
        return;
    }
    if (IsKeyMovingFocus(*this)) {
        part.SetSurroundings(AddEndsWithoutFocus(part.GetPart(), *focused, *GetChildAt(0)));
    }
    if (part.GetMoveDistance() != Vector2<int>()) {
        const Vector2<int> offset = GetRemainingScroll() + part.GetMoveDistance();
        const FocusPace pace(*this, scroller_);
        SmoothScrollBy(offset.x, offset.y);
    } else if (scroller_.IsGliding() && !scroller_.IsStepping()) {
        scroller_.Interrupt();  // or else it would carry away what has just got the focus
    }
}

}  // namespace KIVO::QOR
