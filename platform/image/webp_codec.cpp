/*
 * Decodes the first frame of a WebP into premultiplied BGRA pixels that the caller provides.
 * Create looks up the frame once and keeps its place on the canvas and a pointer to its bytes,
 * which stays valid because encoded_ holds the file. Decode and DecodePart set up scaling or
 * cropping, then DecodeFrame adds the output buffer and runs the library. Scaling and cropping are
 * meant for a frame that fills the canvas.
 */
#include "platform/image/webp_codec.h"

#include <algorithm>

#include <webp/decode.h>
#include <webp/demux.h>

#include "include/core/SkBitmap.h"

namespace KIVO::Media {

std::unique_ptr<ImageCodec> WebpCodec::Create(sk_sp<SkData> encoded) {
    const WebPData data{encoded->bytes(), encoded->size()};
    const std::unique_ptr<WebPDemuxer, decltype(&WebPDemuxDelete)> file(WebPDemux(&data),
                                                                        &WebPDemuxDelete);
    WebPIterator frame;
    if (file == nullptr || !WebPDemuxGetFrame(file.get(), /*frame_number=*/1, &frame)) {
        return nullptr;
    }
    const SkISize size = SkISize::Make(WebPDemuxGetI(file.get(), WEBP_FF_CANVAS_WIDTH),
                                       WebPDemuxGetI(file.get(), WEBP_FF_CANVAS_HEIGHT));
    const SkIRect bounds =
        SkIRect::MakeXYWH(frame.x_offset, frame.y_offset, frame.width, frame.height);
    // A frame without alpha is not enough: one of 40 x 40 on a canvas of 100 x 100 leaves pixels
    // that it does not cover.
    const bool opaque = !frame.has_alpha && bounds.size() == size;
    const WebPData bytes = frame.fragment;  // a part of `encoded`
    WebPDemuxReleaseIterator(&frame);
    return std::unique_ptr<ImageCodec>(
        new WebpCodec(size, opaque, bounds, bytes, std::move(encoded)));
}

WebpCodec::WebpCodec(SkISize size, bool opaque, SkIRect bounds, WebPData frame,
                     sk_sp<SkData> encoded)
    : ImageCodec(size, opaque), bounds_(bounds), frame_(frame), encoded_(std::move(encoded)) {}

SkISize WebpCodec::GetSampledSize(SkISize wanted) const {
    if (!CoversAll()) {
        return GetSize();  // a picture that covers only a part of its canvas is not scaled
    }
    // Each side is limited on its own: for a picture of 100 x 80, a wanted size of 300 x 0 gives
    // 100 x 1.
    return SkISize::Make(std::clamp(wanted.width(), 1, GetSize().width()),
                         std::clamp(wanted.height(), 1, GetSize().height()));
}

bool WebpCodec::Decode(const SkPixmap& pixels) {
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config)) {
        return false;
    }
    if (pixels.dimensions() != GetSize()) {
        config.options.use_scaling = 1;
        config.options.scaled_width = pixels.width();
        config.options.scaled_height = pixels.height();
    }
    // If the picture covers only a part of the canvas, the rest of `pixels` stays transparent.
    SkPixmap target = pixels;
    // The subset shares the memory of `pixels`. Nothing is written outside it, so the caller has
    // to pass cleared pixels.
    return (CoversAll() || pixels.extractSubset(&target, bounds_)) && DecodeFrame(config, target);
}

// Decodes a slightly larger part if `origin` is odd, then copies the wanted pixels out of it. For
// 10 x 10 pixels at (5, 4), it cuts out 11 x 10 at (4, 4) and copies from (1, 0) on. `origin` must
// not be negative.
bool WebpCodec::DecodePart(const SkPixmap& pixels, SkIPoint origin) {
    WebPDecoderConfig config;
    if (!CoversAll() || !WebPInitDecoderConfig(&config)) {
        return ImageCodec::DecodePart(pixels, origin);
    }
    // The library can cut out parts only from even coordinates on.
    const int extraLeft = origin.x() % 2;
    const int extraTop = origin.y() % 2;
    SkBitmap part;
    if (!part.tryAllocPixels(
            pixels.info().makeWH(pixels.width() + extraLeft, pixels.height() + extraTop))) {
        return false;
    }
    config.options.use_cropping = 1;
    config.options.crop_left = origin.x() - extraLeft;
    config.options.crop_top = origin.y() - extraTop;
    config.options.crop_width = part.width();
    config.options.crop_height = part.height();
    return DecodeFrame(config, part.pixmap()) && part.readPixels(pixels, extraLeft, extraTop);
}

bool WebpCodec::DecodeFrame(WebPDecoderConfig& config, const SkPixmap& target) {
    config.output.colorspace = MODE_bgrA;
    config.output.is_external_memory = 1;
    config.output.u.RGBA.rgba = static_cast<uint8_t*>(target.writable_addr());
    config.output.u.RGBA.stride = static_cast<int>(target.rowBytes());
    // Leaves out the padding after the last row, which a subset may not own: 40 x 30 pixels with a
    // stride of 400 take 29 * 400 + 160 = 11760 bytes.
    config.output.u.RGBA.size = target.computeByteSize();
    return WebPDecode(frame_.bytes, frame_.size, &config) == VP8_STATUS_OK;
}

}  // namespace KIVO::Media
