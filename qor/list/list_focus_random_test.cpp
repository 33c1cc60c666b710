// A button in a list has the focus while the data change at random, also during animations. No
// other button may get the focus, and the next Tab must start from that button.
#include <compare>
#include <ostream>
#include <set>
#include <sstream>
#include <type_traits>

#include "gtest/gtest.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "testing/lane_pattern.h"
#include "testing/list_random_fixture.h"

namespace KIVO::QOR {
namespace {

struct ItemWithButtons : ItemView {
    ItemWithButtons() {
        for (UIComponent& button : buttons) {
            button.SetFocusable(UIComponent::FOCUSABLE);
            button.SetPosition({static_cast<int>(GetChildCount()) * 6, 0});
            button.SetWidth(5);
            button.SetHeight(5);
            AddComponent(&button);
        }
    }

    UIComponent buttons[2];
};

template <typename Manager>
class ListFocusRandomTest : public ListRandomFixture<Manager> {
protected:
    using Fixture = ListRandomFixture<Manager>;
    using Fixture::AnyPosition;
    using Fixture::Count;
    using Fixture::RandomBetween;

    struct Button {
        int64_t itemId;
        int index;  // 0 or 1: its place in the item

        auto operator<=>(const Button&) const = default;
        friend std::ostream& operator<<(std::ostream& out, const Button& button) {
            return out << button.itemId << "." << button.index;
        }
    };
    static constexpr Button NONE{-1, 0};

    ListFocusRandomTest() {
        this->Window().SetTouchMode(false);
        this->provider_.makeView = [](int) { return std::make_unique<ItemWithButtons>(); };
        this->provider_.onBind = [this](ItemOwner& owner, int) {
            for (int i = 0; i < 2; ++i) {
                ButtonsOf(owner)[i].SetEnabled(!disabled_.contains({owner.item.id, i}));
            }
        };
        if constexpr (std::is_same_v<Manager, UIListGridLayoutManager>) {
            this->manager_.SetLaneInfoHelper(&lanes_);
        }
        if constexpr (!std::is_same_v<Manager, UIListLinearLayoutManager>) {
            this->manager_.SetLaneCount(3);
        }
    }

    /// Shows new items. The lower five bits of the seed choose the settings: two of them here, and
    /// the others in SetUpFromSeed.
    void Begin(unsigned seed) {
        const bool isAnimated = (seed & 4) != 0;
        const bool hasItemIds = (seed & 8) != 0;
        this->list_.SetProvider(&noItems_);  // drops the items of the last seed
        this->provider_.SetHasUniqueIdentifier(hasItemIds);
        this->list_.SetItemAnimation(isAnimated ? &defaultAnimation_ : nullptr);
        this->SetUpFromSeed(seed);
        disabled_.clear();
        this->ShowItems(/*count=*/20, /*leastSize=*/12);  // so that both buttons fit into each
        this->list_.ScrollToPosition(RandomBetween(0, 10));
        this->RunUntilIdle();
    }

    static UIComponent* ButtonsOf(const ItemOwner& owner) {
        return static_cast<ItemWithButtons&>(*owner.view).buttons;
    }
    int PositionOf(int64_t id) const {
        const auto& items = this->provider_.items;
        return static_cast<int>(std::ranges::find(items, id, &ListItem::id) - items.begin());
    }
    bool IsInView(int64_t id) const {
        const RectT<int> listArea(0, 0, 100, 100);
        const ItemOwner* owner = this->FindOwner(id);
        return owner != nullptr && !this->list_.GetChildManager()->IsHidden(*owner->view) &&
               listArea.Overlaps(owner->view->GetRect());
    }

    Button FindFocusedButton() const {
        for (const bool hidden : {false, true}) {
            for (const ItemOwner* owner : this->OwnersIn(this->list_, hidden)) {
                for (int i = 0; i < 2; ++i) {
                    if (ButtonsOf(*owner)[i].IsFocused()) {
                        return {owner->item.id, i};
                    }
                }
            }
        }
        return NONE;
    }
    /// Returns the first button after this one that is not disabled, in the order of the data.
    Button FindNextEnabled(const Button& button) const {
        const int next = 2 * PositionOf(button.itemId) + button.index + 1;
        for (int i = next; i < 2 * Count(); ++i) {
            const Button candidate{this->provider_.items[i / 2].id, i % 2};
            if (!disabled_.contains(candidate)) {
                return candidate;
            }
        }
        return NONE;
    }

