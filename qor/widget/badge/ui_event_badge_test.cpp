#include "qor/widget/badge/ui_event_badge.h"

#include <tuple>
#include <utility>

#include "gmock/gmock.h"
#include "qor/device/barrierfree_records.h"
#include "qor/device/device_type.h"
#include "qor/element/state_element.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using Mode = UIEventBadge::ModeState;
using testing::HasSubstr;

/// A red badge in the top left corner of the window. Its counts consist of the letter A, which is
/// 10 wide and 20 high. Its padding is 1 on the left, 2 on the right, and 3 above and below. A pill
/// has 5 more on the left and right, so with n letters it is 1 + 5 + 10 * n + 5 + 2 wide.
class EventBadgeTest : public RootFixture {
protected:
    explicit EventBadgeTest(int deviceType = 0) : RootFixture(100, 100, /*density=*/1, deviceType) {
        badge_.InitEventBadge();
        Paint(badge_, SK_ColorRED);
        badge_.SetCountFont(&Testing::MakeBoxPaint().GetFont());
        badge_.SetCountSize(20);
        badge_.SetCountColor(Colors::RgbPalette::Black());
        badge_.SetMinWidth(7);
        badge_.SetMinHeight(9);
        badge_.SetPadding(1, 3, 2, 3);
        badge_.SetLeftRightPadding(5);
        badge_.SetMode(Mode::COUNT);
    }

    std::pair<int, int> Size() {
        Draw();
        return {badge_.GetWidth(), badge_.GetHeight()};
    }

    /// Shows a count with this number of letters, and returns the size of the badge.
    std::pair<int, int> SizeWith(int length) {
        badge_.SetCountFormat(std::u16string(length, u'A'));
        badge_.SetCount(badge_.GetCount() + 1);  // only a new count shows the new text
        return Size();
    }

    UIEventBadge& badge_ = Add<UIEventBadge>(root_, {0, 0, MATCH_CONTENT, MATCH_CONTENT});
};

/// A badge on a watch, where the circle also holds two characters.
struct WideCircleBadgeTest : EventBadgeTest {
    WideCircleBadgeTest() : EventBadgeTest(DeviceType::WATCH) {}
};

TEST_F(EventBadgeTest, BadgeIsCircleAroundOneLetterAndPillAroundMore) {
    // The circle is as wide as it is high: 3 + 20 + 3.
    for (const auto& [length, width] : {std::pair(1, 26), {2, 33}, {3, 43}, {1, 26}, {2, 33}}) {
        EXPECT_EQ(SizeWith(length), std::pair(width, 26));
        EXPECT_EQ(badge_.GetPaddingLeft(), length > 1 ? 1 + 5 : 1);  // a pill has 5 more
    }
}

TEST_F(EventBadgeTest, PillShowsTextBetweenItsPaddings) {
    SizeWith(2);
    // The two letters start at 6 and 16.
    EXPECT_EQ(received.At(3, 13), SK_ColorRED);
    EXPECT_EQ(received.At(9, 13), SK_ColorBLACK);
    EXPECT_EQ(received.At(19, 13), SK_ColorBLACK);
}

TEST_F(EventBadgeTest, PillGrowsWithItsAdditionalPadding) {
    EXPECT_EQ(SizeWith(2), std::pair(33, 26));
    badge_.SetLeftRightPadding(8);
    EXPECT_EQ(Size(), std::pair(39, 26));  // 3 more on each side
}

TEST_F(EventBadgeTest, DotHasMinimumSizeAndNoAdditionalPadding) {
    SizeWith(2);  // a pill at first
    badge_.SetMode(Mode::DOT);
    EXPECT_EQ(Size(), std::pair(7, 9));  // the minimum size
    EXPECT_EQ(badge_.GetPaddingRight(), 2);
}

TEST_F(EventBadgeTest, PillKeepsAdditionalPaddingWhenPaddingIsSet) {
    // The first two set 3 on the left and 4 on the right. The last sets what the getters return,
    // which includes the additional padding: it must not be added again.
    const std::function<void()> settings[] = {
        [&] { badge_.SetPadding(3, 4, 4, 4); },
        [&] { badge_.SetPaddingRelative(3, 4, 4, 4); },
        [&] { badge_.SetPadding(badge_.GetPaddingLeft(), 4, badge_.GetPaddingRight(), 4); },
    };
    for (const auto& set : settings) {
        SizeWith(2);  // makes the badge a pill
        set();
        EXPECT_EQ(Size(), std::pair(20 + 3 + 4 + 2 * 5, 4 + 20 + 4));

        SizeWith(1);  // a circle, without the additional padding
        EXPECT_EQ(std::pair(badge_.GetPaddingLeft(), badge_.GetPaddingRight()), std::pair(3, 4));
    }
}

