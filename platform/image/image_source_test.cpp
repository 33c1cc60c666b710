#include "platform/image/image_source.h"

#include <sstream>

#include <gif_lib.h>
#include <png.h>
#include <webp/encode.h>

#include "gmock/gmock.h"
#include "platform/image/image_codec.h"
#include "platform/image/test_pictures.h"

namespace KIVO::Media {

namespace {

constexpr int SIZE = 16;

std::string LittleEndian(uint64_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; i++) {
        text += static_cast<char>(value >> (8 * i));
    }
    return text;
}

std::string BigEndian(uint32_t value) {
    const std::string text = LittleEndian(value, 4);
    return std::string(text.rbegin(), text.rend());
}

/// `bitmap` may have only opaque and fully transparent pixels: they are the same in a PNG, whose
/// colours are not premultiplied.
std::string EncodeInterlacedPng(const SkBitmap& bitmap) {
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    std::string encoded;
    png_set_write_fn(
        png, &encoded,
        [](png_structp png, png_bytep data, size_t size) {
            static_cast<std::string*>(png_get_io_ptr(png))
                ->append(reinterpret_cast<const char*>(data), size);
        },
        nullptr);
    png_set_IHDR(png, info, bitmap.width(), bitmap.height(), 8, PNG_COLOR_TYPE_RGB_ALPHA,
                 PNG_INTERLACE_ADAM7, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    std::vector<png_bytep> rows;
    for (int y = 0; y < bitmap.height(); y++) {
        rows.push_back(static_cast<png_bytep>(bitmap.getAddr(0, y)));
    }
    png_set_rows(png, info, rows.data());
    png_write_png(png, info, PNG_TRANSFORM_BGR, nullptr);
    png_destroy_write_struct(&png, &info);
    return encoded;
}

std::string EncodeWebp(const SkBitmap& bitmap) {
    uint8_t* bytes = nullptr;
    const size_t size =
        WebPEncodeLosslessBGRA(static_cast<uint8_t*>(bitmap.getPixels()), bitmap.width(),
                               bitmap.height(), static_cast<int>(bitmap.rowBytes()), &bytes);
    std::string encoded(reinterpret_cast<char*>(bytes), size);
    WebPFree(bytes);
    return encoded;
}

/// Returns a part of a WebP file: its name, its length and its content, padded to an even length.
std::string Chunk(const std::string& name, const std::string& content) {
    return name + LittleEndian(content.size(), 4) + content + std::string(content.size() % 2, '\0');
}

/// Returns an animation on a square canvas. Its only picture is `still`, a square WebP whose sides
/// have the length `side`, at (x, y).
std::string AnimateWebp(const std::string& still, int x, int y, int side, int canvasSide) {
    const std::string picture = still.substr(12);  // without the file's own header
    // The flags 0x12 stand for an animation with transparency.
    const std::string header =
        LittleEndian(0x12, 4) + LittleEndian(canvasSide - 1, 3) + LittleEndian(canvasSide - 1, 3);
    // The place in steps of two pixels, the width and height less one, and the duration.
    const std::string frame = LittleEndian(x / 2, 3) + LittleEndian(y / 2, 3) +
                              LittleEndian(side - 1, 3) + LittleEndian(side - 1, 3) +
                              LittleEndian(100, 4) + picture;
    return Chunk("RIFF", "WEBP" + Chunk("VP8X", header) + Chunk("ANIM", std::string(6, '\0')) +
                             Chunk("ANMF", frame));
}

enum class GifKind { OPAQUE, TRANSPARENT, INTERLACED };

/// Returns a row of a GIF with four colours, of which each fills a quarter of the picture.
std::vector<GifPixelType> RowOfQuarters(int side, int y) {
    const int half = side / 2;
    std::vector<GifPixelType> row(side);
    for (int x = 0; x < side; x++) {
        row[x] = (y < half ? 0 : 2) + (x < half ? 0 : 1);
    }
    return row;
}

/// Returns a square GIF like the bitmaps of Quarters: red and green at the top, blue and white at
/// the bottom. For GifKind::TRANSPARENT, the white quarter is transparent.
std::string QuartersAsGif(int side, GifKind kind) {
    std::string bytes;
    GifFileType* file = EGifOpen(
        &bytes,
        [](GifFileType* file, const GifByteType* data, int size) {
            static_cast<std::string*>(file->UserData)
                ->append(reinterpret_cast<const char*>(data), size);
            return size;
        },
        nullptr);
    const GifColorType colors[] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 255, 255}};
    ColorMapObject* map = GifMakeMapObject(4, colors);
    EGifPutScreenDesc(file, side, side, /*GifColorRes=*/8, /*GifBackGround=*/0, map);
    if (kind == GifKind::TRANSPARENT) {
        // Makes colour 3 transparent, which is white.
        const GraphicsControlBlock control{DISPOSAL_UNSPECIFIED, false, 0, 3};
        GifByteType block[4];
        EGifGCBToExtension(&control, block);
        EGifPutExtension(file, GRAPHICS_EXT_FUNC_CODE, sizeof(block), block);
    }
    const bool interlaced = kind == GifKind::INTERLACED;
    EGifPutImageDesc(file, 0, 0, side, side, interlaced, nullptr);
    // An interlaced GIF stores its rows in four passes. Each has a first row and a step.
    const std::vector<std::pair<int, int>> passes =
        interlaced ? std::vector<std::pair<int, int>>{{0, 8}, {4, 8}, {2, 4}, {1, 2}}
                   : std::vector<std::pair<int, int>>{{0, 1}};
    for (const auto& [first, step] : passes) {
        for (int y = first; y < side; y += step) {
            EGifPutLine(file, RowOfQuarters(side, y).data(), side);
        }
    }
    EGifCloseFile(file, nullptr);
    GifFreeMapObject(map);
    return bytes;
}

