#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/list/ui_vsync_callback.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;

/// An item that a list will soon need.
struct UIPrefetchTask {
    /// Set if another scroll step like the last one would show the item. The task then has no
    /// deadline.
    bool immediate = false;
    int velocity = 0;  // length of the list's last scroll step, in pixels
    int distance = 0;  // how far the item is from coming into view, in pixels
    SharedDataPointer<UIListComponent> list;
    int position = 0;
};

/// Prefetches items: creates and binds those that scrolling lists will need next. All lists of a
/// thread share one worker.
///
/// 1. After a scroll step, PostFromTraversal has the worker run with the next frame.
/// 2. The worker asks all visible lists for the positions that they will need, and fetches the most
///    urgent ones first. It begins nothing that would probably take longer than a frame, except for
///    immediate tasks.
/// 3. The owners wait in the puddles of their lists, see UICachePolicy.
///
/// Deadlines are on the clock of UIListComponent::GetNanoTime.
class UIPrefetchWorker : public UIVsyncCallback {
public:
    /// Returns the worker of this thread. The first call creates it, with the refresh rate of
    /// `list` if that is not null.
    static std::shared_ptr<UIPrefetchWorker> GetInstance(UIListComponent* list);

    /// Sets the refresh rate, in frames per second.
    void SetRefreshRate(float rate);
    void Add(UIListComponent* list);
    void Remove(UIListComponent* list);
    /// Despite its name, returns whether the worker has this list.
    bool FindListContainer(const UIListComponent* list) const;

    /// Called after a scroll step of the list. Stores the step and, if the list is attached to a
    /// window, runs with the next frame.
    void PostFromTraversal(UIListComponent* list, int dx, int dy);
    void OnVsync(long long /*timestampNs*/) override { RunTask(); }
    /// Prefetches for the length of a frame. Does nothing if no list is visible.
    void RunTask();
    void Prefetch(int64_t deadlineNs);

    /// Prefetches an item, and returns its owner. The owner goes to the puddle of the list or, if
    /// there was no time to bind it, to the pool. Returns null if the list already shows the item,
    /// or if there was no time to create an owner.
    static UIComponentOwner* PrefetchPositionWithDeadline(UIListComponent* list, int position,
                                                          int64_t deadlineNs);
    /// Called for a list in a prefetched item. Prefetches the items that it will show first. If all
    /// its data have changed, first recycles the items that it has shown before.
    static void PrefetchInnerListWithDeadline(UIListComponent* innerList, int64_t deadlineNs);
    /// Returns whether a shown or hidden child has the position and is valid.
    static bool IsPrefetchPositionBound(UIListComponent* list, int position);
    /// Returns whether `a` is at least as urgent as `b`. Tasks whose list still exists come first,
    /// then immediate ones, then those of the slower list (callers may rely on that), then those
    /// with the shorter distance.
    static bool CmpPrefetchTask(const UIPrefetchTask& a, const UIPrefetchTask& b);

private:
    void BuildTaskList();
    void AddTasksOf(UIListComponent& list);
    void FlushTasksWithDeadline(int64_t deadlineNs);
    static void FlushTaskWithDeadline(const UIPrefetchTask& task, int64_t deadlineNs);

    int64_t frameIntervalNs_ = 0;
    std::vector<SharedDataPointer<UIListComponent>> lists_;
    /// The tasks of a run, the most urgent first. Empty between runs; a member to reuse its memory.
    std::vector<UIPrefetchTask> tasks_;
};

}  // namespace KIVO::QOR
