/*
 * Tests the texture functions through the bitmaps that they produce. The helpers put the raw
 * pointers that the functions return into owning pointers, and Fill draws into a texture through a
 * canvas. The tests then look at single pixels, at the bytes of a pixel map or at its reference
 * count, and so cover conversion, failed creation, shared memory and the image that SetSkImage
 * makes.
 */
#include "qorcoreui_adapter/image/qor_texture.h"

#include <algorithm>
#include <cstdint>

#include "gmock/gmock.h"
#include "include/core/SkCanvas.h"

namespace KIVO::QOR {

namespace {

using ColorType = QORTexture::ColorType;
using AlphaType = QORTexture::AlphaType;

std::unique_ptr<QORSkiaTexture> Create(int width, int height,
                                       ColorType colorType = ColorType::RGBA_8888,
                                       AlphaType alphaType = AlphaType::PREMULTIPLIED) {
    return std::unique_ptr<QORSkiaTexture>(
        static_cast<QORSkiaTexture*>(CreateQORTexture(width, height, colorType, alphaType)));
}

std::unique_ptr<QORSkiaTexture> MakeTextureOver(Media::PixelMap* pixelMap) {
    return std::unique_ptr<QORSkiaTexture>(
        static_cast<QORSkiaTexture*>(CreateQORTextureWithPixelMap(pixelMap)));
}

std::unique_ptr<QORSkiaTexture> Clone(const QORTexture& texture) {
    return std::unique_ptr<QORSkiaTexture>(static_cast<QORSkiaTexture*>(CloneQORTexture(texture)));
}

// The pixel map starts with the one reference that the returned pointer holds, so a further
// reference belongs to a texture. Its format is that of Create's defaults, which ResetPixelMap
// needs because it copies bytes unconverted.
StrongPtr<Media::PixelMap> NewPixelMap(int width, int height) {
    return Media::PixelMap::Create(
               {width, height, Media::PixelFormat::RGBA_8888, Media::AlphaType::PREMULTIPLIED})
        .release();
}

// The canvas gets a copy of the bitmap, but the copy shares the pixels, so the colour lands in the
// texture itself.
void Fill(const QORSkiaTexture& texture, SkColor color) {
    SkCanvas(texture.GetSkBitmap()).clear(color);
}

}  // namespace

TEST(QORTexture, ConvertsColorTypesToSkia) {
    const std::pair<ColorType, SkColorType> types[] = {
        {ColorType::ALPHA_8, kAlpha_8_SkColorType},
        {ColorType::RGB_565, kRGB_565_SkColorType},
        {ColorType::ARGB_4444, kARGB_4444_SkColorType},
        {ColorType::RGBA_8888, kRGBA_8888_SkColorType},
        {ColorType::BGRA_8888, kBGRA_8888_SkColorType},
        {ColorType::RGBA_F32, kRGBA_F32_SkColorType},
        {ColorType(9), kUnknown_SkColorType},  // not an enumerator
    };
    for (const auto& [type, expected] : types) {
        // The texture is gone after this statement. The bitmap holds its own reference to the
        // pixels.
        const SkBitmap bitmap = Create(3, 2, type)->GetSkBitmap();
        EXPECT_EQ(bitmap.colorType(), expected);
        // Holds for the unknown type too: the bitmap keeps its size though it gets no pixels.
        EXPECT_EQ(bitmap.width(), 3);
        EXPECT_EQ(bitmap.getPixels() != nullptr, expected != kUnknown_SkColorType);
    }
}

TEST(QORTexture, ConvertsAlphaTypesToSkia) {
    EXPECT_EQ(
        Create(3, 2, ColorType::RGBA_8888, AlphaType::UNPREMULTIPLIED)->GetSkBitmap().alphaType(),
        kUnpremul_SkAlphaType);
    EXPECT_EQ(Create(3, 2, ColorType::RGBA_8888, AlphaType::UNKNOWN)->GetSkBitmap().alphaType(),
              kUnknown_SkAlphaType);
}

TEST(QORTexture, ConversionKeepsColours) {
    const std::unique_ptr<QORSkiaTexture> texture = Create(3, 2);
    // Alpha 0x80, red 0x40, green 0x20 and blue 0x10 all differ, so swapped channels would show in
    // the comparison.
    Fill(*texture, 0x80402010);
    const std::unique_ptr<const QORTexture> converted(
        ConvertQORTexture(*texture, ColorType::BGRA_8888));
    const SkBitmap bitmap = QORSkiaTexture::Of(*converted).GetSkBitmap();
    EXPECT_EQ(bitmap.colorType(), kBGRA_8888_SkColorType);
    EXPECT_EQ(bitmap.getColor(2, 1), texture->GetSkBitmap().getColor(2, 1));
    // Two transparent pixels would be equal as well, even if nothing had been drawn or copied.
    EXPECT_NE(bitmap.getColor(2, 1), SK_ColorTRANSPARENT);
}

TEST(QORTexture, ConversionOfEmptyTextureIsEmpty) {
    const std::unique_ptr<const QORTexture> converted(
        ConvertQORTexture(QORSkiaTexture(), ColorType::BGRA_8888));
    EXPECT_EQ(QORSkiaTexture::Of(*converted).GetSkBitmap().getPixels(), nullptr);
}

TEST(QORTexture, ImpossibleSizeLogsErrorAndGivesNoPixels) {
    // 32768 x 16384 pixels take 2^31 bytes, one more than allowed.
    const std::pair<int, int> sizes[] = {
        {-1, 5}, {5, -1}, {32768, 16384}, {0x7FFFFFFF, 0x7FFFFFFF}};
    for (const auto& [width, height] : sizes) {
        // Capturing starts before the texture is created and ends in the check, so each size must
        // log its own error.
        testing::internal::CaptureStdout();
        const std::unique_ptr<QORSkiaTexture> texture = Create(width, height);
        EXPECT_THAT(testing::internal::GetCapturedStdout(),
                    testing::HasSubstr("QORTexture, no memory for"));
        EXPECT_EQ(texture->GetSkBitmap().getPixels(), nullptr);

        // Drawing into such a texture does nothing, and it has no image.
        Fill(*texture, SK_ColorRED);
        texture->SetSkImage();
        EXPECT_EQ(texture->GetSkImage(), nullptr);
    }
}

TEST(QORTexture, DrawsIntoPixelMap) {
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(4, 4);
    // The temporary texture dies at the end of this statement, so the writing has ended before the
    // bytes are read.
    Fill(*MakeTextureOver(pixelMap.Get()), SK_ColorRED);
    EXPECT_EQ(pixelMap->GetPixels()[0], 255);  // red
    EXPECT_EQ(pixelMap->GetPixels()[2], 0);    // blue
}

TEST(QORTexture, RefersToPixelMapUntilDestroyed) {
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(4, 4);
    std::unique_ptr<QORSkiaTexture> texture = MakeTextureOver(pixelMap.Get());
    EXPECT_EQ(pixelMap->GetSptrRefCount(), 2);
    texture.reset();
    EXPECT_EQ(pixelMap->GetSptrRefCount(), 1);
}

TEST(QORTexture, KeepsPixelMapAlive) {
    StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(4, 4);
    const std::unique_ptr<QORSkiaTexture> texture = MakeTextureOver(pixelMap.Get());
    Fill(*texture, SK_ColorRED);
    // Drops the test's own reference. From here on the texture alone holds the pixel map.
    pixelMap = nullptr;
    EXPECT_EQ(texture->GetSkBitmap().getColor(3, 3), SK_ColorRED);
}

TEST(QORTexture, IsEmptyWithoutDrawablePixelMap) {
    EXPECT_EQ(MakeTextureOver(nullptr)->GetSkBitmap().getPixels(), nullptr);

    // The engine does not draw ARGB_8888.
    const StrongPtr<Media::PixelMap> undrawable =
        Media::PixelMap::Create(
            {4, 4, Media::PixelFormat::ARGB_8888, Media::AlphaType::PREMULTIPLIED})
            .release();
    EXPECT_EQ(MakeTextureOver(undrawable.Get())->GetSkBitmap().getPixels(), nullptr);
    // The failed attempt took a reference and gave it back. A count of 2 would mean a leak.
    EXPECT_EQ(undrawable->GetSptrRefCount(), 1);
}

TEST(QORTexture, CloneSharesPixelsAndKeepsThemAlive) {
    std::unique_ptr<QORSkiaTexture> texture = Create(4, 4);
    const std::unique_ptr<QORSkiaTexture> clone = Clone(*texture);
    EXPECT_EQ(clone->GetSkBitmap().getColor(1, 1), SK_ColorTRANSPARENT);
    // Filled after cloning, so the green can reach the clone through shared pixels alone; a copy
    // would stay transparent.
    Fill(*texture, SK_ColorGREEN);
    texture.reset();
    EXPECT_EQ(clone->GetSkBitmap().getColor(1, 1), SK_ColorGREEN);
}

TEST(QORTexture, LaterDrawingDoesNotChangeImage) {
    const std::unique_ptr<QORSkiaTexture> texture = Create(4, 4);
    Fill(*texture, SK_ColorGREEN);
    texture->SetSkImage();
    Fill(*texture, SK_ColorRED);
    texture->SetSkImage();  // does nothing, because there is an image already

    SkBitmap bitmap;
    texture->GetSkImage()->asLegacyBitmap(&bitmap);
    EXPECT_EQ(bitmap.getColor(1, 1), SK_ColorGREEN);
}

TEST(QORTexture, CloneHasSameImage) {
    const std::unique_ptr<QORSkiaTexture> texture = Create(4, 4);
    texture->SetSkImage();
    ASSERT_NE(texture->GetSkImage(), nullptr);
    // Compares pointers: a clone made after SetSkImage has the same image object, not an equal
    // copy.
    EXPECT_EQ(Clone(*texture)->GetSkImage(), texture->GetSkImage());
}

TEST(QORTexture, ResetPixelMapCopiesPixelsIntoPixelMap) {
    const std::unique_ptr<QORSkiaTexture> texture = Create(4, 4);
    Fill(*texture, SK_ColorWHITE);
    for (const int side : {4, 2}) {  // the smaller pixel map takes as many bytes as it holds
        const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(side, side);
        texture->ResetPixelMap(pixelMap.Get());
        const uint8_t* pixels = pixelMap->GetPixels();
        // White is 255 in each channel, so every byte that was written counts. The texture has 4 *
        // 4 * 4 = 64 bytes. The small pixel map takes the first 2 * 2 * 4 = 16, which are the
        // texture's top row, not its corner.
        EXPECT_EQ(std::count(pixels, pixels + pixelMap->GetByteCount(), 255),
                  pixelMap->GetByteCount());
    }
    texture->ResetPixelMap(nullptr);  // does nothing
}

}  // namespace KIVO::QOR
