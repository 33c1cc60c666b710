#include "qor/widget/data/item_window.h"

#include <algorithm>
#include <utility>

namespace KIVO::QOR {

void ItemWindow::Reset() {
    count_ = base_ = itemsBeforeOrigin_ = fillItems_ = 0;
    lastOriginItem_ = NONE;
    step_ = Step::LAID_OUT;
}

void ItemWindow::SetCount(size_t count) {
    count_ = static_cast<ptrdiff_t>(count) < 0 ? 0 : count;
}

// Moving the window. ------------------------------------------------------------------------------

size_t ItemWindow::Clamp(size_t originItem) const {
    return std::min({originItem, count_ > 0 ? count_ - 1 : 0, lastOriginItem_});
}

bool ItemWindow::MoveTo(size_t originItem) {
    if (Clamp(originItem) == GetOriginItem()) {
        return false;
    }
    SetOriginItem(Clamp(originItem));
    return true;
}

void ItemWindow::ReloadAt(size_t originItem) {
    ForgetLastPossibleOrigin();  // a new load from it may no longer reach the end of the data
    SetOriginItem(Clamp(originItem));
}

void ItemWindow::SetOriginItem(size_t originItem) {
    itemsBeforeOrigin_ = std::min(originItem, extraItems_);
    base_ = originItem - itemsBeforeOrigin_;
    widening_ = widenedEnd_ = 0;
    step_ = Step::MOVED;
}

void ItemWindow::Widen(size_t number, bool atEnd) {
    widening_ += number;
    widenedEnd_ = atEnd ? loadedEnd_ + number : loadedEnd_;
    const size_t itemsBefore = atEnd ? 0 : std::min(number, base_);
    itemsBeforeOrigin_ += itemsBefore;
    base_ -= itemsBefore;
    step_ = Step::MOVED;
}

bool ItemWindow::WidenTo(size_t position) {
    if (position >= GetOriginItem() && position < viewportEnd_) {
        return false;
    }
    const bool atEnd = position >= loadedEnd_;
    Widen(atEnd ? position + 1 - loadedEnd_ : base_ - std::min(position, base_), atEnd);
    widening_ = 0;
    return true;
}

// Loading. ----------------------------------------------------------------------------------------

void ItemWindow::BeginLoad() {
    if (step_ == Step::LOADED) {
        base_ = baseBeforeLoad_;  // the last load may have moved it back, to its fill items
    }
    step_ = Step::LOADED;
    baseBeforeLoad_ = loadedStart_ = base_;
    loadedEnd_ = fillItems_ = 0;
    callsLeft_ = itemsBeforeOrigin_ + extraItems_ + 1;
    reachedEnd_ = false;
    loading_ = true;
}

size_t ItemWindow::RequestPosition(size_t n) {
    if (base_ >= count_) {
        return NONE;
    }
    const size_t itemsFromBase = count_ - base_;
    reachedEnd_ = reachedEnd_ || n + 1 == itemsFromBase;
    // If the data end before the viewport is full, the fill items follow: the items from base_ - 1
    // backwards.
    const size_t fillItems = n < itemsFromBase ? 0 : n - itemsFromBase + 1;
    if (fillItems > base_) {
        return NONE;
    }
    fillItems_ = fillItems;
    const size_t position = fillItems == 0 ? base_ + n : base_ - fillItems;
    loadedStart_ = std::min(loadedStart_, position);
    loadedEnd_ = std::max(loadedEnd_, position + 1);
    return position;
}

bool ItemWindow::CountFilled() {
    if (callsLeft_ > 0) {
        --callsLeft_;
    }
    // After the last item of the data, there are no extra items to wait for.
    const bool needsOnlyExtraItems = callsLeft_ <= extraItems_;
    const bool isWideEnough = reachedEnd_ || loadedEnd_ >= widenedEnd_;
    return isWideEnough && (callsLeft_ == 0 || (reachedEnd_ && needsOnlyExtraItems));
}

bool ItemWindow::EndLoad() {
    loading_ = false;
    if (step_ != Step::LOADED) {  // the window was moved during the load
        return false;
    }
    const bool hasFillItems = loadedStart_ < base_;
    const bool loadedAll = loadedStart_ == 0 && loadedEnd_ == count_;
    base_ = loadedStart_;
    if (!IsWidened()) {  // otherwise, the viewport is where it was
        // If the data end before the viewport is full, the first item is in view too.
        if (loadedAll && callsLeft_ > itemsBeforeOrigin_ + extraItems_) {
            itemsBeforeOrigin_ = 0;
        }
        // The last calls of CountFilled have counted the extra items after the viewport.
        viewportEnd_ = loadedEnd_ - (extraItems_ - std::min(callsLeft_, extraItems_));
        // In both cases, the view can scroll to the last item of the data without another window.
        lastOriginItem_ = hasFillItems || loadedAll ? GetOriginItem() : NONE;
    }
    return hasFillItems;
}

bool ItemWindow::ReleaseFillItems(size_t firstVisible) {
    const size_t fillItemCount = std::exchange(fillItems_, 0);
    if (fillItemCount == 0 || base_ >= firstVisible) {
        return false;
    }
    base_ += std::min(fillItemCount, firstVisible - base_);
    return true;
}

}  // namespace KIVO::QOR
