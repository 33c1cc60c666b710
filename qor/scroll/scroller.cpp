#include "qor/scroll/scroller.h"

#include <algorithm>
#include <utility>

#include "base/numbers.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {
namespace {

/// Returns the length of `milliseconds` in frames. Replaces a value below 1 by the default.
int CountFrames(int milliseconds, int defaultMilliseconds) {
    const uint64_t perSecond = std::clamp<uint64_t>(AppConfig::framePerSecond_, 1, 1'000'000);
    const auto frameUs = static_cast<int64_t>(1'000'000 / perSecond);
    return SaturatedInt(int64_t{milliseconds < 1 ? defaultMilliseconds : milliseconds} * 1000 /
                        frameUs);
}

}  // namespace

Scroller::Scroller(std::unique_ptr<ScrollerOwner> owner)
    : ScrollHelper(/*flywheel=*/true), owner_(std::move(owner)) {
    scrollTimer_.SetCallback([this] { OnUpdate(); });
    fadeTimer_.SetCallback([this] { OnScrollBarUpdate(); });
    UpdateFadeCounts();  // shows the scroll bars until they fade
}

Scroller::~Scroller() = default;

Vector2<int> Scroller::Fling(int startX, int startY, int velocityX, int velocityY, int minX,
                             int maxX, int minY, int maxY) {
    lastPosition_ = {startX, startY};
    const Vector2<int> end =
        ScrollHelper::Fling(startX, startY, velocityX, velocityY, minX, maxX, minY, maxY);
    if (owner_ != nullptr) {
        scrollTimer_.Start();
    }
    return end;
}

void Scroller::StartScroll(int startX, int startY, int dx, int dy, int velocityX, int velocityY) {
    if (owner_ == nullptr) {
        return;
    }
    if (dx == 0 && dy == 0) {
        const bool wasActive = IsActive();
        ScrollHelper::AbortAnimation();  // EndRun alone would leave IsFinished false
        EndRun();
        if (wasActive) {
            UpdateFadeCounts();  // the run has kept the scroll bars visible
        }
        return;
    }
    lastPosition_ = {startX, startY};
    ScrollHelper::StartScroll(startX, startY, dx, dy, velocityX, velocityY);
    UpdateFadeCounts();
    scrollTimer_.Start();
}

void Scroller::StopScroll() {
    ScrollHelper::AbortAnimation();
    ResetAnimation();
}

void Scroller::AbortAnimation() {
    ScrollHelper::AbortAnimation();
    EndRun();
    UpdateFadeCounts();  // starts the delay after which the scroll bars fade
}

void Scroller::Shift(const Vector2<int>& offset) {
    ScrollHelper::Shift(offset);
    lastPosition_ += offset;
}

void Scroller::ResetAnimation() {
    CancelFade();
    EndRun();
}

void Scroller::EndRun() {
    scrollTimer_.Stop();
    if (owner_ != nullptr) {
        owner_->OnScrollerFinished();
    }
}

void Scroller::OnDestroy(const UIComponent*) {
    owner_.reset();
    ResetAnimation();
}

void Scroller::OnUpdate() {
    if (Step()) {
        return;
    }
    // Only AbortAnimation sets the final position, which a fling needs, and lets the scroll bars
    // fade.
    const bool isScrollWithoutFade = GetMode() == Mode::SCROLLING && !IsFadingEnabled();
    if (isScrollWithoutFade) {
        ResetAnimation();
    } else {
        AbortAnimation();
    }
}

bool Scroller::Step() {
    if (!ComputeScrollOffset()) {
        return false;
    }
    const Vector2<int> position = GetCurrent();
    if (position == lastPosition_) {
        return true;
    }
    lastPosition_ = position;
    CheckOverFling();  // beyond the border, a spring takes over
    owner_->ScrollTo(position);
    return !owner_->IsBorderReached();
}

void Scroller::CheckOverFling() {
    if (!IsPhysical() || GetMode() != Mode::FLINGING) {
        return;
    }
    const int distanceBeyond = owner_->GetOverBorderVal(lastPosition_);
    if (distanceBeyond == 0) {
        return;
    }
    // The owner does not say along which axis the fling has crossed the border. It is the one on
    // which going back to the start of the fling would change the distance.
    const auto [x, y] = lastPosition_;
    if (owner_->GetOverBorderVal({AxisX().GetStart(), y}) != distanceBeyond) {
        StartOverFling(SCROLL_AXIS_X, distanceBeyond);
    }
    if (owner_->GetOverBorderVal({x, AxisY().GetStart()}) != distanceBeyond) {
        StartOverFling(SCROLL_AXIS_Y, distanceBeyond);
    }
}

bool Scroller::IsFadingEnabled() const {
    return owner_ != nullptr && owner_->GetScrollbarFading().has_value();
}

void Scroller::UpdateFadeCounts() {
    if (owner_ == nullptr) {
        return;
    }
    fadeDelayFrames_ = fadeFramesLeft_ = 0;
    if (const auto fading = owner_->GetScrollbarFading()) {
        fadeDelayFrames_ = CountFrames(fading->delay, ScrollerOwner::Fading().delay);
        // A fade that is shorter than a frame still has to hide the bars.
        fadeFramesLeft_ = fadeFrames_ =
            std::max(1, CountFrames(fading->duration, ScrollerOwner::Fading().duration));
    }
    ResetFadeAlpha();
    fadeTimer_.Start();  // without fading, OnScrollBarUpdate stops it in the next frame
}

void Scroller::OnScrollBarUpdate() {
    if (!IsFadingEnabled()) {
        CancelFade();
    } else if (fadeDelayFrames_ > 0) {
        fadeDelayFrames_--;
    } else if (fadeFramesLeft_ > 0) {
        fadeFramesLeft_--;
        SetAlpha(static_cast<uint8_t>(int64_t{fadeFramesLeft_} * OPAQUE / fadeFrames_));
    } else {
        fadeTimer_.Stop();
    }
}

void Scroller::ResetScrollBarFadeTimer() {
    if (owner_ != nullptr && owner_->HasScrollBar()) {
        CancelFade();
    }
}

void Scroller::CancelFade() {
    fadeDelayFrames_ = 0;
    ResetFadeAlpha();
    fadeTimer_.Stop();
}

void Scroller::ResetFadeAlpha() {
    SetAlpha(OPAQUE);
}

void Scroller::SetAlpha(uint8_t alpha) {
    if (std::exchange(alpha_, alpha) != alpha && owner_ != nullptr) {
        owner_->ApplyScrollbarAlpha(alpha);
    }
}

}  // namespace KIVO::QOR
