/*
 * Sits between an item and its original delegate, which is looked up by the item's unique id on
 * each request. Events and the node provider are simply forwarded. Node info and actions also
 * involve the layout manager, which is reached through the container and its list, so they first
 * check that the list exists and has no pending provider updates. An original delegate has to be
 * saved before this one replaces it on the item, or its behaviour is lost to later calls.
 */
#include "qor/list/accessibility/ui_list_item_barrierfree_delegate.h"

#include <utility>

#include "qor/list/accessibility/ui_list_container_barrierfree_delegate.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

UIListItemBarrierfreeDelegate::UIListItemBarrierfreeDelegate(
    UIListContainerBarrierfreeDelegate* container)
    : container_(container) {}

UIListComponent* UIListItemBarrierfreeDelegate::GetListComponent() const {
    // An item delegate can be held elsewhere and outlive the container, so a lost container counts
    // as a lost list.
    return container_ ? container_->GetListComponent() : nullptr;
}

// The original delegates, which the items had before this one. ------------------------------------

void UIListItemBarrierfreeDelegate::SaveOriginalDelegate(UIComponent* item) {
    std::shared_ptr<BarrierfreeDelegate> original =
        item != nullptr ? item->GetBarrierfreeDelegate() : nullptr;
    // If this delegate were stored as its own original, each forwarded call would come back here
    // and recurse without end. A null delegate leaves an earlier entry for the item in place.
    if (original != nullptr && original.get() != this) {
        originals_[item->GetUniqueId()] = std::move(original);
    }
}

std::shared_ptr<BarrierfreeDelegate> UIListItemBarrierfreeDelegate::GetBarrierfreeDelegateFromMap(
    UIComponent* item) const {
    // A null item gives the end iterator, so it takes the same path as an item without an entry.
    const auto entry = item != nullptr ? originals_.find(item->GetUniqueId()) : originals_.end();
    return entry != originals_.end() ? entry->second : nullptr;
}

std::shared_ptr<BarrierfreeDelegate>
UIListItemBarrierfreeDelegate::GetAndRemoveOriginalDelegateForItem(UIComponent* item) {
    std::shared_ptr<BarrierfreeDelegate> original = GetBarrierfreeDelegateFromMap(item);
    // A null item never gets past this check, because the lookup returns null for it. The local
    // pointer keeps the delegate alive once its entry is erased.
    if (original != nullptr) {
        originals_.erase(item->GetUniqueId());
    }
    return original;
}

std::shared_ptr<BarrierfreeDelegate> UIListItemBarrierfreeDelegate::GetOriginal(
    UIComponent& item) const {
    std::shared_ptr<BarrierfreeDelegate> original = GetBarrierfreeDelegateFromMap(&item);
    // The fallback is not stored in the map, so the item still counts as having no original.
    return original != nullptr ? original : std::make_shared<BarrierfreeDelegate>();
}

// Requests of the accessibility service. ----------------------------------------------------------

void UIListItemBarrierfreeDelegate::SendBarrierfreeEvent(UIComponent& item,
                                                         std::unique_ptr<BarrierfreeEvent>& event) {
    // The returned pointer lives until the call ends, so the delegate survives even if its entry
    // is removed meanwhile.
    GetOriginal(item)->SendBarrierfreeEvent(item, event);
}

void UIListItemBarrierfreeDelegate::InitBarrierfreeEvent(UIComponent& item,
                                                         BarrierfreeEvent& event) {
    GetOriginal(item)->InitBarrierfreeEvent(item, event);
}

bool UIListItemBarrierfreeDelegate::DispatchBarrierfreeEvent(UIComponent& item,
                                                             BarrierfreeEvent& event) {
    return GetOriginal(item)->DispatchBarrierfreeEvent(item, event);
}

std::shared_ptr<BarrierfreeNodeProvider> UIListItemBarrierfreeDelegate::GetBarrierfreeNodeProvider(
    UIComponent& item) {
    return GetOriginal(item)->GetBarrierfreeNodeProvider(item);
}

void UIListItemBarrierfreeDelegate::InitBarrierfreeNodeInfo(UIComponent& item,
                                                            BarrierfreeNodeInfo& info) {
    const UIListComponent* list = GetListComponent();
    if (list == nullptr) {
        return;
    }
    if (list->HasPendingProviderUpdates()) {
        // The row and the column of the item are known only after the next layout.
        item.InitBarrierfreeNodeInfoImpl(info);
        return;
    }
    // The manager goes first, so the original delegate can overwrite what it has set. Without a
    // manager, the original is still asked.
    if (UIListLayoutManager* manager = list->GetListLayoutManager()) {
        manager->InitBarrierfreeNodeInfoItem(item, info);
    }
    GetOriginal(item)->InitBarrierfreeNodeInfo(item, info);
}

bool UIListItemBarrierfreeDelegate::PerformBarrierfreeAction(UIComponent& item,
                                                             BarrierfreeAction& action) {
    const UIListComponent* list = GetListComponent();
    if (list == nullptr) {
        return false;
    }
    if (list->HasPendingProviderUpdates()) {
        return item.PerformBarrierfreeActionImpl(action);
    }
    UIListLayoutManager* manager = list->GetListLayoutManager();
    // Without a manager, the original delegate is not asked either, unlike for node info.
    return manager != nullptr && (GetOriginal(item)->PerformBarrierfreeAction(item, action) ||
                                  manager->PerformBarrierfreeActionItem(&item, &action));
}

}  // namespace KIVO::QOR
