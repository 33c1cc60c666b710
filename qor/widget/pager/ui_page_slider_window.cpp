// Which pages of a slider are built, and in which slots.
#include <algorithm>
#include <cstdlib>
#include <deque>
#include <utility>

#include "base/logger.h"
#include "qor/component/focus_keeper.h"
#include "qor/component/sought_part.h"
#include "qor/device/audio_manager.h"
#include "qor/event/wheel_lock.h"
#include "qor/label/ui_text.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/pager/page_slider_scroll_tool.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

/// While pages are built anew: a provider may give the same components again, and one of them may
/// have the focus.
class PageFocus {
public:
    explicit PageFocus(UIPageSlider& slider) : slider_(slider) {
        if (const UIComponentContainer* page = slider.GetCurrentContainer()) {
            keeper_ = FocusKeeper(*page->GetParent());
        }
    }

    ~PageFocus() {
        UIComponentContainer* const page = slider_.GetCurrentContainer();
        const bool hasPage = page != nullptr && page->GetChildCount() > 0;
        if (keeper_.GetItem() != nullptr && hasPage && IsFocusFree(slider_)) {
            const bool isBack = page->HasChild(keeper_.GetPart());
            keeper_.Recover(slider_, {isBack ? page : nullptr, !isBack, {{0, page}}});
        }
    }

private:
    UIPageSlider& slider_;
    FocusKeeper keeper_;
};

/// Whether all of it will show without a scroll, once its page has come to the slider's corner.
bool ComesIntoView(UIComponent& component, const UIComponentContainer& page, UIPageSlider& slider) {
    SoughtPart onPage(component);
    if (&component != &page && !onPage.GoUpWithoutScrolling(&page)) {
        return false;
    }
    SoughtPart onSlider(slider, onPage.GetRectShownAfterMove());
    return onSlider.GoUpWithoutScrolling(nullptr);
}

}  // namespace

// The provider. -----------------------------------------------------------------------------------

void UIPageSlider::Observe(UIPageSliderProvider* provider) {
    if (observed_) {
        observed_->UnregisterDataSetObserverPrivate(*this);
    }
    observed_ = provider;
    if (provider != nullptr) {
        provider->RegisterDataSetObserverPrivate(*this);
    }
}

void UIPageSlider::SetProvider(UIPageSliderProvider* provider) {
    Observe(nullptr);
    FreeContainers();
    itemInfos_.clear();
    itemCount_ = 0;
    baseItem_ = NO_ITEM;
    currentSlot_ = 0;
    provider_ = provider;
    RequestLayout();

    Observe(provider);  // and not one that the old one has set while it took its pages back
    if (provider_ && !DeferWhileProviderRuns()) {
        itemCount_ = provider_->GetCount();
        RebuildWindow(0);
    }
    NotifyState(state_);
    ScrollFast(currentSlot_);
}

void UIPageSlider::ReloadData() {
    const PageFocus focus(*this);
    const size_t item = GetCurrentItemOrFirst();
    FreeContainers();
    if (provider_) {
        itemCount_ = provider_->GetCount();
        RebuildWindow(item);
    }
}

bool UIPageSlider::DeferWhileProviderRuns() {
    if (providerCalls_ > 0 && !changePending_) {
        RunLaterOnUiThread([slider = SharedDataPointer<UIPageSlider>(this)] {
            if (slider && slider->changePending_) {
                slider->OnChanged();
            }
        });
    }
    return changePending_ = providerCalls_ > 0;
}

