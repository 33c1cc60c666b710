/*
 * Checks the buffer handling and the log output around image algorithms, without a real algorithm.
 * CaptureLog collects what a call logs, and the tests search that text for the expected messages.
 * The fixture's pixel maps supply the buffers, and an algorithm that does nothing gives access to
 * the readiness logic of its base class.
 */
#include "qorcoreui/image/image_effect_processor.h"

#include "gmock/gmock.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {

namespace {

class EmptyAlgorithm : public ImageAlgorithm {
public:
    void Run() override {}
    void SetParams(int) override {}
};

std::unique_ptr<Media::PixelMap> NewPixelMap(int width, int height) {
    return Media::PixelMap::Create(
        {width, height, Media::PixelFormat::RGBA_8888, Media::AlphaType::PREMULTIPLIED});
}

}  // namespace

TEST(ImageEffectProcessor, BoxBlurLogsAnErrorAndChangesNothing) {
    const std::unique_ptr<Media::PixelMap> source = NewPixelMap(2, 2);
    const std::unique_ptr<Media::PixelMap> destination = NewPixelMap(2, 2);
    // Differs from the 0 expected in the destination at the end, so a copied pixel would be
    // noticed.
    source->GetPixels()[0] = 255;
    const auto blurInto = [&](Media::PixelMap* target) {
        return CaptureLog(
            [&] { ImageEffectProcessor::BoxBlur(source.get(), target, /*radius=*/1); });
    };
    EXPECT_THAT(blurInto(nullptr),
                testing::HasSubstr("ImageEffectProcessor, input pixelMap is nullptr"));
    // This build has no algorithm for a blur.
    EXPECT_THAT(blurInto(destination.get()),
                testing::HasSubstr("ImageEffectProcessor, imageAlgorithm is nullptr"));
    EXPECT_EQ(destination->GetPixels()[0], 0);
}

class ImageAlgorithmTest : public testing::Test {
protected:
    // The buffer points into `map`, which has to live as long as the buffer is used. The fixture's
    // maps last until the test ends.
    static TargetBuffer BufferOf(Media::PixelMap& map) {
        TargetBuffer buffer;
        ImageEffectProcessor::LoadTargetBuffer(&map, buffer);
        return buffer;
    }

    // Both maps are 100 wide, so only the heights, 100 and 50, can make a pair differ.
    const std::unique_ptr<Media::PixelMap> square_ = NewPixelMap(100, 100);
    const std::unique_ptr<Media::PixelMap> wide_ = NewPixelMap(100, 50);
    EmptyAlgorithm algorithm_;
};

// Both buffers are 0 x 0, so their sizes match and only the missing pixels can be the reason for
// the refusal.
TEST_F(ImageAlgorithmTest, RefusesBuffersWithoutPixels) {
    EXPECT_THAT(CaptureLog([&] { algorithm_.SetTargetBuffer(TargetBuffer(), TargetBuffer()); }),
                testing::HasSubstr("ImageAlgorithm, TargetBuffer is nullptr."));
    EXPECT_FALSE(algorithm_.IsReady());
}

TEST_F(ImageAlgorithmTest, IsReadyOnlyWithBuffersOfTheSameSize) {
    algorithm_.SetTargetBuffer(BufferOf(*square_), BufferOf(*square_));
    EXPECT_TRUE(algorithm_.IsReady());

    // The algorithm is ready from the call above, so this also shows that a refused pair takes the
    // readiness away.
    EXPECT_THAT(
        CaptureLog([&] { algorithm_.SetTargetBuffer(BufferOf(*square_), BufferOf(*wide_)); }),
        testing::AllOf(testing::HasSubstr("size of input buffer and output buffer are not match."),
                       testing::HasSubstr("ImageAlgorithm, target params wrong, return.")));
    EXPECT_FALSE(algorithm_.IsReady());
}

TEST_F(ImageAlgorithmTest, LoadTargetBufferWithoutPixelMapKeepsBuffer) {
    TargetBuffer buffer = BufferOf(*wide_);
    EXPECT_THAT(CaptureLog([&] { ImageEffectProcessor::LoadTargetBuffer(nullptr, buffer); }),
                testing::HasSubstr("ImageEffectProcessor, input pixelMap is nullptr"));
    // The height of `wide_`; a buffer reset to its defaults would have 0.
    EXPECT_EQ(buffer.height, 50);
}

}  // namespace KIVO::QOR
