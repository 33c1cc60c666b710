// The construction of a list, its layout manager, its window, and its touches.
#include "qor/list/ui_list_component.h"

#include <utility>

#include "base/clock.h"
#include "base/logger.h"
#include "qor/event/touch_event.h"
#include "qor/list/accessibility/ui_list_container_barrierfree_delegate.h"
#include "qor/list/adornment_layer.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/data/ui_list_container_provider_data_observer.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/recycle/ui_prefetch_worker.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/stick/ui_stick_helper.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_tasks.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

/// Returns the side on which items come into view when a finger moves in this direction.
UIComponent::FocusSide GetSideRevealedBy(DragDirection finger) {
    // The items follow the finger, so a finger that moves up uncovers what lies below: UP gives
    // FOCUS_DOWN. Any value other than the three named ones gives FOCUS_LEFT.
    switch (finger) {
        case DragDirection::UP:
            return UIComponent::FOCUS_DOWN;
        case DragDirection::DOWN:
            return UIComponent::FOCUS_UP;
        case DragDirection::LEFT:
            return UIComponent::FOCUS_RIGHT;
        default:
            return UIComponent::FOCUS_LEFT;
    }
}

/// Returns whether the item reaches out of the visible rectangle on this side.
bool ReachesOut(const RectT<int>& item, const RectT<int>& visible, UIComponent::FocusSide side) {
    // The comparisons are strict, so an item that just touches the edge does not reach out. With a
    // visible bottom of 800, an item that ends at 800 gives false, and one that ends at 801 gives
    // true.
    switch (side) {
        case UIComponent::FOCUS_DOWN:
            return item.Bottom() > visible.Bottom();
        case UIComponent::FOCUS_UP:
            return item.y < visible.y;
        case UIComponent::FOCUS_RIGHT:
            return item.Right() > visible.Right();
        default:
            return item.x < visible.x;
    }
}

}  // namespace

// The members missing from this list, such as `parts_`, `viewport_` and `pass_`, have initializers
// in the class. They are complete before the body runs, which already uses `viewport_`.
UIListComponent::UIListComponent()
    : prefetchRegistry_(std::make_shared<UILayoutPrefetchRegistryImpl>()),
      itemAnimationRunner_(std::make_shared<ItemAnimationRunable>(this)),
      updateChildViewsRunner_(std::make_shared<UpdateChildViewsRunable>(this)),
      updateScaleRunner_(std::make_shared<UpdateScaleLayoutChildRunable>(this)),
      itemAnimationListener_(std::make_unique<OnItemAnimationCallbacks>()),
      underLayer_(std::make_unique<AdornmentLayer>(*this, AdornmentLayer::UNDER)),
      overLayer_(std::make_unique<AdornmentLayer>(*this, AdornmentLayer::OVER)) {
    SetClassName("UIListComponent");
    SetFocusableInTouchMode(true);
    SetFocusable(FOCUSABLE);
    SetupUnifiedNonTouchScroller();
    SetBarrierfreeDelegate(std::make_shared<UIListContainerBarrierfreeDelegate>(this));

    // Put the content into a layer group that clips the items at the paddings.
    RemoveFromLayerGroup(LAYER_SLOT_CONTENT);
    // The content has left its slot by now, so that `viewport_` can take its place there. The
    // nesting is then slot, `viewport_`, content.
    viewport_->AddChild(GetContentLayerGroup());
    InsertToLayerGroup(LAYER_SLOT_CONTENT, viewport_);
    ClipScrolledContent();

    // The two callbacks capture a plain `this`, because the list owns the listener. The destructor
    // unsets the item animation before that listener is destroyed.
    itemAnimationListener_->onAnimationFinished = [this](UIComponentOwner* owner) {
        OnAnimationFinished(owner);
    };
    // Called when another list is about to use the animation.
    itemAnimationListener_->onAnimationTaken = [this] { SetItemAnimation(nullptr); };
    // The callbacks are handed to the base class, whose part of the object is destroyed after the
    // members of this class. They hold a link instead of `this`: it is null once the destructor
    // has cleared `self_`, and they do nothing then.
    const SharedDataPointer<UIListComponent> list(this);
    AddOnComponentAttachedToWindowCallback([list](UIComponent*) {
        if (list) {
            list->OnViewBoundToWindow();
        }
    });
    AddOnComponentDetachedFromWindowCallback([list](UIComponent*) {
        if (list) {
            list->OnViewUnboundFromWindow();
        }
    });
}