TEST_F(WideCircleBadgeTest, CircleHoldsTwoCharactersOnWatch) {
    for (const auto& [length, width] : {std::pair(2, 26), {3, 43}, {2, 26}}) {
        EXPECT_EQ(SizeWith(length), std::pair(width, 26));
        EXPECT_EQ(badge_.GetPaddingLeft(), length > 2 ? 1 + 5 : 1);
    }
}

TEST_F(EventBadgeTest, BadgeKeepsFixedSize) {
    badge_.SetHeight(40);
    EXPECT_EQ(SizeWith(1), std::pair(40, 40));
    badge_.SetWidth(30);
    EXPECT_EQ(SizeWith(4), std::pair(30, 40));
    badge_.SetHeight(MATCH_CONTENT);
    EXPECT_EQ(SizeWith(0), std::pair(30, 9));  // the minimum height
}

TEST_F(EventBadgeTest, BadgeTakesSizeOfLayoutConfiguration) {
    for (const auto& [width, height, size] : {std::tuple(30, 40, std::pair(30, 40)),
                                              {MATCH_CONTENT, 50, std::pair(50, 50)},
                                              {MATCH_PARENT, MATCH_CONTENT, std::pair(100, 26)}}) {
        const UILayoutConfig config(width, height);
        badge_.SetLayoutConfig(&config);
        EXPECT_EQ(SizeWith(1), size);
    }
}

TEST_F(EventBadgeTest, BadgeShowsMaximumWithPlusForHigherCount) {
    badge_.SetCountFormat(u"count");
    badge_.SetMaxCountFormat(u"max");
    EXPECT_EQ(badge_.GetShownText(), u"") << "a new text is shown only after the next change";

    badge_.SetCount(99);  // the default maximum
    EXPECT_EQ(badge_.GetShownText(), u"count");
    badge_.SetMaxCount(98);
    EXPECT_EQ(badge_.GetShownText(), u"max+");
}

TEST_F(EventBadgeTest, InvalidValuesAreLoggedAndChangeNothing) {
    badge_.SetMaxCountFormat(u"max");
    badge_.SetCount(100);  // more than the default maximum

    EXPECT_THAT(CaptureLog([&] { badge_.SetCount(-1); }), HasSubstr("count is negative"));
    EXPECT_THAT(CaptureLog([&] { badge_.SetMaxCount(-1); }), HasSubstr("maxCount is negative"));
    EXPECT_THAT(CaptureLog([&] { badge_.SetMode(Mode{2}); }), HasSubstr("mode[2] is invalid"));
    EXPECT_THAT(CaptureLog([&] { badge_.SetLeftRightPadding(-1); }),
                HasSubstr("padding is negative"));
    EXPECT_EQ(badge_.GetShownText(), u"max+");
    EXPECT_EQ(badge_.GetPaddingLeft(), 1 + 5);
}

TEST_F(EventBadgeTest, BadgeHasNoAccessibilityDescription) {
    badge_.SetBarrierfreeDescription(L"unread");
    badge_.SetClickable(true);
    BarrierfreeNodeInfo info;
    info.selected = info.clickable = true;
    badge_.InitBarrierfreeNodeInfoImpl(info);
    EXPECT_FALSE(info.selected || info.clickable);
    EXPECT_TRUE(info.description.empty());
}

TEST_F(EventBadgeTest, OnlyShapeBackgroundTakesColor) {
    const auto blue = Colors::RgbColor::FromArgbInt(SK_ColorBLUE);
    Draw();
    badge_.SetElementColor(blue);
    Draw();
    EXPECT_EQ(received.At(3, 3), SK_ColorBLUE);
    for (Element* background : std::initializer_list<Element*>{&Make<StateElement>(), nullptr}) {
        badge_.SetBackground(background);
        badge_.SetElementColor(blue);
        EXPECT_EQ(static_cast<SkColor>(badge_.GetElementColor().AsArgbInt()), SK_ColorWHITE);
    }
}

}  // namespace
}  // namespace KIVO::QOR
