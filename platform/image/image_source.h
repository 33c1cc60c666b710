#pragma once

#include <cstdint>
#include <istream>
#include <memory>

#include "platform/image/pixel_map.h"

namespace KIVO::Media {

class ImageCodec;

/// What the operations of the image library return.
enum ErrorCode : uint32_t {
    SUCCESS = 0,
    ERROR_INVALID_PARAMETER = 1,
    /// The bytes are no picture of a known format.
    ERROR_UNKNOWN_FORMAT = 2,
    /// The picture is cut short or broken.
    ERROR_DECODE_FAILED = 3,
    /// The picture takes more than PixelMap::MAX_BYTE_COUNT bytes, or memory is short.
    ERROR_NO_MEMORY = 4,
};

struct SourceOptions {};
struct DecodeOptions {};

/// One encoded picture: PNG, JPEG, WebP, GIF, BMP, ICO or WBMP.
class ImageSource {
public:
    /// Reads the stream to its end. On failure null, and `error` is not SUCCESS.
    static std::unique_ptr<ImageSource> CreateImageSource(std::unique_ptr<std::istream> stream,
                                                          const SourceOptions& options,
                                                          uint32_t& error);
    ~ImageSource();

    /// The decoded picture, which does not need the source any more. There is only index 0: the
    /// first picture of an animation. On failure null, and `error` is not SUCCESS.
    std::unique_ptr<PixelMap> CreatePixelMap(uint32_t index, const DecodeOptions& options,
                                             uint32_t& error);

private:
    explicit ImageSource(std::unique_ptr<ImageCodec> codec);

    std::unique_ptr<ImageCodec> codec_;
};

}  // namespace KIVO::Media
