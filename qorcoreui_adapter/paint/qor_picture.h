#pragma once

#include <atomic>
#include <memory>

#include "include/core/SkPicture.h"
#include "include/core/SkPictureRecorder.h"

namespace KIVO::QOR {

/// Records everything that is drawn on a canvas, so that it can be drawn again.
class QORPicture {
public:
    QORPicture() = default;
    virtual ~QORPicture();
    QORPicture(const QORPicture&) = delete;
    QORPicture& operator=(const QORPicture&) = delete;

    /// Releases the earlier picture and returns a canvas. GetRecordingFlag tells how long this
    /// canvas may be used.
    SkCanvas* BeginRecording(int width, int height);
    /// Does nothing if there is no recording.
    void EndRecording();

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    /// Returns null before the recording has ended.
    const sk_sp<SkPicture>& GetSkPicture() const { return picture_; }

    /// Returns a flag that is true as long as the canvas of the last BeginRecording may be used. An
    /// object that draws on the canvas has to keep the flag and check it before each call.
    ///
    /// The flag also keeps the canvas alive when the picture is destroyed. The host may do that on
    /// another thread, in the middle of a call.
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
