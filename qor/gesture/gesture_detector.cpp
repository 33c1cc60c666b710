#include "qor/gesture/gesture_detector.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/gesture/gesture_recognizer.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

void GestureDetector::AddGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer) {
    if (std::erase(recognizers_, recognizer) != 0) {
        LogError("GestureDetector::AddGestureRecognizer fail, GestureType:%s",
                 recognizer->GetDescription());
    }
    recognizers_.push_back(std::move(recognizer));
}

void GestureDetector::RemoveGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer) {
    if (std::erase(recognizers_, recognizer) == 0) {
        LogError("GestureDetector::RemoveGestureRecognizer fail, GestureType:%s",
                 recognizer->GetDescription());
        return;
    }
    recognizer->Cancel();
    recognizer->ClearGestureListener();
    // The recognizer's listener may have made this call. So the recognizer is deleted later.
    ReleaseOnUiThread(std::move(recognizer));
}

void GestureDetector::Dispose() {
    Recognizers removed = std::exchange(recognizers_, {});
    for (const auto& recognizer : removed) {
        recognizer->ClearGestureListener();
    }
    // Cancel the double taps last: they have the greatest type. A pending tap is decided as soon as
    // no double tap is possible any more, and this component's recognizers must not win it then.
    std::ranges::stable_sort(removed, {}, &GestureRecognizer::GetGestureType);
    for (const auto& recognizer : removed) {
        recognizer->Cancel();
    }
}

void GestureDetector::MuteGestures() {
    // A copy, since a listener may add or remove recognizers.
    for (const auto& recognizer : Recognizers(recognizers_)) {
        recognizer->Mute();
    }
}

void GestureDetector::CancelGestures() {
    // A copy, since a listener may add or remove recognizers.
    for (const auto& recognizer : Recognizers(recognizers_)) {
        LogDebug("AbortGestures %s", recognizer->GetDescription());
        recognizer->Cancel();
    }
}

}  // namespace KIVO::QOR
