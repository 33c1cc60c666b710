/*
 * Allocates a picture's zeroed pixel block, frees it, and records writes to it. Create checks the
 * sizes before it allocates, and the private constructor just takes over the finished block.
 * WritePixels puts its copy between BeginWriting and EndWriting, so that GetVersion returns
 * another number afterwards.
 */
#include "platform/image/pixel_map.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>

#include "platform/image/image_source.h"

namespace KIVO::Media {

namespace {

int BytesPerPixel(PixelFormat format) {
    switch (format) {
        case PixelFormat::RGB_565:
            return 2;
        case PixelFormat::RGB_888:
            return 3;
        case PixelFormat::ARGB_8888:
        case PixelFormat::RGBA_8888:
        case PixelFormat::BGRA_8888:
            return 4;
        case PixelFormat::ALPHA_8:
            return 1;
        case PixelFormat::UNKNOWN:
            return 0;
    }
    // Reached for numbers outside the enum. The 0 makes Create refuse them.
    return 0;
}

}  // namespace

void PixelMap::FreePixels::operator()(uint8_t* pixels) const {
    std::free(pixels);
}

PixelMap::PixelMap(const ImageInfo& info, int32_t rowBytes, Pixels pixels)
    : info_(info), rowBytes_(rowBytes), pixels_(std::move(pixels)) {}

std::unique_ptr<PixelMap> PixelMap::Create(const ImageInfo& info) {
    const int64_t rowBytes = int64_t{info.width} * BytesPerPixel(info.pixelFormat);
    // Dividing avoids a product that could overflow even 64 bits; the height is checked first, so
    // it is never 0 here.
    if (rowBytes <= 0 || info.height <= 0 || rowBytes > MAX_BYTE_COUNT / info.height) {
        return nullptr;
    }
    // For a large block, calloc costs nothing extra: the system's pages are zero already, and take
    // memory only when they are written.
    Pixels pixels(static_cast<uint8_t*>(std::calloc(info.height, rowBytes)));
    if (pixels == nullptr) {
        return nullptr;
    }
    return std::unique_ptr<PixelMap>(
        new PixelMap(info, static_cast<int32_t>(rowBytes), std::move(pixels)));
}

void PixelMap::EndWriting() {
    // Count up first: if the writer left first, a GetVersion call in between could return the old
    // number for changed pixels.
    ++version_;
    --writers_;
}

uint32_t PixelMap::WritePixels(const uint8_t* source, const uint64_t& size) {
    if (source == nullptr) {
        return ERROR_INVALID_PARAMETER;
    }
    BeginWriting();
    std::memcpy(pixels_.get(), source, std::min<uint64_t>(size, GetByteCount()));
    EndWriting();
    return SUCCESS;
}

}  // namespace KIVO::Media