    /// Enables all buttons, and gives the focus to one that is shown.
    void FocusRandomButton() {
        disabled_.clear();
        this->provider_.Change(0, Count());
        this->RunUntilIdle();
        const std::vector<ItemOwner*> owners = this->OwnersIn(this->list_);
        const ItemOwner& owner = *owners[RandomBetween(0, std::ssize(owners) - 1)];
        chosen_ = {owner.item.id, RandomBetween(0, 1)};
        ASSERT_TRUE(ButtonsOf(owner)[chosen_.index].RequestFocus());
        this->RunUntilIdle();
        wasAlwaysInView_ = true;
        actionLog_.str("");
        actionLog_ << chosen_ << " of " << this->ShownItems() << ":";
    }

    void ChangeData() {
        VectorProvider& provider = this->provider_;
        const int chosen = PositionOf(chosen_.itemId);
        const int position = RandomBetween(0, 1) == 0 ? chosen : AnyPosition();
        switch (RandomBetween(0, 4)) {
            case 0: {
                const Button button{provider.items[position].id, RandomBetween(0, 1)};
                actionLog_ << " switch " << button;  // enables or disables it
                if (disabled_.erase(button) == 0) {
                    disabled_.insert(button);
                }
                return provider.Change(position);
            }
            case 1:
                actionLog_ << " insert " << position;
                return provider.Insert(position);
            case 2:
                actionLog_ << " move " << position;
                return provider.Move(position, AnyPosition());
            case 3:
                actionLog_ << " type " << position;
                provider.items[position].type ^= 1;  // so that the item gets another component
                return provider.Change(position);
            default:
                if (position != chosen) {  // the chosen button has to stay
                    actionLog_ << " remove " << position;
                    provider.Remove(position);
                }
        }
    }

    /// Expects that no other button has the focus, and notes whether the chosen one is in view.
    void CheckFrame() {
        const Button focused = FindFocusedButton();
        EXPECT_TRUE(focused == chosen_ || focused == NONE) << focused;
        wasAlwaysInView_ = wasAlwaysInView_ && IsInView(chosen_.itemId);
    }

    /// Expects that Tab leads to the button after the chosen one. If there is none, or if the
    /// chosen button was out of view meanwhile, Tab may lead to any other.
    void ExpectTabToStartFromChosen() {
        const Button next = FindNextEnabled(chosen_);
        this->root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
        this->RunUntilIdle();
        const Button focused = FindFocusedButton();
        EXPECT_TRUE(focused == next || next == NONE || !wasAlwaysInView_) << focused;
    }

    VectorProvider noItems_;
    LanePattern lanes_{{1, 1, 2, 1, 1, 1, 3}};
    UIDefaultItemAnimation defaultAnimation_;
    std::set<Button> disabled_;
    Button chosen_ = NONE;          // the button that was given the focus
    bool wasAlwaysInView_ = true;   // the item with the chosen button
    std::ostringstream actionLog_;  // for the messages of failures
};

using Managers = testing::Types<UIListLinearLayoutManager, UIListGridLayoutManager,
                                UIListStaggeredGridLayoutManager>;
TYPED_TEST_SUITE(ListFocusRandomTest, Managers);

TYPED_TEST(ListFocusRandomTest, FocusAndStartOfTabStayAtButtonWhenDataChange) {
    for (unsigned seed = 0; seed < 64; ++seed) {
        this->Begin(seed);
        for (int round = 0; round < 10; ++round) {
            this->FocusRandomButton();
            for (int changes = this->RandomBetween(1, 4); changes > 0; --changes) {
                this->ChangeData();
                for (int frames = this->RandomBetween(0, 20); frames > 0; --frames) {
                    this->Tick();
                    this->CheckFrame();
                }
            }
            this->RunUntilIdle([this] { this->CheckFrame(); });
            this->ExpectTabToStartFromChosen();
            ASSERT_FALSE(this->HasFailure())
                << "seed " << seed << ", round " << round << ": " << this->actionLog_.str();
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
