#include "platform/image/png_codec.h"

#include <algorithm>
#include <csetjmp>
#include <functional>
#include <utility>

#include <png.h>

#include "include/core/SkColor.h"
#include "platform/image/pixel_map.h"
#include "platform/image/row_shrinker.h"

namespace KIVO::Media {

namespace {

/// Called when the library fails, and by StopReading. Jumps back to ReadPng without running
/// destructors.
[[noreturn]] void Stop(png_structp png, const char*) {
    std::longjmp(*static_cast<std::jmp_buf*>(png_get_error_ptr(png)), 1);
}

/// Lets a callback of ReadPng end the reading early.
[[noreturn]] void StopReading(png_structp png) {
    png_error(png, "stopped");
}

/// Reads a PNG and calls `onHeader` and `onRow` as soon as their bytes have been read, so that the
/// end of the file may be missing. They get `reader` from png_get_progressive_ptr(). Returns false
/// if one of them has called StopReading, or the library has failed.
bool ReadPng(const SkData& encoded, void* reader, png_progressive_info_ptr onHeader,
             png_progressive_row_ptr onRow) {
    std::jmp_buf stopped;
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, &stopped, Stop,
                                             /*warn_fn=*/[](png_structp, const char*) {});
    png_infop info = png_create_info_struct(png);
    if (info == nullptr) {  // memory is short; `png` may be null too
        png_destroy_read_struct(&png, nullptr, nullptr);
        return false;
    }
    if (setjmp(stopped) != 0) {  // Stop comes back here
        png_destroy_read_struct(&png, &info, nullptr);
        return false;
    }
    // Some files name a smaller compression window than they need.
    png_set_option(png, PNG_MAXIMUM_INFLATE_WINDOW, PNG_OPTION_ON);
    png_set_progressive_read_fn(png, reader, onHeader, onRow, nullptr);
    png_process_data(png, info, const_cast<png_bytep>(encoded.bytes()), encoded.size());
    png_destroy_read_struct(&png, &info, nullptr);
    return true;
}

/// The header of a PNG. ReadPng fills the Header that it gets as `reader`, with Read as `onHeader`.
struct Header {
    SkISize size = SkISize::MakeEmpty();
    bool opaque = false;
    bool interlaced = false;

    /// Called when the header has been read. Stops the reading.
    static void Read(png_structp png, png_infop info) {
        Header& header = *static_cast<Header*>(png_get_progressive_ptr(png));
        header.size.set(static_cast<int>(png_get_image_width(png, info)),
                        static_cast<int>(png_get_image_height(png, info)));
        header.opaque = (png_get_color_type(png, info) & PNG_COLOR_MASK_ALPHA) == 0 &&
                        png_get_valid(png, info, PNG_INFO_tRNS) == 0;
        header.interlaced = png_get_interlace_type(png, info) != PNG_INTERLACE_NONE;
        StopReading(png);
    }
};

/// Called when a row has been converted to BGRA.
void Premultiply(png_structp, png_row_infop info, png_bytep row) {
    auto* pixels = reinterpret_cast<SkColor*>(row);  // BGRA
    std::transform(pixels, pixels + info->width, pixels, [](SkColor color) {
        return SkColorGetA(color) == SK_AlphaOPAQUE ? color : SkPreMultiplyColor(color);
    });
}

/// Called for each row of the picture. An interlaced picture comes in several passes, each with all
/// rows; `row` is null if the pass has no pixels in that row.
using TakeRow = std::function<void(png_structp png, const uint8_t* row, int y)>;

/// Passes the first `count` rows of a PNG to `take`, when ReadPng gets a Rows as `reader`, with
/// Begin as `onHeader` and Add as `onRow`.
struct Rows {
    int count;
    const TakeRow& take;
    int passes = 1;         // more for an interlaced picture
    bool complete = false;  // set when the last of the rows has come

    /// Called when the header has been read. Has the library convert all rows to premultiplied
    /// BGRA.
    static void Begin(png_structp png, png_infop info) {
        png_set_expand(png);
        png_set_strip_16(png);
        png_set_gray_to_rgb(png);
        png_set_add_alpha(png, SK_AlphaOPAQUE, PNG_FILLER_AFTER);
        png_set_bgr(png);
        png_set_read_user_transform_fn(png, Premultiply);
        static_cast<Rows*>(png_get_progressive_ptr(png))->passes = png_set_interlace_handling(png);
        png_read_update_info(png, info);
    }

    /// Called when a row has been read. Stops the reading at the first row that is not needed.
    static void Add(png_structp png, png_bytep row, png_uint_32 y, int pass) {
        Rows& rows = *static_cast<Rows*>(png_get_progressive_ptr(png));
        if (rows.complete) {
            StopReading(png);
        }
        rows.take(png, row, static_cast<int>(y));
        rows.complete = std::cmp_equal(y + 1, rows.count) && pass + 1 == rows.passes;
    }
};

/// Passes the first `count` rows to `take`, as premultiplied BGRA pixels. Returns false if some are
/// missing. If `count` is the height of the picture, also returns false if the library finds an
/// error after the last row.
bool ReadRows(const SkData& encoded, SkISize size, int count, const TakeRow& take) {
    constexpr int BYTES_PER_PIXEL = 4;
    if (size.area() > PixelMap::MAX_BYTE_COUNT / BYTES_PER_PIXEL) {
        return false;  // shrinking it would need little memory, but take minutes
    }
    Rows rows{count, take};
    const bool intact = ReadPng(encoded, &rows, Rows::Begin, Rows::Add);
    return rows.complete && (intact || count < size.height());
}

}  // namespace

std::unique_ptr<ImageCodec> PngCodec::Create(sk_sp<SkData> encoded) {
    Header header;
    ReadPng(*encoded, &header, Header::Read, nullptr);
    if (header.size.isEmpty()) {
        return nullptr;
    }
    return std::unique_ptr<ImageCodec>(
        new PngCodec(header.size, header.opaque, header.interlaced, std::move(encoded)));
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
    const int height = GetSize().height();
    if (pixels.dimensions() == GetSize()) {
        return ReadRows(*encoded_, GetSize(), height, [&](auto png, auto* row, int y) {
            // In an interlaced picture, keeps the pixels of the earlier passes.
            png_progressive_combine_row(png, static_cast<png_bytep>(pixels.writable_addr(0, y)),
                                        row);
        });
    }
    if (interlaced_) {
        return false;  // it only has the full size
    }
    RowShrinker shrinker(GetSize(), pixels);
    return ReadRows(*encoded_, GetSize(), height,
                    [&](auto, auto* row, int) { shrinker.AddRow(row); });
}

bool PngCodec::DecodePart(const SkPixmap& pixels, SkIPoint origin) {
    if (interlaced_) {
        return ImageCodec::DecodePart(pixels, origin);
    }
    return ReadRows(*encoded_, GetSize(), origin.y() + pixels.height(),
                    [&](auto, auto* row, int y) { CopyPart(row, y, origin, pixels); });
}

}  // namespace KIVO::Media
