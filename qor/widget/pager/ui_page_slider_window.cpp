// The pages of a slider: its provider, the window of pages that exist, and the focus on them. Each
// page in the window has a slot, and is in the container of that slot, a child of the holder.
#include <algorithm>
#include <cstdlib>
#include <deque>
#include <utility>

#include "base/logger.h"
#include "qor/component/focus_keeper.h"
#include "qor/component/part_to_show.h"
#include "qor/device/audio_manager.h"
#include "qor/event/wheel_lock.h"
#include "qor/label/ui_text.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/pager/page_slider_scroll_tool.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

/// Keeps the focus on the current page while pages are removed and created again: the constructor
/// remembers which component has it, and the destructor gives it back. The provider may have added
/// the same component again.
class PageFocus {
public:
    explicit PageFocus(UIPageSlider& slider) : slider_(slider) {
        if (const UIComponentContainer* page = slider.GetCurrentContainer()) {
            keeper_ = FocusKeeper(*page->GetParent());  // the holder: its children are the pages
        }
    }

    ~PageFocus() {
        UIComponentContainer* const page = slider_.GetCurrentContainer();
        const bool hasPage = page != nullptr && page->GetChildCount() > 0;
        if (keeper_.GetItem() != nullptr && hasPage && IsFocusFree(slider_)) {
            // If the provider has not added the same component again, the page counts as another
            // item, where a successor may get the focus.
            const bool hasSamePart = page->HasChild(keeper_.GetPart());
            keeper_.Recover(slider_, {.item = hasSamePart ? page : nullptr,
                                      .isItemRemoved = !hasSamePart,
                                      .items = {{/*position=*/0, page}}});
        }
    }

private:
    UIPageSlider& slider_;
    FocusKeeper keeper_;
};

/// Returns whether all of the component will be in view without a scroll, once its page fills the
/// slider.
bool ComesIntoView(UIComponent& component, const UIComponentContainer& page, UIPageSlider& slider) {
    PartToShow onPage(component);
    if (&component != &page && !onPage.GoUpWithoutScrolling(page)) {
        return false;
    }
    // The page will fill the slider, so this rectangle has the same coordinates in both.
    PartToShow onSlider(slider, onPage.GetRectShownAfterMove());
    return onSlider.GoToRootWithoutScrolling();
}

/// Returns whether the user is typing in the component, and an arrow key on this axis can move the
/// cursor there.
bool CanMoveTextCursor(UIComponent& component, bool vertical) {
    const auto* text = QorDynamicCast<UIText>(&component);
    const bool isTyping = text != nullptr && text->IsEditable() && !text->GetText().empty();
    // Up and Down move the cursor only in a text with several lines.
    return isTyping && (!vertical || text->IsMultipleLine());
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

    // While the old provider removed its pages, it may have set another one. This call also ends
    // the observation of that.
    Observe(provider);
    if (provider_ && !DeferWhileProviderRuns()) {
        itemCount_ = provider_->GetCount();
        RebuildWindow(0);
    }
    NotifyState(state_);  // updates the indicator, which gets no report of a selected page here
    JumpToCurrentPage();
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
    if (providerCalls_ == 0) {
        changePending_ = false;
        return false;
    }
    if (!std::exchange(changePending_, true)) {
        RunLaterOnUiThread([slider = SharedDataPointer<UIPageSlider>(this)] {
            if (slider && slider->changePending_) {
                slider->OnChanged();
            }
        });
    }
    return true;
}

void UIPageSlider::OnChanged() {
    if (DeferWhileProviderRuns() || !provider_) {
        return;
    }
    const auto stays = [this](const ItemInfo& info) {
        return info.position == NO_ITEM ||
               provider_->GetItemPosition(info.object) == UIPageSliderProvider::POSITION_UNCHANGED;
    };
    if (provider_->GetCount() == itemCount_ && std::ranges::all_of(itemInfos_, stays)) {
        FillContainers();  // slots stay empty while a change is pending
        return;
    }
    ReloadDuringMovement();
    listeners_.NotifyPageSelected(GetCurrentItem());
}

