#pragma once

#include <cstdint>
#include <memory>

#include "platform/image/pixel_map.h"

namespace KIVO::QOR {

/// The pixels that an algorithm reads or writes.
struct TargetBuffer {
    uint8_t* pixels = nullptr;
    int32_t width = 0;
    int32_t height = 0;
};

/// Turns one buffer into another of the same size.
class ImageAlgorithm {
public:
    enum Type : int { NONE = 0, BOX_BLUR = 1 };

    virtual ~ImageAlgorithm() = default;

    virtual void Run() = 0;
    virtual int GetType() const { return NONE; }
    virtual void SetParams(int radius) = 0;

    /// Sets both buffers and makes the algorithm ready. If pixels are missing or the sizes differ,
    /// logs an error instead, and the algorithm is not ready.
    void SetTargetBuffer(const TargetBuffer& input, const TargetBuffer& output);
    bool IsReady() const { return ready_; }

protected:
    TargetBuffer input_;
    TargetBuffer output_;

private:
    bool ready_ = false;
};

class AlgorithmFactory {
public:
    /// Despite its name, always returns null: this build has no algorithms.
    static std::unique_ptr<ImageAlgorithm> CreateAlgorithm(int type);
};

class ImageEffectProcessor {
public:
    /// Despite its name, only writes to the log: this build has no algorithm for it.
    static void BoxBlur(Media::PixelMap* source, Media::PixelMap* destination, int radius);
    /// Makes the buffer refer to the pixels of `pixelMap`. Leaves the buffer unchanged if that is
    /// null.
    static void LoadTargetBuffer(Media::PixelMap* pixelMap, TargetBuffer& buffer);
};

}  // namespace KIVO::QOR
