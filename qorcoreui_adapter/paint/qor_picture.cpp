#include "qorcoreui_adapter/paint/qor_picture.h"

#include "include/core/SkRect.h"

namespace KIVO::QOR {

QORPicture::QORPicture() : recording_(std::make_shared<bool>(false)) {}

QORPicture::~QORPicture() {
    *recording_ = false;
}

SkCanvas* QORPicture::BeginRecording(int width, int height) {
    *recording_ = false;  // whoever drew the earlier recording must not draw into this one
    recording_ = std::make_shared<bool>(true);
    width_ = width;
    height_ = height;
    picture_ = nullptr;
    recorder_ = std::make_unique<SkPictureRecorder>();
    return recorder_->beginRecording(SkRect::MakeIWH(width, height));
}

void QORPicture::EndRecording() {
    if (recorder_ == nullptr) {
        return;
    }
    *recording_ = false;
    picture_ = recorder_->finishRecordingAsPicture();
    recorder_ = nullptr;
}

}  // namespace KIVO::QOR
