#include "platform/image/png_codec.h"

#include <algorithm>
#include <csetjmp>
#include <cstring>
#include <span>

#include <png.h>

#include "include/core/SkColor.h"
#include "platform/image/pixel_map.h"
#include "platform/image/row_shrinker.h"

namespace KIVO::Media {

namespace {

struct Source {
    explicit Source(const SkData& encoded) : rest(encoded.bytes(), encoded.size()) {}

    std::span<const uint8_t> rest;
    bool isCutShort = false;
    std::jmp_buf failed;
};

[[noreturn]] void Fail(png_structp png, const char*) {
    std::longjmp(static_cast<Source*>(png_get_error_ptr(png))->failed, 1);
}

void Read(png_structp png, uint8_t* target, size_t count) {
    Source& source = *static_cast<Source*>(png_get_io_ptr(png));
    if (source.rest.size() < count) {
        source.isCutShort = true;
        png_error(png, "");
    }
    std::memcpy(target, source.rest.data(), count);
    source.rest = source.rest.subspan(count);
}

/// Reads the header, runs `steps`, and answers whether all went well. A failure inside the library
/// leaves `steps` without running destructors: it may only have plain variables.
template <typename Steps>
bool ReadPng(Source& source, Steps steps) {
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, &source, Fail,
                                             [](png_structp, const char*) {});
    png_infop info = png_create_info_struct(png);
    if (info == nullptr) {  // or `png`: memory is short
        png_destroy_read_struct(&png, nullptr, nullptr);
        return false;
    }
    if (setjmp(source.failed) != 0) {
        png_destroy_read_struct(&png, &info, nullptr);
        return false;
    }
    png_set_read_fn(png, &source, Read);
    png_read_info(png, info);
    steps(png, info);
    png_destroy_read_struct(&png, &info, nullptr);
    return true;
}

/// Hears of each row before the library looks at what follows it.
struct Rows {
    bool opaque;
    const std::function<void(const uint8_t*, int)>& take;
    int count = 0;

    static void Add(png_structp png, png_row_infop info, png_bytep row) {
        Rows& rows = *static_cast<Rows*>(png_get_user_transform_ptr(png));
        if (!rows.opaque) {
            auto* pixels = reinterpret_cast<SkColor*>(row);  // BGRA
            std::transform(pixels, pixels + info->width, pixels, SkPreMultiplyColor);
        }
        if (rows.take) {
            rows.take(row, rows.count);
        }
        ++rows.count;
    }
};

}  // namespace

std::unique_ptr<ImageCodec> PngCodec::Create(sk_sp<SkData> encoded) {
    SkISize size;
    bool opaque = false;
    bool interlaced = false;
    Source source(*encoded);
    const bool known = ReadPng(source, [&](png_structp png, png_infop info) {
        size.set(static_cast<int>(png_get_image_width(png, info)),
                 static_cast<int>(png_get_image_height(png, info)));
        opaque = (png_get_color_type(png, info) & PNG_COLOR_MASK_ALPHA) == 0 &&
                 png_get_valid(png, info, PNG_INFO_tRNS) == 0;
        interlaced = png_get_interlace_type(png, info) != PNG_INTERLACE_NONE;
    });
    if (!known) {
        return nullptr;
    }
    return std::unique_ptr<ImageCodec>(new PngCodec(size, opaque, interlaced, std::move(encoded)));
}

PngCodec::PngCodec(SkISize size, bool opaque, bool interlaced, sk_sp<SkData> encoded)
    : ImageCodec(size, opaque), interlaced_(interlaced), encoded_(std::move(encoded)) {}

SkISize PngCodec::GetSampledSize(SkISize wanted) const {
    if (interlaced_) {
        return GetSize();
    }
    return SkISize::Make(std::clamp(wanted.width(), 1, GetSize().width()),
                         std::clamp(wanted.height(), 1, GetSize().height()));
}

bool PngCodec::Decode(const SkPixmap& pixels) {
    if (pixels.dimensions() == GetSize()) {
        return ReadRows(GetSize().height(), nullptr, &pixels);
    }
    if (interlaced_) {
        return false;
    }
    RowShrinker shrinker(GetSize(), pixels);
    return ReadRows(GetSize().height(), [&](const uint8_t* row, int) { shrinker.AddRow(row); });
}

bool PngCodec::DecodePart(const SkPixmap& pixels, SkIPoint origin) {
    if (interlaced_) {
        return ImageCodec::DecodePart(pixels, origin);
    }
    return ReadRows(origin.y() + pixels.height(),
                    [&](const uint8_t* row, int y) { CopyPart(row, y, origin, pixels); });
}

bool PngCodec::ReadRows(int count, const TakeRow& take, const SkPixmap* whole) {
    if (GetSize().area() > PixelMap::MAX_BYTE_COUNT / 4) {
        return false;  // it would take minutes, and no memory
    }
    Source source(*encoded_);
    Rows rows{IsOpaque(), take};
    const bool read = ReadPng(source, [&](png_structp png, png_infop info) {
        png_set_expand(png);
        png_set_strip_16(png);
        png_set_gray_to_rgb(png);
        png_set_add_alpha(png, SK_AlphaOPAQUE, PNG_FILLER_AFTER);
        png_set_bgr(png);
        png_set_read_user_transform_fn(png, Rows::Add);
        png_set_user_transform_info(png, &rows, 0, 0);
        const int passes = png_set_interlace_handling(png);
        png_read_update_info(png, info);
        for (int i = 0; i < passes * count; ++i) {
            png_read_row(png,
                         whole != nullptr
                             ? static_cast<uint8_t*>(whole->writable_addr(0, i % count))
                             : nullptr,
                         nullptr);
        }
    });
    // Behind the last row there is nothing but checksums.
    return read || (source.isCutShort && !interlaced_ && rows.count == count);
}

}  // namespace KIVO::Media
