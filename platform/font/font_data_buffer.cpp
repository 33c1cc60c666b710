/*
 * Opens a face from font bytes in memory and keeps it only if Skia can draw it too.
 */
#include "platform/font/font_data_buffer.h"

#include "base/logger.h"

namespace KIVO::QOR {

bool FontDataBuffer::BuildCustomSkTypeface(sk_sp<SkData> data,
                                           const std::vector<minikin::FontVariation>& axes,
                                           int index) {
    if (!data) {
        data = SkData::MakeWithoutCopy(address_, size_);
    }
    // Replaces the face of an earlier call, even if this one fails.
    face_ = FontFace::Open(std::move(data), index, axes);
    if (face_ && !face_->GetSkTypeface()) {
        face_ = nullptr;  // Skia cannot draw this font
    }
    if (!face_) {
        LogError("FontDataBuffer: %zu bytes hold no font with index %d", size_, index);
    }
    return face_ != nullptr;
}

}  // namespace KIVO::QOR
