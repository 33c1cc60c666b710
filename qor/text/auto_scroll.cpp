#include "qor/text/auto_scroll.h"

#include <algorithm>
#include <limits>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "base/util.h"

namespace KIVO::QOR {
namespace {

constexpr float SPEED = 30;     // vp per second
constexpr float GAP = 0.33f;    // between the text and the copy that follows it, in view widths
constexpr long REST_MS = 1200;  // at the end of each cycle

}  // namespace

AutoScroll::AutoScroll() {
    animator_.SetStartCallback([this] { running_ = true; });
    animator_.SetStopCallback([this] {
        running_ = false;
        Report({});
    });
    animator_.SetRepeatCallback([this] { resting_ = false; });
    animator_.SetUpdateCallback([this](float fraction) { Update(fraction); });
}

AutoScroll::~AutoScroll() {
    Stop();
}

void AutoScroll::Start(int viewWidth, int textWidth, float startX, bool rtl, float density) {
    if (viewWidth >= textWidth || running_) {
        return;
    }
    viewWidth_ = viewWidth;
    textWidth_ = textWidth;
    // A right-to-left text that would start outside the view is drawn from the view's right edge.
    startX_ = rtl ? std::min(startX, static_cast<float>(viewWidth)) : startX;
    rtl_ = rtl;
    if (!isDurationSet_) {
        // A density below 0 counts as 0, for which vp2px uses its default.
        const float speed = Util::vp2px(SPEED, std::max(density, 0.0f));
        duration_ = speed > 0 ? TruncToInt(GetPeriod() / speed * 1000) : 0;
        if (duration_ <= 0) {
            LogError("duration_ cannot be less than or equal to 0.");
            return;
        }
    }
    resting_ = false;
    animator_.SetDuration(std::min(duration_, std::numeric_limits<long>::max() - REST_MS) +
                          REST_MS);
    animator_.SetRepeatCount(count_ == ENDLESS ? Animator::FOREVER : count_ - 1);
    animator_.Start();
}

void AutoScroll::Stop() {
    if (running_) {
        animator_.End();
    }
}

void AutoScroll::SetCount(int count) {
    if (!running_ && (count >= 1 || count == ENDLESS)) {
        count_ = count;
    }
}

void AutoScroll::SetDuration(long ms) {
    if (ms == 0) {
        isDurationSet_ = false;
    } else if (ms > 0 && !running_) {
        duration_ = ms;
        isDurationSet_ = true;
    }
}

void AutoScroll::SetAutoScrollInfoHandle(const InfoHandler& handler) {
    if (!running_) {
        handler_ = handler;
    }
}

float AutoScroll::GetPeriod() const {
    return GAP * static_cast<float>(viewWidth_) + static_cast<float>(textWidth_);
}

float AutoScroll::ResolveSchedule(float fraction) const {
    // In each cycle, the text moves for `duration_`, and then rests for REST_MS.
    const auto moving = static_cast<float>(duration_);
    return fraction / (moving / (moving + REST_MS));
}

void AutoScroll::Update(float fraction) {
    if (resting_) {
        return;
    }
    const float progress = ResolveSchedule(fraction);
    resting_ = progress > 1;  // this update still reports the end of the way
    const float distance = std::min(progress, 1.0f) * GetPeriod();
    const auto view = static_cast<float>(viewWidth_);
    const auto text = static_cast<float>(textWidth_);

    AutoScrollInfo info;
    info.scrolling = true;
    info.textOffset = rtl_ ? distance : -distance;
    info.copyOffset = rtl_ ? distance - GetPeriod() : GetPeriod() - distance;
    // The text is visible until its end has left the view, the copy once its start has entered it.
    const float textEnd = startX_ + info.textOffset + (rtl_ ? -text : text);
    const float copyStart = startX_ + info.copyOffset;
    info.textVisible = rtl_ ? textEnd < view : textEnd > 0;
    info.copyVisible = rtl_ ? copyStart > 0 : copyStart < view;
    Report(info);
}

void AutoScroll::Report(const AutoScrollInfo& info) {
    info_ = info;
    CallIfSet(handler_, info);
}

}  // namespace KIVO::QOR
