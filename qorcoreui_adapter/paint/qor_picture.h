#pragma once

#include <memory>

#include "include/core/SkPicture.h"
#include "include/core/SkPictureRecorder.h"

namespace KIVO::QOR {

/// Records what is drawn onto a canvas, to be played again.
class QORPicture {
public:
    QORPicture();
    virtual ~QORPicture();
    QORPicture(const QORPicture&) = delete;
    QORPicture& operator=(const QORPicture&) = delete;

    /// Drops the earlier picture. The canvas belongs to the recording: see IsRecording.
    SkCanvas* BeginRecording(int width, int height);
    /// Does nothing when no recording is under way.
    void EndRecording();

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    /// Null until a recording has ended.
    const sk_sp<SkPicture>& GetSkPicture() const { return picture_; }

    /// Reads true as long as the canvas of the latest BeginRecording may be drawn on. Whoever hands
    /// that canvas out keeps a share and asks before every use.
    std::shared_ptr<const bool> GetRecordingFlag() const { return recording_; }

private:
    int width_ = 0;
    int height_ = 0;
    sk_sp<SkPicture> picture_;
    std::unique_ptr<SkPictureRecorder> recorder_;
    std::shared_ptr<bool> recording_;
};

}  // namespace KIVO::QOR
