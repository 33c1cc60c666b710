#include "qor/list/stick/ui_stick_helper.h"

#include <algorithm>
#include <climits>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/event/wheel_lock.h"
#include "qor/gesture/gesture_info.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"
#include "qor/scroll/scroll_helper.h"

namespace KIVO::QOR {
namespace {

constexpr float MILLISECONDS_PER_INCH = 100;
constexpr float PIXELS_PER_INCH = 160;  // at the density 1

/// Returns the larger absolute value.
int Longest(Vector2<int> vector) {
    return SaturatedInt(std::max(std::abs(int64_t{vector.x}), std::abs(int64_t{vector.y})));
}

Vector2<int> ScrollPositionOf(const UIComponent& list) {
    return {list.GetScrollX(), list.GetScrollY()};
}

}  // namespace

UIStickHelper::UIStickHelper() : flingCallbacks_(std::make_shared<OnFlingCallbacks>()) {
    flingCallbacks_->onFling = std::bind_front(&UIStickHelper::OnFling, this);
    scrollStateCallback_.function = std::bind_front(&UIStickHelper::OnScrollStateChanged, this);
    scrollCallback_.function = std::bind_front(&UIStickHelper::OnScrolled, this);
}

UIStickHelper::~UIStickHelper() {
    // The list now calls UnBoundFromListContainer. Its link to this helper is still valid here.
    if (listComponent_) {
        listComponent_->SetStickHelperInt(nullptr);
    }
}

// The list. ---------------------------------------------------------------------------------------

void UIStickHelper::BoundToListContainer(UIListComponent* list) {
    LogInfo("UIStickHelper:%s IN:%p, %p", __func__, static_cast<void*>(list),
            static_cast<void*>(GetListComponent()));
    if (listComponent_ == list) {
        return;
    }
    if (listComponent_) {
        listComponent_->SetStickHelperInt(nullptr);
    }
    listComponent_ = list;
    if (list != nullptr) {
        list->SetStickHelperInt(this);
        SetupCallbacks();
        StickToTargetExistingComponent();
    }
}

void UIStickHelper::UnBoundFromListContainer() {
    if (listComponent_) {
        DestroyCallbacks();
        listComponent_ = {};
        restingChild_ = {};
    }
}

void UIStickHelper::SetupCallbacks() {
    listComponent_->AddOnFlingCallback(flingCallbacks_);
    listComponent_->AddScrollStateChangedCallback(&scrollStateCallback_);
    listComponent_->AddScrollChangedCallback(&scrollCallback_);
}

void UIStickHelper::DestroyCallbacks() {
    listComponent_->RemoveScrollStateChangedCallback(&scrollStateCallback_);
    listComponent_->RemoveScrollChangedCallback(&scrollCallback_);
    listComponent_->RemoveOnFlingCallback(flingCallbacks_);
}

UIListLayoutManager* UIStickHelper::GetListLayoutManager() const {
    return listComponent_ ? listComponent_->GetListLayoutManager() : nullptr;
}

// Sticking at rest. -------------------------------------------------------------------------------

void UIStickHelper::OnScrolled(UIComponent* /*list*/, int x, int y, int oldX, int oldY) {
    scrolled_ = scrolled_ || x != oldX || y != oldY;
}

void UIStickHelper::OnScrollStateChanged(UIComponent* list, UIComponent::ScrollState state) {
    if (state == UIComponent::ScrollState::DRAGGING) {
        PostponeAlignment();
        dragged_ = true;
    }
    if (state != UIComponent::ScrollState::IDLE) {
        return;
    }
    // If the list is still, or again, where the alignment began, it can't scroll far enough.
    // Another alignment would end there too, and so on for ever.
    const bool isOutOfReach =
        std::exchange(alignmentStart_, std::nullopt) == ScrollPositionOf(*list);
    if (isOutOfReach) {
        scrolled_ = false;
        restingChild_ = FindStickComponent(GetListLayoutManager());
        isStoppedByListEnd_ = true;
    } else {
        AlignAfterScroll();
    }
    dragged_ = false;
}

void UIStickHelper::AlignAfterScroll() {
    // A listener may have started another scroll when it heard that the list was idle.
    if (!listComponent_ || listComponent_->GetScrollState() != UIComponent::ScrollState::IDLE) {
        return;
    }
    const UIItemTouchExpand* expand = listComponent_->GetItemTouchExpand();
    const bool holdsItem = expand != nullptr && expand->GetSelected() != nullptr;
    if (!holdsItem && std::exchange(scrolled_, false)) {
        StickToTargetExistingComponent();
    }
}

void UIStickHelper::AlignForFocus() {
    if (alignmentStart_) {
        listComponent_->StopScroll();
        StickToTargetExistingComponent();
    }
}

void UIStickHelper::AlignForCursor() {
    UIListLayoutManager* manager = GetListLayoutManager();
    const auto helper = GetOrientationHelper(manager);
    UIComponent* child = helper ? FindStickComponent(manager) : nullptr;
    UIComponent* focused = child != nullptr ? manager->GetFocusedChild() : nullptr;
    if (focused == nullptr) {
        return;
    }
    Vector2<int> offset;
    CalculateDistanceToFinalStick(manager, child, &offset);
    const bool staysInView = helper->GetHiddenLength(focused, helper->GetAxis().Of(offset)) == 0;
    if (staysInView) {
        // Scroll at once: a keyboard may resize the list before a smooth scroll ends.
        listComponent_->ScrollBy(offset.x, offset.y);
        StickToTargetExistingComponent();
    }
}

void UIStickHelper::PostponeAlignment() {
    // If an alignment was running, it is still due, even if it has not moved the list yet.
    scrolled_ = scrolled_ || alignmentStart_;
    alignmentStart_.reset();
}

void UIStickHelper::StickToTargetExistingComponent() {
    UIListLayoutManager* manager = GetListLayoutManager();
    if (manager == nullptr) {
        return;
    }
    UIComponent* child = FindStickComponent(manager);
    LogInfo("UIStickHelper:%s stickComponent:%p", __func__, static_cast<void*>(child));
    if (child == nullptr) {
        return;
    }
    Vector2<int> distance;
    CalculateDistanceToFinalStick(manager, child, &distance);
    LogInfo("UIStickHelper:%s stickDistance:%d, %d", __func__, distance.x, distance.y);
    if (listComponent_ && distance != Vector2<int>()) {
        const Vector2<int> start = ScrollPositionOf(*listComponent_);
        alignmentStart_ = start;
        listComponent_->SmoothScrollBy(distance.x, distance.y);
        if (listComponent_) {
            // The next step of the wheel goes on from where the alignment has started.
            WheelLock::StorePlace(*listComponent_, start);
        }
    } else {
        restingChild_ = child;
        isStoppedByListEnd_ = false;
    }
}

void UIStickHelper::ForgetRestingChild() {
    isStoppedByListEnd_ = false;
    restingChild_ = nullptr;
}

UIComponent* UIStickHelper::TakeRestingChild() {
    UIComponent* child = restingChild_.Get();
    ForgetRestingChild();
    const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(child);
    // During a layout pass the child may be off the list, in the drip list.
    const bool isInList = child != nullptr && (child->GetParent() == listComponent_.Get() ||
                                               (owner != nullptr && owner->IsDrip()));
    return isInList ? child : nullptr;
}

UIComponent* UIStickHelper::TakeRestingChildAfterLayout() {
    const bool wasStoppedByListEnd = isStoppedByListEnd_;
    UIComponent* child = TakeRestingChild();
    UIListLayoutManager* manager = GetListLayoutManager();
    if (!wasStoppedByListEnd || manager == nullptr) {
        return child;
    }
    if (child != nullptr) {  // the layout may have given its item another component
        child = manager->FindChildViewByPosition(UIListLayoutManager::GetLayoutPosition(child));
    }
    if (child != nullptr) {
        // This also counts if FindStickComponent finds no child below.
        const Vector2<int> offset = SetRestingChild(child);
        const bool canComeCloser =  // a finger that scrolls by `offset` moves the other way
            offset != Vector2<int>() &&
            listComponent_->CanScroll(GetDragDirection(-offset.x, -offset.y));
        if (!canComeCloser) {
            return child;
        }
    }
    return FindStickComponent(manager);
}

void UIStickHelper::SetRestingChildAfterScroll(UIComponent* child) {
    // A list that has scrolled to its first or last item keeps following that item.
    const int position = listComponent_->GetChildLayoutPosition(child);
    const bool isOutermost =
        position == 0 || position == listComponent_->GetState()->GetListItemCount() - 1;
    isStoppedByListEnd_ = SetRestingChild(child) != Vector2<int>() && !isOutermost;
}

Vector2<int> UIStickHelper::SetRestingChild(UIComponent* child) {
    restingChild_ = child;
    isStoppedByListEnd_ = false;
    Vector2<int> distance;
    CalculateDistanceToFinalStick(GetListLayoutManager(), child, &distance);
    return distance;
}

// Flings. -----------------------------------------------------------------------------------------

bool UIStickHelper::OnFling(int velocityX, int velocityY) {
    LogInfo("UIStickHelper:%s IN:%d, %d", __func__, velocityX, velocityY);
    UIListLayoutManager* manager = GetListLayoutManager();
    if (manager == nullptr || listComponent_->GetProvider() == nullptr) {
        return false;
    }
    const int minFlingSpeed = listComponent_->GetMinFlingSpeed();
    LogInfo("UIStickHelper:%s minFlingSpeed:%d", __func__, minFlingSpeed);
    return Longest({velocityX, velocityY}) > minFlingSpeed &&
           (listComponent_->GetScrolling().SpringBackFromFling({velocityX, velocityY}) ||
            StickFromFling(manager, velocityX, velocityY));
}

bool UIStickHelper::StickFromFling(UIListLayoutManager* manager, int velocityX, int velocityY) {
    std::shared_ptr<UISmoothScroller> scroller =
        manager != nullptr ? CreateScroller(manager) : nullptr;
    if (scroller == nullptr) {
        return false;
    }
    const int target = FindTargetStickPosition(manager, velocityX, velocityY);
    LogInfo("UIStickHelper:%s targetPosition:%d", __func__, target);
    if (target == NO_TARGET) {
        return false;
    }
    scroller->SetTargetPosition(target);
    manager->StartSmoothScroll(std::move(scroller));
    return true;
}

void UIStickHelper::CalculateScrollDistance(int velocityX, int velocityY, Vector2<int>* outDist) {
    if (outDist == nullptr) {
        LogError("UIStickHelper:%s outDist is nullptr", __func__);
        return;
    }
    ScrollHelper prediction(/*flywheel=*/false);
    *outDist = prediction.Fling(/*startX=*/0, /*startY=*/0, velocityX, velocityY, /*minX=*/INT_MIN,
                                /*maxX=*/INT_MAX, /*minY=*/INT_MIN, /*maxY=*/INT_MAX);
    LogInfo("UIStickHelper:%s OUT:%d, %d", __func__, outDist->x, outDist->y);
}

std::shared_ptr<UISmoothScroller> UIStickHelper::CreateScroller(UIListLayoutManager* manager) {
    return manager != nullptr ? std::make_shared<StickScroller>(GetListComponent(), this) : nullptr;
}

// For subclasses. ---------------------------------------------------------------------------------
//
// The log messages name the callers in UILinearStickHelper, even if another subclass calls.

void UIStickHelper::GetCenterPosition(UIListLayoutManager* manager, Vector2<int>& out) {
    if (const auto helper = GetOrientationHelper(manager)) {
        (helper->GetAxis().IsVertical() ? out.y : out.x) =
            GetStickPoint(STICK_TYPE_CENTER, *helper);
    }
}

void UIStickHelper::CalculateDistanceToStickPoint(StickType type, UIListLayoutManager* manager,
                                                  UIComponent* target, Vector2<int>* outDist) {
    if (manager == nullptr || target == nullptr || outDist == nullptr) {
        LogError(
            "UILinearStickHelper:%s layoutManager or targetComponent or outDist is "
            "nullptr:%p, %p, %p",
            "CalculateDistanceToFinalStick", static_cast<void*>(manager),
            static_cast<void*>(target), static_cast<void*>(outDist));
        return;
    }
    const auto along = [&](LayoutAxis axis, bool scrolls) {
        return scrolls ? DistanceToStickPoint(type, target, {manager, axis}) : 0;
    };
    *outDist = {along(X_AXIS, manager->CanScrollHorizontally()),
                along(Y_AXIS, manager->CanScrollVertically())};
    LogInfo("UILinearStickHelper:%s OUT:%d, %d", "CalculateDistanceToFinalStick", outDist->x,
            outDist->y);
}

int UIStickHelper::FindStickIndex(StickType type, UIListLayoutManager* manager) const {
    if (manager == nullptr) {
        LogError("UILinearStickHelper:%s layoutManager is nullptr", "FindStickComponent");
    }
    const auto helper = GetOrientationHelper(manager);
    return helper ? FindNearestChild(type, *helper, /*keepsFocus=*/!dragged_) : -1;
}

// The scroller. -----------------------------------------------------------------------------------

UIStickHelper::StickScroller::StickScroller(UIListComponent* list, UIStickHelper* helper)
    : UILinearSmoothScroller(list), helper_(helper) {}

float UIStickHelper::StickScroller::CalculateSpeedPerPixel() {
    const UIListComponent* list = GetListComponent();
    return list != nullptr ? MILLISECONDS_PER_INCH / (list->GetDensity() * PIXELS_PER_INCH) : 0;
}

void UIStickHelper::StickScroller::OnStart() {
    // The finger has left the list in motion. The first step only starts a scroll. If it came with
    // the next frame, the list would stand still in that frame.
    if (UIListComponent* list = GetListComponent()) {
        // The listeners of the state may start another scroll, or change the data. Call them before
        // the step, which would replace that scroll, and needs the present items.
        list->GetScrolling().SetState(UIComponent::ScrollState::SETTLING);
        list->ConsumePendingUpdateOperations();
    }
    TakeStep(/*dx=*/0, /*dy=*/0);
}

void UIStickHelper::StickScroller::OnTargetFound(UIComponent* target,
                                                 const std::shared_ptr<UIState>& /*state*/,
                                                 const std::shared_ptr<SmoothAction>& action) {
    UIListComponent* list = GetListComponent();
    if (!helper_ || list == nullptr) {
        return;
    }
    Vector2<int> distance;
    helper_->CalculateDistanceToFinalStick(list->GetListLayoutManager(), target, &distance);
    LogInfo("UIStickHelper:StickScroller:%s stickDistances:%d, %d", __func__, distance.x,
            distance.y);
    SetFinalScroll(distance, action);
}

void UIStickHelper::StickScroller::SetFinalScroll(Vector2<int> distance,
                                                  const std::shared_ptr<SmoothAction>& action) {
    Decelerate(distance.x, distance.y, Longest(distance), action);
}

}  // namespace KIVO::QOR
