/*
 * Holds the latest request of a scroller's hook and passes it to the list once. Updates overwrite
 * each other until RunIfNecessary consumes them, when a jump goes to the list's scrolling and a
 * scroll to its flinger. The values outlast the run, so a later change of one of them reuses the
 * others.
 */
#include "qor/list/scroll/smooth_action.h"

#include <utility>

#include "base/logger.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

namespace {

/// More updates in a row than this are logged, because each of them starts the scroll again.
constexpr int MAX_CONSECUTIVE_UPDATES = 10;

}  // namespace

SmoothAction::SmoothAction(int dx, int dy, int duration, std::shared_ptr<Interpolator> interpolator)
    : dx_(dx), dy_(dy), duration_(duration), interpolator_(std::move(interpolator)) {}

void SmoothAction::Update(int dx, int dy, int duration,
                          std::shared_ptr<Interpolator> interpolator) {
    LogInfo("UISmoothScroller:%s IN,dx:%d,dy:%d,duration:%d", __func__, dx, dy, duration);
    dx_ = dx;
    dy_ = dy;
    duration_ = duration;
    interpolator_ = std::move(interpolator);
    // Set even if the values are the same, so repeating a request starts the scroll again.
    changed_ = true;
}

// UNDEFINED_DURATION is negative, so it is logged too. The scroll still starts.
void SmoothAction::Validate() const {
    if (duration_ > 0) {
        return;
    }
    if (interpolator_ != nullptr) {
        LogInfo("UISmoothScroller:%s interpolator_ != nullptr", __func__);
    } else {
        LogInfo("UISmoothScroller:%s duration_ < 1", __func__);
    }
}

void SmoothAction::RunIfNecessary(UIListComponent* list) {
    LogInfo("UISmoothScroller:%s", __func__);
    // Cleared before the jump is checked, so a scroll requested along with a jump is dropped, not
    // postponed.
    const bool changed = std::exchange(changed_, false);
    if (IsJumpTarget()) {
        const int position = std::exchange(jumpToPosition_, -1);
        if (list != nullptr) {
            list->GetScrolling().JumpToPositionForSmoothScroller(position);
        }
        return;
    }
    if (!changed) {
        consecutiveUpdates_ = 0;
        return;
    }
    LogInfo("UISmoothScroller:%s changed_:%d", __func__, changed);
    Validate();
    // The eleventh update in a row is the first to be logged.
    if (++consecutiveUpdates_ > MAX_CONSECUTIVE_UPDATES) {
        LogInfo("UISmoothScroller:%s consecutiveUpdates_ > 10", __func__);
    }
    if (list != nullptr) {
        list->GetListFlinger()->SmoothScrollIndexOf(dx_, dy_, duration_, interpolator_,
                                                    list->GetScrollX(), list->GetScrollY());
    }
}

}  // namespace KIVO::QOR
