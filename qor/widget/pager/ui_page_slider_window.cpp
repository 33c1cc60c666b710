// Which pages of a slider are built, and in which slots.
#include <algorithm>
#include <cstdlib>
#include <deque>
#include <utility>

#include "base/logger.h"
#include "qor/device/audio_manager.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/pager/ui_page_slider.h"

namespace KIVO::QOR {

// The provider. -----------------------------------------------------------------------------------

void UIPageSlider::SetProvider(UIPageSliderProvider* provider) {
    if (provider_) {
        provider_->UnregisterDataSetObserverPrivate(*this);
    }
    FreeContainers();
    itemInfos_.clear();
    itemCount_ = 0;
    baseItem_ = NO_ITEM;
    currentSlot_ = 0;
    provider_ = provider;
    RequestLayout();

    if (provider_) {
        provider_->RegisterDataSetObserverPrivate(*this);
    }
    if (provider_) {
        itemCount_ = provider_->GetCount();
        itemInfos_.resize(std::min(2 * limit_ + 1, itemCount_));
        baseItem_ = itemCount_ > 0 ? 0 : NO_ITEM;
        FillContainers();
    }
    TellState(state_);
    if (circular_) {
        RebuildWindow(0);
    }
    ScrollFast(currentSlot_);
}

void UIPageSlider::ReloadData() {
    const size_t item = GetCurrentItemOrFirst();
    FreeContainers();
    if (provider_) {
        itemCount_ = provider_->GetCount();
        RebuildWindow(item);
    }
}

void UIPageSlider::OnChanged() {
    changePending_ = providerCalls_ > 0;
    if (changePending_) {  // a page that is half built could not be given back
        RequestLayout();
        return;
    }
    const auto stays = [this](const ItemInfo& info) {
        return info.position == NO_ITEM ||
               provider_->GetItemPosition(info.object) == UIPageSliderProvider::POSITION_UNCHANGED;
    };
    if (!provider_ ||
        (provider_->GetCount() == itemCount_ && std::ranges::all_of(itemInfos_, stays))) {
        return;
    }
    ReloadData();
    ScrollFast(currentSlot_);
    listeners_.NotifyPageSelected(GetCurrentItem());
}

// The current page. -------------------------------------------------------------------------------

void UIPageSlider::SetCurrentItem(size_t position, bool smooth) {
    if (!provider_) {
        LogWarn("%s the provider is null", __func__);
        return;
    }
    if (itemCount_ == 0 || baseItem_ == NO_ITEM) {
        LogWarn("%s there are no pages", __func__);
        return;
    }
    LogDebug("PageSlider SetCurrentItem = [%zu]", position);
    if (position >= itemCount_) {
        LogWarn("%s item position [%d] is out of bounds", __func__, static_cast<int>(position));
        return;
    }
    previousItem_ = GetCurrentItem();
    const int direction = direction_ = previousItem_ <= position ? 1 : -1;
    if (position == previousItem_) {
        return;
    }

    StopSettle();
    if (IsInSmartWindow() && !IsScrollable()) {
        UpdateComponentHolder(position);
    } else {
        UpdateBaseItemIndex(position);
        FreeContainers();
        FillContainers();
        listeners_.NotifyPageSelected(GetCurrentItem());
    }

    if (smooth) {
        const size_t neighbour = currentSlot_ - direction;
        ScrollFast(neighbour < itemInfos_.size() ? neighbour : currentSlot_);
        ScrollSmooth(0, true);
        return;
    }
    ScrollFast(currentSlot_);
    listeners_.NotifyPageScrolled(GetCurrentItem(), 1, GetWidth() * direction);
    TellState(IDLE);
}

size_t UIPageSlider::GetCurrentItemOrFirst() const {
    return itemCount_ > 0 && baseItem_ != NO_ITEM ? GetCurrentItem() : 0;
}

size_t UIPageSlider::GetNextItem(int step) const {
    const auto count = static_cast<int64_t>(itemCount_);
    const int64_t next = static_cast<int64_t>(GetCurrentItem()) + step;
    if (circular_) {
        return count > 0 ? (next % count + count) % count : 0;
    }
    if (next < 0 || next >= count) {
        LogWarn("GetNextItem error nextItem=%d, maxItem=%d", SaturatedInt(next),
                SaturatedInt(count - 1));
        return next < 0 ? 0 : itemCount_ - 1;
    }
    return next;
}

void UIPageSlider::RequestChildFocus(UIComponent& child, UIComponent* focused) {
    UIStackLayout::RequestChildFocus(child, focused);
    // A page that is destroyed hands its focus on, at a time when the slots are in disorder.
    if (focused == nullptr || providerCalls_ > 0 || focused == GetCurrentContainer()) {
        return;
    }
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        const UIComponentContainer* container = GetContainer(slot);
        if (container != nullptr && container->HasChild(focused)) {
            SetCurrentItem(Wrap(baseItem_ + slot), true);
            return;
        }
    }
}

// The window. -------------------------------------------------------------------------------------

void UIPageSlider::UpdateContainerCount() {
    if (!provider_) {
        return;
    }
    if (!circular_) {
        itemCount_ = provider_->GetCount();
    }
    const size_t window = 2 * limit_ + 1;
    itemInfos_.resize(circular_ ? window : std::min(window, itemCount_));
}

