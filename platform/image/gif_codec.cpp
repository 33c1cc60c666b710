#include "platform/image/gif_codec.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <utility>
#include <vector>

#include <gif_lib.h>

#include "include/core/SkColor.h"
#include "include/core/SkRect.h"

namespace KIVO::Media {

namespace {

/// Reads a GIF up to the first row of its first picture, then row by row. `encoded` has to outlive
/// it.
class FirstPicture {
public:
    explicit FirstPicture(const SkData& encoded)
        : unread_(encoded.bytes()), end_(encoded.bytes() + encoded.size()) {
        file_ = DGifOpen(/*userPtr=*/this, Read, /*Error=*/nullptr);
        found_ = file_ != nullptr && FindPicture();
    }
    ~FirstPicture() {
        if (file_ != nullptr) {
            DGifCloseFile(file_, /*ErrorCode=*/nullptr);
        }
    }
    FirstPicture(const FirstPicture&) = delete;
    FirstPicture& operator=(const FirstPicture&) = delete;

    bool IsFound() const { return found_; }
    bool HasTransparentColor() const { return transparentIndex_ != NO_TRANSPARENT_COLOR; }
    bool IsInterlaced() const { return file_->Image.Interlace; }
    SkIRect GetBounds() const {
        const GifImageDesc& image = file_->Image;
        return SkIRect::MakeXYWH(image.Left, image.Top, image.Width, image.Height);
    }
    /// Returns the size of the GIF's logical screen, enlarged if the picture reaches beyond it.
    SkISize GetScreenSize() const {
        return SkISize::Make(std::max(file_->SWidth, GetBounds().right()),
                             std::max(file_->SHeight, GetBounds().bottom()));
    }

    /// Reads a row of indexes into GetColors. Returns false if the data is cut short or broken.
    bool ReadRow(std::vector<uint8_t>& indices) {
        return DGifGetLine(file_, indices.data(), static_cast<int>(indices.size())) == GIF_OK;
    }

    /// Returns the colour of each index. An index that is not in the colour map is black.
    std::array<SkColor, 256> GetColors() const {
        std::array<SkColor, 256> colors;
        colors.fill(SK_ColorBLACK);
        const ColorMapObject* map =
            file_->Image.ColorMap != nullptr ? file_->Image.ColorMap : file_->SColorMap;
        for (int i = 0; map != nullptr && i < std::min(map->ColorCount, 256); i++) {
            const GifColorType& color = map->Colors[i];
            colors[i] = SkColorSetRGB(color.Red, color.Green, color.Blue);
        }
        if (HasTransparentColor()) {
            colors[transparentIndex_] = SK_ColorTRANSPARENT;
        }
        return colors;
    }

private:
    /// Called when the library needs bytes. Returns how many have been copied to `target`.
    static int Read(GifFileType* file, GifByteType* target, int count) {
        auto* self = static_cast<FirstPicture*>(file->UserData);
        count = static_cast<int>(std::min<ptrdiff_t>(count, self->end_ - self->unread_));
        std::memcpy(target, self->unread_, count);
        self->unread_ += count;
        return count;
    }

    /// Reads up to the first row of the first picture. Returns false if there is none.
    bool FindPicture() {
        GifRecordType type;
        while (DGifGetRecordType(file_, &type) == GIF_OK) {
            if (type == IMAGE_DESC_RECORD_TYPE) {
                return DGifGetImageDesc(file_) == GIF_OK && !GetBounds().isEmpty();
            }
            if (type != EXTENSION_RECORD_TYPE || !ReadExtension()) {
                return false;
            }
        }
        return false;
    }

    /// Reads all blocks of an extension. An extension of the kind GRAPHICS_EXT_FUNC_CODE names the
    /// transparent colour of the next picture. Returns false if the data is cut short or broken.
    bool ReadExtension() {
        int code;
        GifByteType* block;
        if (DGifGetExtension(file_, &code, &block) != GIF_OK) {
            return false;
        }
        while (block != nullptr) {
            GraphicsControlBlock control;
            const size_t length = block[0];  // of the rest of the block
            if (code == GRAPHICS_EXT_FUNC_CODE &&
                DGifExtensionToGCB(length, block + 1, &control) == GIF_OK) {
                transparentIndex_ = control.TransparentColor;
            }
            if (DGifGetExtensionNext(file_, &block) != GIF_OK) {
                return false;
            }
        }
        return true;
    }

    const uint8_t* unread_;
    const uint8_t* end_;
    GifFileType* file_;  // null if the data is not a GIF
    int transparentIndex_ = NO_TRANSPARENT_COLOR;
    bool found_;
};

/// Returns the rows of a picture in the order in which the file stores them. In an interlaced
/// picture, every eighth row comes first, and then the rows between them.
std::vector<int> RowOrder(int height, bool interlaced) {
    std::vector<std::pair<int, int>> passes = {{0, 1}};  // first row and step
    if (interlaced) {
        passes = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
    }
    std::vector<int> rows;
    rows.reserve(height);
    for (const auto& [first, step] : passes) {
        for (int row = first; row < height; row += step) {
            rows.push_back(row);
        }
    }
    return rows;
}

}  // namespace

std::unique_ptr<ImageCodec> GifCodec::Create(sk_sp<SkData> encoded) {
    const FirstPicture picture(*encoded);
    if (!picture.IsFound()) {
        return nullptr;
    }
    const SkISize size = picture.GetScreenSize();
    const bool opaque = !picture.HasTransparentColor() && picture.GetBounds().size() == size;
    return std::unique_ptr<ImageCodec>(new GifCodec(size, opaque, std::move(encoded)));
}

GifCodec::GifCodec(SkISize size, bool opaque, sk_sp<SkData> encoded)
    : ImageCodec(size, opaque), encoded_(std::move(encoded)) {}

bool GifCodec::Decode(const SkPixmap& pixels) {
    FirstPicture picture(*encoded_);
    if (!picture.IsFound()) {
        return false;
    }
    const SkIRect bounds = picture.GetBounds();
    const std::array<SkColor, 256> colors = picture.GetColors();
    std::vector<uint8_t> indices(bounds.width());
    for (const int y : RowOrder(bounds.height(), picture.IsInterlaced())) {
        if (!picture.ReadRow(indices)) {
            return false;
        }
        // These colours are opaque or fully transparent: each SkColor equals its premultiplied
        // BGRA pixel.
        auto* row = static_cast<uint32_t*>(pixels.writable_addr(bounds.left(), bounds.top() + y));
        std::transform(indices.begin(), indices.end(), row,
                       [&colors](uint8_t index) { return colors[index]; });
    }
    return true;
}

}  // namespace KIVO::Media
