/*
 * Guards and fills the pixel buffers that an image algorithm works on. BoxBlur checks its two
 * pixel maps, then asks the factory for an algorithm, and ends there with a log entry because the
 * factory returns null. SetTargetBuffer takes input and output as a pair, and records in `ready_`
 * whether they passed the check.
 */
#include "qorcoreui/image/image_effect_processor.h"

#include "base/logger.h"

namespace KIVO::QOR {

namespace {

bool AreBuffersValid(const TargetBuffer& input, const TargetBuffer& output) {
    // Comes before the size test because two default buffers have the same size, 0 x 0, and would
    // pass that one.
    if (input.pixels == nullptr || output.pixels == nullptr) {
        LogError("ImageAlgorithm, TargetBuffer is nullptr.");
        return false;
    }
    if (input.width != output.width || input.height != output.height) {
        LogError("ImageAlgorithm, size of input buffer and output buffer are not match.");
        return false;
    }
    return true;
}

}  // namespace

// A refused pair leaves the earlier buffers in place and only clears `ready_`, so ask IsReady
// before relying on them.
void ImageAlgorithm::SetTargetBuffer(const TargetBuffer& input, const TargetBuffer& output) {
    ready_ = AreBuffersValid(input, output);
    if (!ready_) {
        LogError("ImageAlgorithm, target params wrong, return.");
        return;
    }
    input_ = input;
    output_ = output;
}

std::unique_ptr<ImageAlgorithm> AlgorithmFactory::CreateAlgorithm(int) {
    return nullptr;  // this build has no algorithms
}

void ImageEffectProcessor::BoxBlur(Media::PixelMap* source, Media::PixelMap* destination,
                                   int radius) {
    if (source == nullptr || destination == nullptr) {
        LogError("ImageEffectProcessor, input pixelMap is nullptr");
        return;
    }
    const std::unique_ptr<ImageAlgorithm> algorithm =
        AlgorithmFactory::CreateAlgorithm(ImageAlgorithm::BOX_BLUR);
    if (algorithm == nullptr) {  // always, in this build
        LogError("ImageEffectProcessor, imageAlgorithm is nullptr");
        return;
    }
    TargetBuffer input;
    TargetBuffer output;
    LoadTargetBuffer(source, input);
    LoadTargetBuffer(destination, output);
    algorithm->SetTargetBuffer(input, output);
    algorithm->SetParams(radius);
    algorithm->Run();
}

void ImageEffectProcessor::LoadTargetBuffer(Media::PixelMap* pixelMap, TargetBuffer& buffer) {
    if (pixelMap == nullptr) {
        LogError("ImageEffectProcessor, input pixelMap is nullptr");
        return;
    }
    // Copies the pointer, not the pixels, so the pixel map must outlive the use of the buffer.
    buffer = TargetBuffer{pixelMap->GetPixels(), pixelMap->GetWidth(), pixelMap->GetHeight()};
}

}  // namespace KIVO::QOR