void UIPageSlider::ReloadDuringMovement() {
    const size_t item = GetCurrentItem();
    const int64_t distanceFromRest = int64_t{currentOffset_} - GetRestOffset(currentSlot_);
    const bool settles = IsSettlingOnCurrent();
    ReloadData();
    // A drag or a settle goes on, unless the provider has turned to another page or ended it.
    const bool goesOn =
        item == GetCurrentItem() && settles == IsSettling() && (settles || dragging_);
    if (goesOn) {
        // The page may be in another slot now. The user still sees it at the same place.
        const int rest = GetRestOffset(currentSlot_);
        MoveHolder(SaturatedInt(rest + distanceFromRest));
        if (settles) {
            scrollTool_->Redirect(rest);
        } else {
            ScrollUpdate(lastDragPosition_);  // the neighbour that was dragged in may have gone
        }
    } else {
        JumpToCurrentPage();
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
    if (nonTouchScroller_.IsDragging()) {
        EndDragWithoutTurn();
    }
    WheelLock::ForgetPlace(*this);  // the next step of the wheel begins at the new page
    previousItem_ = GetCurrentItem();
    const int64_t step = GetStepTo(position);
    const int direction = step >= 0 ? 1 : -1;
    direction_ = direction;
    if (step == 0) {
        return;
    }

    // 1. Make the page the current one. This creates the pages around it, if they do not exist yet.
    StopSettle();
    // How far the new page is from its place in the view. A page that does not exist yet counts as
    // one page away.
    const size_t slot = currentSlot_ + step;
    const int64_t distance = slot < itemInfos_.size()
                                 ? int64_t{currentOffset_} - GetRestOffset(slot)
                                 : int64_t{GetPageSize()};
    TurnToPage(position, step);
    if (GetCurrentItem() != position) {
        FinishIfAtRest();  // a listener has turned to another page
        return;
    }
    // Applications expect a sound only in a smart window, and only if each page has a slot.
    if (IsInSmartWindow() && !IsScrollable()) {
        PlaySound(Audio::SOUND_CLICK);
    }

    // 2. Move the holder.
    if (smooth) {
        SlideInCurrentPage(direction, distance);
        return;
    }
    JumpToCurrentPage();
    state_ = IDLE;
    // Listeners get the width of the slider even if it is vertical: callers may rely on that.
    listeners_.NotifyPageScrolled(GetCurrentItem(), /*offset=*/1, GetWidth() * direction);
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
    const auto oldSize = static_cast<ptrdiff_t>(list.size());
    UIStackLayout::GetFocusableList(list, current);
    const bool isInside = current != nullptr && current != this && HasChild(current);
    const size_t ownSlot = isInside ? FindSlotOf(*current) : currentSlot_;
    if (GetContainer(ownSlot) == nullptr) {
        return;
    }
    const auto itemAt = [this](size_t slot) { return Wrap(baseItem_ + slot); };
    const auto isOutOfReach = [&](UIComponent* each) {
        const size_t slot = FindSlotOf(*each);
        const bool isOnPage = slot < itemInfos_.size() && itemInfos_[slot].position != NO_ITEM;
        if (!isOnPage) {
            return holder_->HasChild(each);  // true for an empty container, false for the slider
        }
        if (slot == ownSlot) {
            return false;
        }
        if (!isInside || searchesOutside_) {
            return true;  // only Tab from a page goes on to the others
        }
        // In circular mode, Tab does not go on from the last page to the first, or it would go
        // round forever.
        return slot < ownSlot ? itemAt(slot) >= itemAt(ownSlot) : itemAt(slot) <= itemAt(ownSlot);
    };
    list.erase(std::remove_if(list.begin() + oldSize, list.end(), isOutOfReach), list.end());
}

UIComponent* UIPageSlider::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    // MoveFocusToCurrentPage may have made the slider the place of the focus. Keys then start from
    // the beginning of the current page.
    if (focused == this && !IsFocused()) {
        UIComponent* const first = FindFirstFocusable();
        return first != nullptr && side == FOCUS_PREVIOUS ? first->FindNextFocus(side) : first;
    }
    const size_t ownSlot = focused != nullptr ? FindSlotOf(*focused) : itemInfos_.size();
    if (!IsArrow(side) || searchesOutside_ || ownSlot == itemInfos_.size()) {
        return nullptr;  // leaves the search to the root
    }
    if (UIComponent* const next = FindOnPages(*focused, side, ownSlot)) {
        return next;
    }
    // Search the window without the other pages. FindNextFocus asks this function again, which
    // returns null while searchesOutside_ is set.
    searchesOutside_ = true;
    UIComponent* next = focused->FindNextFocus(side);
    searchesOutside_ = false;
    return next != nullptr ? next : focused;
}

