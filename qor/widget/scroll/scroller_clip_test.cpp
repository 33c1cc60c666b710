// Tests that scrollers clip their content, even the parts of it that do not clip themselves, such
// as shadows and badges.

#include <algorithm>

#include "qor/component/ui_relief.h"
#include "qor/element/shadow_element.h"
#include "qor/layer/ui_color_layer.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/badge/ui_event_badge.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/pager/ui_page_flipper.h"
#include "qor/widget/pager/ui_page_slider.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "qor/widget/scroll/ui_tab_list.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

const RectT<int> SCROLLER_RECT(30, 30, 40, 40);

template <typename Container>
class ScrollerClipTest : public RootFixture {};

using Scrollers = testing::Types<UIScrollView, UINestedScrollView, UITabList, UIListComponent,
                                 UIListContainer, UIPageSlider, UIPageFlipper>;
TYPED_TEST_SUITE(ScrollerClipTest, Scrollers);

TYPED_TEST(ScrollerClipTest, ContentIsClippedUnlessClipIsOff) {
    TypeParam& scroller = this->template Add<TypeParam>(this->root_, SCROLLER_RECT);

    // The content does not clip itself, and reaches 20 pixels beyond the scroller on each side.
    UIColorLayer& content = this->template Make<UIColorLayer>();
    content.deletedWithParent = false;
    content.SetBackgroundColor(Colors::RgbPalette::Red());
    content.SetRect({-20, -20, 80, 80});
    content.SetClipEnable(false);
    scroller.AddLayer(content);

    for (const bool clips : {true, false, true}) {
        scroller.SetClipEnabled(clips);
        this->RunUntilIdle();
        EXPECT_EQ(std::ranges::count(this->received.last.pixels, SK_ColorRED),
                  clips ? 40 * 40 : 80 * 80);
    }
    scroller.RemoveLayer(content);
}

class CardsTest : public RootFixture {
protected:
    /// Returns whether anything but the white root is visible in this part of the window.
    bool IsPainted(const RectT<int>& part) {
        RunUntilIdle();
        for (int i = 0; i < part.width * part.height; ++i) {
            if (received.At(part.x + i % part.width, part.y + i / part.width) != SK_ColorWHITE) {
                return true;
            }
        }
        return false;
    }

    /// Returns the smallest rectangle around all pixels of this colour.
    RectT<int> PaintedRect(SkColor color) {
        RunUntilIdle();
        RectT<int> painted;
        for (int i = 0; i < SIZE * SIZE; ++i) {
            if (received.last.pixels[i] == color) {
                const RectT<int> pixel(i % SIZE, i / SIZE, 1, 1);
                painted = painted.IsEmpty() ? pixel : painted.JoinRect(pixel);
            }
        }
        return painted;
    }
};

TEST_F(CardsTest, ScrollerClipsShadowsAndBadgesButContainerDoesNot) {
    const RectT<int> title(0, 0, 100, 30);
    auto& view = Add<UIScrollView>(root_, {20, 30, 60, 60});
    auto& column = Add<UIComponentContainer>(view, {0, 0, 60, 200});
    Add<UIComponent>(column, {0, 0, 10, 200});  // makes the column long enough to scroll
    auto& row = Add<UIComponentContainer>(column, {10, 20, 40, 30});
    auto& card = Add<UIComponent>(row, {0, 0, 40, 30});
    Paint(card, SK_ColorRED);
    card.GetRelief().SetShadowEffectParams(/*elevation=*/8, /*ambientAlpha=*/1, /*spotAlpha=*/1,
                                           /*offsetY=*/0);
    Paint(Add<UIEventBadge>(column, {0, 20, 5, 10}), SK_ColorBLUE);

    // The card lies at (30, 50), and its shadow exceeds its row. The badge lies at (20, 50).
    EXPECT_TRUE(IsPainted({27, 52, 3, 26})) << "the shadow, beside the row of its card";
    EXPECT_EQ(received.At(22, 55), SK_ColorBLUE);

    // The card and the badge move up to the title, which is above the view.
    for (const int scroll : {25, 40, 52}) {
        view.ScrollTo(0, scroll);
        EXPECT_FALSE(IsPainted(title)) << scroll;
        EXPECT_EQ(column.GetTop(), -scroll);
    }
}

TEST_F(CardsTest, ScaledCardWithoutClipExceedsScroller) {
    const RectT<int> aboveStrip(0, 0, 100, 20);
    auto& page = Add<UIComponentContainer>(root_, {0, 10, 100, 80});
    auto& strip = Add<UIScrollView>(page, {10, 20, 80, 40});
    auto& column = Add<UIComponentContainer>(strip, {0, 0, 80, 200});
    Add<UIComponent>(column, {0, 0, 10, 200});  // makes the column long enough to scroll
    auto& card = Add<UIComponent>(column, {20, 0, 40, 40});
    Paint(card, SK_ColorRED);
    card.SetScaleX(1.5f);
    card.SetScaleY(1.5f);

    // The scaled card is 60 x 60, and the strip 40 high.
    EXPECT_EQ(PaintedRect(SK_ColorRED), RectT<int>(20, 30, 60, 40));
    card.SetClipEnabled(false);
    EXPECT_EQ(PaintedRect(SK_ColorRED), RectT<int>(20, 20, 60, 60));
    card.GetRelief().SetShadowEffectParams(/*elevation=*/8, /*ambientAlpha=*/1, /*spotAlpha=*/1,
                                           /*offsetY=*/0);
    EXPECT_TRUE(IsPainted({20, 81, 60, 3})) << "the shadow of the card";

    // Without its clip, the card is visible outside the strip as long as a part of it is inside.
    strip.ScrollTo(0, 30);
    EXPECT_EQ(PaintedRect(SK_ColorRED),
              RectT<int>(20, -10, 60, 60).IntersectRect({0, 0, 100, 100}));
    strip.ScrollTo(0, 60);
    EXPECT_FALSE(IsPainted(aboveStrip)) << "the card is wholly above the strip";

    // With its clip, the strip cuts it off again.
    strip.ScrollTo(0, 0);
    card.SetClipEnabled(true);
    EXPECT_EQ(PaintedRect(SK_ColorRED), RectT<int>(20, 30, 60, 40));
}

}  // namespace
}  // namespace KIVO::QOR
