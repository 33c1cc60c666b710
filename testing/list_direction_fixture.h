#pragma once

#include <functional>
#include <memory>
#include <ostream>
#include <vector>

#include "gtest/gtest.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {

/// The axis, the order and the layout direction of a list.
struct ListDirection {
    const char* name;
    bool vertical = false;
    bool reverse = false;
    bool rtl = false;
    int sign = 1;  // 1 if coordinates grow with the position of an item, or else -1
};

inline constexpr ListDirection LIST_DIRECTIONS[] = {
    {.name = "Column", .vertical = true},
    {.name = "ReversedColumn", .vertical = true, .reverse = true, .sign = -1},
    {.name = "RtlColumn", .vertical = true, .rtl = true},
    {.name = "Row"},
    {.name = "ReversedRow", .reverse = true, .sign = -1},
    {.name = "RtlRow", .rtl = true, .sign = -1},
    {.name = "ReversedRtlRow", .reverse = true, .rtl = true},
};

inline void PrintTo(const ListDirection& direction, std::ostream* out) {
    *out << direction.name;
}

/// Gives the list of the fixture `Base` the direction of the test's parameter. `Base` derives from
/// ListFixtureWith and has the functions `int Scroll(int distance)` and `void Jump(int position,
/// int offset)`.
///
/// Paddings, margins and insets differ between opposite sides, so that a test notices when two
/// sides are confused. The paddings leave 70 x 70 pixels for the items.
template <typename Base>
class ListDirectionFixture : public Base, public testing::WithParamInterface<ListDirection> {
protected:
    static constexpr Sides PADDING{4, 12, 26, 18};
    static constexpr Sides MARGINS{1, 2, 3, 1};
    static constexpr Sides INSETS{2, 1, 3, 5};
    static constexpr int AROUND_ITEM = 9;  // sum of margins and insets; the same on both axes

    /// Puts INSETS around each item.
    struct Spacer : UIListAdornment {
        void GetItemOffsets(UIAround* offsets, UIComponent*, UIListComponent*,
                            std::shared_ptr<UIState>) override {
            *offsets = INSETS;
        }
    };

    ListDirectionFixture() {
        if (!direction_.vertical) {
            this->MakeHorizontal();
        }
        this->manager_.SetReverseLayoutChild(direction_.reverse);
        this->list_.SetLayoutDirection(direction_.rtl ? LAYOUT_DIRECTION_RTL
                                                      : LAYOUT_DIRECTION_LTR);
        this->list_.SetPadding(PADDING.left, PADDING.top, PADDING.right, PADDING.bottom);
        this->list_.AddListAdornment(&spacer_);
        this->provider_.makeView = [](int) {
            UIMarginLayoutConfig config(0, 0);
            config.SetMargins(MARGINS.left, MARGINS.top, MARGINS.right, MARGINS.bottom);
            auto view = std::make_unique<ItemView>();
            view->SetLayoutConfig(&config);
            return view;
        };
    }

    /// Returns the area of the item with its margins and insets, counted from the paddings.
    static Area OuterAreaOf(const UIComponent& item) {
        const Area inner = AreaOf(item);
        return {inner.x - PADDING.left - MARGINS.left - INSETS.left,
                inner.y - PADDING.top - MARGINS.top - INSETS.top, inner.width + AROUND_ITEM,
                inner.height + AROUND_ITEM};
    }

    /// Expects that the area of item `first`, with which the list begins, depends only on the
    /// current padding, and not on earlier ones.
    void ExpectItemFollowsPadding(int first) {
        const Sides paddings[] = {
            PADDING, {24, 12, 26, 18}, {4, 32, 26, 18}, {4, 12, 46, 18}, {4, 12, 26, 38}};
        const auto setPadding = [&](const Sides& padding) {
            this->list_.SetPadding(padding.left, padding.top, padding.right, padding.bottom);
        };
        const auto drawWith = [&](const Sides& padding) {
            setPadding(padding);
            this->Draw();
            return AreaOf(this->View(first));
        };
        for (const Sides& padding : paddings) {
            // A list that is filled anew shows what is right.
            setPadding(padding);
            this->list_.SetProvider(nullptr);
            this->Show();
            const Area expected = AreaOf(this->View(first));
            for (const Sides& earlier : paddings) {
                drawWith(earlier);
                EXPECT_EQ(drawWith(padding), expected)
                    << "padding " << &padding - paddings << " after " << &earlier - paddings;
            }
        }
    }

    /// A change of the data, for ExpectAfterChanges.
    struct Change {
        int first;  // the position of the first visible item before the change
        std::function<void()> make;
        const char* shown;  // what `describe` returns after the change
    };
    /// For each change, calls `show`, scrolls the item `first` to `offset` from the padding, makes
    /// the change, and expects that `describe` then returns `shown`. Item 0 stays at the padding.
    /// Runs all changes without an item animation, and then with one.
    template <typename Show, typename Describe>
    void ExpectAfterChanges(const std::vector<Change>& changes, const Show& show,
                            const Describe& describe, int offset = -5) {
        for (const bool animated : {false, true}) {
            this->list_.SetItemAnimation(animated ? &this->animation_ : nullptr);
            for (const Change& change : changes) {
                show();
                this->Jump(change.first, change.first > 0 ? offset : 0);
                change.make();
                this->Draw();
                this->animation_.EndAnimations();
                EXPECT_EQ(describe(), change.shown)
                    << "change " << &change - changes.data() << (animated ? ", animated" : "");
            }
        }
    }

    /// Scrolls by `distance` pixels towards higher positions. Returns how far the list has scrolled
    /// in that direction.
    int ScrollForward(int distance) {
        return direction_.sign * this->Scroll(direction_.sign * distance);
    }

    const ListDirection direction_ = GetParam();
    Spacer spacer_;
};

}  // namespace KIVO::QOR