UIListComponent::~UIListComponent() {
    // The next calls end an overscroll. The application is not to be notified of that.
    scrolling_.GetOverscroll().ClearCallbacks();
    // Comes while `self_` is still set. If leaving the scene calls the detach callback, that still
    // finds the list and can run OnViewUnboundFromWindow with all members intact.
    RemoveFromScene();
    GetListFlinger()->Stop();
    SetItemTouchExpandInt(nullptr);
    SetItemAnimation(nullptr);
    // The observer is one of the list's parts and goes with them, while the provider may live on.
    // It has to be unregistered first, or the provider would notify a destroyed observer.
    if (parts_.provider) {
        parts_.provider->UnregisterProviderDataObserver(*parts_.dataObserver);
    }
    // The manager may outlive the list too, and must not keep a pointer to it.
    if (parts_.layout) {
        parts_.layout->SetListComponent(nullptr);
    }
    self_.Clear();  // links to the list are null while its members are destroyed
}

void UIListComponent::SetBarrierfreeDelegate(std::shared_ptr<BarrierfreeDelegate> delegate) {
    // This copy has to be made before the move in the next line, which leaves the parameter empty.
    listAccessibility_.delegate = delegate;
    UIComponent::SetBarrierfreeDelegate(std::move(delegate));
}

int64_t UIListComponent::GetNanoTime() {
    return SteadyClock::NowNs();
}

bool UIListComponent::RemoveCallbacks(const std::shared_ptr<UIVsyncCallback>& task) {
    // A null task counts as one that was not posted.
    return task != nullptr && task->UnRegister();
}

// The layout manager. -----------------------------------------------------------------------------

void UIListComponent::SetListLayoutManager(UIListLayoutManager* layout) {
    // Setting the same manager again keeps the items and requests no layout. This also covers null
    // for a list without a manager.
    if (parts_.layout == layout) {
        return;
    }
    // The other list runs this whole function with null: it recycles its items and clears the
    // manager's link to it. Only then can this list become the manager's owner in step 2.
    if (UIListComponent* other = layout != nullptr ? layout->GetListComponent() : nullptr) {
        other->SetListLayoutManager(nullptr);
    }

    // 1. Recycle the items, and detach the previous manager.
    StopScroll();
    // The previous manager is still in `parts_.layout` here, as it is exchanged only after its
    // items have been recycled.
    RemoveAndCacheViews();
    // A manager is told that it is bound only while the list is attached to a window. The same
    // condition here keeps the two notifications in pairs.
    if (parts_.layout && IsAttachedToWindow()) {
        parts_.layout->ForwardUnboundFromWindow(this, parts_.cachePolicy);
    }
    parts_.children->RemoveAllViews();
    // The new manager is stored before the last one loses its link, so the list no longer refers
    // to the last one when that is notified. The result is null if none was set or if it has been
    // destroyed.
    if (UIListLayoutManager* last = std::exchange(parts_.layout, layout).Get()) {
        last->SetListComponent(nullptr);
    }

    // 2. Attach the new manager.
    if (layout != nullptr) {
        // The link comes first, so that the manager already knows its list when it is told of the
        // window.
        layout->SetListComponent(this);
        if (IsAttachedToWindow()) {
            layout->ForwardBoundToWindow();
        }
    } else {
        LogInfo("UIListComponent:%s listLayout null", __func__);
    }

    // 3. Request a layout. During a pass, only RequestAnotherPass has an effect.
    pass_.RequestAnotherPass();
    RequestLayout();

    // 4. Let the puddle adapt to the new manager, which may prefetch another number of items.
    parts_.cachePolicy->UpdateCachedPuddle();
}

int UIListComponent::GetBaseLine() const {
    return parts_.layout ? parts_.layout->GetBaseLine() : -1;
}

void UIListComponent::VerifyLayoutConfig(UIComponent& child) {
    if (parts_.layout) {
        parts_.layout->VerifyLayoutConfig(child);
    }
}

// The window. -------------------------------------------------------------------------------------