UIComponent* UIPageSlider::FindOnPages(UIComponent& focused, FocusSide side, size_t ownSlot) {
    const bool vertical = side == FOCUS_UP || side == FOCUS_DOWN;
    if (vertical != MainAxis().IsVertical()) {
        return nullptr;
    }
    const bool forwards = (side == FOCUS_RIGHT || side == FOCUS_DOWN) != IsMirrored();
    GetSceneRoot()->Update();  // an earlier key may have turned the page since the last frame
    // The user may hold an arrow key down to move the cursor to the end of a text, and then go on
    // typing. This must not lead into a text on the next page.
    const bool movesTextCursor = CanMoveTextCursor(focused, vertical);
    // In circular mode, the window may contain the page of `focused` several times. The search ends
    // when it comes to that page again.
    const auto isToBeSearched = [&](size_t slot) {
        return slot < itemInfos_.size() &&
               (slot == ownSlot || Wrap(baseItem_ + slot) != Wrap(baseItem_ + ownSlot));
    };
    for (size_t slot = ownSlot; isToBeSearched(slot); slot += forwards ? 1 : -1) {
        UIComponentContainer* page = GetContainer(slot);
        UIComponent* next =
            page != nullptr ? page->FindNearestFocusableComponent(&focused, side) : nullptr;
        if (next != nullptr) {
            const bool leadsToOtherText =
                slot != ownSlot && movesTextCursor && next->isCurrentViewEditable();
            return leadsToOtherText ? &focused : next;
        }
    }
    return nullptr;
}

size_t UIPageSlider::FindSlotOf(UIComponent& component) const {
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        const UIComponentContainer* container = GetContainer(slot);
        if (container != nullptr && container->HasChild(&component)) {
            return slot;
        }
    }
    return itemInfos_.size();
}

void UIPageSlider::RequestChildFocus(UIComponent& child, UIComponent* focused) {
    UIStackLayout::RequestChildFocus(child, focused);
    // When the provider removes a page, the focus in it goes to another component. The slots are
    // not up to date at that time.
    if (focused == nullptr || providerCalls_ > 0) {
        return;
    }
    const size_t slot = FindSlotOf(*focused);
    if (slot < itemInfos_.size() && slot != currentSlot_) {
        SetCurrentItem(Wrap(baseItem_ + slot), /*smooth=*/true);
    }
}

// The window. -------------------------------------------------------------------------------------

void UIPageSlider::UpdateSlotCount() {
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
        // As many pages before the item as after it, except at the first and the last page.
        item = std::min(item, count - 1);
        baseItem_ = std::min(item - std::min(item, limit_), count - itemInfos_.size());
        currentSlot_ = item - baseItem_;
    }
}

void UIPageSlider::RebuildWindow(size_t item) {
    const PageFocus focus(*this);
    FreeContainers();
    UpdateSlotCount();
    UpdateBaseItemIndex(item);
    RequestLayout();
    FillContainers();
}

