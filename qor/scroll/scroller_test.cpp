#include "qor/scroll/scroller.h"

#include <algorithm>
#include <climits>
#include <optional>
#include <vector>

#include "base/call_if_set.h"
#include "gmock/gmock.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::IsEmpty;

/// Content that scrolls vertically. Records the calls of the scroller.
struct Content {
    std::vector<int> positions;
    std::vector<int> alphas;
    int finishes = 0;
    int border = INT_MAX;  // the last position inside
    bool stopsAtBorder = false;
    std::optional<ScrollerOwner::Fading> fading = ScrollerOwner::Fading();
    std::function<void()> onScroll;
    std::function<void()> onFinish;
};

struct Owner : ScrollerOwner {
    explicit Owner(Content& content) : content(content) {}

    void ScrollTo(const Vector2<int>& position) override {
        content.positions.push_back(position.y);
        CallIfSet(content.onScroll);
    }
    void OnScrollerFinished() override {
        content.finishes++;
        CallIfSet(content.onFinish);
    }
    int GetOverBorderVal(const Vector2<int>& position) const override {
        return position.y > content.border ? position.y - content.border : 0;
    }
    bool IsBorderReached() const override {
        return content.stopsAtBorder && content.positions.back() >= content.border;
    }
    bool HasScrollBar() const override { return true; }
    std::optional<Fading> GetScrollbarFading() const override { return content.fading; }
    void ApplyScrollbarAlpha(uint8_t alpha) override { content.alphas.push_back(alpha); }

    Content& content;
};

class ScrollerTest : public EngineFixture {
protected:
    void MakeScroller() {
        scroller_ = std::make_unique<Scroller>(std::make_unique<Owner>(content_));
    }
    void SetUp() override { MakeScroller(); }

    /// Starts a vertical scroll by `distance`.
    void StartScroll(int start, int distance) {
        scroller_->StartScroll(/*startX=*/0, start, /*dx=*/0, distance, /*velocityX=*/0,
                               /*velocityY=*/0);
    }
    /// Starts a vertical fling from 0 to `end` at the most.
    Vector2<int> Fling(int velocity, int end) {
        return scroller_->Fling(/*startX=*/0, /*startY=*/0, /*velocityX=*/0, velocity, /*minX=*/0,
                                /*maxX=*/0, /*minY=*/0, /*maxY=*/end);
    }
    void RunFrames(int count) {
        while (count-- > 0) {
            Tick();
        }
    }
    void RunUntilScrollEnds() {
        for (int frame = 0; scroller_->IsActive() && frame < 1000; frame++) {
            Tick();
        }
        EXPECT_FALSE(scroller_->IsActive());
    }

    Content content_;
    std::unique_ptr<Scroller> scroller_;
};

TEST_F(ScrollerTest, ScrollWithoutDistanceFinishesAtOnce) {
    StartScroll(/*start=*/10, /*distance=*/0);
    EXPECT_FALSE(scroller_->IsActive());
    EXPECT_EQ(content_.finishes, 1);
}

TEST_F(ScrollerTest, ContentMovesOnlyInFramesWithNewPosition) {
    StartScroll(/*start=*/10, /*distance=*/3);
    RunUntilScrollEnds();
    EXPECT_THAT(content_.positions, testing::ElementsAre(11, 12, 13));
    EXPECT_EQ(content_.finishes, 1);
}

TEST_F(ScrollerTest, ScrollWithoutDistanceEndsRunningScroll) {
    StartScroll(/*start=*/13, /*distance=*/300);
    RunFrames(3);
    StartScroll(content_.positions.back(), /*distance=*/0);
    EXPECT_FALSE(scroller_->IsActive());
    EXPECT_EQ(content_.finishes, 1);
}