void UIListComponent::OnViewBoundToWindow() {
    pass_.OnWindowBound();
    // A manager that was set before the list had a window is notified here. One that is set later
    // is notified by SetListLayoutManager.
    if (parts_.layout) {
        parts_.layout->ForwardBoundToWindow();
    }
    isPostedAnimatorRunner_ = false;  // a task from the last window was cancelled
    prefetchWorker_ = UIPrefetchWorker::GetInstance(this);
    // The rate is the constant 60, so a frame counts as about 16.7 ms, whatever the display does.
    prefetchWorker_->SetRefreshRate(GetRefreshRate());
    prefetchWorker_->Add(this);
}

void UIListComponent::OnViewUnboundFromWindow() {
    if (parts_.animation) {
        parts_.animation->EndAnimations();
    }
    // Stops the scroll before the manager is told that the window is gone, so that no scroll step
    // asks it for items afterwards.
    StopScroll();
    if (parts_.layout) {
        // The manager stays in `parts_.layout`. If the list is attached again, OnViewBoundToWindow
        // notifies the same one.
        parts_.layout->ForwardUnboundFromWindow(this, parts_.cachePolicy);
    }
    // The importances that wait in these owners are dropped here, not applied.
    listAccessibility_.pendingOwners.clear();
    // The flag `isPostedAnimatorRunner_` is not touched here. OnViewBoundToWindow resets it for
    // the next window.
    itemAnimationRunner_->UnRegister();
    // The worker is null if the list was never attached. It is kept after this, so the pointer
    // stays set from the first window on.
    if (prefetchWorker_ != nullptr) {
        prefetchWorker_->Remove(this);
        prefetchWorker_->UnRegister();
    }
}

// Touches. ----------------------------------------------------------------------------------------

bool UIListComponent::ForwardTouch(const TouchEvent& event) {
    // The helper sees the event before the children do, and also while the layout is suppressed.
    // It can't consume the event, because no result is used.
    if (itemTouchExpand_) {
        itemTouchExpand_->OnTouch(event);
    }
    return UIComponentContainer::ForwardTouch(event);
}

bool UIListComponent::OnTouchEvent(const TouchEvent& event) {
    // In these cases the listeners are not called either.
    if (IsLayoutSuppressed() || !parts_.layout) {
        return false;
    }
    // A consumed event only ends the list's own scroll. The return value is true in both cases.
    if (CallItemTouchListeners(event)) {
        scrolling_.CancelScroll();
    }
    return true;
}

bool UIListComponent::IsChildTouchable(const UIComponent& child) const {
    if (!parts_.children->IsHidden(child)) {
        return true;
    }
    // A hidden child can be touched only if no other child shows its item.
    const int position = GetChildProviderPosition(&child);
    // Three cases show the rule. An item that was removed has no position, so its fading component
    // gets no touches. If a changed item has a new component, the search finds the owner of that
    // shown one, and the old component is refused. If the hidden child is the only one for its
    // item, the search returns its own owner, and it can be touched.
    return position != UIComponentOwner::NO_POSITION &&
           FindComponentOwnerForProviderPosition(position) == GetChildComponentOwnerIn(&child);
}

bool UIListComponent::CallItemTouchListeners(const TouchEvent& event) {
    if (event.action == TouchAction::CANCEL) {
        listeners_.itemTouch.Call(this, event);
        // Returns false so that OnTouchEvent does not treat a cancel as consumed and cancel the
        // scroll.
        return false;
    }
    return listeners_.itemTouch.CallUntilTrue(this, event);
}

void UIListComponent::AddOnItemTouchCallback(const OnItemTouchCallbacks* callbacks) {
    if (callbacks != nullptr) {
        listeners_.itemTouch.AddCallBack(callbacks->onTouch, callbacks->id);
    }
}

void UIListComponent::RemoveOnItemTouchCallback(const OnItemTouchCallbacks* callbacks) {
    if (callbacks != nullptr) {
        // Only the id is passed on, so the object need not be the one that was added.
        listeners_.itemTouch.RemoveCallBack(callbacks->id);
    }
}

// The helpers. ------------------------------------------------------------------------------------

void UIListComponent::SetStickHelperInt(UIStickHelper* helper) {
    if (stickHelper_ == helper) {
        return;
    }
    if (stickHelper_) {
        stickHelper_->UnBoundFromListContainer();
    }
    stickHelper_ = helper;
    if (helper == nullptr) {  // a helper may have let the list rest beyond its ends
        GetListFlinger()->SetOverScrollExtraSpace({});
        RequestLayout();  // brings the list back
    }
}

