#pragma once

#include <cstdint>
#include <istream>
#include <memory>

#include "platform/image/pixel_map.h"

namespace KIVO::Media {

class ImageCodec;

/// The result codes of the image library.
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

// The options are part of the interface. There are none so far.
struct SourceOptions {};
struct DecodeOptions {};

/// An encoded picture, in one of the formats of ImageCodec.
class ImageSource {
public:
    /// Reads the stream to its end. Sets `error`, and returns null if that is not SUCCESS.
    static std::unique_ptr<ImageSource> CreateImageSource(std::unique_ptr<std::istream> stream,
                                                          const SourceOptions& options,
                                                          uint32_t& error);
    ~ImageSource();

    /// Returns the decoded picture, which does not need the source any more. `index` has to be 0:
    /// of an animation, only the first picture is available. Sets `error`, and returns null if that
    /// is not SUCCESS.
    std::unique_ptr<PixelMap> CreatePixelMap(uint32_t index, const DecodeOptions& options,
                                             uint32_t& error);

private:
    explicit ImageSource(std::unique_ptr<ImageCodec> codec);

    std::unique_ptr<ImageCodec> codec_;
};

}  // namespace KIVO::Media