std::string BmpHeader(int width, int height) {
    // The numbers are the offset of the pixels, the size of the second header, the width, the
    // height, the number of planes and the bits per pixel. The rest may be 0.
    return "BM" + LittleEndian(0, 8) + LittleEndian(54, 4) + LittleEndian(40, 4) +
           LittleEndian(width, 4) + LittleEndian(height, 4) + LittleEndian(1, 2) +
           LittleEndian(24, 2) + std::string(24, '\0');
}

/// BMP files store the lowest row first.
std::string EncodeBmp(const SkBitmap& bitmap) {
    std::string bytes = BmpHeader(bitmap.width(), bitmap.height());
    for (int y = bitmap.height() - 1; y >= 0; y--) {
        for (int x = 0; x < bitmap.width(); x++) {
            bytes += LittleEndian(bitmap.getColor(x, y), 3);
        }
    }
    return bytes;
}

std::string EncodeIco(const std::vector<SkBitmap>& bitmaps) {
    // The file type 1 (an icon) and the number of pictures.
    std::string directory = LittleEndian(0x10000, 4) + LittleEndian(bitmaps.size(), 2);
    std::string pictures;
    for (const SkBitmap& bitmap : bitmaps) {
        const std::string png = EncodePng(bitmap);
        // The width, the height, no palette, 1 plane, 32 bits per pixel, and the size and offset of
        // the PNG.
        directory += LittleEndian(bitmap.width(), 1) + LittleEndian(bitmap.height(), 1) +
                     LittleEndian(0, 2) + LittleEndian(1, 2) + LittleEndian(32, 2) +
                     LittleEndian(png.size(), 4) +
                     LittleEndian(6 + 16 * bitmaps.size() + pictures.size(), 4);
        pictures += png;
    }
    return directory + pictures;
}