void UIPageSlider::OnChanged() {
    if (DeferWhileProviderRuns()) {
        return;
    }
    const auto stays = [this](const ItemInfo& info) {
        return info.position == NO_ITEM ||
               provider_->GetItemPosition(info.object) == UIPageSliderProvider::POSITION_UNCHANGED;
    };
    if (!provider_) {
        return;
    }
    if (provider_->GetCount() == itemCount_ && std::ranges::all_of(itemInfos_, stays)) {
        FillContainers();  // where the news have kept a page from being built
        return;
    }
    const size_t item = GetCurrentItem();
    const int64_t distance = int64_t{currentOffset_} - GetRestOffset(currentSlot_);
    const bool settles = IsSettlingOnCurrent();
    ReloadData();
    if (item != GetCurrentItem() || settles != IsSettling() || !(settles || dragging_)) {
        ScrollFast(currentSlot_);
    } else {  // the page may have another slot now
        const int rest = GetRestOffset(currentSlot_);
        MoveHolder(SaturatedInt(rest + distance));
        if (settles) {
            scrollTool_->Redirect(rest);
        } else {
            ScrollUpdate(lastDragPosition_);  // where it was pulled to may have gone
        }
    }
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
    if (turn_.IsDragging()) {
        DragInfo info;
        info.takenAway = true;
        HandleScrollEnd(info);
    }
    WheelLock::Forget(*this);
    previousItem_ = GetCurrentItem();
    const int64_t step = GetStepTo(position);
    const int direction = direction_ = step >= 0 ? 1 : -1;
    if (step == 0) {
        return;
    }

    StopSettle();
    const size_t slot = currentSlot_ + step;
    const int64_t distance = slot < itemInfos_.size()
                                 ? int64_t{currentOffset_} - GetRestOffset(slot)
                                 : int64_t{GetPageSize()};
    UpdateComponentHolder(position, step);
    if (GetCurrentItem() != position) {
        FinishAtRest();  // a listener has turned on
        return;
    }
    if (IsInSmartWindow() && !IsScrollable()) {
        PlaySound(Audio::SOUND_CLICK);
    }

    if (smooth) {
        const size_t neighbour = currentSlot_ - direction;
        ScrollFast(neighbour < itemInfos_.size() ? neighbour : currentSlot_);
        if (std::abs(distance) < GetPageSize()) {  // a turn that is taken back goes on from there
            MoveHolder(SaturatedInt(GetRestOffset(currentSlot_) + distance));
        }
        ScrollSmooth(0, true);
        return;
    }
    ScrollFast(currentSlot_);
    state_ = IDLE;
    listeners_.NotifyPageScrolled(GetCurrentItem(), 1, GetWidth() * direction);
    NotifyState(IDLE);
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

void UIPageSlider::GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) {
    const auto listed = static_cast<ptrdiff_t>(list.size());
    UIStackLayout::GetFocusableList(list, current);
    const bool isInside = current != nullptr && current != this && HasChild(current);
    const size_t own = isInside ? FindSlotOf(*current) : currentSlot_;
    if (GetContainer(own) == nullptr) {
        return;
    }
    const auto itemAt = [this](size_t slot) { return Wrap(baseItem_ + slot); };
    // In a circle the way ends with the last page, or else nobody would get past the slider.
    const auto leadsTo = [&](size_t slot) {
        return isInside && !searchesOutside_ &&
               (slot < own ? itemAt(slot) < itemAt(own) : itemAt(slot) > itemAt(own));
    };
    const auto isOutOfReach = [&](UIComponent* each) {
        const size_t slot = FindSlotOf(*each);
        const bool isOnPage = slot < itemInfos_.size() && itemInfos_[slot].position != NO_ITEM;
        return isOnPage ? slot != own && !leadsTo(slot) : holder_->HasChild(each);
    };
    list.erase(std::remove_if(list.begin() + listed, list.end(), isOutOfReach), list.end());
}

