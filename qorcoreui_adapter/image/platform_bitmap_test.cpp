#include "qorcoreui_adapter/image/platform_bitmap.h"

#include <set>

#include "gtest/gtest.h"
#include "platform/image/test_pictures.h"
#include "qorcoreui_adapter/image/bitmap_data.h"
#include "qorcoreui_adapter/image/image_decoder.h"
#include "qorcoreui_adapter/image/mipmapped_image.h"

namespace KIVO::QOR {

namespace {

StrongPtr<Media::PixelMap> NewPixelMap(int width, int height,
                                       Media::PixelFormat format = Media::PixelFormat::BGRA_8888) {
    return Media::PixelMap::Create({width, height, format, Media::AlphaType::PREMULTIPLIED})
        .release();
}

std::pair<int, int> SizeOf(const PlatformBitmap& bitmap) {
    return {bitmap.GetWidth(), bitmap.GetHeight()};
}

std::unique_ptr<ImageDecoder> Decoded(int size) {
    const std::string png = Media::EncodePng(Media::Quarters(size));
    std::unique_ptr<ImageDecoder> decoder = ImageDecoder::Create();
    decoder->SetBuffer(png.data(), png.size());
    DecodeInfo info;
    info.sourceSize = info.targetSize = decoder->GetSize();
    decoder->Decode(info);
    return decoder;
}

}  // namespace

TEST(PlatformBitmap, ImageUsesMemoryOfPixelMap) {
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(3, 2);
    const PlatformBitmap bitmap(pixelMap.Get());
    EXPECT_EQ(SizeOf(bitmap), std::pair(3, 2));
    EXPECT_EQ(bitmap.GetPixelMap(), pixelMap.Get());
    SkPixmap pixels;
    ASSERT_TRUE(bitmap.GetSkImage()->peekPixels(&pixels));
    EXPECT_EQ(pixels.addr(), pixelMap->GetPixels());
}

TEST(PlatformBitmap, ImageOutlivesBitmapAndPixelMap) {
    StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(3, 2);
    pixelMap->GetPixels()[3] = 255;  // makes the first pixel opaque
    PlatformBitmap bitmap(pixelMap.Get());
    const sk_sp<SkImage> image = bitmap.GetSkImage();
    bitmap.SetPixelMap(nullptr);
    pixelMap = nullptr;

    SkBitmap copy;
    ASSERT_TRUE(image->asLegacyBitmap(&copy));
    EXPECT_EQ(copy.getColor(0, 0), SK_ColorBLACK);
}

TEST(PlatformBitmap, SpritesAndMovingPartsAreNotScaledDownEveryFrame) {
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(120, 80);
    const PlatformBitmap bitmap(pixelMap.Get());
    // An image that is shown much smaller is drawn from a smaller copy.
    std::set<uint32_t> smallerCopies;
    const auto show = [&](int x, int y, int side) {
        SkRect part = SkRect::Make(SkIRect::MakeXYWH(x, y, side, side));
        smallerCopies.insert(bitmap.GetImage()->GetForScale(/*scale=*/0.4f, part)->uniqueID());
    };

    // The image is a sheet of 3 x 2 sprites. Each gets one copy, although it is shown three times.
    for (int frame = 0; frame < 3; frame++) {
        for (int sprite = 0; sprite < 6; sprite++) {
            show(sprite % 3 * 40, sprite / 3 * 40, 40);
        }
    }
    EXPECT_EQ(smallerCopies.size(), 6);

    // The sprites together are as large as the image. After that no other part gets a copy of its
    // own: the moving part is drawn from a copy of the whole image, at all its positions.
    for (int moved = 1; moved < 20; moved++) {
        show(moved, moved, 60);
    }
    EXPECT_EQ(smallerCopies.size(), 7);
}

TEST(PlatformBitmap, HasSizeOfUndrawablePixelMap) {
    // The engine does not draw ARGB_8888.
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(3, 2, Media::PixelFormat::ARGB_8888);
    const PlatformBitmap bitmap(pixelMap.Get());
    EXPECT_FALSE(bitmap.GetBitmapData()->IsReady());
    EXPECT_EQ(SizeOf(bitmap), std::pair(3, 2));
}

TEST(PlatformBitmap, EverySetPixelMapCallsCallback) {
    int changes = 0;
    PlatformBitmap bitmap;
    bitmap.SetCallBack([&changes] { changes++; });
    bitmap.SetPixelMap(NewPixelMap(3, 2).Get());
    EXPECT_EQ(SizeOf(bitmap), std::pair(3, 2));
    bitmap.SetPixelMap(NewPixelMap(5, 4).Get());
    EXPECT_EQ(SizeOf(bitmap), std::pair(5, 4));
    bitmap.SetPixelMap(nullptr);
    EXPECT_EQ(SizeOf(bitmap), std::pair(0, 0));
    EXPECT_EQ(changes, 3);
}

TEST(PlatformBitmap, HasFakeSizeUntilImageIsDecoded) {
    PlatformBitmap bitmap(NewPixelMap(3, 2).Get());
    bitmap.ClearBitmapData();
    bitmap.SetFakeSize(100, 50);
    EXPECT_EQ(SizeOf(bitmap), std::pair(100, 50));

    bitmap.SetImageFromDecoder(nullptr);
    EXPECT_EQ(SizeOf(bitmap), std::pair(100, 50));
    bitmap.SetImageFromDecoder(Decoded(16));
    EXPECT_EQ(SizeOf(bitmap), std::pair(16, 16));
    EXPECT_EQ(bitmap.GetPixelMap(), nullptr);
}

TEST(PlatformBitmap, SharedBitmapDataShowsLaterImageInAllBitmaps) {
    // This constructor creates a BitmapData without an image.
    const PlatformBitmap waiting(static_cast<const RenderEngine*>(nullptr), /*textureId=*/7);
    ASSERT_NE(waiting.GetBitmapData(), nullptr);
    EXPECT_FALSE(waiting.GetBitmapData()->IsReady());
    EXPECT_EQ(SizeOf(waiting), std::pair(0, 0));

    PlatformBitmap decoded;
    decoded.SetBitmapData(waiting.GetBitmapData());
    decoded.SetPixelMap(NewPixelMap(3, 2).Get());  // is released when the decoded image replaces it
    decoded.SetImageFromDecoder(Decoded(16));
    EXPECT_EQ(SizeOf(waiting), std::pair(16, 16));
    EXPECT_EQ(waiting.GetPixelMap(), nullptr);
}

TEST(PlatformBitmap, CopySharesPixelsAndKeepsThem) {
    const StrongPtr<Media::PixelMap> pixelMap = NewPixelMap(3, 2);
    PlatformBitmap original(pixelMap.Get());
    PlatformBitmap copy;
    copy.Copy(original);
    EXPECT_EQ(copy.GetSkImage(), original.GetSkImage());
    EXPECT_EQ(copy.GetPixelMap(), pixelMap.Get());

    // Replacing the original's pixels leaves the copy alone.
    original.SetPixelMap(nullptr);
    EXPECT_EQ(SizeOf(copy), std::pair(3, 2));
}

TEST(PlatformBitmap, CopyToItselfKeepsPixels) {
    PlatformBitmap bitmap(NewPixelMap(3, 2).Get());
    bitmap.Copy(bitmap);
    EXPECT_NE(bitmap.GetSkImage(), nullptr);
}

TEST(PlatformBitmap, CopyOfBitmapWithoutDataTakesOnlyFakeSize) {
    PlatformBitmap empty;
    empty.SetFakeSize(9, 8);
    PlatformBitmap bitmap(NewPixelMap(3, 2).Get());
    bitmap.Copy(empty);
    EXPECT_NE(bitmap.GetSkImage(), nullptr);

    bitmap.ClearBitmapData();  // only a bitmap without an image reports its fake size
    EXPECT_EQ(SizeOf(bitmap), std::pair(9, 8));
}

}  // namespace KIVO::QOR
