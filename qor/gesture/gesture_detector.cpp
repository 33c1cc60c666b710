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
    ReleaseOnUiThread(std::move(recognizer));  // the listener may have made this call
}

void GestureDetector::Dispose() {
    Recognizers removed = std::exchange(recognizers_, {});
    for (const auto& recognizer : removed) {
        recognizer->ClearGestureListener();
    }
    // Double taps come last. Cancelling one may decide a pending tap, and no other recognizer of
    // this component may win it then.
    std::ranges::stable_sort(removed, {}, &GestureRecognizer::GetGestureType);
    for (const auto& recognizer : removed) {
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