UIComponent* UIPageSlider::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (focused == this && !IsFocused()) {  // the focus was lost at the beginning of the page
        UIComponent* const first = FindFirstFocusable();
        return first != nullptr && side == FOCUS_PREVIOUS ? first->FindNextFocus(side) : first;
    }
    const size_t own = focused != nullptr ? FindSlotOf(*focused) : itemInfos_.size();
    if (side > FOCUS_DOWN || searchesOutside_ || own == itemInfos_.size()) {
        return nullptr;
    }
    const bool vertical = side == FOCUS_UP || side == FOCUS_DOWN;
    const bool forwards = (side == FOCUS_RIGHT || side == FOCUS_DOWN) != IsMirrored();
    if (vertical == MainAxis().IsVertical()) {
        GetSceneRoot()->Update();  // a key before this one may have turned since the last frame
        // Who moves the cursor to the end of a text and types on is not to write into that of the
        // next page. Up and Down only do so where there are several lines.
        const auto* text = QorDynamicCast<UIText>(focused);
        const bool isTyping = text != nullptr && text->IsEditable() && !text->GetText().empty() &&
                              (!vertical || text->IsMultipleLine());
        // A round of few pages shows the same one again.
        const auto isAnother = [&](size_t slot) {
            return slot < itemInfos_.size() &&
                   (slot == own || Wrap(baseItem_ + slot) != Wrap(baseItem_ + own));
        };
        for (size_t slot = own; isAnother(slot); slot += forwards ? 1 : -1) {
            UIComponentContainer* page = GetContainer(slot);
            UIComponent* next =
                page != nullptr ? page->FindNearestFocusableComponent(focused, side) : nullptr;
            if (next != nullptr) {
                return slot != own && isTyping && next->isCurrentViewEditable() ? focused : next;
            }
        }
    }
    searchesOutside_ = true;
    UIComponent* next = focused->FindNextFocus(side);
    searchesOutside_ = false;
    return next != nullptr ? next : focused;
}

size_t UIPageSlider::FindSlotOf(UIComponent& component) const {
    size_t slot = 0;
    while (slot < itemInfos_.size()) {
        const UIComponentContainer* container = GetContainer(slot);
        if (container != nullptr && container->HasChild(&component)) {
            break;
        }
        ++slot;
    }
    return slot;
}

void UIPageSlider::RequestChildFocus(UIComponent& child, UIComponent* focused) {
    UIStackLayout::RequestChildFocus(child, focused);
    // A page that is destroyed hands its focus on, at a time when the slots are in disorder.
    if (focused == nullptr || providerCalls_ > 0) {
        return;
    }
    const size_t slot = FindSlotOf(*focused);
    if (slot < itemInfos_.size() && slot != currentSlot_) {
        SetCurrentItem(Wrap(baseItem_ + slot), true);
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
    const PageFocus focus(*this);
    FreeContainers();
    UpdateContainerCount();
    UpdateBaseItemIndex(item);
    RequestLayout();
    FillContainers();
}

void UIPageSlider::UpdateComponentHolder(size_t item, int64_t step) {
    const size_t oldBase = baseItem_;
    const bool hadFocus = HasFocus() || FindLostFocus(*this) != nullptr;
    UpdateBaseItemIndex(item);
    ShiftWindow(circular_ ? step : static_cast<int64_t>(baseItem_ - oldBase));
    if (DropAwaitedFocus() || hadFocus) {
        TakeFocusAlong();
    }
    listeners_.NotifyPageSelected(GetCurrentItem());
}

bool UIPageSlider::DropAwaitedFocus() {
    bool dropped = false;
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        UIComponentContainer* const page = slot != currentSlot_ ? GetContainer(slot) : nullptr;
        dropped |= page != nullptr && CancelPendingFocus(*page);
    }
    return dropped;
}

void UIPageSlider::TakeFocusAlong() {
    UIComponentContainer* const page = GetCurrentContainer();
    UIComponentContainer* const root = GetSceneRoot();
    const UIComponent* const awaited = root != nullptr ? root->FindPendingFocus() : nullptr;
    if (page == nullptr || root == nullptr || (awaited != nullptr && !awaited->HasFocus())) {
        return;
    }
    UIComponent* const focused = root->FindFocus();
    const bool isBlocked = IsInBlockedPage(*this);  // only the place goes along
    const bool isElsewhere =
        !isBlocked && focused != nullptr && focused != root && !holder_->HasChild(focused);
    if (isElsewhere || page->HasChild(focused) || FindLostFocus(*page) != nullptr) {
        return;
    }
    const SharedDataPointer<UIComponent> first(FindFirstFocusable());
    if (focused != nullptr && !isBlocked) {
        focused->ClearFocus();
    }
    if (WindowFocus* window = WindowFocus::Of(*this)) {
        window->TakePlacesIn(*this);
    }
    WindowFocus::SetPlace({this, WindowFocus::Place::START, 0, this});
    // A text that nobody has chosen is not to receive what is typed.
    if (first && !first->isCurrentViewEditable()) {
        WindowFocus::GiveToSuccessor(*first);
    }
}

