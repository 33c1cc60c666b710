#pragma once

#include <memory>
#include <vector>

#include "include/core/SkData.h"
#include "platform/font/font_face.h"

namespace KIVO::QOR {

/// The bytes of a font that an application brings along.
class FontDataBuffer {
public:
    /// The bytes are not copied.
    FontDataBuffer(const void* address, size_t size) : address_(address), size_(size) {}

    /// Opens a face of the font. `data` wraps the same bytes and is held for as long as anything
    /// reads them; for null they must outlive all that is made of them. False, with a log line,
    /// when they are no font or have no such face.
    bool BuildCustomSkTypeface(sk_sp<SkData> data, const std::vector<minikin::FontVariation>& axes,
                               int index);

    /// Null until it was opened.
    const std::shared_ptr<const FontFace>& GetFace() const { return face_; }

private:
    const void* address_;
    size_t size_;
    std::shared_ptr<const FontFace> face_;
};

}  // namespace KIVO::QOR
