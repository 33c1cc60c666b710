#pragma once

#include <atomic>
#include <memory>

#include "include/core/SkPicture.h"
#include "include/core/SkPictureRecorder.h"

namespace KIVO::QOR {

/// Records what is drawn onto a canvas, to be played again.
class QORPicture {
public:
    QORPicture() = default;
    virtual ~QORPicture();
    QORPicture(const QORPicture&) = delete;
    QORPicture& operator=(const QORPicture&) = delete;

    /// Drops the earlier picture. The canvas belongs to the recording: see GetRecordingFlag.
    SkCanvas* BeginRecording(int width, int height);
    /// Does nothing when no recording is under way.
    void EndRecording();

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    /// Null until a recording has ended.
    const sk_sp<SkPicture>& GetSkPicture() const { return picture_; }

    /// Reads true as long as the canvas of the latest BeginRecording may be drawn on. Whoever hands
    /// that canvas out keeps a share and asks before every use. The share also lets a call finish
    /// that is under way when a cleaner destroys the picture on another thread.
    std::shared_ptr<const std::atomic<bool>> GetRecordingFlag() const {
        return {recording_, &recording_->isOpen};
    }

private:
    struct Recording {
        std::atomic<bool> isOpen = false;
        std::unique_ptr<SkPictureRecorder> recorder;
    };

    int width_ = 0;
    int height_ = 0;
    sk_sp<SkPicture> picture_;
    std::shared_ptr<Recording> recording_ = std::make_shared<Recording>();
};

}  // namespace KIVO::QOR
