#include "platform/image/jpeg_codec.h"

#include <csetjmp>
#include <cstdint>
#include <cstdio>  // jpeglib.h needs it
#include <vector>

#include <jerror.h>
#include <jpeglib.h>

#include "platform/image/pixel_map.h"

namespace KIVO::Media {

namespace {

constexpr int FULL_SIZE = 8;  // in eighths: the library scales pictures by these
/// Decoding fails if a picture has more scans: each costs a pass over all pixels, so that a small
/// file could keep the engine busy for very long. Real pictures have far fewer.
constexpr int MAX_SCANS = 100;

struct Decompressor {
    jpeg_decompress_struct info;
    jpeg_error_mgr errors;
    jpeg_progress_mgr progress;
    std::jmp_buf failed;
};

/// Called when the library fails. Jumps back to ReadJpeg.
[[noreturn]] void Fail(j_common_ptr info) {
    std::longjmp(static_cast<Decompressor*>(info->client_data)->failed, 1);
}

/// Called when the library has a warning or a message. If data is missing, the library would fill
/// the rest of the picture with grey and go on; here, decoding fails instead.
void OnMessage(j_common_ptr info, int) {
    const auto jpeg = reinterpret_cast<j_decompress_ptr>(info);
    const int message = info->err->msg_code;
    if (message == JWRN_HIT_MARKER) {  // data is missing
        Fail(info);
    }
    // The end marker may be missing, except where it is the only sign that the picture is complete:
    // with several scans, or with arithmetic coding.
    if (message == JWRN_JPEG_EOF && (jpeg->arith_code || jpeg_has_multiple_scans(jpeg))) {
        Fail(info);
    }
}

/// Called from time to time while the library decodes.
void OnProgress(j_common_ptr info) {
    if (reinterpret_cast<j_decompress_ptr>(info)->input_scan_number > MAX_SCANS) {
        Fail(info);
    }
}

/// Reads the header, runs `steps`, and returns whether both have succeeded. When the library fails,
/// it jumps out of `steps` without running destructors, so `steps` must not have variables that
/// need them.
template <typename Steps>
bool ReadJpeg(const SkData& encoded, Steps steps) {
    Decompressor jpeg{};
    jpeg.info.err = jpeg_std_error(&jpeg.errors);
    jpeg.info.client_data = &jpeg;
    jpeg.errors.error_exit = Fail;
    jpeg.errors.emit_message = OnMessage;
    jpeg.progress.progress_monitor = OnProgress;
    if (setjmp(jpeg.failed) != 0) {  // Fail comes back here
        jpeg_destroy_decompress(&jpeg.info);
        return false;
    }
    jpeg_create_decompress(&jpeg.info);
    jpeg.info.progress = &jpeg.progress;
    jpeg.info.mem->max_memory_to_use = PixelMap::MAX_BYTE_COUNT;
    jpeg_mem_src(&jpeg.info, encoded.bytes(), encoded.size());
    jpeg_read_header(&jpeg.info, /*require_image=*/TRUE);
    steps(jpeg.info);
    jpeg_destroy_decompress(&jpeg.info);
    return true;
}

/// Converts CMYK pixels in place. JPEG files store the inks inverted: 255 is no ink.
void CmykToBgra(uint8_t* pixels, int count) {
    for (uint8_t* pixel = pixels; pixel < pixels + count * 4; pixel += 4) {
        const int black = pixel[3];
        const auto red = static_cast<uint8_t>(pixel[0] * black / 255);
        const auto blue = static_cast<uint8_t>(pixel[2] * black / 255);
        pixel[0] = blue;
        pixel[1] = static_cast<uint8_t>(pixel[1] * black / 255);
        pixel[2] = red;
        pixel[3] = 255;
    }
}

/// Begins to decode the picture at `eighths` eighths of its full size.
void StartDecoding(jpeg_decompress_struct& info, int eighths) {
    const bool cmyk = info.jpeg_color_space == JCS_CMYK || info.jpeg_color_space == JCS_YCCK;
    info.out_color_space = cmyk ? JCS_CMYK : JCS_EXT_BGRA;
    info.scale_num = eighths;
    info.scale_denom = FULL_SIZE;
    jpeg_start_decompress(&info);
}

/// Decodes the next row into `row`, as BGRA pixels.
void ReadRow(jpeg_decompress_struct& info, uint8_t* row) {
    jpeg_read_scanlines(&info, &row, 1);
    if (info.out_color_space == JCS_CMYK) {
        CmykToBgra(row, static_cast<int>(info.output_width));
    }
}

}  // namespace

std::unique_ptr<ImageCodec> JpegCodec::Create(sk_sp<SkData> encoded) {
    SkISize size;
    const bool isJpeg = ReadJpeg(*encoded, [&size](const jpeg_decompress_struct& info) {
        size.set(info.image_width, info.image_height);
    });
    if (!isJpeg) {
        return nullptr;
    }
    return std::unique_ptr<ImageCodec>(new JpegCodec(size, std::move(encoded)));
}

JpegCodec::JpegCodec(SkISize size, sk_sp<SkData> encoded)
    : ImageCodec(size, /*opaque=*/true), encoded_(std::move(encoded)) {}

SkISize JpegCodec::GetSampledSize(SkISize wanted) const {
    return SizeOf(EighthsFor(wanted));
}

int JpegCodec::EighthsFor(SkISize wanted) const {
    // Sizes are rounded up, so a tiny picture may have its full size at fewer eighths too. But it
    // would be blurred.
    if (wanted == GetSize()) {
        return FULL_SIZE;
    }
    int eighths = 1;
    while (eighths < FULL_SIZE && (SizeOf(eighths).width() < wanted.width() ||
                                   SizeOf(eighths).height() < wanted.height())) {
        eighths++;
    }
    return eighths;
}

SkISize JpegCodec::SizeOf(int eighths) const {
    // Rounds up, as the library does.
    const auto scaled = [eighths](int side) {
        return (side * eighths + FULL_SIZE - 1) / FULL_SIZE;
    };
    return SkISize::Make(scaled(GetSize().width()), scaled(GetSize().height()));
}

bool JpegCodec::Decode(const SkPixmap& pixels) {
    return ReadJpeg(*encoded_, [&](jpeg_decompress_struct& info) {
        StartDecoding(info, EighthsFor(pixels.dimensions()));
        for (int y = 0; y < pixels.height(); ++y) {
            ReadRow(info, static_cast<uint8_t*>(pixels.writable_addr(0, y)));
        }
    });
}

bool JpegCodec::DecodePart(const SkPixmap& pixels, SkIPoint origin) {
    std::vector<uint8_t> row(size_t(GetSize().width()) * 4);
    const int end = origin.y() + pixels.height();
    return ReadJpeg(*encoded_, [&](jpeg_decompress_struct& info) {
        StartDecoding(info, FULL_SIZE);
        for (int y = 0; y < end; ++y) {
            ReadRow(info, row.data());
            CopyPart(row.data(), y, origin, pixels);
        }
    });
}

}  // namespace KIVO::Media
