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
    ReleaseOnUiThread(std::move(recognizer));  // it may be what has called
}

void GestureDetector::Dispose() {
    Recognizers leaving = std::exchange(recognizers_, {});
    for (const auto& recognizer : leaving) {
        recognizer->ClearGestureListener();
    }
    // Double taps last: a tap that waits for one is decided when it goes, among those who stay.
    std::ranges::stable_sort(leaving, {}, &GestureRecognizer::GetGestureType);
    for (const auto& recognizer : leaving) {
        recognizer->Cancel();
    }
}

void GestureDetector::MuteGestures() {
    for (const auto& recognizer : Recognizers(recognizers_)) {
        recognizer->Mute();
    }
}

void GestureDetector::CancelGestures() {
    for (const auto& recognizer : Recognizers(recognizers_)) {
        LogDebug("AbortGestures %s", recognizer->GetDescription());
        recognizer->Cancel();
    }
}

}  // namespace KIVO::QOR
