#include "qor/widget/data/item_window.h"

#include <algorithm>
#include <utility>

namespace KIVO::QOR {

void ItemWindow::Reset() {
    count_ = baseItemPos_ = itemsBeforeHolder_ = overCount_ = 0;
    lastHolder_ = NONE;
    step_ = Step::LAID_OUT;
}

void ItemWindow::SetCount(size_t count) {
    count_ = static_cast<ptrdiff_t>(count) < 0 ? 0 : count;
}

// The items in the window. ------------------------------------------------------------------------

size_t ItemWindow::LowerBound(size_t position) const {
    return std::ranges::lower_bound(cache_, position, {}, &Position2Component::position) -
           cache_.begin();
}

UIComponent* ItemWindow::Find(size_t position) const {
    const size_t index = LowerBound(position);
    return index < cache_.size() && cache_[index].position == position ? cache_[index].component
                                                                       : nullptr;
}

void ItemWindow::Put(const Position2Component& item) {
    const size_t index = LowerBound(item.position);
    if (index < cache_.size() && cache_[index].position == item.position) {
        cache_[index] = item;
    } else {
        cache_.insert(cache_.begin() + static_cast<ptrdiff_t>(index), item);
    }
}

std::optional<ItemWindow::Position2Component> ItemWindow::TakeOut(size_t from, size_t to) {
    const size_t index = LowerBound(from);
    if (index >= cache_.size() || cache_[index].position >= to) {
        return std::nullopt;
    }
    const Position2Component item = cache_[index];
    cache_.erase(cache_.begin() + static_cast<ptrdiff_t>(index));
    return item;
}

void ItemWindow::TakeOut(const UIComponent& component) {
    std::erase_if(cache_, [&](const auto& item) { return item.component == &component; });
}

void ItemWindow::Forget(const UIComponent* component) {
    for (Position2Component& item : cache_) {
        if (item.component == component) {
            item.component = nullptr;
        }
    }
    TakeKept([=](const auto& item) { return item.component == component; });
}

void ItemWindow::Shift(const ItemShift& shift) {
    for (auto* items : {&cache_, &kept_}) {
        for (Position2Component& item : *items) {
            item.position = shift.GetNewPosition(item.position);
        }
    }
}

void ItemWindow::Keep(const Position2Component& item) {
    for (auto* items : {&cache_, &kept_}) {
        std::erase_if(*items, [&](const auto& old) { return old.component == item.component; });
    }
    kept_.push_back(item);
}

std::optional<ItemWindow::Position2Component> ItemWindow::TakeKept(
    const std::function<bool(const Position2Component&)>& test) {
    const auto found = std::ranges::find_if(kept_, test);
    if (found == kept_.end()) {
        return std::nullopt;
    }
    const Position2Component item = *found;
    kept_.erase(found);
    return item;
}

const ItemWindow::Position2Component* ItemWindow::FindEntry(const UIComponent* component) const {
    for (const auto* items : {&cache_, &kept_}) {
        const auto found = std::ranges::find(*items, component, &Position2Component::component);
        if (component != nullptr && found != items->end()) {
            return &*found;
        }
    }
    return nullptr;
}

void ItemWindow::UpdateIds(const std::function<size_t(size_t position)>& getId) {
    for (auto* items : {&cache_, &kept_}) {
        for (Position2Component& item : *items) {
            item.id = getId(item.position);
        }
    }
}

// Moving the window. ------------------------------------------------------------------------------

size_t ItemWindow::Clamp(size_t holder) const {
    return std::min({holder, count_ > 0 ? count_ - 1 : 0, lastHolder_});
}

bool ItemWindow::MoveTo(size_t holder, bool force) {
    if (force) {
        ForgetLastHolder();  // a new load from it may no longer reach the end of the data
    }
    holder = Clamp(holder);
    if (holder == GetHolder() && !force) {
        return false;
    }
    itemsBeforeHolder_ = std::min(holder, extraItems_);
    baseItemPos_ = holder - itemsBeforeHolder_;
    step_ = Step::MOVED;
    return true;
}

// Loading. ----------------------------------------------------------------------------------------

void ItemWindow::BeginLoad() {
    if (step_ == Step::LOADED) {
        baseItemPos_ = baseBeforeLoad_;
    }
    step_ = Step::LOADED;
    baseBeforeLoad_ = startPosition_ = baseItemPos_;
    nextItemPos_ = overCount_ = 0;
    measureCountdown_ = itemsBeforeHolder_ + extraItems_ + 1;
    reachedEnd_ = false;
    loading_ = true;
}

size_t ItemWindow::RequestPosition(size_t n) {
    size_t position = baseItemPos_ + n;
    if (baseItemPos_ >= count_) {
        return NONE;
    }
    reachedEnd_ = reachedEnd_ || position == count_ - 1;
    const size_t pastEnd = position < count_ ? 0 : position - count_ + 1;
    if (pastEnd > baseItemPos_) {
        return NONE;
    }
    overCount_ = pastEnd;
    position = pastEnd == 0 ? position : baseItemPos_ - pastEnd;
    startPosition_ = std::min(startPosition_, position);
    nextItemPos_ = std::max(nextItemPos_, position + 1);
    return position;
}

bool ItemWindow::CountFilled() {
    if (measureCountdown_ == 0 || --measureCountdown_ == 0) {
        return true;
    }
    return reachedEnd_ && measureCountdown_ <= extraItems_;
}

bool ItemWindow::EndLoad() {
    loading_ = false;
    if (step_ != Step::LOADED) {  // the window was moved during the load
        return false;
    }
    trailingExtraItems_ = extraItems_ - std::min(measureCountdown_, extraItems_);
    const bool extended = startPosition_ < baseItemPos_;
    const bool loadedAll = startPosition_ == 0 && nextItemPos_ == count_;
    baseItemPos_ = startPosition_;
    lastHolder_ = extended || loadedAll ? GetHolder() : NONE;
    return extended;
}

bool ItemWindow::ReleaseFillItems(size_t firstVisible) {
    const size_t fillItemCount = std::exchange(overCount_, 0);
    if (fillItemCount == 0 || baseItemPos_ >= firstVisible) {
        return false;
    }
    baseItemPos_ += std::min(fillItemCount, firstVisible - baseItemPos_);
    return true;
}

}  // namespace KIVO::QOR
