/*
 * Turns a stream into a codec, and the codec into a PixelMap. The first step needs only a header
 * that a codec accepts, so damage further on shows up when CreatePixelMap decodes. Each failure
 * sets its own error code and returns null.
 */
#include "platform/image/image_source.h"

#include <sstream>
#include <string>

#include "platform/image/image_codec.h"

namespace KIVO::Media {

std::unique_ptr<ImageSource> ImageSource::CreateImageSource(std::unique_ptr<std::istream> stream,
                                                            const SourceOptions&, uint32_t& error) {
    if (stream == nullptr) {
        error = ERROR_INVALID_PARAMETER;
        return nullptr;
    }
    std::ostringstream copy;
    // An empty stream leaves `bytes` empty; ImageCodec::Create then returns null, which gives
    // ERROR_UNKNOWN_FORMAT.
    copy << stream->rdbuf();
    const std::string bytes = std::move(copy).str();
    std::unique_ptr<ImageCodec> codec =
        ImageCodec::Create(SkData::MakeWithCopy(bytes.data(), bytes.size()));
    if (codec == nullptr) {
        error = ERROR_UNKNOWN_FORMAT;
        return nullptr;
    }
    error = SUCCESS;
    return std::unique_ptr<ImageSource>(new ImageSource(std::move(codec)));
}

ImageSource::ImageSource(std::unique_ptr<ImageCodec> codec) : codec_(std::move(codec)) {}

// Defined here because the header only declares ImageCodec, and unique_ptr needs the complete type
// to delete it.
ImageSource::~ImageSource() = default;

std::unique_ptr<PixelMap> ImageSource::CreatePixelMap(uint32_t index, const DecodeOptions&,
                                                      uint32_t& error) {
    if (index != 0) {
        error = ERROR_INVALID_PARAMETER;
        return nullptr;
    }
    const SkISize size = codec_->GetSize();
    const AlphaType alphaType = codec_->IsOpaque() ? AlphaType::OPAQUE : AlphaType::PREMULTIPLIED;
    std::unique_ptr<PixelMap> pixelMap =
        PixelMap::Create({size.width(), size.height(), PixelFormat::BGRA_8888, alphaType});
    if (pixelMap == nullptr) {
        error = ERROR_NO_MEMORY;
        return nullptr;
    }
    const SkImageInfo info =
        SkImageInfo::Make(size, kBGRA_8888_SkColorType,
                          codec_->IsOpaque() ? kOpaque_SkAlphaType : kPremul_SkAlphaType);
    // The codec writes straight into the memory of the PixelMap. After a failure the pixels are
    // undefined, so the map is dropped instead of returned half filled.
    if (!codec_->Decode(SkPixmap(info, pixelMap->GetPixels(), pixelMap->GetRowBytes()))) {
        error = ERROR_DECODE_FAILED;
        return nullptr;
    }
    error = SUCCESS;
    return pixelMap;
}

}  // namespace KIVO::Media
