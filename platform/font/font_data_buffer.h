#pragma once

#include <memory>
#include <vector>

#include "include/core/SkData.h"
#include "platform/font/font_face.h"

namespace KIVO::QOR {

/// The bytes of a font that the application has loaded, and the face that was opened from them.
class FontDataBuffer {
public:
    /// Does not copy the bytes.
    FontDataBuffer(const void* address, size_t size) : address_(address), size_(size) {}

    /// Opens a face of the font. `index` is the index of the face in a collection file. Its upper
    /// 16 bits can choose a named instance of a variable font, as in FontFace::Open. `data` owns
    /// the bytes of this buffer, and frees them after the last font that uses them. If it is null,
    /// the bytes must outlive all fonts that are made from them. Returns false and writes to the
    /// log if the bytes are not a font that can be drawn, or have no such face.
    bool BuildCustomSkTypeface(sk_sp<SkData> data, const std::vector<minikin::FontVariation>& axes,
                               int index);

    /// Returns null unless BuildCustomSkTypeface has succeeded.
    const std::shared_ptr<const FontFace>& GetFace() const { return face_; }

private:
    const void* address_;
    size_t size_;
    std::shared_ptr<const FontFace> face_;
};

}  // namespace KIVO::QOR
