#include "platform/image/pixel_map.h"

namespace KIVO::Media {

TEST(PixelMap, StartsWithZerosAndHasNoPadding) {
    const std::unique_ptr<PixelMap> map =
        PixelMap::Create({3, 2, PixelFormat::RGB_565, AlphaType::OPAQUE});
    ASSERT_NE(map, nullptr);
    EXPECT_EQ(map->GetRowBytes(), 6);  // 3 pixels of 2 bytes
    EXPECT_EQ(map->GetByteCount(), 12);
    EXPECT_EQ(std::count(map->GetPixels(), map->GetPixels() + 12, 0), 12);
}

TEST(PixelMap, RefusesInvalidSizesAndFormats) {
    // No format has the number 7. The last three sizes would take more than MAX_BYTE_COUNT bytes.
    const ImageInfo refused[] = {
        {0, 5, PixelFormat::RGBA_8888},        {5, -1, PixelFormat::RGBA_8888},
        {-5, -5, PixelFormat::RGBA_8888},      {5, 5, PixelFormat(7)},
        {5, 5, PixelFormat::UNKNOWN},          {65536, 32768, PixelFormat::ALPHA_8},
        {0x7FFFFFFF, 1, PixelFormat::RGB_565}, {0x40000001, 4, PixelFormat::RGBA_8888},
    };
    for (const ImageInfo& info : refused) {
        EXPECT_EQ(PixelMap::Create(info), nullptr) << info.width << " x " << info.height;
    }
}

TEST(PixelMap, WritePixelsStopsAtEndOfPixels) {
    const std::unique_ptr<PixelMap> map =
        PixelMap::Create({2, 2, PixelFormat::ALPHA_8, AlphaType::PREMULTIPLIED});
    constexpr uint32_t SUCCEEDED = 0;
    const uint8_t source[] = {1, 2, 3, 4, 5, 6};
    EXPECT_EQ(map->WritePixels(source, 2), SUCCEEDED);
    EXPECT_EQ(std::vector<int>(map->GetPixels(), map->GetPixels() + 4),
              (std::vector<int>{1, 2, 0, 0}));

    // The pixel map has only four bytes.
    EXPECT_EQ(map->WritePixels(source, 6), SUCCEEDED);
    EXPECT_EQ(map->GetPixels()[3], 4);
    EXPECT_NE(map->WritePixels(nullptr, 4), SUCCEEDED);
}

}  // namespace KIVO::Media
