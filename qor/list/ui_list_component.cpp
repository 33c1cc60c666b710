// The life of a list: its parts, its layout manager, its window, and its touches.
#include "qor/list/ui_list_component.h"

#include <utility>

#include "base/clock.h"
#include "base/logger.h"
#include "qor/event/touch_event.h"
#include "qor/list/accessibility/ui_list_container_barrierfree_delegate.h"
#include "qor/list/adornment_layer.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/animation/ui_process_callback.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_list_container_provider_data_observer.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/recycle/ui_prefetch_worker.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/ui_interpolator.h"
#include "qor/list/ui_list_tasks.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

UIListComponent::UIListComponent()
    : uiState_(std::make_shared<UIState>()),
      childManager_(std::make_shared<UIChildManager>()),
      cachePolicy_(std::make_shared<UICachePolicy>(*this)),
      updateManager_(std::make_shared<UIProviderUpdateManager>()),
      dataObserver_(std::make_shared<UIListContainerProviderDataObserver>(this)),
      viewInfoManager_(std::make_shared<UIViewInfoManager>()),
      processCallback_(std::make_shared<UIProcessCallbackImplement>(*this)),
      interpolator_(std::make_shared<UIInterpolator>()),
      flinger_(std::make_shared<UIListFlinger>(this)),
      prefetchRegistry_(std::make_shared<UILayoutPrefetchRegistryImpl>()),
      itemAnimationRunner_(std::make_shared<ItemAnimationRunable>(this)),
      updateChildViewsRunner_(std::make_shared<UpdateChildViewsRunable>(this)),
      updateScaleRunner_(std::make_shared<UpdateScaleLayoutChildRunable>(this)),
      itemAnimationListener_(std::make_unique<OnItemAnimationCallbacks>()),
      underLayer_(std::make_unique<AdornmentLayer>(*this, AdornmentLayer::UNDER)),
      overLayer_(std::make_unique<AdornmentLayer>(*this, AdornmentLayer::OVER)) {
    SetClassName("UIListComponent");
    SetFocusableInTouchMode(true);
    SetFocusable(FOCUSABLE);
    SetBarrierfreeDelegate(std::make_shared<UIListContainerBarrierfreeDelegate>(this));

    RemoveFromLayerGroup(LAYER_SLOT_CONTENT);
    viewport_->AddChild(GetContentLayerGroup());
    InsertToLayerGroup(LAYER_SLOT_CONTENT, viewport_);

    InitUpdateManager();
    itemAnimationListener_->onAnimationFinished = [this](UIComponentOwner* owner) {
        OnAnimationFinished(owner);
    };
    itemAnimationListener_->onAnimationTaken = [this] { SetItemAnimation(nullptr); };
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
    RemoveFromScene();
    flinger_->Stop();
    updateManager_->RegisterCallback({});  // it may be in the middle of a batch
    SetItemTouchExpandInt(nullptr);
    SetItemAnimation(nullptr);
    if (provider_) {
        provider_->UnregisterProviderDataObserver(*dataObserver_);
    }
    if (uiListLayout_) {
        uiListLayout_->SetListComponent(nullptr);
    }
    self_.Clear();
}

bool UIListComponent::HasStableIds() const {
    return provider_ && provider_->HasUniqueIdentifier();
}

void UIListComponent::SetBarrierfreeDelegate(std::shared_ptr<BarrierfreeDelegate> delegate) {
    barrierfreeChanges_.delegate = delegate;
    UIComponent::SetBarrierfreeDelegate(std::move(delegate));
}

int64_t UIListComponent::GetNanoTime() {
    return SteadyClock::NowNs();
}

bool UIListComponent::RemoveCallbacks(const std::shared_ptr<UIVsyncCallback>& task) {
    return task != nullptr && task->UnRegister();
}

// The layout manager. -----------------------------------------------------------------------------

