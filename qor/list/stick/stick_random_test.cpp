// Makes random changes to a list with a stick helper. Its items are cards, and a card or a button
// in it has the focus. After each change the list has to rest on a card, with the focused component
// in view. A layout without a change must not move anything.
#include <sstream>
#include <string>

#include "gtest/gtest.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/stick/ui_linear_stick_helper.h"
#include "testing/list_random_fixture.h"

namespace KIVO::QOR {
namespace {

struct Card : ItemView {
    Card() { AddComponent(&button); }

    UIComponent button;
};

class StickRandomTest : public ListRandomFixture<UIListLinearLayoutManager> {
protected:
    enum Act { KEY, INSERT, REMOVE, CHANGE, RESIZE, LAYOUT };
    /// The bits of a seed that choose the settings of this test. SetUpFromSeed uses three others.
    enum SeedBit : unsigned { IS_ANIMATED = 4, HAS_MARGINS = 8, HAS_BUTTONS = 32 };

    StickRandomTest() {
        Window().SetTouchMode(false);
        provider_.makeView = [](int) { return std::make_unique<Card>(); };
        provider_.onBind = [this](ItemOwner& owner, int) {
            const int inset = owner.item.size / 4;
            const Vector2<int> size = provider_.axis.Join(owner.item.size - 2 * inset, 50);
            UIComponent& button = static_cast<Card&>(*owner.view).button;
            button.SetPosition(provider_.axis.Join(inset, 10));
            button.SetWidth(size.x);
            button.SetHeight(size.y);
            button.SetFocusable(hasButtons_ ? UIComponent::FOCUSABLE : 0u);
            owner.view->SetFocusable(hasButtons_ ? 0u : UIComponent::FOCUSABLE);
            UIMarginLayoutConfig config(owner.view->GetLayoutConfig()->width,
                                        owner.view->GetLayoutConfig()->height);
            config.SetMargins(margin_, margin_, margin_, margin_);
            owner.view->SetLayoutConfig(&config);
        };
        helper_.BoundToListContainer(&list_);
    }

    /// Shows new items and focuses one of them. The seed chooses the settings of the list.
    void Begin(unsigned seed) {
        list_.SetProvider(&noItems_);  // removes the items of the seed before
        list_.SetItemAnimation((seed & IS_ANIMATED) != 0 ? &defaultAnimation_ : nullptr);
        SetUpFromSeed(seed);
        margin_ = (seed & HAS_MARGINS) != 0 ? 4 : 0;
        hasButtons_ = (seed & HAS_BUTTONS) != 0;
        helper_.SetStickType(STICK_TYPE_START + static_cast<int>(seed % 3));
        list_.SetWidth(100);
        list_.SetHeight(100);
        ShowItems(40, 10);
        list_.ScrollToPosition(AnyPosition());
        RunUntilIdle();
        const std::vector<ItemOwner*> owners = OwnersIn(list_);
        UIComponent& card = *owners[RandomBetween(0, std::ssize(owners) - 1)]->view;
        (hasButtons_ ? static_cast<Card&>(card).button : card).RequestFocus();
        RunUntilIdle();
        actionLog_.str("");
        actionLog_ << ShownItems() << ":";
    }

    /// Does what `act` names, at a random place, and waits until the list rests.
    void Do(Act act) {
        const int position = AnyPosition();
        const int size = RandomBetween(10, 45);
        provider_.itemSize = size;
        switch (act) {
            case KEY: {
                const int32_t keys[] = {KeyCode::DPAD_DOWN, KeyCode::DPAD_UP, KeyCode::DPAD_RIGHT,
                                        KeyCode::DPAD_LEFT};
                // Down or up in a column, right or left in a row.
                const int key = RandomBetween(0, 1) + provider_.axis.Of(2, 0);
                actionLog_ << " key " << key;
                root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, keys[key]));
                break;
            }
            case INSERT: {
                const int count = RandomBetween(1, 5);
                actionLog_ << " insert " << count << " at " << position;
                provider_.Insert(position, count);
                break;
            }
            case REMOVE:
                actionLog_ << " remove " << position;
                provider_.Remove(position);
                break;
            case CHANGE:
                actionLog_ << " change " << position;
                provider_.items[position].size = size;
                provider_.Change(position);
                break;
            case RESIZE:
                actionLog_ << " resize " << size + 50;
                provider_.axis.IsVertical() ? list_.SetHeight(size + 50)
                                            : list_.SetWidth(size + 50);
                break;
            case LAYOUT:
                actionLog_ << " layout";
                list_.RequestLayout();
        }
        RunUntilIdle();
    }

    std::vector<ItemOwner*> GetItemsInView() const {
        std::vector<ItemOwner*> owners = OwnersIn(list_);
        std::erase_if(owners, [this](const ItemOwner* owner) {
            return !list_.GetContentRect().Overlaps(owner->view->GetRect());
        });
        return owners;
    }
    /// Returns the id of the item with the focus if the focused component is fully in view, or else
    /// -1.
    int64_t FocusedItemInView() {
        for (const ItemOwner* owner : GetItemsInView()) {
            UIComponent* focused = owner->view->FindFocus();
            if (focused != nullptr &&
                list_.GetContentRect().Contains(list_.GetRectForFocus(*focused))) {
                return owner->item.id;
            }
        }
        return -1;
    }
    /// Returns whether a card is aligned. Also true near an end of the list: if the list can't
    /// scroll far enough there, no card need be aligned.
    bool RestsOnCard() {
        UIComponent* card = helper_.FindStickComponent(&manager_);
        Vector2<int> offset;
        helper_.CalculateDistanceToFinalStick(&manager_, card, &offset);
        return offset == Vector2<int>() || FindOwner(provider_.items.front().id) != nullptr ||
               FindOwner(provider_.items.back().id) != nullptr;
    }

    VectorProvider noItems_;
    int margin_ = 0;
    bool hasButtons_ = false;
    UIDefaultItemAnimation defaultAnimation_;
    UILinearStickHelper helper_;
    std::ostringstream actionLog_;  // what the test has done; printed if it fails
};

TEST_F(StickRandomTest, FocusedCardStaysInViewAndLayoutsMoveNothing) {
    constexpr unsigned SEEDS = 64 * 3;  // all combinations of the six bits and the stick types
    for (unsigned seed = 0; seed < SEEDS; ++seed) {
        Begin(seed);
        for (int round = 0; round < 10; ++round) {
            const int64_t focusedItem = FocusedItemInView();
            const auto act = static_cast<Act>(RandomBetween(KEY, LAYOUT));
            Do(act);

            // A key may move the focus. Everything else leaves it on its item.
            const bool stillExists =
                std::ranges::count(provider_.items, focusedItem, &ListItem::id) > 0;
            if (act == KEY) {
                EXPECT_NE(FocusedItemInView(), -1);
            } else if (stillExists) {
                EXPECT_EQ(FocusedItemInView(), focusedItem);
            }
            EXPECT_TRUE(RestsOnCard());

            const std::string before = Describe(GetItemsInView());
            Do(LAYOUT);
            EXPECT_EQ(Describe(GetItemsInView()), before);
            ASSERT_FALSE(HasFailure())
                << "seed " << seed << ", round " << round << ": " << actionLog_.str();
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
