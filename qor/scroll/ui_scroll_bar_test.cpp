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
    bar.SetParameters({90, 0, 10, 300}, /*range=*/300, /*offset=*/0, /*extent=*/300,
                      /*rtl=*/false);
    EXPECT_EQ(bar.CalcContentMove(7), 0);
}

TEST(ScrollBar, ApplyAlphaScalesColoursUntilBarIsHidden) {
    VerticalScrollBar bar;
    bar.SetColor(Colors::RgbColor(255, 0, 0, 200));
    bar.ApplyAlpha(51);  // a fifth of 255
    bar.ApplyAlpha(51);  // has no further effect: it also scales the colour that was set
    EXPECT_EQ(Thumb(bar).GetColors()[0], Colors::RgbColor(255, 0, 0, 200 / 5));
    EXPECT_EQ(Track(bar).GetColors()[0].GetAlpha(), 51);
    bar.Hide();
    EXPECT_EQ(Thumb(bar).GetColors()[0].GetAlpha(), 200);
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

TEST(RoundedScrollBar, ThumbMovesAlongTrack) {
    // The view is 200 long. The vertical track begins at -55 degrees and sweeps over 110, the
    // horizontal one begins at 145 and sweeps over -110. With `rtl`, each angle a becomes 180 - a,
    // but a horizontal offset still counts from the left.
    // The thumb takes the same part of the track as the view of the content, but at least 0.1
    // degrees. The horizontal bar truncates this part to whole degrees.
    VerticalRoundedScrollBar vertical;
    HorizontalRoundedScrollBar horizontal;
    const struct {
        RoundedScrollBar* bar;
        int range, offset;
        bool rtl;
        float trackStart, thumbStart, thumbSweep;
    } cases[] = {
        {&vertical, 800, 0, false, -55, -55, 27.5f},
        {&vertical, 800, 600, false, -55, 27.5f, 27.5f},
        {&vertical, 800, 300, true, 235, 193.75f, -27.5f},
        {&vertical, 100, 0, false, -55, -55, 110},
        {&vertical, 200, 0, false, -55, -55, 110},
        {&vertical, 10'000'000, 0, false, -55, -55, 0.1f},
        {&horizontal, 800, 600, false, 145, 62, -27},
        {&horizontal, 800, 0, true, 35, 118, 27},
        {&horizontal, 10'000'000, 0, false, 145, 145, -0.1f},
    };
    for (const auto& [bar, range, offset, rtl, trackStart, thumbStart, thumbSweep] : cases) {
        bar->SetParameters({0, 0, 200, 200}, range, offset, /*extent=*/200, rtl);
        EXPECT_FLOAT_EQ(Track(*bar).GetArcData().startAngle, trackStart);
        EXPECT_FLOAT_EQ(Thumb(*bar).GetArcData().startAngle, thumbStart);
        EXPECT_FLOAT_EQ(Thumb(*bar).GetArcData().sweepAngle, thumbSweep);
    }
}

}  // namespace
}  // namespace KIVO::QOR
