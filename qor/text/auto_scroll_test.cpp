#include "qor/text/auto_scroll.h"

#include "gmock/gmock.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using std::chrono::milliseconds;

/// A text of 600 pixels in a view of 300. The gap is 33% of the view, so the copy starts 699 pixels
/// after the text. Both move by 30 vp, or 90 pixels, per second: for 7766 ms, before a rest of
/// 1200 ms.
class AutoScrollTest : public EngineFixture {
protected:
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
        EXPECT_NEAR(info_.copyOffset, offset < 0 ? offset + 699 : offset - 699, 0.1);
        EXPECT_EQ(info_.textVisible, visible != COPY);
        EXPECT_EQ(info_.copyVisible, visible != TEXT);
    }

    AutoScrollInfo info_;
    AutoScroll scroll_;
};

TEST_F(AutoScrollTest, MarqueeMovesRestsAndEndsInBothDirections) {
    for (const bool rtl : {false, true}) {
        const float sign = rtl ? 1 : -1;
        Start(rtl);
        Tick(milliseconds(1000));
        ExpectMoved(sign * 90, TEXT);
        Tick(milliseconds(4000));
        ExpectMoved(sign * 450, TEXT_AND_COPY);
        Tick(milliseconds(2800));
        ExpectMoved(sign * 699, COPY);
        Tick(milliseconds(1165));  // a millisecond before the end of the rest
        EXPECT_TRUE(scroll_.IsRunning());
        Tick(milliseconds(1));
        EXPECT_FALSE(scroll_.IsRunning());
        EXPECT_EQ(info_, AutoScrollInfo());
    }
}

TEST_F(AutoScrollTest, MarqueeKeepsToItsCountAndDuration) {
    scroll_.SetDuration(5000);
    scroll_.SetCount(3);
    // Invalid values are ignored.
    scroll_.SetCount(0);
    scroll_.SetCount(-2);
    scroll_.SetDuration(-1);
    Start();
    // All values are ignored while the marquee runs.
    scroll_.SetCount(AutoScroll::ENDLESS);
    scroll_.SetDuration(1);
    for (int cycle = 0; cycle < 3; ++cycle) {
        Tick(milliseconds(2500));
        ExpectMoved(-349.5f, TEXT);  // half of 699
        Tick(milliseconds(3700));    // 5000 ms of movement and the rest of 1200 ms are over
    }
    EXPECT_FALSE(scroll_.IsRunning());
    EXPECT_EQ(scroll_.GetDuration(), 5000);
    scroll_.SetDuration(0);
    EXPECT_EQ(scroll_.GetDuration(), 0);
}

TEST_F(AutoScrollTest, EndlessMarqueeRunsUntilStopped) {
    scroll_.SetCount(AutoScroll::ENDLESS);
    Start();
    Tick(milliseconds(100 * 8966 + 1000));  // 100 cycles and a second
    ExpectMoved(-90, TEXT);
    scroll_.Stop();
    EXPECT_EQ(info_, AutoScrollInfo());
    Start(/*rtl=*/false, /*density=*/-1);  // an invalid density stands for 3
    Tick(milliseconds(1000));
    ExpectMoved(-90, TEXT);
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
