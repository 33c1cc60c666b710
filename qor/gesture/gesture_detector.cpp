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
    recognizer->withdrawn_ = false;
    recognizers_.push_back(std::move(recognizer));
}

void GestureDetector::RemoveGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer) {
    if (std::erase(recognizers_, recognizer) == 0) {
        LogError("GestureDetector::RemoveGestureRecognizer fail, GestureType:%s",
                 recognizer->GetDescription());
        return;
    }
    recognizer->Withdraw();
    recognizer->ClearGestureListener();
    ReleaseOnUiThread(std::move(recognizer));  // it may be what has called
}

void GestureDetector::Dispose() {
    Recognizers leaving = std::exchange(recognizers_, {});
    for (const auto& recognizer : leaving) {
        recognizer->ClearGestureListener();
    }
    // Double taps last: the arena that one holds is decided when it goes, among those who stay.
    std::ranges::stable_sort(leaving, {}, &GestureRecognizer::GetGestureType);
    for (const auto& recognizer : leaving) {
        recognizer->Withdraw();
    }
}

void GestureDetector::AbortGestures() {
    for (const auto& recognizer : Recognizers(recognizers_)) {
        LogDebug("AbortGestures %s", recognizer->GetDescription());
        recognizer->Dispose();
    }
}

}  // namespace KIVO::QOR
