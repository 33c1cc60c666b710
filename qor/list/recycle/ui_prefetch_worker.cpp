#include "qor/list/recycle/ui_prefetch_worker.h"

#include <algorithm>
#include <tuple>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

using ListLink = SharedDataPointer<UIListComponent>;

constexpr float NS_PER_SECOND = 1e9f;

thread_local std::shared_ptr<UIPrefetchWorker> workerOfThread;

bool IsVisible(const ListLink& list) {
    return list && list->GetVisibility() == UIComponent::VISIBLE;
}

/// Returns whether a child of the list has the item at the position. Compares the ids of the items,
/// because the position of a hidden child may be out of date.
bool HasChildWithItemAt(const UIListComponent& list, int position) {
    UIProvider* const provider = list.GetProvider();
    return provider != nullptr && provider->HasUniqueIdentifier() &&
           position < provider->GetItemCount() &&
           list.FindComponentOwnerForItemId(provider->GetItemId(position)) != nullptr;
}

/// A lookup with a deadline also returns an owner that it had no time to bind.
bool WasBoundInTime(const UIComponentOwner& owner) {
    return owner.IsBound() && !owner.IsInvalid();
}

}  // namespace

std::shared_ptr<UIPrefetchWorker> UIPrefetchWorker::GetInstance(UIListComponent* list) {
    if (workerOfThread == nullptr) {
        workerOfThread = std::make_shared<UIPrefetchWorker>();
        if (list != nullptr) {
            workerOfThread->SetRefreshRate(list->GetRefreshRate());
        }
    }
    return workerOfThread;
}

void UIPrefetchWorker::SetRefreshRate(float rate) {
    frameIntervalNs_ = TruncToInt(NS_PER_SECOND / rate);
}

// The lists. --------------------------------------------------------------------------------------

bool UIPrefetchWorker::FindListContainer(const UIListComponent* list) const {
    return std::ranges::find(lists_, list, &ListLink::Get) != lists_.end();
}

void UIPrefetchWorker::Add(UIListComponent* list) {
    std::erase_if(lists_, [](const ListLink& link) { return !link; });
    if (FindListContainer(list)) {
        LogError("UIPrefetchWorker::Add fail. view is already in UIPrefetchWorker.");
        return;
    }
    lists_.emplace_back(list);
}

void UIPrefetchWorker::Remove(UIListComponent* list) {
    if (std::erase(lists_, list) == 0) {
        LogError("UIPrefetchWorker::Remove fail. view is not in UIPrefetchWorker.");
    }
}

void UIPrefetchWorker::PostFromTraversal(UIListComponent* list, int dx, int dy) {
    if (list == nullptr) {
        return;
    }
    if (list->IsAttachedToWindow()) {
        if (!FindListContainer(list)) {
            LogError("UIPrefetchWorker::PostFromTraversal fail. view is not in UIPrefetchWorker.");
            return;
        }
        if (!IsPosted()) {
            Post(/*force=*/false);
        }
    }
    list->GetPrefetchRegistry()->SetPrefetchVector(dx, dy);
}

// A run. ------------------------------------------------------------------------------------------

void UIPrefetchWorker::RunTask() {
    if (std::ranges::any_of(lists_, IsVisible)) {
        Prefetch(UIListComponent::GetNanoTime() + frameIntervalNs_);
    }
}

void UIPrefetchWorker::Prefetch(int64_t deadlineNs) {
    LogInfo("UIPrefetchWorker:%s, deadlineNs=%ld", __func__, deadlineNs);
    BuildTaskList();
    FlushTasksWithDeadline(deadlineNs);
}

bool UIPrefetchWorker::CmpPrefetchTask(const UIPrefetchTask& a, const UIPrefetchTask& b) {
    const auto rank = [](const UIPrefetchTask& task) {
        return std::tuple(!task.list, !task.immediate, task.velocity, task.distance);
    };
    return rank(a) <= rank(b);
}

void UIPrefetchWorker::BuildTaskList() {
    for (size_t i = 0; i < lists_.size(); ++i) {
        if (IsVisible(lists_[i])) {
            AddTasksOf(*lists_[i]);
        }
    }
}

