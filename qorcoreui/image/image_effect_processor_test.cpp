#include "qorcoreui/image/image_effect_processor.h"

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

TEST(ImageAlgorithm, AcceptsOnlyBuffersOfTheSameSize) {
    const std::unique_ptr<Media::PixelMap> square = NewPixelMap(100, 100);
    const std::unique_ptr<Media::PixelMap> wide = NewPixelMap(100, 50);
    TargetBuffer input;
    TargetBuffer output;
    EmptyAlgorithm algorithm;
    EXPECT_THAT(CaptureLog([&] { algorithm.SetTargetBuffer(input, output); }),
                testing::HasSubstr("ImageAlgorithm, TargetBuffer is nullptr."));

    ImageEffectProcessor::LoadTargetBuffer(square.get(), input);
    ImageEffectProcessor::LoadTargetBuffer(square.get(), output);
    algorithm.SetTargetBuffer(input, output);
    EXPECT_TRUE(algorithm.IsReady());

    ImageEffectProcessor::LoadTargetBuffer(wide.get(), output);
    EXPECT_THAT(
        CaptureLog([&] { algorithm.SetTargetBuffer(input, output); }),
        testing::AllOf(testing::HasSubstr("size of input buffer and output buffer are not match."),
                       testing::HasSubstr("ImageAlgorithm, target params wrong, return.")));
    EXPECT_FALSE(algorithm.IsReady());

    EXPECT_THAT(CaptureLog([&] { ImageEffectProcessor::LoadTargetBuffer(nullptr, output); }),
                testing::HasSubstr("ImageEffectProcessor, input pixelMap is nullptr"));
    EXPECT_EQ(output.height, 50);  // still that of `wide`
}

}  // namespace KIVO::QOR
