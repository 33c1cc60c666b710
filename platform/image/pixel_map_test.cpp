/*
 * Tests what PixelMap::Create allocates or refuses, and how WritePixels limits its copy. The write
 * tests share a map of 2 x 2 one-byte pixels, which starts as four zeros, so a source of two bytes
 * is too short and one of six too long.
 */
#include "platform/image/pixel_map.h"

#include <algorithm>
#include <vector>

#include "gtest/gtest.h"
#include "platform/image/image_source.h"

namespace KIVO::Media {

TEST(PixelMap, StartsWithZerosAndHasNoPadding) {
    const std::unique_ptr<PixelMap> map =
        PixelMap::Create({3, 2, PixelFormat::RGB_565, AlphaType::OPAQUE});
    // Stops the test here on null, since the lines below use the map.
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
    // Some sizes look valid if multiplied carelessly: -5 x -5 gives a positive area, and
    // 0x40000001 * 4 wraps to 4 in 32 bits. 65536 x 32768 is just one byte over the limit.
    for (const ImageInfo& info : refused) {
        EXPECT_EQ(PixelMap::Create(info), nullptr) << info.width << " x " << info.height;
    }
}

std::unique_ptr<PixelMap> MakeMapOfFourBytes() {
    return PixelMap::Create({2, 2, PixelFormat::ALPHA_8, AlphaType::PREMULTIPLIED});
}

TEST(PixelMap, WritePixelsReplacesOnlyFirstBytes) {
    const std::unique_ptr<PixelMap> map = MakeMapOfFourBytes();
    const uint8_t source[] = {1, 2};
    EXPECT_EQ(map->WritePixels(source, std::size(source)), SUCCESS);
    EXPECT_EQ(std::vector<int>(map->GetPixels(), map->GetPixels() + 4),
              (std::vector<int>{1, 2, 0, 0}));
}

TEST(PixelMap, WritePixelsStopsAtEndOfPixels) {
    const std::unique_ptr<PixelMap> map = MakeMapOfFourBytes();
    const uint8_t source[] = {1, 2, 3, 4, 5, 6};
    EXPECT_EQ(map->WritePixels(source, std::size(source)), SUCCESS);
    // The fourth source byte lands in the last pixel; 5 and 6 are dropped, and the call still
    // succeeds.
    EXPECT_EQ(map->GetPixels()[3], 4);
}

TEST(PixelMap, WritePixelsRefusesNull) {
    EXPECT_NE(MakeMapOfFourBytes()->WritePixels(nullptr, 4), SUCCESS);
}

}  // namespace KIVO::Media
