#include "qorcoreui_adapter/paint/qor_picture.h"

#include "include/core/SkRect.h"

namespace KIVO::QOR {

QORPicture::~QORPicture() {
    recording_->isOpen = false;
}

SkCanvas* QORPicture::BeginRecording(int width, int height) {
    // Closes the previous recording and destroys its canvas. The new recording has a flag of its
    // own, so that the flag of the previous canvas stays false.
    recording_->isOpen = false;
    recording_->recorder = nullptr;
    recording_ = std::make_shared<Recording>();
    recording_->isOpen = true;
    recording_->recorder = std::make_unique<SkPictureRecorder>();
    width_ = width;
    height_ = height;
    picture_ = nullptr;
    return recording_->recorder->beginRecording(SkRect::MakeIWH(width, height));
}

void QORPicture::EndRecording() {
    if (!recording_->isOpen) {
        return;
    }
    recording_->isOpen = false;
    picture_ = recording_->recorder->finishRecordingAsPicture();
    recording_->recorder = nullptr;
}

}  // namespace KIVO::QOR