void UIPageSlider::TurnToPage(size_t item, int64_t step) {
    const size_t oldBase = baseItem_;
    const bool hadFocus = HasFocus() || FindLostFocus(*this) != nullptr;
    UpdateBaseItemIndex(item);
    ShiftWindow(circular_ ? step : static_cast<int64_t>(baseItem_ - oldBase));
    if (CancelPendingFocusOfOtherPages() || hadFocus) {
        MoveFocusToCurrentPage();
    }
    listeners_.NotifyPageSelected(GetCurrentItem());
}

bool UIPageSlider::CancelPendingFocusOfOtherPages() {
    bool hadRequests = false;
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        UIComponentContainer* const page = slot != currentSlot_ ? GetContainer(slot) : nullptr;
        hadRequests |= page != nullptr && CancelPendingFocus(*page);
    }
    return hadRequests;
}

void UIPageSlider::MoveFocusToCurrentPage() {
    UIComponentContainer* const page = GetCurrentContainer();
    UIComponentContainer* const root = GetSceneRoot();
    if (page == nullptr || root == nullptr) {
        return;
    }
    const UIComponent* const pending = root->FindPendingFocus();
    if (pending != nullptr && !pending->HasFocus()) {
        return;  // another component is about to get the focus
    }
    UIComponent* const focused = root->FindFocus();
    const bool isBlocked = IsInBlockedPage(*this);  // then only the place of the focus moves
    const bool isOutside =
        !isBlocked && focused != nullptr && focused != root && !holder_->HasChild(focused);
    if (isOutside || page->HasChild(focused) || FindLostFocus(*page) != nullptr) {
        return;  // the focus is outside the slider, or on the current page, or will return there
    }
    const SharedDataPointer<UIComponent> first(FindFirstFocusable());
    if (focused != nullptr && !isBlocked) {
        focused->ClearFocus();
    }
    WindowFocus::StartKeysFrom(*this);
    // The user has not chosen this component. If it is a text, it must not get what is typed.
    if (first && !first->isCurrentViewEditable()) {
        WindowFocus::Give(*first, FocusCause::SUCCESSOR);
    }
}

UIComponent* UIPageSlider::FindFirstFocusable() {
    UIComponentContainer* const page = GetCurrentContainer();
    std::vector<UIComponent*> order;
    if (page != nullptr) {
        page->GetFocusableList(order, /*current=*/nullptr);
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
    // No page stays in the window, or there are fewer containers than slots.
    if (steps >= count || GetContainer(count - 1) == nullptr) {
        refill();
        return;
    }

    // The container of each page that leaves the window moves to the other end, where a new page
    // enters. If the window contains every page of a circular slider equally often, this is the
    // same page, which stays in its container.
    const bool staysInContainer = circular_ && itemCount_ > 0 && count % itemCount_ == 0;
    const size_t from = shift > 0 ? 0 : count - 1;
    const size_t to = count - 1 - from;
    for (size_t step = 0; step < steps; ++step) {
        if (!staysInContainer) {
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
    // Of the new pages, the one nearest to the current page is created first.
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
    // While a change is pending, the page may no longer exist.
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
    if (isVacant()) {  // StartUpdate may have changed the provider or the window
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

    // InstantiateItem may have moved the page to another slot, or out of the window.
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
        container.RemoveRemoveAllComponents();  // the new provider has not created a page yet
    }
}

void UIPageSlider::FreeContainer(size_t slot) {
    const ItemInfo info =
        slot < itemInfos_.size() ? std::exchange(itemInfos_[slot], {}) : ItemInfo();
    UIPageSliderProvider* const provider = provider_.Get();
    UIComponentContainer* const container = GetContainer(slot);
    // BuildPage removes a page that is not complete yet.
    const bool isComplete = info.position != NO_ITEM && info.build == 0;
    if (!isComplete || provider == nullptr || container == nullptr) {
        return;
    }
    ++providerCalls_;
    provider->StartUpdate(*container);
    if (!IsEnabled()) {
        container->SetEnabled(true);  // the provider may keep the page, and add it again later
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
