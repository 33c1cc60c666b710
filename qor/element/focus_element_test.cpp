#include "qor/element/focus_element.h"

#include <chrono>
#include <tuple>

#include "gtest/gtest.h"
#include "testing/element_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

/// An outline around the whole window of 100 x 100 pixels. A part of it, the band, is bright.
class FocusTest : public ElementFixture {
protected:
    FocusTest() { Show(focus_); }

    FocusElement focus_;
};

TEST_F(FocusTest, InvalidStrokeWidthAndRadiiAreIgnored) {
    focus_.SetStrokeWidth(0);
    EXPECT_EQ(focus_.GetStrokeWidth(), 6);
    focus_.SetCornerRadii({30, 30, 30});  // each corner needs two values
    EXPECT_TRUE(focus_.GetCornerRadii().empty());
}

TEST_F(FocusTest, DrawsBandAndOutline) {
    constexpr SkColor DIM = 0xFF404040;  // white with the boundary alpha, on black
    focus_.SetBoundaryAlpha(0x40);
    focus_.SetFadeInAlpha(0xFF);
    // The band lies at the top and the bottom of the outline, which is 6 pixels wide.
    EXPECT_TRUE(DrawsPixels({{50, 0, WHITE},
                             {50, 5, WHITE},
                             {50, 6, BLACK},
                             {50, 97, WHITE},
                             {0, 0, DIM},
                             {97, 50, DIM}},
                            /*tolerance=*/1));

    focus_.SetRotation(90);
    focus_.SetStrokeWidth(10);
    focus_.SetCornerRadii({30, 30, 0, 0, 0, 0, 0, 0});
    focus_.Invalidate();
    // The band lies at the left and the right. Only the upper left corner is round.
    EXPECT_TRUE(
        DrawsPixels({{9, 50, WHITE}, {97, 50, WHITE}, {50, 2, DIM}, {2, 2, BLACK}, {98, 1, DIM}},
                    /*tolerance=*/1));
}

TEST_F(FocusTest, BandTurnsAndOutlinePulsesUntilStopped) {
    const auto alphas = [&] {
        return std::tuple(focus_.GetFadeInAlpha(), focus_.GetBoundaryAlpha());
    };
    focus_.StartAnimation();
    Tick(0ms);
    Tick(90ms);
    // The fade-in begins at 100 ms. DrawsPixels draws a frame at 106 ms, when nothing can be seen
    // yet.
    EXPECT_TRUE(DrawsPixels({{50, 2, BLACK}}));

    // At 400 ms, 300 ms after the delay. A turn takes 6000 ms, and the fade-in 1000 ms.
    Tick(294ms);
    EXPECT_FLOAT_EQ(focus_.GetRotation(), 18);
    EXPECT_EQ(alphas(), std::tuple(22, 22));  // 255 x 0.3 x 0.3
    Tick(200ms);
    EXPECT_EQ(focus_.GetFadeInAlpha(), 63);  // 255 x 0.5 x 0.5

    // With an alpha above 25, the pulse has begun. It goes from 25 to 150 in 3000 ms, and back.
    Tick(1500ms);
    EXPECT_EQ(alphas(), std::tuple(255, 87));
    Tick(1500ms);
    EXPECT_EQ(focus_.GetBoundaryAlpha(), 150);
    Tick(2500ms);
    EXPECT_EQ(focus_.GetBoundaryAlpha(), 45);
    EXPECT_TRUE(DrawsPixels({{50, 2, WHITE}}));  // the band is back after a whole turn

    focus_.StopAnimation();
    Tick();
    EXPECT_EQ(alphas(), std::tuple(0, 0));
    EXPECT_EQ(focus_.GetRotation(), 0);
}

}  // namespace
}  // namespace KIVO::QOR
