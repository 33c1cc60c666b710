#include "qor/widget/picker/picker_scroller.h"

#include <memory>
#include <utility>

#include "base/numbers.h"
#include "qor/device/barrierfree_records.h"
#include "qor/widget/picker/ui_picker.h"
#include "qoranimation/interpolators.h"

namespace KIVO::QOR {
namespace {

constexpr long long SCROLLED_EVENT_DELAY_NS = 100'000'000;

}  // namespace

PickerScroller::PickerScroller(UIPicker& picker)
    : ScrollHelper(std::make_shared<CubicBezierInterpolator>(0.2f, 0.0f, 0.2f, 1.0f),
                   /*flywheel=*/true),
      picker_(picker) {
    timer_.SetCallback([this] { OnUpdate(); });
}

void PickerScroller::Fling(int startY, int velocityY, int minY, int maxY) {
    lastPosition_ = startY;
    ScrollHelper::Fling(/*startX=*/0, startY, /*velocityX=*/0, velocityY, /*minX=*/0, /*maxX=*/0,
                        minY, maxY);
    timer_.Start();
}

void PickerScroller::StartScroll(int startY, int dy) {
    lastPosition_ = startY;
    ScrollHelper::StartScroll(/*startX=*/0, startY, /*dx=*/0, dy, /*velocityX=*/0,
                              /*velocityY=*/0);
    timer_.Start();
}

void PickerScroller::AbortAnimation() {
    ScrollHelper::AbortAnimation();
    timer_.Stop();
}

int PickerScroller::GetRemainingDistance() const {
    return GetMode() == Mode::SCROLLING ? SaturatingSubtract(GetFinal().y, lastPosition_) : 0;
}

void PickerScroller::OnUpdate() {
    if (ComputeScrollOffset()) {
        const int position = GetCurrent().y;
        const int dy = SaturatingSubtract(position, std::exchange(lastPosition_, position));
        // Ignore the last move of a fling: it jumps back into the limits of the fling, which the
        // picker does not have. The last move of a timed scroll counts.
        const bool isLastMoveOfScroll = IsFinished() && GetMode() == Mode::SCROLLING && dy != 0;
        if (!IsFinished() || isLastMoveOfScroll) {
            picker_.ScrollBy(/*dx=*/0, dy);
            return;
        }
    }
    picker_.PostBarrierfreeEvent(BarrierfreeEvent::SCROLLED, SCROLLED_EVENT_DELAY_NS);
    picker_.AlignAfterScroll();
}

}  // namespace KIVO::QOR
