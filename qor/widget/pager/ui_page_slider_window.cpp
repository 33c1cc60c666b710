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
    const Link self(this);
    if (provider_) {
        provider_->UnregisterDataSetObserverPrivate(*this);
    }
    if (!self || !FreeContainers()) {
        return;
    }
    itemInfos_.clear();
    itemCount_ = 0;
    baseItem_ = NO_ITEM;
    currentSlot_ = 0;
    provider_ = provider;
    RequestLayout();

    if (provider_) {
        provider_->RegisterDataSetObserverPrivate(*this);
    }
    if (self && provider_) {
        itemCount_ = provider_->GetCount();
        itemInfos_.resize(std::min(2 * limit_ + 1, itemCount_));
        baseItem_ = itemCount_ > 0 ? 0 : NO_ITEM;
        FillContainers();
    }
    if (self) {
        TellState(state_);
    }
    if (self && (!circular_ || RebuildWindow(0))) {
        ScrollFast(currentSlot_);
    }
}

void UIPageSlider::ReloadData() {
    if (provider_) {
        const size_t item = GetCurrentItemOrFirst();
        if (FreeContainers() && provider_) {
            itemCount_ = provider_->GetCount();
            RebuildWindow(item);
        }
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
    const Link self(this);
    ReloadData();
    if (self) {
        ScrollFast(currentSlot_);
        listeners_.NotifyPageSelected(GetCurrentItem());
    }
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

    const Link self(this);
    StopSettle();
    if (IsInSmartWindow() && !IsScrollable()) {
        UpdateComponentHolder(position);
    } else {
        UpdateBaseItemIndex(position);
        if (FreeContainers() && FillContainers()) {
            listeners_.NotifyPageSelected(GetCurrentItem());
        }
    }
    if (!self) {
        return;
    }

    if (smooth) {
        const size_t neighbour = currentSlot_ - direction;
        ScrollFast(neighbour < itemInfos_.size() ? neighbour : currentSlot_);
        ScrollSmooth(0, true);
        return;
    }
    ScrollFast(currentSlot_);
    listeners_.NotifyPageScrolled(GetCurrentItem(), 1, GetWidth() * direction);
    if (self) {
        TellState(IDLE);
    }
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
    const Link self(this);
    const SharedDataPointer<UIComponent> taker(focused);
    UIStackLayout::RequestChildFocus(child, focused);
    // A page that is destroyed hands its focus on, at a time when the slots are in disorder.
    if (!self || !taker || providerCalls_ > 0 || taker == GetCurrentContainer()) {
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

bool UIPageSlider::RebuildWindow(size_t item) {
    if (!FreeContainers()) {
        return false;
    }
    UpdateContainerCount();
    UpdateBaseItemIndex(item);
    RequestLayout();
    return FillContainers();
}

bool UIPageSlider::UpdateComponentHolder(size_t item) {
    const Link self(this);
    const size_t oldItem = GetCurrentItem();
    const size_t oldBase = baseItem_;
    UpdateBaseItemIndex(item);
    if (ShiftWindow(GetWindowShift(oldBase, oldItem))) {
        listeners_.NotifyPageSelected(GetCurrentItem());
    }
    if (self) {
        PlaySound(Audio::SOUND_CLICK);
    }
    return static_cast<bool>(self);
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

bool UIPageSlider::ShiftWindow(int64_t shift) {
    const Link self(this);
    const size_t count = itemInfos_.size();
    const auto steps = static_cast<size_t>(std::abs(shift));
    if (steps == 0) {
        return true;
    }
    if (steps >= count || GetContainer(count - 1) == nullptr) {
        return FreeContainers() && FillContainers();
    }

    // Each page that leaves the window gives its container to the other end.
    const size_t from = shift > 0 ? 0 : count - 1;
    const size_t to = count - 1 - from;
    for (size_t step = 0; step < steps; ++step) {
        if (!FreeContainer(from)) {
            return false;
        }
        const SharedDataPointer<UIComponent> container(GetContainer(from));
        if (!container || itemInfos_.size() != count) {
            return FreeContainers() && FillContainers();  // the provider has changed the window
        }
        std::ranges::rotate(itemInfos_, shift > 0 ? itemInfos_.begin() + 1 : itemInfos_.end() - 1);
        holder_->RemoveComponent(container.Get());
        if (self && container && holder_ != nullptr) {
            holder_->AddComponent(container.Get(), static_cast<int>(to));
        }
        if (!self) {
            return false;
        }
    }
    for (size_t left = steps; left-- > 0;) {
        if (!FillContainer(shift > 0 ? to - left : left)) {
            return false;
        }
    }
    return true;
}

// The slots. --------------------------------------------------------------------------------------

bool UIPageSlider::FillContainers() {
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        if (!FillContainer(slot)) {
            return false;
        }
    }
    return true;
}

bool UIPageSlider::FreeContainers() {
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        if (!FreeContainer(slot)) {
            return false;
        }
    }
    return true;
}

bool UIPageSlider::FillContainer(size_t slot) {
    const auto isVacant = [&] {
        return slot < itemInfos_.size() && itemInfos_[slot].position == NO_ITEM;
    };
    if (!provider_ || itemCount_ == 0 || !isVacant() || ProvideHolder() == nullptr) {
        return true;
    }
    UIComponentContainer* const container = GetContainer(slot);
    const Link self(this);
    const SharedDataPointer<UIComponent> there(container);
    const auto goesOn = [&] { return self && there && provider_; };

    ++providerCalls_;
    if (goesOn()) {
        provider_->StartUpdate(*container);
    }
    if (goesOn() && isVacant()) {
        const size_t position = itemInfos_[slot].position = Wrap(baseItem_ + slot);
        const uint64_t object = provider_->InstantiateItem(*container, position);
        if (goesOn() && slot < itemInfos_.size()) {
            itemInfos_[slot].object = object;
            GiveDelegateToDescendants(*container);
        }
    }
    if (goesOn()) {
        provider_->FinishUpdate(*container);
    }
    if (self) {
        --providerCalls_;
    }
    return static_cast<bool>(self);
}

bool UIPageSlider::FreeContainer(size_t slot) {
    const ItemInfo info =
        slot < itemInfos_.size() ? std::exchange(itemInfos_[slot], {}) : ItemInfo();
    UIComponentContainer* const container = GetContainer(slot);
    const Link self(this);
    const SharedDataPointer<UIComponent> there(container);
    const auto goesOn = [&] { return self && there && provider_; };
    if (info.position == NO_ITEM || !goesOn()) {
        return true;
    }

    ++providerCalls_;
    provider_->StartUpdate(*container);
    if (goesOn()) {
        provider_->DestroyItem(*container, info.position, info.object);
    }
    if (goesOn()) {
        provider_->FinishUpdate(*container);
    }
    if (self) {
        --providerCalls_;
    }
    return static_cast<bool>(self);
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
