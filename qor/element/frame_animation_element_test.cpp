#include "qor/element/frame_animation_element.h"

#include <chrono>
#include <memory>
#include <string>

#include "gtest/gtest.h"
#include "platform/image/test_pictures.h"
#include "qor/element/animated_state_element.h"
#include "qor/element/image_animation_element.h"
#include "qor/element/pixel_map_element.h"
#include "qor/element/test_elements.h"
#include "testing/decode_queue.h"
#include "testing/element_fixture.h"
#include "testing/host_owned.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

class FrameAnimationTest : public EngineFixture {
protected:
    /// Adds frames with these durations in ms. Also adds a listener, without which a repeating
    /// animation would pause.
    void AddFrames(FrameAnimationElement& animation, std::initializer_list<int> durations) {
        for (const int duration : durations) {
            frames_.push_back(std::make_unique<Box>());
            animation.AddFrame(frames_.back().get(), duration);
        }
        listeners_.push_back(std::make_unique<ChangeCounter>(animation));
    }

    /// Ticks every 100 ms, and returns the index of the current frame after each tick, such as
    /// "0112". After a start between two ticks, the duration of the first frame begins with the
    /// next tick.
    std::string Play(const FrameAnimationElement& animation, int ticks) {
        std::string shown;
        while (ticks-- > 0) {
            Tick(100ms);
            shown += std::to_string(animation.GetCurrentIndex());
        }
        return shown;
    }

    std::vector<std::unique_ptr<ChangeCounter>> listeners_;
    std::vector<std::unique_ptr<Element>> frames_;
    FrameAnimationElement animation_;
};