void UIPrefetchWorker::AddTasksOf(UIListComponent& list) {
    UILayoutPrefetchRegistryImpl& registry = *list.GetPrefetchRegistry();
    registry.CollectPrefetchPositionsFromView(&list, /*nested=*/false);
    const int velocity = registry.GetVelocity();  // the length of the last scroll step
    for (const auto [position, distance] : registry.GetPositions()) {
        // An item is needed at once if another step like the last one would show it.
        const UIPrefetchTask task{/*immediate=*/distance < velocity, velocity, distance, &list,
                                  position};
        // Of equally urgent tasks, the first to be added stays the first.
        const auto staysBefore = [&task](const UIPrefetchTask& other) {
            return CmpPrefetchTask(other, task);
        };
        tasks_.insert(std::ranges::find_if_not(tasks_, staysBefore), task);
    }
}

void UIPrefetchWorker::FlushTasksWithDeadline(int64_t deadlineNs) {
    // If a list is destroyed meanwhile, the run ends at its next task.
    for (size_t i = 0; i < tasks_.size() && tasks_[i].list; ++i) {
        FlushTaskWithDeadline(tasks_[i], deadlineNs);
    }
    tasks_.clear();
}

void UIPrefetchWorker::FlushTaskWithDeadline(const UIPrefetchTask& task, int64_t deadlineNs) {
    const UIComponentOwner* const owner = PrefetchPositionWithDeadline(
        task.list.Get(), task.position, task.immediate ? UICachePolicy::NO_DEADLINE : deadlineNs);
    if (owner != nullptr && WasBoundInTime(*owner)) {
        PrefetchInnerListWithDeadline(owner->GetNestedListContainer(), deadlineNs);
    }
}

// Fetching. ---------------------------------------------------------------------------------------

bool UIPrefetchWorker::IsPrefetchPositionBound(UIListComponent* list, int position) {
    for (size_t i = 0; list != nullptr && i < list->GetChildCount(); ++i) {
        const UIComponentOwner* const owner =
            UIListComponent::GetChildComponentOwnerIn(list->GetChildAt(i));
        if (owner == nullptr) {
            return false;  // the children that float over the list, and are no items, come last
        }
        if (owner->GetPosition() == position && !owner->IsInvalid()) {
            return true;
        }
    }
    return false;
}

UIComponentOwner* UIPrefetchWorker::PrefetchPositionWithDeadline(UIListComponent* list,
                                                                 int position, int64_t deadlineNs) {
    if (list == nullptr || IsPrefetchPositionBound(list, position) ||
        HasChildWithItemAt(*list, position)) {
        return nullptr;
    }
    UICachePolicy& cachePolicy = *list->GetCachePolicy();
    list->OnEnterListLayoutOrScroll();  // the list runs no pass until the owner is stored
    UIComponentOwner* const owner = cachePolicy.TryGetComponentOwnerForPositionByDeadline(
        position, /*dryRun=*/false, deadlineNs);
    if (owner != nullptr && WasBoundInTime(*owner) && owner->GetItemView() != nullptr) {
        owner->AddFlags(UIComponentOwner::FETCHED_AHEAD);
        cachePolicy.RecycleUnboundView(*owner->GetItemView());
    } else if (owner != nullptr) {
        // Listeners are notified only of an owner that has shown an item.
        const bool hasShownItem = owner->GetPosition() != UIComponentOwner::NO_POSITION;
        cachePolicy.AddComponentOwnerToListComponentPool(*owner, hasShownItem);
    }
    list->OnExitListLayoutOrScroll(/*enableChangeEvents=*/false);
    return owner;
}

void UIPrefetchWorker::PrefetchInnerListWithDeadline(UIListComponent* innerList,
                                                     int64_t deadlineNs) {
    if (innerList == nullptr) {
        return;
    }
    if (innerList->GetChildCount() > 0 && innerList->IsProviderChangedEntirely()) {
        innerList->RemoveAndCacheViews();
    }
    UILayoutPrefetchRegistryImpl& registry = *innerList->GetPrefetchRegistry();
    registry.CollectPrefetchPositionsFromView(innerList, /*nested=*/true);
    // A copy, because prefetching an item may clear the registry.
    const std::vector entries = registry.GetPositions();
    if (!entries.empty()) {
        innerList->GetState()->PrepareForNestedPrefetch(innerList->GetProvider());
    }
    for (const UILayoutPrefetchRegistryImpl::Entry& entry : entries) {
        PrefetchPositionWithDeadline(innerList, entry.position, deadlineNs);
    }
}

}  // namespace KIVO::QOR
