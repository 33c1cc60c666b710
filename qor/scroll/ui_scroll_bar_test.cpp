#include "qor/scroll/ui_scroll_bar.h"

#include "gtest/gtest.h"
#include "qor/scroll/rounded_scroll_bar.h"

namespace KIVO::QOR {
namespace {

const ShapeElement& Thumb(const UIScrollBar& bar) {
    return *UIScrollBar::GetShapeElementFrom(&bar.GetThumbLayer());
}

const ShapeElement& Track(const UIScrollBar& bar) {
    return *UIScrollBar::GetShapeElementFrom(&bar.GetTrackLayer());
}

TEST(ScrollBar, ThumbShowsOffsetAndExtent) {
    // The bars are 300 long and 10 thick.
    const struct {
        int range, offset, extent, position, length;
    } cases[] = {{1000, 500, 100, 150, 30},
                 {100'000, 0, 100, 0, 10},  // never shorter than the bar is thick
                 {200, 0, 100, 0, 300},     // the content is shorter than the bar
                 {0, 50, 100, 0, 300},      // there is no content
                 // The shortest thumb lies on the track also at the end of the content.
                 {100'000, 99'900, 100, 290, 10},
                 // Offset and extent multiplied by 300 do not fit into an int.
                 {2'000'000'000, 1'000'000'000, 400'000'000, 150, 60}};
    VerticalScrollBar vertical;
    HorizontalScrollBar horizontal;
    for (const auto& [range, offset, extent, position, length] : cases) {
        vertical.SetParameters({90, 0, 10, 300}, range, offset, extent, /*rtl=*/false);
        horizontal.SetParameters({0, 90, 300, 10}, range, offset, extent, /*rtl=*/false);
        EXPECT_EQ(vertical.GetThumbLayer().GetRect(), RectT(0, position, 10, length));
        EXPECT_EQ(horizontal.GetThumbLayer().GetRect(), RectT(position, 0, length, 10));
    }
}

TEST(ScrollBar, DraggedThumbMovesContentInOppositeDirection) {
    VerticalScrollBar bar;
    bar.SetParameters({90, 0, 10, 300}, /*range=*/2'000'000'000, /*offset=*/1'000'000'000,
                      /*extent=*/400'000'000, /*rtl=*/false);
    EXPECT_EQ(bar.CalcContentMove(7), -35);  // the content is 5 times as long as the view
}

TEST(ScrollBar, DraggedThumbMovesNoContentThatFits) {
    VerticalScrollBar bar;
    bar.SetParameters({90, 0, 10, 300}, /*range=*/300, /*offset=*/0, /*extent=*/300,
                      /*rtl=*/false);
    EXPECT_EQ(bar.CalcContentMove(7), 0);
}

TEST(ScrollBar, ApplyAlphaScalesColoursUntilBarIsHidden) {
    VerticalScrollBar bar;
    bar.SetColor(Colors::RgbColor(255, 0, 0, 200));
    bar.ApplyAlpha(51);  // a fifth of 255
    bar.ApplyAlpha(51);  // gives the same: it scales the colour that was set
    EXPECT_EQ(Thumb(bar).GetColors()[0], Colors::RgbColor(255, 0, 0, 200 / 5));
    EXPECT_EQ(Track(bar).GetColors()[0].GetAlpha(), 51);
    bar.Hide();
    EXPECT_EQ(Thumb(bar).GetColors()[0].GetAlpha(), 200);
}

TEST(ScrollBar, FadedBarStaysInvisibleWhenItsColoursChange) {
    VerticalScrollBar straight;
    VerticalRoundedScrollBar rounded;
    for (UIScrollBar* bar :
         {static_cast<UIScrollBar*>(&straight), static_cast<UIScrollBar*>(&rounded)}) {
        bar->ApplyAlpha(0);
        bar->SetColor(Colors::RgbColor(255, 0, 0));
        bar->SetBackgroundColor(Colors::RgbColor(0, 255, 0));
    }
    rounded.SetScrollBarStrokeWidth(7);
    EXPECT_EQ(Thumb(straight).GetColors()[0], Colors::RgbColor(255, 0, 0, 0));
    EXPECT_EQ(Track(straight).GetColors()[0], Colors::RgbColor(0, 255, 0, 0));
    EXPECT_EQ(Thumb(rounded).GetStrokeColor(), Colors::RgbColor(255, 0, 0, 0));
    EXPECT_EQ(Track(rounded).GetStrokeColor(), Colors::RgbColor(0, 255, 0, 0));
}

TEST(ScrollBar, RadiusIsIgnoredWhileCornersAreSquare) {
    VerticalScrollBar bar;
    bar.SetScrollRadius(5);
    bar.SetScrollRoundRect(true);
    EXPECT_EQ(Thumb(bar).GetCornerRadius(), 2);  // the default
    bar.SetScrollRadius(5);
    EXPECT_EQ(Thumb(bar).GetCornerRadius(), 5);
    EXPECT_EQ(Track(bar).GetCornerRadius(), 0);
    bar.SetScrollRoundRect(false);
    EXPECT_EQ(Thumb(bar).GetCornerRadius(), 0);
}

/// Where the arcs of a rounded bar lie, in degrees. The view is 200 long, and shows content of the
/// length `range` from `offset` on.
struct ArcCase {
    int range, offset;
    bool rtl;
    float trackStart, thumbStart, thumbSweep;
};

void ExpectArcs(RoundedScrollBar& bar, const ArcCase& c) {
    SCOPED_TRACE(testing::Message() << "range " << c.range << ", offset " << c.offset);
    bar.SetParameters({0, 0, 200, 200}, c.range, c.offset, /*extent=*/200, c.rtl);
    EXPECT_FLOAT_EQ(Track(bar).GetArcData().startAngle, c.trackStart);
    EXPECT_FLOAT_EQ(Thumb(bar).GetArcData().startAngle, c.thumbStart);
    EXPECT_FLOAT_EQ(Thumb(bar).GetArcData().sweepAngle, c.thumbSweep);
}

TEST(RoundedScrollBar, VerticalThumbMovesAlongTrack) {
    // The track begins at -55 degrees and sweeps over 110. With `rtl`, each angle a becomes
    // 180 - a. A quarter of 800 is in view, so the thumb sweeps over a quarter of the track.
    VerticalRoundedScrollBar bar;
    ExpectArcs(bar, {800, 0, /*rtl=*/false, -55, -55, 27.5f});
    ExpectArcs(bar, {800, 600, /*rtl=*/false, -55, 55 - 27.5f, 27.5f});
    // Half of the way from 235 to 152.5, where the thumb would begin at the end of the content.
    ExpectArcs(bar, {800, 300, /*rtl=*/true, 235, 193.75f, -27.5f});
    // The content fits into the view.
    ExpectArcs(bar, {100, 0, /*rtl=*/false, -55, -55, 110});
    ExpectArcs(bar, {200, 0, /*rtl=*/false, -55, -55, 110});
    // In a view of this length, the thumb sweeps over at least 0.1 degrees.
    ExpectArcs(bar, {10'000'000, 0, /*rtl=*/false, -55, -55, 0.1f});
}

TEST(RoundedScrollBar, HorizontalThumbHasWholeDegreesAndCountsFromLeft) {
    // The track begins at 145 degrees, on the left, and sweeps over -110. A quarter of that, 27.5,
    // is truncated to 27.
    HorizontalRoundedScrollBar bar;
    ExpectArcs(bar, {800, 600, /*rtl=*/false, 145, 145 - 110 + 27, -27});
    // With `rtl`, the track begins on the right, but offset 0 still is on the left, at 145.
    ExpectArcs(bar, {800, 0, /*rtl=*/true, 35, 145 - 27, 27});
    // Only the least sweep, 0.1 degrees in a view of this length, is not truncated.
    ExpectArcs(bar, {10'000'000, 0, /*rtl=*/false, 145, 145, -0.1f});
}

}  // namespace
}  // namespace KIVO::QOR