/// Decodes a picture at the size that GetSampledSize returns for `wanted`. Returns an empty bitmap
/// on failure.
SkBitmap DecodeSampled(const std::string& bytes, SkISize wanted) {
    const std::unique_ptr<ImageCodec> codec =
        ImageCodec::Create(SkData::MakeWithCopy(bytes.data(), bytes.size()));
    if (codec == nullptr) {
        ADD_FAILURE() << "no picture";
        return SkBitmap();
    }
    SkBitmap bitmap;
    bitmap.allocPixels(
        SkImageInfo::Make(codec->GetSampledSize(wanted), kBGRA_8888_SkColorType,
                          codec->IsOpaque() ? kOpaque_SkAlphaType : kPremul_SkAlphaType));
    return codec->Decode(bitmap.pixmap()) ? bitmap : SkBitmap();
}

struct Result {
    std::unique_ptr<PixelMap> pixelMap;
    uint32_t error;

    SkColor ColorAt(int x, int y) const {
        const SkImageInfo info = SkImageInfo::Make(pixelMap->GetWidth(), pixelMap->GetHeight(),
                                                   kBGRA_8888_SkColorType, kPremul_SkAlphaType);
        return SkPixmap(info, pixelMap->GetPixels(), pixelMap->GetRowBytes()).getColor(x, y);
    }
    std::string Pixels() const {
        return std::string(reinterpret_cast<char*>(pixelMap->GetPixels()),
                           pixelMap->GetByteCount());
    }
};

Result Load(const std::string& bytes) {
    uint32_t error = 77;  // has to be overwritten
    const std::unique_ptr<ImageSource> source = ImageSource::CreateImageSource(
        std::make_unique<std::stringstream>(bytes), SourceOptions(), error);
    EXPECT_EQ(source == nullptr, error != SUCCESS);
    if (source == nullptr) {
        return {nullptr, error};
    }
    std::unique_ptr<PixelMap> pixelMap =
        source->CreatePixelMap(/*index=*/0, DecodeOptions(), error);
    EXPECT_EQ(pixelMap == nullptr, error != SUCCESS);
    return {std::move(pixelMap), error};
}

/// Allows small differences, because JPEG does not keep colours exactly.
MATCHER_P(CloseTo, color, "") {
    return std::abs(int(SkColorGetR(arg)) - int(SkColorGetR(color))) < 4 &&
           std::abs(int(SkColorGetG(arg)) - int(SkColorGetG(color))) < 4 &&
           std::abs(int(SkColorGetB(arg)) - int(SkColorGetB(color))) < 4 &&
           SkColorGetA(arg) == SkColorGetA(color);
}

/// A picture of Quarters in one of the formats.
struct Format {
    const char* name;
    std::string bytes;
    SkColor last;  // the colour of the lower right quarter
};

std::vector<Format> Formats() {
    const SkBitmap opaque = Quarters(SIZE);
    const SkBitmap clear = Quarters(SIZE, SK_ColorTRANSPARENT);
    return {
        {"png", EncodePng(clear), SK_ColorTRANSPARENT},
        {"interlaced png", EncodeInterlacedPng(clear), SK_ColorTRANSPARENT},
        {"jpeg", EncodeJpeg(opaque), SK_ColorWHITE},
        {"progressive jpeg", EncodeJpeg(opaque, JpegKind::PROGRESSIVE), SK_ColorWHITE},
        {"cmyk jpeg", EncodeJpeg(opaque, JpegKind::CMYK), SK_ColorWHITE},
        {"arithmetic jpeg", EncodeJpeg(opaque, JpegKind::ARITHMETIC), SK_ColorWHITE},
        {"webp", EncodeWebp(opaque), SK_ColorWHITE},
        {"clear webp", EncodeWebp(clear), SK_ColorTRANSPARENT},
        {"gif", QuartersAsGif(SIZE, GifKind::OPAQUE), SK_ColorWHITE},
        {"clear gif", QuartersAsGif(SIZE, GifKind::TRANSPARENT), SK_ColorTRANSPARENT},
        {"interlaced gif", QuartersAsGif(SIZE, GifKind::INTERLACED), SK_ColorWHITE},
        {"bmp", EncodeBmp(opaque), SK_ColorWHITE},
        {"ico", EncodeIco({clear}), SK_ColorTRANSPARENT},
    };
}

