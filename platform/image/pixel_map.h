#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

#include "base/ref_base.h"

namespace KIVO::Media {

/// The engine draws neither ARGB_8888 nor RGB_888.
enum class PixelFormat : int32_t {
    UNKNOWN = 0,
    ARGB_8888 = 1,
    RGB_565 = 2,
    RGBA_8888 = 3,
    BGRA_8888 = 4,
    RGB_888 = 5,
    ALPHA_8 = 6,
};

enum class AlphaType : int32_t { UNKNOWN = 0, OPAQUE = 1, PREMULTIPLIED = 2, UNPREMULTIPLIED = 3 };

struct ImageInfo {
    int32_t width = 0;
    int32_t height = 0;
    PixelFormat pixelFormat = PixelFormat::UNKNOWN;
    AlphaType alphaType = AlphaType::UNKNOWN;
};

/// A decoded picture. Its pixels stay at the same address as long as the pixel map lives.
class PixelMap : public RefBase {
public:
    static constexpr int64_t MAX_BYTE_COUNT = 0x7FFFFFFF;

    /// Creates a pixel map whose bytes are all 0, without padding between rows. Returns null if the
    /// format is unknown, the width or height is below 1, the pixels would take more than
    /// MAX_BYTE_COUNT bytes, or memory is short.
    static std::unique_ptr<PixelMap> Create(const ImageInfo& info);

    int32_t GetWidth() const { return info_.width; }
    int32_t GetHeight() const { return info_.height; }
    /// Returns the pixels. Once they have been drawn, change them only between a call of
    /// BeginWriting and one of EndWriting.
    uint8_t* GetPixels() const { return pixels_.get(); }
    void BeginWriting() { ++writers_; }
    void EndWriting();
    /// Returns another number than the previous call if the pixels may have changed since then.
    /// During a write, they may change at any time, so each call counts up.
    uint64_t GetVersion() const { return writers_ > 0 ? ++version_ : version_.load(); }
    int32_t GetRowBytes() const { return rowBytes_; }
    int32_t GetByteCount() const { return rowBytes_ * info_.height; }
    PixelFormat GetPixelFormat() const { return info_.pixelFormat; }
    AlphaType GetAlphaType() const { return info_.alphaType; }
    void GetImageInfo(ImageInfo& info) const { info = info_; }

    /// Replaces the first `size` bytes of the pixels by those of `source`, but no more than the
    /// pixel map holds. Returns SUCCESS, or another ErrorCode if `source` is null.
    uint32_t WritePixels(const uint8_t* source, const uint64_t& size);

private:
    struct FreePixels {
        void operator()(uint8_t* pixels) const;
    };
    using Pixels = std::unique_ptr<uint8_t, FreePixels>;

    PixelMap(const ImageInfo& info, int32_t rowBytes, Pixels pixels);

    ImageInfo info_;
    int32_t rowBytes_;
    Pixels pixels_;
    std::atomic<int> writers_ = 0;  // calls of BeginWriting that no EndWriting has followed yet
    mutable std::atomic<uint64_t> version_ = 0;
};

}  // namespace KIVO::Media