void UIListComponent::SetItemTouchExpandInt(UIItemTouchExpand* expand) {
    if (itemTouchExpand_ == expand) {
        return;
    }
    // The new value is stored before the last helper is unbound. If unbinding leads to another
    // call with the same value, that call ends at the check at the top.
    if (UIItemTouchExpand* last = std::exchange(itemTouchExpand_, expand).Get()) {
        last->UnBoundFromListContainer();
    }
}

// Scrolling by hand. ------------------------------------------------------------------------------

bool UIListComponent::ShouldAcceptCurrentGesture(DragDirection direction) const {
    LogInfo("UIListComponent:%s, direction=%d", __func__, static_cast<int>(direction));
    // CanScrollNow has to hold in all cases, even for moving an item. For example, if a list
    // without overscroll rests at its top, a finger moving down is refused, unless the helper can
    // move an item that way.
    return CanScrollNow() && (scrolling_.IsElastic() || CanScroll(direction) ||
                              (itemTouchExpand_ && itemTouchExpand_->CanMoveItem(direction)));
}

bool UIListComponent::CanScroll(DragDirection direction) const {
    if (!CanScrollNow()) {
        return false;
    }
    const FocusSide side = GetSideRevealedBy(direction);
    // In a vertical list whose next items lie below, a finger moving up reveals FOCUS_DOWN, which
    // is forward. If the next items lie above, a finger moving down is forward instead. A sideways
    // finger matches neither side.
    const bool forward = side == GetSideInOrder(FOCUS_NEXT);
    if (!forward && side != GetSideInOrder(FOCUS_PREVIOUS)) {
        return false;  // the finger moves across the list
    }
    // The list can scroll if an item reaches out of it on that side, or if the outermost item there
    // is not laid out.
    const int count = parts_.children->GetShownChildCount();
    if (count == 0) {
        return false;
    }
    // With 100 items this is position 99 forward and 0 backward.
    const int outermostPosition = forward ? parts_.state->GetListItemCount() - 1 : 0;
    const RectT<int> visible = GetContentRect();
    bool isOutermostLaidOut = false;
    for (int i = 0; i < count; ++i) {
        UIComponent* child = parts_.children->GetShownChildOfIndex(i);
        RectT<int> item;
        // The bounds include margins and adornments, so the list can still scroll if only a margin
        // is out of view.
        parts_.layout->GetAdornedBoundsWithMargins(child, item);
        if (ReachesOut(item, visible, side)) {
            return true;
        }
        // Once true, the flag stays true for the rest of the loop. The loop still goes on, because
        // a later child may reach out and decide the result.
        isOutermostLaidOut =
            isOutermostLaidOut || GetChildLayoutPosition(child) == outermostPosition;
    }
    // Nothing reaches out here. If 10 of 100 items fill the view exactly, position 99 is not laid
    // out, and the result is true. If all of 3 items are in view, position 2 is laid out, and the
    // result is false.
    return !isOutermostLaidOut;
}

void UIListComponent::ShowScrollBars() {
    scrollBarsShown_ = true;
    UpdateLayerAttributes();
}

void UIListComponent::AddOnItemDragCallbacks(const OnItemDragCallbacks* callbacks) {
    if (callbacks != nullptr) {
        scrolling_.AddOnItemDragCallbacks(*callbacks);
    }
}

void UIListComponent::RemoveOnItemDragCallbacks(const OnItemDragCallbacks* callbacks) {
    if (callbacks != nullptr) {
        scrolling_.RemoveOnItemDragCallbacks(callbacks->id);
    }
}

void UIListComponent::AddOnFlingCallback(const std::shared_ptr<OnFlingCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        scrolling_.AddOnFlingCallback(*callbacks);
    }
}

void UIListComponent::RemoveOnFlingCallback(const std::shared_ptr<OnFlingCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        scrolling_.RemoveOnFlingCallback(callbacks->id);
    }
}

void UIListComponent::AddOnBounceBackStartCallback(
    const std::shared_ptr<OnBounceBackStartCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        // The overscroll keeps these callbacks, not `listeners_`. That is why the destructor
        // clears them there, before it stops anything.
        scrolling_.GetOverscroll().AddCallbacks(*callbacks);
    }
}

void UIListComponent::RemoveOnBounceBackStartCallback(
    const std::shared_ptr<OnBounceBackStartCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        scrolling_.GetOverscroll().RemoveCallbacks(callbacks->id);
    }
}

}  // namespace KIVO::QOR