/// Returns a grey PNG of 400 x 2 pixels, whose rows begin with the greys 0x40, 0x90 and 0xE0. The
/// second row is stored as a repetition of the first, which is further back than the named window
/// of 256 bytes allows. The last 8 bytes are the checksums of the pixels and of their chunk.
std::string PngWithTooSmallWindow() {
    return std::string(
        "\x89\x50\x4E\x47\x0D\x0A\x1A\x0A\x00\x00\x00\x0D\x49\x48\x44\x52\x00"
        "\x00\x01\x90\x00\x00\x00\x02\x08\x00\x00\x00\x00\x53\x0D\xD5\xEC"
        "\x00\x00\x00\x16\x49\x44\x41\x54\x08\x1D\x63\x70\x98\xF0\x80\x61\x14"
        "\x0C\x22\x30\x1A\x21\x83\x0B\x00\x00\xE9\x9B\x03\x61\x7E\xDB\xE8\xB1",
        67);
}

}  // namespace

TEST(ImageSource, EveryFormatDecodesToSamePicture) {
    for (const Format& format : Formats()) {
        SCOPED_TRACE(format.name);
        const Result result = Load(format.bytes);
        ASSERT_NE(result.pixelMap, nullptr);
        EXPECT_EQ(result.pixelMap->GetWidth(), SIZE);
        EXPECT_EQ(result.pixelMap->GetHeight(), SIZE);
        EXPECT_EQ(result.pixelMap->GetAlphaType(),
                  format.last == SK_ColorWHITE ? AlphaType::OPAQUE : AlphaType::PREMULTIPLIED);
        EXPECT_THAT(result.ColorAt(3, 3), CloseTo(SK_ColorRED));
        EXPECT_THAT(result.ColorAt(12, 3), CloseTo(SK_ColorGREEN));
        EXPECT_THAT(result.ColorAt(3, 12), CloseTo(SK_ColorBLUE));
        EXPECT_THAT(result.ColorAt(12, 12), CloseTo(format.last));
    }
}

TEST(ImageSource, ReadsBlackAndWhiteWbmp) {
    // The header names a size of 8 x 2 pixels. Each row is one byte, where a set bit is white.
    const Result result = Load(std::string("\0\0\x08\x02\xF0\x0F", 6));
    ASSERT_NE(result.pixelMap, nullptr);
    EXPECT_EQ(result.ColorAt(0, 0), SK_ColorWHITE);
    EXPECT_EQ(result.ColorAt(0, 1), SK_ColorBLACK);
}

TEST(ImageSource, PartlyTransparentColorsArePremultiplied) {
    const SkColor half = SkColorSetARGB(128, 255, 0, 0);
    const Result result = Load(EncodePng(Quarters(SIZE, half)));
    ASSERT_NE(result.pixelMap, nullptr);
    const uint8_t* last = result.pixelMap->GetPixels() + result.pixelMap->GetByteCount() - 4;
    EXPECT_THAT(std::vector<int>(last, last + 4), testing::ElementsAre(0, 0, 128, 128));  // BGRA
}

TEST(ImageSource, AnimationGivesFirstPictureAtItsPosition) {
    // The picture covers the pixels from (8, 4) to (23, 19).
    const Result result =
        Load(AnimateWebp(EncodeWebp(Quarters(SIZE)), /*x=*/8, /*y=*/4, SIZE, /*canvasSide=*/32));
    ASSERT_NE(result.pixelMap, nullptr);
    EXPECT_EQ(result.pixelMap->GetWidth(), 32);
    EXPECT_EQ(result.ColorAt(7, 4), SK_ColorTRANSPARENT);
    EXPECT_EQ(result.ColorAt(8, 4), SK_ColorRED);
    EXPECT_EQ(result.ColorAt(23, 19), SK_ColorWHITE);
    EXPECT_EQ(result.ColorAt(23, 20), SK_ColorTRANSPARENT);
}

