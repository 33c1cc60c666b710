#pragma once

#include <functional>
#include <memory>
#include <ostream>
#include <vector>

#include "qor/list/recycle/ui_list_adornment.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {

/// A direction in which a list runs.
struct ListWay {
    const char* name;
    bool vertical;
    bool reverse;
    bool rtl;
    int sign;  // 1 where positions rise with the coordinates
};

inline constexpr ListWay LIST_WAYS[] = {
    {"Column", true, false, false, 1},        {"ReversedColumn", true, true, false, -1},
    {"RtlColumn", true, false, true, 1},      {"Row", false, false, false, 1},
    {"ReversedRow", false, true, false, -1},  {"RtlRow", false, false, true, -1},
    {"ReversedRtlRow", false, true, true, 1},
};

inline void PrintTo(const ListWay& offset, std::ostream* out) {
    *out << offset.name;
}

/// Turns the list of `Base`, a list fixture with `int Scroll(int)`, the way of the test's
/// parameter. Paddings, margins and insets differ on all sides; the paddings leave 70 x 70 pixels.
template <typename Base>
class ListWayFixture : public Base, public testing::WithParamInterface<ListWay> {
protected:
    static constexpr Sides PADDING{4, 12, 26, 18};
    static constexpr Sides MARGINS{1, 2, 3, 1};
    static constexpr Sides INSETS{2, 1, 3, 5};
    static constexpr int AROUND_ITEM = 9;  // margins and insets, on either axis

    struct Spacer : UIListAdornment {
        void GetItemOffsets(UIAround* offsets, UIComponent*, UIListComponent*,
                            std::shared_ptr<UIState>) override {
            *offsets = INSETS;
        }
    };

    ListWayFixture() {
        if (!way_.vertical) {
            this->MakeHorizontal();
        }
        this->manager_.SetReverseLayoutChild(way_.reverse);
        this->list_.SetLayoutDirection(way_.rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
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

    /// A list that begins with this item keeps it at its padding, whichever one changes.
    void ExpectToStayAt(int first) {
        const Sides paddings[] = {
            PADDING, {24, 12, 26, 18}, {4, 32, 26, 18}, {4, 12, 46, 18}, {4, 12, 26, 38}};
        const auto showWith = [&](const Sides& padding, bool anew) {
            this->list_.SetPadding(padding.left, padding.top, padding.right, padding.bottom);
            if (anew) {
                this->list_.SetProvider(nullptr);
                this->Show();
            }
            this->Draw();
            return AreaOf(this->View(first));
        };
        for (const Sides& padding : paddings) {
            const Area fresh = showWith(padding, true);
            for (const Sides& other : paddings) {
                showWith(other, false);
                EXPECT_EQ(showWith(padding, false), fresh)
                    << &padding - paddings << " after " << &other - paddings;
            }
        }
    }

    struct Change {
        int first;  // the item from which the list shows, 5 pixels of which have gone
        std::function<void()> make;
        const char* shown;
    };
    /// What shows after each change of a list that is `show`n anew.
    template <typename Show, typename Describe>
    void ExpectAfter(const std::vector<Change>& changes, const Show& show,
                     const Describe& describe) {
        for (const bool animated : {false, true}) {
            this->list_.SetItemAnimation(animated ? &this->animation_ : nullptr);
            for (const Change& change : changes) {
                show();
                this->Jump(change.first, change.first > 0 ? -5 : 0);
                change.make();
                this->Draw();
                this->animation_.EndAnimations();
                EXPECT_EQ(describe(), change.shown)
                    << &change - changes.data() << (animated ? ", animated" : "");
            }
        }
    }

    /// To higher positions.
    int Forward(int distance) { return way_.sign * this->Scroll(way_.sign * distance); }

    const ListWay way_ = GetParam();
    Spacer spacer_;
};

}  // namespace KIVO::QOR