TEST_F(ScrollerTest, ScrollBarsFadeAfterScrollWithoutDistanceEndsAnother) {
    content_.onScroll = [&] { scroller_->ResetScrollBarFadeTimer(); };  // as a scroll view does
    StartScroll(/*start=*/13, /*distance=*/300);
    RunFrames(3);
    StartScroll(content_.positions.back(), /*distance=*/0);
    RunFrames(60);
    ASSERT_FALSE(content_.alphas.empty());
    EXPECT_EQ(content_.alphas.back(), 0);
}

TEST_F(ScrollerTest, ScrollBarsFadeAfterDelay) {
    // By default, the delay is 500 ms or 30 frames, and the fade 300 ms or 18 frames. Each
    // frame of the fade lowers the alpha by 255 / 18.
    RunFrames(30);
    EXPECT_THAT(content_.alphas, IsEmpty());
    RunFrames(2);
    EXPECT_THAT(content_.alphas, testing::ElementsAre(240, 226));
    RunFrames(30);
    ASSERT_EQ(content_.alphas.size(), 18u);
    EXPECT_EQ(content_.alphas[16], 14);
    EXPECT_EQ(content_.alphas[17], 0);
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(ScrollerTest, AbortAnimationShowsScrollBarsAndFadesThemAgain) {
    RunFrames(60);  // until the scroll bars have faded
    content_.alphas.clear();
    // Now they stay for one frame, and then disappear at once, because the fade is shorter than a
    // frame.
    content_.fading = {.delay = 20, .duration = 5};
    scroller_->AbortAnimation();
    RunFrames(2);
    EXPECT_THAT(content_.alphas, testing::ElementsAre(255, 0));
}

TEST_F(ScrollerTest, StoppedFadeMakesScrollBarsOpaqueAgain) {
    // The last case switches fading off for good.
    const std::function<void()> cases[] = {[&] { scroller_->StopScroll(); },
                                           [&] { scroller_->ResetScrollBarFadeTimer(); },
                                           [&] { content_.fading.reset(); }};
    for (const auto& stopFade : cases) {
        scroller_->UpdateFadeCounts();  // shows the scroll bars, and starts the delay again
        content_.alphas.clear();
        RunFrames(31);  // the last one begins the fade
        stopFade();
        RunFrames(60);
        EXPECT_THAT(content_.alphas, testing::ElementsAre(240, 255));
        EXPECT_FALSE(IsFrameRequested());
    }
}

TEST_F(ScrollerTest, FlingEndsInFrameThatReachesBorder) {
    content_.border = 300;
    content_.stopsAtBorder = true;
    EXPECT_EQ(Fling(5000, /*end=*/300), Vector2(0, 300));
    RunUntilScrollEnds();
    EXPECT_EQ(content_.positions.size(), 3u);  // a whole fling of this velocity takes 770 ms
    EXPECT_EQ(scroller_->GetCurrent().y, 300);
    EXPECT_EQ(content_.finishes, 1);
}

TEST_F(ScrollerTest, PhysicalFlingBeyondBorderSpringsBack) {
    content_.border = 300;
    scroller_->InitPhysical(true);
    Fling(3000, /*end=*/300);
    RunFrames(10);
    EXPECT_EQ(scroller_->GetMode(), ScrollHelper::Mode::OVER_FLINGING);
    RunUntilScrollEnds();
    // The spring has stopped the content roughly 100 pixels beyond the border, and brought it back.
    EXPECT_THAT(std::ranges::max(content_.positions),
                testing::AllOf(testing::Gt(380), testing::Lt(450)));
    EXPECT_EQ(content_.positions.back(), 300);
}

TEST_F(ScrollerTest, OwnerMayReleaseScrollerDuringCalls) {
    for (std::function<void()>* hook : {&content_.onScroll, &content_.onFinish}) {
        MakeScroller();
        *hook = [&] { ReleaseOnUiThread(std::move(scroller_)); };
        StartScroll(/*start=*/0, /*distance=*/100);
        RunFrames(60);
        EXPECT_EQ(scroller_, nullptr);
        EXPECT_FALSE(IsFrameRequested());
        *hook = nullptr;
    }
}

}  // namespace
}  // namespace KIVO::QOR