TEST(ImageSource, TruncatedPictureIsCompleteOrRefused) {
    for (const Format& format : Formats()) {
        SCOPED_TRACE(format.name);
        const std::string whole = Load(format.bytes).Pixels();
        for (size_t length = 0; length < format.bytes.size(); length++) {
            const Result result = Load(format.bytes.substr(0, length));
            if (result.pixelMap != nullptr) {
                EXPECT_EQ(result.Pixels(), whole) << "cut to " << length;
            }
        }
        // Half of the bytes are never a complete picture.
        EXPECT_EQ(Load(format.bytes.substr(0, format.bytes.size() / 2)).pixelMap, nullptr);
    }
}

TEST(ImageSource, PngDecodesDespiteTooSmallWindow) {
    const Result result = Load(PngWithTooSmallWindow());
    ASSERT_NE(result.pixelMap, nullptr);
    EXPECT_EQ(result.ColorAt(1, 1), SkColorSetRGB(0x90, 0x90, 0x90));
}

TEST(ImageSource, PngDecodesWithoutItsChecksums) {
    const std::string png = PngWithTooSmallWindow();
    for (int missing = 1; missing <= 8; missing++) {
        const Result result = Load(png.substr(0, png.size() - missing));
        ASSERT_NE(result.pixelMap, nullptr) << missing;
        EXPECT_EQ(result.ColorAt(1, 1), SkColorSetRGB(0x90, 0x90, 0x90));
    }
}

TEST(ImageSource, RefusesDataWithoutPicture) {
    EXPECT_EQ(Load("").error, ERROR_UNKNOWN_FORMAT);
    EXPECT_EQ(Load("A text is no picture, however long it may be.").error, ERROR_UNKNOWN_FORMAT);

    uint32_t error = SUCCESS;
    EXPECT_EQ(ImageSource::CreateImageSource(nullptr, SourceOptions(), error), nullptr);
    EXPECT_EQ(error, ERROR_INVALID_PARAMETER);
}

TEST(ImageSource, RefusesIndexAboveZero) {
    uint32_t error = SUCCESS;
    const std::unique_ptr<ImageSource> source = ImageSource::CreateImageSource(
        std::make_unique<std::stringstream>(EncodePng(Quarters(SIZE))), SourceOptions(), error);
    EXPECT_EQ(source->CreatePixelMap(/*index=*/1, DecodeOptions(), error), nullptr);
    EXPECT_EQ(error, ERROR_INVALID_PARAMETER);
}

TEST(ImageSource, RefusesHeaderWithTooManyPixels) {
    // Each header gets a width and height that would take more memory than a PixelMap may have.
    std::string png = EncodePng(Quarters(SIZE));
    png.replace(16, 8, BigEndian(100000) + BigEndian(100000));
    png.replace(29, 4, BigEndian(0xA8520BC8));  // the checksum of the header

    std::string jpeg = EncodeJpeg(Quarters(SIZE));
    // The height and width stand 5 bytes after the start of the frame header.
    jpeg.replace(jpeg.find("\xFF\xC0") + 5, 4, "\xFF\x00\xFF\x00", 4);

    std::string gif = QuartersAsGif(SIZE, GifKind::OPAQUE);
    gif.replace(6, 4, "\xFF\xFF\xFF\xFF");

    const std::string webp =
        AnimateWebp(EncodeWebp(Quarters(SIZE)), /*x=*/0, /*y=*/0, SIZE, /*canvasSide=*/60000);

    EXPECT_EQ(Load(png).error, ERROR_NO_MEMORY);
    EXPECT_EQ(Load(jpeg).error, ERROR_NO_MEMORY);
    EXPECT_EQ(Load(gif).error, ERROR_NO_MEMORY);
    EXPECT_EQ(Load(webp).error, ERROR_NO_MEMORY);
    EXPECT_EQ(Load(BmpHeader(30000, 30000)).error, ERROR_NO_MEMORY);
}

