/*
 * Draws a four-colour bitmap and turns bitmaps into PNG and JPEG bytes in memory. The encoders
 * return a std::string as a byte buffer: zeros may occur inside, so its length counts. EncodeJpeg
 * reads 4 bytes per pixel in BGRA order, as Quarters makes them.
 */
#pragma once

#include <cstdio>  // jpeglib.h needs it
#include <cstdlib>
#include <cstring>
#include <string>
#include <utility>
#include <vector>

#include <jpeglib.h>

#include "include/core/SkBitmap.h"
#include "include/core/SkStream.h"
#include "include/encode/SkPngEncoder.h"

namespace KIVO::Media {

/// Returns a square picture with a colour in each quarter: red and green at the top, blue and
/// `last` at the bottom.
inline SkBitmap Quarters(int size, SkColor last = SK_ColorWHITE) {
    // `size` has to be even: with 8, the four squares of 4 fill the picture, but with 5, squares
    // of 2 leave row and column 4 undrawn.
    SkBitmap bitmap;
    bitmap.allocPixels(SkImageInfo::Make(size, size, kBGRA_8888_SkColorType, kPremul_SkAlphaType));
    const int half = size / 2;
    bitmap.erase(SK_ColorRED, SkIRect::MakeXYWH(0, 0, half, half));
    bitmap.erase(SK_ColorGREEN, SkIRect::MakeXYWH(half, 0, half, half));
    bitmap.erase(SK_ColorBLUE, SkIRect::MakeXYWH(0, half, half, half));
    bitmap.erase(last, SkIRect::MakeXYWH(half, half, half, half));
    return bitmap;
}

inline std::string EncodePng(const SkBitmap& bitmap) {
    SkDynamicMemoryWStream stream;
    SkPngEncoder::Encode(&stream, bitmap.pixmap(), SkPngEncoder::Options());
    std::string bytes(stream.bytesWritten(), '\0');
    stream.copyTo(bytes.data());
    return bytes;
}

enum class JpegKind { BASELINE, PROGRESSIVE, CMYK, ARITHMETIC };

inline std::string EncodeJpeg(const SkBitmap& bitmap, JpegKind kind = JpegKind::BASELINE) {
    jpeg_compress_struct info;
    jpeg_error_mgr errors;
    info.err = jpeg_std_error(&errors);
    jpeg_create_compress(&info);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&info, &bytes, &size);
    info.image_width = bitmap.width();
    info.image_height = bitmap.height();
    info.input_components = 4;
    info.in_color_space = kind == JpegKind::CMYK ? JCS_CMYK : JCS_EXT_BGRX;
    // The defaults depend on in_color_space, and overwrite the quality, sampling and arith_code,
    // so this call has to stand between them.
    jpeg_set_defaults(&info);
    jpeg_set_quality(&info, 95, /*force_baseline=*/TRUE);
    info.comp_info[0].h_samp_factor = 1;  // full resolution for colours too
    info.comp_info[0].v_samp_factor = 1;
    info.arith_code = kind == JpegKind::ARITHMETIC;
    if (kind == JpegKind::PROGRESSIVE) {
        jpeg_simple_progression(&info);
    }
    jpeg_start_compress(&info, /*write_all_tables=*/TRUE);
    std::vector<unsigned char> row(bitmap.rowBytes());
    while (info.next_scanline < info.image_height) {
        std::memcpy(row.data(), bitmap.getAddr(0, info.next_scanline), row.size());
        if (kind == JpegKind::CMYK) {
            // JPEG files store inverted inks. Without black, these equal red, green and blue.
            for (size_t x = 0; x < row.size(); x += 4) {
                // Red is 0, 0, 255, 255 in BGRA and becomes 255, 0, 0, 255: no cyan, full magenta
                // and yellow, no black.
                std::swap(row[x], row[x + 2]);
                row[x + 3] = 255;
            }
        }
        unsigned char* rows = row.data();
        jpeg_write_scanlines(&info, &rows, 1);
    }
    jpeg_finish_compress(&info);
    jpeg_destroy_compress(&info);
    // `bytes` and `size` are final only after jpeg_finish_compress, as the library may replace the
    // buffer while it grows. It comes from malloc and belongs to the caller.
    std::string encoded(reinterpret_cast<char*>(bytes), size);
    std::free(bytes);
    return encoded;
}

}  // namespace KIVO::Media
