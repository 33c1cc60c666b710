// The link to the list, and the functions that only call the list.
#include "qor/list/layout/ui_list_layout_manager.h"

#include "base/logger.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

/// Returns the paddings at which the list clips its items. They include those of its background and
/// its scroll bars.
Sides GetPadding(const UIListComponent* list) {
    // The empty Sides lets the four padding getters below pass on the result of RequireList
    // without a null check of their own.
    return list != nullptr ? list->GetEffectivePadding() : Sides();
}

}  // namespace

UIListLayoutManager::UIListLayoutManager() = default;

UIListLayoutManager::~UIListLayoutManager() {
    self_.Clear();  // stopping the scroller calls other objects, which must not find this one
    StopSmoothScroller();  // otherwise the state of the list would keep the target of the scroll
}

// The list. ---------------------------------------------------------------------------------------

void UIListLayoutManager::SetListComponent(UIListComponent* list) {
    // This comparison has to come before list_ is replaced. Setting the same list again leaves a
    // running scroll alone, but still resets the modes and reads the child manager and the size
    // afresh.
    if (list != GetListComponent()) {
        StopSmoothScroller();  // it may still run, even if the previous list has been destroyed
    }
    list_ = list;
    // Also done for null. The modes stay EXACTLY until SetMeasureSpecs stores those of a pass.
    widthMode_ = heightMode_ = MeasureSpec::EXACTLY;
    if (list == nullptr) {
        ClearListComponent();
        return;
    }
    // Shares ownership, so the child manager lives at least until ClearListComponent or the next
    // list replaces this pointer.
    childManager_ = list->GetChildManager();
    width_ = list->GetWidth();
    height_ = list->GetHeight();
}

// Since list_ stays set, RequireList can still succeed after this call while RequireChildManager
// returns null. Check the pointer that you use, not the other one.
void UIListLayoutManager::ClearListComponent() {
    childManager_ = nullptr;
    width_ = height_ = 0;
}

void UIListLayoutManager::GetProperties(Properties& out) const {
    if (const UIListComponent* list = RequireList(__func__)) {
        // The values must follow the order of the fields in Properties. The last two are both
        // bool, so swapping them would still compile.
        out = {list->GetOrientation(), list->GetLaneCount(), list->GetReverseLayout(),
               list->GetLoadFromEnd()};
    }
}

void UIListLayoutManager::ForwardUnboundFromWindow(
    UIListComponent* list, const std::shared_ptr<UICachePolicy>& cachePolicy) {
    // Cleared before the hook runs, so an override of OnUnboundFromWindow already sees
    // IsBoundToWindow() return false.
    boundToWindow_ = false;
    OnUnboundFromWindow(list, cachePolicy);
}

// Callers pass __func__, so the log names the function that lacked its list. Where a missing list
// is no cause for a message, as in AllowDragsAlong, use GetListComponent instead.
UIListComponent* UIListLayoutManager::RequireList(const char* operation) const {
    UIListComponent* list = GetListComponent();
    if (list == nullptr) {
        LogInfo("UIListLayoutManager:%s listContainer_ is null", operation);
    }
    return list;
}

UIChildManager* UIListLayoutManager::RequireChildManager(const char* operation) const {
    if (childManager_ == nullptr) {
        LogInfo("UIListLayoutManager:%s childManager_ is null", operation);
    }
    // The raw pointer is only borrowed: do not keep it beyond a call that replaces or clears
    // childManager_.
    return childManager_.get();
}

// Functions that call the list. -------------------------------------------------------------------

void UIListLayoutManager::AllowDragsAlong(LayoutAxis axis) {
    using DragMode = UIComponent::DragMode;
    UIListComponent* list = GetListComponent();
    const DragMode mode = axis.Of(DragMode::HORIZONTAL, DragMode::VERTICAL);
    // BOTH already includes this axis, and replacing it would take the other one away. A list set
    // to VERTICAL, however, becomes HORIZONTAL if the axis is horizontal.
    if (list != nullptr && list->GetDragMode() != mode && list->GetDragMode() != DragMode::BOTH) {
        list->SetDragMode(mode);
    }
}

void UIListLayoutManager::RequestLayout() {
    if (UIListComponent* list = RequireList(__func__)) {
        list->RequestLayout();
    }
}

int UIListLayoutManager::GetPaddingLeft() const {
    return GetPadding(RequireList(__func__)).left;
}

int UIListLayoutManager::GetPaddingTop() const {
    return GetPadding(RequireList(__func__)).top;
}

int UIListLayoutManager::GetPaddingRight() const {
    return GetPadding(RequireList(__func__)).right;
}

int UIListLayoutManager::GetPaddingBottom() const {
    return GetPadding(RequireList(__func__)).bottom;
}

int UIListLayoutManager::GetPaddingStart() const {
    // With a left padding of 10 and a right one of 30, the start is 30 and the end is 10 from
    // right to left, and the reverse otherwise.
    return GetLayoutDirection() == LAYOUT_DIRECTION_RTL ? GetPaddingRight() : GetPaddingLeft();
}

int UIListLayoutManager::GetPaddingEnd() const {
    return GetLayoutDirection() == LAYOUT_DIRECTION_RTL ? GetPaddingLeft() : GetPaddingRight();
}

int UIListLayoutManager::GetMinWidth() const {
    const UIListComponent* list = RequireList(__func__);
    return list != nullptr ? list->GetMinWidth() : 0;
}

int UIListLayoutManager::GetMinHeight() const {
    const UIListComponent* list = RequireList(__func__);
    return list != nullptr ? list->GetMinHeight() : 0;
}

int UIListLayoutManager::GetLayoutDirection() const {
    const UIListComponent* list = RequireList(__func__);
    return list != nullptr ? list->GetLayoutDirection() : 0;
}

bool UIListLayoutManager::GetClipToPadding() const {
    const UIListComponent* list = RequireList(__func__);
    return list != nullptr && list->GetClipToPadding();
}

int UIListLayoutManager::GetItemCount() const {
    const UIListComponent* list = RequireList(__func__);
    UIProvider* provider = list != nullptr ? list->GetProvider() : nullptr;
    // A list without a provider counts as empty, just like a missing list.
    return provider != nullptr ? provider->GetItemCount() : 0;
}

void UIListLayoutManager::AssertInLayoutOrScroll(const std::string& message) {
    // Without a list, only the missing list is logged, and `message` is dropped.
    if (UIListComponent* list = RequireList(__func__)) {
        list->AssertInListLayoutOrScroll(message);
    }
}

void UIListLayoutManager::AssertNotInLayoutOrScroll(const std::string& message) {
    if (UIListComponent* list = RequireList(__func__)) {
        list->AssertNotInListLayoutOrScroll(message);
    }
}

// Prefetching. ------------------------------------------------------------------------------------

void UIListLayoutManager::SetPrefetchWorkerEnabled(bool enabled) {
    // Setting the present value again must not lose the peak that was gathered so far.
    if (enabled == prefetchWorkerEnabled_) {
        return;
    }
    prefetchWorkerEnabled_ = enabled;
    // Reset before the puddle is updated, because the peak determines how many additional owners
    // it can hold. This happens on enabling as well as on disabling.
    prefetchPeakCount_ = 0;
    // The setting may be changed before a list is attached. It is kept in the manager then, and
    // there is no puddle to update.
    if (UIListComponent* list = GetListComponent()) {
        list->GetCachePolicy()->UpdateCachedPuddle();
    }
}

}  // namespace KIVO::QOR
