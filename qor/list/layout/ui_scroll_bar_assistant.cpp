/*
 * Estimates the position, visible extent and total length for a scroll bar from the children
 * currently laid out. Each of the three functions first takes a `Sample` and returns 0 if there is
 * none. With smooth scrolling the results are pixels, otherwise they are item counts, so the three
 * calls need the same flag to be comparable. For 100 items, with positions 10 to 14 shown from -20
 * over 500 pixels, no padding and a space of 480, the smooth results are 1020, 480 and 10000.
 */
#include "qor/list/layout/ui_scroll_bar_assistant.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/numbers.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/layout/ui_orientation_helper.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

/// The items from the start child to the end child. The whole list is estimated from them.
struct Sample {
    // Both ends count, so positions 10 to 14 make 5 items. `TakeSample` orders the positions, so
    // the count is at least 1 and `AverageSize` never divides by zero.
    int Count() const { return SaturatedInt(int64_t{highestPosition} - lowestPosition + 1); }
    /// Returns the average length of an item in pixels. Large negative margins can make it
    /// negative.
    float AverageSize() const { return static_cast<float>(length) / static_cast<float>(Count()); }

    int lowestPosition;
    int highestPosition;
    int start;   // where the start child begins, in pixels
    int length;  // from there to the end of the end child
};

// A returned sample also guarantees that the state and the helper are not null, which the callers
// rely on when they use them afterwards.
std::optional<Sample> TakeSample(const UIState* state, const UIOrientationHelper* helper,
                                 const UIComponent* startChild, const UIComponent* endChild,
                                 const UIListLayoutManager* manager) {
    if (manager == nullptr || manager->GetShownChildCount() == 0 || state == nullptr ||
        state->GetListItemCount() == 0 || helper == nullptr || startChild == nullptr ||
        endChild == nullptr) {
        return std::nullopt;
    }
    const int first = UIListLayoutManager::GetLayoutPosition(startChild);
    const int last = UIListLayoutManager::GetLayoutPosition(endChild);
    const int start = helper->GetAdornedStart(startChild);
    // The start child may have the higher position, so the positions are sorted. The length is
    // not: it still runs from the start child's edge to the end child's.
    return Sample{std::min(first, last), std::max(first, last), start,
                  SaturatingSubtract(helper->GetAdornedEnd(endChild), start)};
}

}  // namespace

int UIScrollBarAssistant::ComputeScrollOffset(const std::shared_ptr<UIState>& state,
                                              const std::shared_ptr<UIOrientationHelper>& helper,
                                              const UIComponent* startChild,
                                              const UIComponent* endChild,
                                              const UIListLayoutManager* layoutManager,
                                              bool smoothScrollbarEnabled, bool reverseLayout) {
    const auto sample = TakeSample(state.get(), helper.get(), startChild, endChild, layoutManager);
    if (!sample) {
        return 0;
    }
    // In a reversed layout the items after the highest position come first: with 100 items and a
    // highest position of 14, that is 85. The lower limit of 0 applies if the state has fewer
    // items than the positions suggest, such as 10 items and position 14, which would give -5.
    const int itemsBefore =
        std::max(0, reverseLayout ? state->GetListItemCount() - 1 - sample->highestPosition
                                  : sample->lowestPosition);
    if (!smoothScrollbarEnabled) {
        return itemsBefore;
    }
    // Positive if the start child begins before the padding, and negative if there is a gap
    // between the padding and the child.
    const auto hiddenPartOfStartChild =
        static_cast<float>(int64_t{helper->GetStartAfterPadding()} - sample->start);
    // Unlike in ComputeScrollTotalContent, a negative average counts without its sign.
    return TruncToInt(
        std::round(static_cast<float>(itemsBefore) * std::fabs(sample->AverageSize()) +
                   hiddenPartOfStartChild));
}

int UIScrollBarAssistant::ComputeScrollShowContent(
    const std::shared_ptr<UIState>& state, const std::shared_ptr<UIOrientationHelper>& helper,
    const UIComponent* startChild, const UIComponent* endChild,
    const UIListLayoutManager* layoutManager, bool smoothScrollbarEnabled, bool /*reverseLayout*/) {
    const auto sample = TakeSample(state.get(), helper.get(), startChild, endChild, layoutManager);
    if (!sample) {
        return 0;
    }
    // The minimum matters when the children do not fill the list: 300 pixels of children in a
    // space of 480 give 300.
    return smoothScrollbarEnabled ? std::min(helper->GetTotalSpace(), sample->length)
                                  : sample->Count();
}

int UIScrollBarAssistant::ComputeScrollTotalContent(
    const std::shared_ptr<UIState>& state, const std::shared_ptr<UIOrientationHelper>& helper,
    const UIComponent* startChild, const UIComponent* endChild,
    const UIListLayoutManager* layoutManager, bool smoothScrollbarEnabled, bool /*reverseLayout*/) {
    const auto sample = TakeSample(state.get(), helper.get(), startChild, endChild, layoutManager);
    if (!sample) {
        return 0;
    }
    const int itemCount = state->GetListItemCount();
    // The fraction is dropped here, not rounded as in `ComputeScrollOffset`: 10 items estimated
    // from 3 that take 100 pixels give 333.
    return smoothScrollbarEnabled
               ? TruncToInt(static_cast<float>(itemCount) * sample->AverageSize())
               : itemCount;
}

}  // namespace KIVO::QOR
