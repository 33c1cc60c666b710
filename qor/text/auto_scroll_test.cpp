#include "qor/text/auto_scroll.h"

#include "gmock/gmock.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using std::chrono::milliseconds;

/// A text of 600 pixels in a view of 300, followed by its copy. In each cycle, both move by the
/// distance between their starts, and then rest.
class AutoScrollTest : public EngineFixture {
protected:
    static constexpr float DISTANCE = 600 + 99;  // the text, and a gap of 33% of the view
    static constexpr float SPEED = 90;           // pixels per second: 30 vp with the density 3
    static constexpr int MOVE_MS = 7766;         // DISTANCE / SPEED
    static constexpr int REST_MS = 1200;

    AutoScrollTest() {
        scroll_.SetAutoScrollInfoHandle([this](const AutoScrollInfo& info) { info_ = info; });
    }

    void Start(bool rtl = false, float density = 3) {
        // A right-to-left text starts at the right edge of the view, even if `startX` lies outside.
        scroll_.Start(/*viewWidth=*/300, /*textWidth=*/600, /*startX=*/rtl ? 600 : 0, rtl, density);
        Tick(milliseconds(0));
    }

    enum Visible { TEXT, COPY, TEXT_AND_COPY };

    /// Expects that the text has moved by `offset`, and which of text and copy can be seen.
    void ExpectMoved(float offset, Visible visible) const {
        EXPECT_TRUE(info_.scrolling);
        EXPECT_NEAR(info_.textOffset, offset, 0.1);
        EXPECT_NEAR(info_.copyOffset, offset < 0 ? offset + DISTANCE : offset - DISTANCE, 0.1);
        EXPECT_EQ(info_.textVisible, visible != COPY);
        EXPECT_EQ(info_.copyVisible, visible != TEXT);
    }

    AutoScrollInfo info_;
    AutoScroll scroll_;
};

TEST_F(AutoScrollTest, MarqueeMovesRestsAndEndsInBothDirections) {
    constexpr int SHORT_REST = 34;  // any time within the rest
    for (const bool rtl : {false, true}) {
        const float sign = rtl ? 1 : -1;
        Start(rtl);
        Tick(milliseconds(1000));
        ExpectMoved(sign * SPEED, TEXT);
        Tick(milliseconds(4000));
        ExpectMoved(sign * 5 * SPEED, TEXT_AND_COPY);
        Tick(milliseconds(MOVE_MS - 5000 + SHORT_REST));
        ExpectMoved(sign * DISTANCE, COPY);
        Tick(milliseconds(REST_MS - SHORT_REST - 1));  // a millisecond before the end
        EXPECT_TRUE(scroll_.IsRunning());
        Tick(milliseconds(1));
        EXPECT_FALSE(scroll_.IsRunning());
        EXPECT_EQ(info_, AutoScrollInfo());
    }
}

TEST_F(AutoScrollTest, MarqueeKeepsToItsCountAndDuration) {
    scroll_.SetDuration(5000);
    scroll_.SetCount(3);
    Start();
    for (int cycle = 0; cycle < 3; ++cycle) {
        Tick(milliseconds(2500));
        ExpectMoved(-DISTANCE / 2, TEXT);
        Tick(milliseconds(2500 + REST_MS));
    }
    EXPECT_FALSE(scroll_.IsRunning());
}

TEST_F(AutoScrollTest, InvalidCountAndDurationAreIgnored) {
    scroll_.SetDuration(5000);
    scroll_.SetCount(3);
    scroll_.SetCount(0);
    scroll_.SetCount(-2);
    scroll_.SetDuration(-1);
    EXPECT_EQ(scroll_.GetCount(), 3);
    EXPECT_EQ(scroll_.GetDuration(), 5000);
}

TEST_F(AutoScrollTest, CountAndDurationAreIgnoredWhileMarqueeRuns) {
    scroll_.SetDuration(5000);
    scroll_.SetCount(3);
    Start();
    scroll_.SetCount(AutoScroll::ENDLESS);
    scroll_.SetDuration(1);
    EXPECT_EQ(scroll_.GetCount(), 3);
    EXPECT_EQ(scroll_.GetDuration(), 5000);
}

TEST_F(AutoScrollTest, DurationOfZeroRemovesTheDuration) {
    scroll_.SetDuration(5000);
    scroll_.SetDuration(0);
    EXPECT_EQ(scroll_.GetDuration(), 0);
}

TEST_F(AutoScrollTest, EndlessMarqueeRunsUntilStopped) {
    scroll_.SetCount(AutoScroll::ENDLESS);
    Start();
    Tick(milliseconds(100 * (MOVE_MS + REST_MS) + 1000));  // 100 cycles and a second
    ExpectMoved(-SPEED, TEXT);
    scroll_.Stop();
    EXPECT_EQ(info_, AutoScrollInfo());
}

TEST_F(AutoScrollTest, InvalidDensityStandsForThree) {
    Start(/*rtl=*/false, /*density=*/-1);
    Tick(milliseconds(1000));
    ExpectMoved(-SPEED, TEXT);
}

TEST_F(AutoScrollTest, MarqueeDoesNotStartIfTheTextFits) {
    scroll_.Start(/*viewWidth=*/300, /*textWidth=*/300, /*startX=*/0, /*rtl=*/false, /*density=*/3);
    EXPECT_FALSE(scroll_.IsRunning());
}

TEST_F(AutoScrollTest, MarqueeDoesNotStartIfItWouldTakeNoTime) {
    // With this density, the speed is 30,000 pixels per second, and the way is only 1 pixel.
    testing::internal::CaptureStdout();
    scroll_.Start(/*viewWidth=*/0, /*textWidth=*/1, /*startX=*/0, /*rtl=*/false, /*density=*/1000);
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("duration_ cannot be less than or equal to 0."));
    EXPECT_FALSE(scroll_.IsRunning());
}

}  // namespace
}  // namespace KIVO::QOR