TEST_F(FrameAnimationTest, EachFrameLastsForItsDuration) {
    AddFrames(animation_, {100, 300, 200});
    EXPECT_EQ(Play(animation_, 2), "00");
    EXPECT_FALSE(animation_.IsRunning());

    animation_.Start();
    EXPECT_EQ(Play(animation_, 9), "011122011");

    animation_.Stop();
    EXPECT_EQ(Play(animation_, 4), "1111");
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(FrameAnimationTest, HaltsAtFrameWithoutDuration) {
    AddFrames(animation_, {100, 0, 100});
    animation_.Start();
    EXPECT_EQ(Play(animation_, 4), "0111");
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(FrameAnimationTest, OneShotCountsAsRunningUntilStopped) {
    AddFrames(animation_, {100, 100, 100});
    animation_.SetOneShot(true);
    animation_.Start();
    EXPECT_EQ(Play(animation_, 5), "01222");
    EXPECT_TRUE(animation_.IsRunning());
    animation_.Start();  // without effect while the animation is running
    EXPECT_EQ(Play(animation_, 2), "22");

    animation_.Stop();
    animation_.Start();
    EXPECT_EQ(Play(animation_, 2), "01");
}

TEST_F(FrameAnimationTest, PausesWhileHiddenAndThenResumesOrRestarts) {
    AddFrames(animation_, {100, 100, 100});
    animation_.Start();
    EXPECT_EQ(Play(animation_, 2), "01");

    animation_.SetVisible(false, /*restart=*/false);
    EXPECT_EQ(Play(animation_, 2), "11");

    animation_.SetVisible(true, /*restart=*/false);
    EXPECT_EQ(Play(animation_, 2), "12");

    animation_.SetVisible(true, /*restart=*/true);
    EXPECT_EQ(Play(animation_, 2), "01");
}

TEST_F(FrameAnimationTest, DestroyedFrameIsRemovedWithItsDuration) {
    AddFrames(animation_, {100, 200, 300});
    animation_.Start();
    EXPECT_EQ(Play(animation_, 2), "01");

    frames_[0].reset();  // so the frames of 200 and 300 ms get the indices 0 and 1
    EXPECT_EQ(animation_.GetCurrent(), frames_[1].get());
    EXPECT_EQ(Play(animation_, 6), "011100");
}

TEST_F(FrameAnimationTest, DestroyingCurrentFrameDoesNotSkipNextFrame) {
    ImageAnimationElement images;  // has a NextFrame of its own
    for (FrameAnimationElement* animation :
         std::vector<FrameAnimationElement*>{&animation_, &images}) {
        frames_.clear();
        AddFrames(*animation, {100, 100, 100, 100});
        animation->SetOneShot(true);
        animation->Start();
        EXPECT_EQ(Play(*animation, 2), "01");

        frames_[1].reset();  // so the next frame gets the index 1
        EXPECT_EQ(Play(*animation, 3), "122");
        EXPECT_FALSE(IsFrameRequested());
    }
}

TEST_F(FrameAnimationTest, RepeatingAnimationPausesWithoutListeners) {
    AddFrames(animation_, {100, 100});
    listeners_.clear();
    animation_.Start();
    EXPECT_EQ(Play(animation_, 3), "000");
    EXPECT_FALSE(IsFrameRequested());

    animation_.SetInvalidateCallback([] {});  // now the host may show the animation
    EXPECT_EQ(Play(animation_, 4), "0101");
}

TEST_F(FrameAnimationTest, ListenerMayHideAnimationWhenFrameAppears) {
    AddFrames(animation_, {100, 100, 100});
    animation_.Start();
    frames_[1]->SetInvalidateCallback([&] { animation_.SetVisible(false, /*restart=*/false); });
    EXPECT_EQ(Play(animation_, 4), "0111");
    EXPECT_FALSE(animation_.IsRunning());

    frames_[1]->SetInvalidateCallback({});
    animation_.SetVisible(true, /*restart=*/false);
    EXPECT_EQ(Play(animation_, 2), "12");
}

TEST_F(FrameAnimationTest, ImageAnimationCallsBackAfterItsLoops) {
    auto animation = MakeHostOwned<ImageAnimationElement>();
    AddFrames(*animation, {100, 100, 100});
    animation->SetOneShot(true);
    animation->SetLoopedCount(2);  // so the frames are played three times
    int ends = 0;
    animation->AddEndCallbacks([&] { ends++; });
    animation->AddEndCallbacks({});  // ignored
    animation->Start();
    EXPECT_EQ(Play(*animation, 11), "01201201222");
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(animation->IsAnimationRunning());

    // The animation can start again, and the callback may release it.
    animation->AddEndCallbacks([&] { animation.reset(); });
    animation->Start();
    EXPECT_EQ(Play(*animation, 8), "01201201");
    Tick(100ms);
    EXPECT_EQ(animation, nullptr);
}

TEST_F(FrameAnimationTest, ImageAnimationRepeatsAsOftenAsSet) {
    for (const auto& [loopedCount, shown] : {std::pair{1, "0101111"}, {-1, "0101010"}}) {
        ImageAnimationElement animation;
        AddFrames(animation, {100, 100});
        animation.SetLoopedCount(loopedCount);
        animation.Start();
        EXPECT_EQ(Play(animation, 7), shown);
    }
}

TEST_F(FrameAnimationTest, DisposesOldFramesAndDecodesComingFrames) {
    const ChangeCounter counter(animation_);  // without it, the animation would pause
    const std::string png = Media::EncodePng(Media::Quarters(4));
    std::vector<std::unique_ptr<PixelMapElement>> pictures;
    for (int index = 0; index < 6; index++) {
        const bool decodeNow = index == 1;  // such a frame never frees its pixels
        pictures.push_back(
            std::make_unique<PixelMapElement>(std::make_unique<std::stringstream>(png), decodeNow));
        animation_.AddFrame(pictures.back().get(), 100);
    }
    animation_.SetPreDecodeFrames(2);
    animation_.SetDisposeMode(true);
    animation_.Start();
    Tick();
    // Each tick shows the next frame, and decodes the two after it. An x is a decoded frame.
    for (const char* expected : {"-xxx--", "-xxxx-", "-x-xxx", "xx--xx"}) {
        Tick(100ms);
        Testing::FinishDecoding();
        RunTasks();
        std::string decoded;
        for (const auto& picture : pictures) {
            decoded += picture->GetBitmap().GetSkImage() != nullptr ? 'x' : '-';
        }
        EXPECT_EQ(decoded, expected);
    }
}

TEST_F(FrameAnimationTest, TooManyPreDecodeFramesAreRejected) {
    EXPECT_FALSE(animation_.SetPreDecodeFrames(FrameAnimationElement::MAX_PRE_DECODE_FRAMES + 1));
}

/// Shows animations in a window, which draws them again only after their own invalidations.
class ShownAnimationTest : public ElementFixture {
protected:
    /// Adds four encoded pictures of 100 ms each: red, green, blue and white.
    void AddPictures(FrameAnimationElement& animation) {
        for (const SkColor color : {RED, GREEN, BLUE, WHITE}) {
            SkBitmap bitmap = Media::Quarters(8);
            bitmap.eraseColor(color);
            pictures_.push_back(std::make_unique<PixelMapElement>(
                std::make_unique<std::stringstream>(Media::EncodePng(bitmap)),
                /*decodeNow=*/false));
            animation.AddFrame(pictures_.back().get(), 100);
        }
    }

    /// Returns the initial of the visible colour after each step, such as "rrgg", or "-" for black.
    /// A step first finishes all decoding. Then it takes 50 ms and the 16 ms of Draw, so a picture
    /// lasts for two steps.
    std::string Watch(int steps) {
        std::string shown;
        while (steps-- > 0) {
            RunTasks();
            Testing::FinishDecoding();
            RunTasks();
            const Testing::DecodeGate gate;  // what this step requests is decoded in the next one
            Tick(50ms);
            Draw();
            const SkColor at = received.At(2, 2);
            shown += at == RED     ? 'r'
                     : at == GREEN ? 'g'
                     : at == BLUE  ? 'b'
                     : at == WHITE ? 'w'
                                   : '-';
        }
        return shown;
    }

    std::vector<std::unique_ptr<PixelMapElement>> pictures_;
};

TEST_F(ShownAnimationTest, DisposedFramesAreDecodedInTimeForNextLoop) {
    ImageAnimationElement animation;
    AddPictures(animation);
    animation.SetLoopedCount(1);
    animation.SetPreDecodeFrames(1);
    animation.SetDisposeMode(true);
    Show(animation);
    EXPECT_EQ(Watch(2), "-r");

    animation.Start();
    // The first picture that is decoded ahead is the third, so the second appears one step late.
    EXPECT_EQ(Watch(20),
              "rr-gbbww"
              "rrggbbww"
              "wwww");
    EXPECT_EQ(pictures_[1]->GetBitmap().GetSkImage(), nullptr);
    EXPECT_EQ(pictures_[2]->GetBitmap().GetSkImage(), nullptr);
}

TEST_F(ShownAnimationTest, StateTransitionRestartsEachTimeAndPausesWhileHidden) {
    FrameAnimationElement press;
    AddPictures(press);
    press.SetOneShot(true);
    for (const auto& picture : pictures_) {
        picture->DecodeIfNeeded();  // so that each picture shows with its first frame
    }
    AnimatedStateElement states;
    states.AddStateTransition({.excluded = STATE_PRESSED}, {.required = STATE_PRESSED}, &press);
    Show(states);
    EXPECT_EQ(Watch(1), "-");
    states.UpdateState(STATE_PRESSED);
    EXPECT_EQ(Watch(10), "rrggbbwwww");

    states.UpdateState(0);
    EXPECT_EQ(Watch(1), "-");
    states.UpdateState(STATE_PRESSED);
    EXPECT_EQ(Watch(3), "rrg");

    states.SetVisible(false, /*restart=*/false);
    EXPECT_EQ(Watch(3), "ggg");
    states.SetVisible(true, /*restart=*/false);
    EXPECT_EQ(Watch(3), "ggb");
}

}  // namespace
}  // namespace KIVO::QOR