TEST(ImageSource, RefusesJpegWithTooManyScans) {
    std::string jpeg = EncodeJpeg(Quarters(SIZE), JpegKind::PROGRESSIVE);
    // Repeats the last scan. The 2 bytes after it mark the end of the file.
    const size_t last = jpeg.rfind("\xFF\xDA");
    const std::string scan = jpeg.substr(last, jpeg.size() - 2 - last);
    for (int i = 0; i < 1000; i++) {
        jpeg.insert(last, scan);
    }
    EXPECT_EQ(Load(jpeg).error, ERROR_DECODE_FAILED);
}

TEST(ImageCodec, DecodesAtReducedSizeIfFormatAllows) {
    const SkBitmap picture = Quarters(64);
    struct Case {
        const char* name;
        std::string bytes;
        SkISize wanted;
        SkISize decoded;
    };
    // BMP and GIF decode only at full size, and JPEG at eighths of it: 24 is 3/8 of 64.
    const Case cases[] = {
        {"png", EncodePng(picture), {20, 30}, {20, 30}},
        {"bmp", EncodeBmp(picture), {16, 16}, {64, 64}},
        {"ico", EncodeIco({picture}), {16, 16}, {16, 16}},
        {"jpeg", EncodeJpeg(picture), {20, 20}, {24, 24}},
        {"webp", EncodeWebp(picture), {20, 10}, {20, 10}},
        {"gif", QuartersAsGif(64, GifKind::OPAQUE), {20, 20}, {64, 64}},
        {"nothing is enlarged", EncodeWebp(picture), {200, 200}, {64, 64}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        const SkBitmap bitmap = DecodeSampled(test.bytes, test.wanted);
        const SkISize size = bitmap.dimensions();
        ASSERT_EQ(size, test.decoded);
        EXPECT_THAT(bitmap.getColor(1, 1), CloseTo(SK_ColorRED));
        EXPECT_THAT(bitmap.getColor(size.width() - 2, 1), CloseTo(SK_ColorGREEN));
        EXPECT_THAT(bitmap.getColor(1, size.height() - 2), CloseTo(SK_ColorBLUE));
        EXPECT_THAT(bitmap.getColor(size.width() - 2, size.height() - 2), CloseTo(SK_ColorWHITE));
    }
}

TEST(ImageCodec, DecodedPartEqualsPartOfWholePicture) {
    const std::string still = EncodeWebp(Quarters(SIZE));
    std::vector<Format> formats = Formats();
    const std::string animated =
        AnimateWebp(still, /*x=*/2, /*y=*/4, SIZE, /*canvasSide=*/SIZE + 8);
    formats.push_back({"animated webp", animated, SK_ColorWHITE});
    for (const auto& [name, bytes, last] : formats) {
        const SkBitmap whole = DecodeSampled(bytes, {SIZE + 8, SIZE + 8});
        const auto codec = ImageCodec::Create(SkData::MakeWithCopy(bytes.data(), bytes.size()));
        for (const SkIRect& area : {SkIRect{3, 5, 12, 13}, {0, 0, 1, 1}, {7, 6, 16, 16}}) {
            SkBitmap part;
            part.allocPixels(whole.info().makeDimensions(area.size()));
            ASSERT_TRUE(codec->DecodePart(part.pixmap(), area.topLeft())) << name;
            for (int y = 0; y < area.height(); y++) {
                for (int x = 0; x < area.width(); x++) {
                    ASSERT_EQ(part.getColor(x, y), whole.getColor(area.x() + x, area.y() + y))
                        << name << ", " << x << ", " << y;
                }
            }
        }
    }
}

TEST(ImageCodec, ShrunkPngHasSameAverageColor) {
    // Each pixel has another colour, and they have four different alphas.
    SkBitmap picture;
    picture.allocN32Pixels(7, 5);
    for (int i = 0; i < 7 * 5; i++) {
        const int alpha = 255 * (i % 4) / 3;
        *picture.getAddr32(i % 7, i / 7) = SkPreMultiplyARGB(alpha, 7 * i, 255 - 7 * i, 50);
    }
    // Returns the average of a channel, which begins at the bit `shift` of each pixel.
    const auto averageOf = [](const SkBitmap& bitmap, int shift) {
        double sum = 0;
        for (int i = 0; i < bitmap.width() * bitmap.height(); i++) {
            sum += *bitmap.getAddr32(i % bitmap.width(), i / bitmap.width()) >> shift & 0xFF;
        }
        return sum / (bitmap.width() * bitmap.height());
    };
    const std::string png = EncodePng(picture);
    for (const SkISize size : {SkISize{1, 1}, {3, 2}, {6, 5}, {7, 1}}) {
        const SkBitmap shrunk = DecodeSampled(png, size);
        ASSERT_EQ(shrunk.dimensions(), size);
        for (const int shift : {0, 8, 16, 24}) {
            EXPECT_NEAR(averageOf(shrunk, shift), averageOf(picture, shift), 0.8) << size.width();
        }
    }
    // The full size is not averaged.
    EXPECT_EQ(DecodeSampled(png, picture.dimensions()).getColor(3, 0), picture.getColor(3, 0));
}

TEST(ImageCodec, SmallPictureOfIconKeepsTransparencyIfLargestIsOpaque) {
    SkBitmap large = Quarters(48);
    large.setAlphaType(kOpaque_SkAlphaType);
    const std::string icon = EncodeIco({Quarters(16, SK_ColorTRANSPARENT), large});
    const SkBitmap small = DecodeSampled(icon, {16, 16});
    ASSERT_EQ(small.dimensions(), SkISize::Make(16, 16));
    EXPECT_EQ(small.getColor(12, 12), SK_ColorTRANSPARENT);
}

TEST(ImageCodec, IconDecodesPictureThatCoversWantedSize) {
    const std::string icon = EncodeIco({Quarters(16), Quarters(24), Quarters(48)});
    for (int side = 1; side <= 48; side++) {
        EXPECT_GE(DecodeSampled(icon, {side, side}).width(), side);
    }
}

TEST(ImageCodec, TinyJpegIsNotBlurred) {
    const SkBitmap bitmap = DecodeSampled(EncodeJpeg(Quarters(2)), {2, 2});
    ASSERT_EQ(bitmap.dimensions(), SkISize::Make(2, 2));
    EXPECT_GT(SkColorGetR(bitmap.getColor(0, 0)), 240u);
    EXPECT_LT(SkColorGetR(bitmap.getColor(1, 0)), 15u);
}

TEST(ImageCodec, RefusesToDecodeHugeInterlacedPng) {
    // The header names a huge size and interlacing, and ends with its checksum.
    std::string png = EncodePng(Quarters(SIZE));
    png.replace(16, 8, BigEndian(1000000) + BigEndian(1000000));
    png.replace(28, 5, "\1" + BigEndian(0x2B6A08EB));
    const std::unique_ptr<ImageCodec> codec =
        ImageCodec::Create(SkData::MakeWithCopy(png.data(), png.size()));
    ASSERT_NE(codec, nullptr);
    // An interlaced picture can't be shrunk row by row, so it would need memory for all its pixels.
    SkBitmap bitmap;
    bitmap.allocN32Pixels(10, 10);
    EXPECT_FALSE(codec->Decode(bitmap.pixmap()));
}

}  // namespace KIVO::Media