void UIPageSlider::UpdateBaseItemIndex(size_t item) {
    const size_t count = itemCount_;
    if (circular_) {
        baseItem_ = count > 0 ? (item % count + count - limit_ % count) % count : 0;
        currentSlot_ = limit_;
    } else if (count == 0) {
        baseItem_ = NO_ITEM;
        currentSlot_ = 0;
    } else {
        item = std::min(item, count - 1);
        baseItem_ = std::min(item - std::min(item, limit_), count - itemInfos_.size());
        currentSlot_ = item - baseItem_;
    }
}

void UIPageSlider::RebuildWindow(size_t item) {
    FreeContainers();
    UpdateContainerCount();
    UpdateBaseItemIndex(item);
    RequestLayout();
    FillContainers();
}

void UIPageSlider::UpdateComponentHolder(size_t item) {
    const size_t oldItem = GetCurrentItem();
    const size_t oldBase = baseItem_;
    UpdateBaseItemIndex(item);
    ShiftWindow(GetWindowShift(oldBase, oldItem));
    listeners_.NotifyPageSelected(GetCurrentItem());
    PlaySound(Audio::SOUND_CLICK);
}

int64_t UIPageSlider::GetWindowShift(size_t oldBase, size_t oldItem) const {
    if (!circular_) {
        return static_cast<int64_t>(baseItem_ - oldBase);
    }
    const size_t item = GetCurrentItem();
    const size_t last = itemCount_ - 1;
    if (oldItem == last && item == 0) {
        return 1;
    }
    if (oldItem == 0 && item == last) {
        return -1;
    }
    const auto step = static_cast<int64_t>(item - oldItem);
    return std::abs(step) <= 1 ? step : std::ssize(itemInfos_);
}

void UIPageSlider::ShiftWindow(int64_t shift) {
    const size_t count = itemInfos_.size();
    const auto steps = static_cast<size_t>(std::abs(shift));
    if (steps == 0) {
        return;
    }
    const auto refill = [this] {
        FreeContainers();
        FillContainers();
    };
    if (steps >= count || GetContainer(count - 1) == nullptr) {
        refill();
        return;
    }

    // Each page that leaves the window gives its container to the other end.
    const size_t from = shift > 0 ? 0 : count - 1;
    const size_t to = count - 1 - from;
    for (size_t step = 0; step < steps; ++step) {
        FreeContainer(from);
        UIComponentContainer* const container = GetContainer(from);
        if (container == nullptr || itemInfos_.size() != count) {
            refill();  // the provider has changed the window
            return;
        }
        std::ranges::rotate(itemInfos_, shift > 0 ? itemInfos_.begin() + 1 : itemInfos_.end() - 1);
        holder_->RemoveComponent(container);
        holder_->AddComponent(container, static_cast<int>(to));
    }
    for (size_t left = steps; left-- > 0;) {
        FillContainer(shift > 0 ? to - left : left);
    }
}

// The slots. --------------------------------------------------------------------------------------

void UIPageSlider::FillContainers() {
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        FillContainer(slot);
    }
}

void UIPageSlider::FreeContainers() {
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        FreeContainer(slot);
    }
}

void UIPageSlider::FillContainer(size_t slot) {
    if (!provider_ || itemCount_ == 0 || ProvideHolder() == nullptr) {
        return;
    }
    UIPageSliderProvider* const provider = provider_.Get();
    UIComponentContainer* const container = GetContainer(slot);
    const auto isVacant = [&] {
        return provider_ == provider && slot < itemInfos_.size() &&
               itemInfos_[slot].position == NO_ITEM;
    };
    if (container == nullptr || !isVacant()) {
        return;
    }

    ++providerCalls_;
    provider->StartUpdate(*container);
    if (isVacant()) {
        const size_t position = itemInfos_[slot].position = Wrap(baseItem_ + slot);
        const uint64_t object = provider->InstantiateItem(*container, position);
        if (provider_ == provider && slot < itemInfos_.size()) {
            itemInfos_[slot].object = object;
            GiveDelegateToDescendants(*container);
        }
    }
    provider->FinishUpdate(*container);
    --providerCalls_;
}

void UIPageSlider::FreeContainer(size_t slot) {
    const ItemInfo info =
        slot < itemInfos_.size() ? std::exchange(itemInfos_[slot], {}) : ItemInfo();
    UIPageSliderProvider* const provider = provider_.Get();
    UIComponentContainer* const container = GetContainer(slot);
    if (info.position == NO_ITEM || provider == nullptr || container == nullptr) {
        return;
    }
    ++providerCalls_;
    provider->StartUpdate(*container);
    provider->DestroyItem(*container, info.position, info.object);
    provider->FinishUpdate(*container);
    --providerCalls_;
}

void UIPageSlider::GiveDelegateToDescendants(UIComponentContainer& container) {
    for (std::deque<UIComponent*> queue{&container}; !queue.empty(); queue.pop_front()) {
        UIComponent* const component = queue.front();
        if (component == nullptr) {
            LogWarn("The viewChild is null.");
            continue;
        }
        if (component->GetBarrierfreeDelegate() == nullptr) {
            component->SetBarrierfreeDelegate(pageDelegate_);
        }
        if (auto* parent = QorDynamicCast<UIComponentContainer>(component)) {
            for (size_t i = 0; i < parent->GetVirtualChildCount(); ++i) {
                queue.push_back(parent->GetVirtualChildAt(i));
            }
        }
    }
}

}  // namespace KIVO::QOR