void UIListComponent::SetListLayoutManager(UIListLayoutManager* layout) {
    if (uiListLayout_ == layout) {
        return;
    }
    if (UIListComponent* other = layout != nullptr ? layout->GetListComponent() : nullptr) {
        other->SetListLayoutManager(nullptr);
    }
    StopScroll();
    RemoveAndCacheViews();
    if (uiListLayout_ && HasFrame()) {
        uiListLayout_->ForwardUnboundFromWindow(this, cachePolicy_);
    }
    childManager_->RemoveAllViews();
    if (UIListLayoutManager* last = std::exchange(uiListLayout_, layout).Get()) {
        last->SetListComponent(nullptr);
    }
    if (layout != nullptr) {
        layout->SetListComponent(this);
        if (HasFrame()) {
            layout->ForwardBoundToWindow();
        }
    } else {
        LogInfo("UIListComponent:%s listLayout null", __func__);
    }
    pass_.outdated |= requests_.interceptDepth > 0;  // the request is dropped then
    RequestLayout();
    cachePolicy_->UpdateCachedPuddle();
}

int UIListComponent::GetBaseLine() const {
    return uiListLayout_ ? uiListLayout_->GetBaseLine() : -1;
}

void UIListComponent::VerifyLayoutConfig(UIComponent& child) {
    if (uiListLayout_) {
        uiListLayout_->VerifyLayoutConfig(child);
    }
}

// The window. -------------------------------------------------------------------------------------

void UIListComponent::OnViewBoundToWindow() {
    pass_.layoutOrScrollDepth = 0;
    pass_.firstLayoutComplete = pass_.firstLayoutComplete && !IsLayoutRequested();
    if (uiListLayout_) {
        uiListLayout_->ForwardBoundToWindow();
    }
    isPostedAnimatorRunner_ = false;
    prefetchWorker_ = UIPrefetchWorker::GetInstance(this);
    prefetchWorker_->SetRefreshRate(GetRefreshRate());
    prefetchWorker_->Add(this);
    ScrollTo(0, 0);
}

void UIListComponent::OnViewUnboundFromWindow() {
    if (itemAnimation_) {
        itemAnimation_->EndAnimations();
    }
    StopScroll();
    if (uiListLayout_) {
        uiListLayout_->ForwardUnboundFromWindow(this, cachePolicy_);
    }
    barrierfreeChanges_.pendingOwners.clear();
    itemAnimationRunner_->UnRegister();
    if (prefetchWorker_ != nullptr) {
        prefetchWorker_->Remove(this);
        prefetchWorker_->UnRegister();
    }
}

// Touches, and the end of scrolling. --------------------------------------------------------------

bool UIListComponent::OnTouchEvent(const TouchEvent& event) {
    if (IsLayoutSuppressed() || !uiListLayout_) {
        return false;
    }
    if (FindOnItemTouchCallBack(event)) {
        CancelScroll();
    }
    return true;
}

bool UIListComponent::IsChildTouchable(const UIComponent& child) const {
    return !childManager_->IsHidden(child);
}

bool UIListComponent::FindOnItemTouchCallBack(const TouchEvent& event) {
    if (event.action == TouchAction::CANCEL) {
        listeners_.itemTouch.Call(this, event);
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
        listeners_.itemTouch.RemoveCallBack(callbacks->id);
    }
}

void UIListComponent::StopScroll() {
    SetListScrollState(ScrollState::IDLE);
    StopScrollersInternal();
    // A stick helper answers the idle state with a scroll, which has just been stopped too.
    SetListScrollState(ScrollState::IDLE);
}

void UIListComponent::CancelScroll() {
    ResetScroll();
    SetListScrollState(ScrollState::IDLE);
}

void UIListComponent::ForwardListOnScrolled(int dx, int dy) {
    UIComponent::ScrollBy(dx, dy);
}

void UIListComponent::FillSurplusListScrollValues(const std::shared_ptr<UIState>& state) const {
    Vector2<int> surplus;
    if (GetScrollState() == ScrollState::SETTLING) {
        const std::shared_ptr<FlingScroller> scroller = flinger_->GetScrollHelper();
        const Vector2<int> end = scroller->GetFinal();
        const Vector2<int> current = scroller->GetCurrent();
        surplus = {SaturatedInt(int64_t{end.x} - current.x),
                   SaturatedInt(int64_t{end.y} - current.y)};
    }
    state->SetSurplusScrollHorizontal(surplus.x);
    state->SetSurplusScrollVertical(surplus.y);
}

}  // namespace KIVO::QOR