UIComponent* UIPageSlider::FindFirstFocusable() {
    UIComponentContainer* const page = GetCurrentContainer();
    std::vector<UIComponent*> order;
    if (page != nullptr) {
        page->GetFocusableList(order, nullptr);
    }
    const auto found = std::ranges::find_if(
        order, [&](UIComponent* each) { return ComesIntoView(*each, *page, *this); });
    return found != order.end() ? *found : nullptr;
}

int64_t UIPageSlider::GetStepTo(size_t item) const {
    const auto count = static_cast<int64_t>(itemCount_);
    const auto step = static_cast<int64_t>(item - GetCurrentItem());
    if (!circular_ || 2 * std::abs(step) <= count) {
        return step;
    }
    return step > 0 ? step - count : step + count;
}

void UIPageSlider::ShiftWindow(int64_t shift) {
    const size_t count = itemInfos_.size();
    const size_t base = baseItem_;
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

    // Each page that leaves the window gives its container to the other end. If the window holds
    // every page of the circle equally often, the page that leaves at one end enters at the other,
    // and keeps its container.
    const bool comesRound = circular_ && itemCount_ > 0 && count % itemCount_ == 0;
    const size_t from = shift > 0 ? 0 : count - 1;
    const size_t to = count - 1 - from;
    for (size_t step = 0; step < steps; ++step) {
        if (!comesRound) {
            FreeContainer(from);
        }
        UIComponentContainer* const container = GetContainer(from);
        if (container == nullptr || itemInfos_.size() != count || baseItem_ != base) {
            refill();  // the provider has changed the window
            return;
        }
        std::ranges::rotate(itemInfos_, shift > 0 ? itemInfos_.begin() + 1 : itemInfos_.end() - 1);
        holder_->RemoveComponent(container);
        holder_->AddComponent(container, static_cast<int>(to));
    }
    for (size_t slot = 0; slot < count; ++slot) {
        FillContainer(shift > 0 ? slot : count - 1 - slot);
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
    // With news pending, there may be no such page any more.
    if (!provider_ || itemCount_ == 0 || changePending_ || RequireHolder() == nullptr) {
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
        BuildPage(slot, *provider, *container);
    }
    provider->FinishUpdate(*container);
    --providerCalls_;
}

void UIPageSlider::BuildPage(size_t slot, UIPageSliderProvider& provider,
                             UIComponentContainer& container) {
    const size_t position = Wrap(baseItem_ + slot);
    const uint64_t build = ++lastBuild_;
    itemInfos_[slot] = {.position = position, .build = build};
    const uint64_t object = provider.InstantiateItem(container, position);

    // Meanwhile the page may have moved to another slot, or out of the window.
    const auto info = std::ranges::find(itemInfos_, build, &ItemInfo::build);
    if (info != itemInfos_.end()) {
        info->object = object;
        info->build = 0;
        if (!IsEnabled()) {
            container.SetEnabled(false);  // the page was not there when the others were disabled
        }
        GiveDelegateToDescendants(container);
    } else if (provider_ == &provider) {
        provider.DestroyItem(container, position, object);
    } else {
        container.RemoveRemoveAllComponents();  // the next provider has built nothing yet
    }
}

void UIPageSlider::FreeContainer(size_t slot) {
    const ItemInfo info =
        slot < itemInfos_.size() ? std::exchange(itemInfos_[slot], {}) : ItemInfo();
    UIPageSliderProvider* const provider = provider_.Get();
    UIComponentContainer* const container = GetContainer(slot);
    const bool built = info.position != NO_ITEM && info.build == 0;  // or else BuildPage cleans up
    if (!built || provider == nullptr || container == nullptr) {
        return;
    }
    ++providerCalls_;
    provider->StartUpdate(*container);
    if (!IsEnabled()) {
        container->SetEnabled(true);  // the provider may keep the page, and give it again
    }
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
