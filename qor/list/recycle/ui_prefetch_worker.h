#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/list/ui_vsync_callback.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;

/// One item that a list will soon need.
struct UIPrefetchTask {
    /// It is nearer than the list's last step, so that no deadline holds for it.
    bool immediate = false;
    int velocity = 0;  // that step, in pixels
    int distance = 0;  // from the visible edge
    SharedDataPointer<UIListComponent> list;
    int position = 0;
};

/// Creates and binds the items that scrolling lists will need next, the most urgent first, for the
/// length of one frame. All lists of a thread share one. Deadlines are on the lists' clock.
class UIPrefetchWorker : public UIVsyncCallback {
public:
    /// The first call on a thread takes the refresh rate of `list`, unless that is null.
    static std::shared_ptr<UIPrefetchWorker> GetInstance(UIListComponent* list);

    /// In frames a second.
    void SetRefreshRate(float rate);
    void Add(UIListComponent* list);
    void Remove(UIListComponent* list);
    bool FindListContainer(const UIListComponent* list) const;

    /// After a scroll step: notes the step, and runs with the next frame if the list is attached.
    void PostFromTraversal(UIListComponent* list, int dx, int dy);
    void OnVsync(long long /*timestampNs*/) override { RunTask(); }
    /// Prefetches until a frame's length from now, if any list is visible.
    void RunTask();
    void Prefetch(int64_t deadlineNs);

    /// The owner waits in the list's puddle afterwards, or unbound in the pool when the time was
    /// too short. Null when the position is on the screen already, or no owner could be had in
    /// time.
    static UIComponentOwner* PrefetchPositionWithDeadline(UIListComponent* list, int position,
                                                          int64_t deadlineNs);
    /// Fetches the items that the list will show first. What it showed before its data changed
    /// entirely is recycled for them.
    static void PrefetchInnerListWithDeadline(UIListComponent* innerList, int64_t deadlineNs);
    /// Whether a child, shown or hidden, holds the position and is valid.
    static bool IsPrefetchPositionBound(UIListComponent* list, int position);
    /// Whether `a` may stay before `b`: those with a list first, then the immediate ones, then
    /// those of the slower list, then the nearer.
    static bool CmpPrefetchTask(const UIPrefetchTask& a, const UIPrefetchTask& b);

private:
    void BuildTaskList();
    void AddTasksOf(UIListComponent& list);
    void FlushTasksWithDeadline(int64_t deadlineNs);
    static void FlushTaskWithDeadline(const UIPrefetchTask& task, int64_t deadlineNs);

    int64_t frameIntervalNs_ = 0;
    std::vector<SharedDataPointer<UIListComponent>> lists_;
    std::vector<UIPrefetchTask> tasks_;  // in order; empty between runs, and kept for its room
};

}  // namespace KIVO::QOR
