#pragma once

#include <future>
#include <memory>
#include <utility>

#include "base/id.h"
#include "qorcoreui/image/image_decoder_manager.h"

namespace KIVO::QOR::Testing {

/// Blocks the decoding thread while this object exists. The constructor waits until that thread has
/// decoded all images that were queued before, and has called their callbacks.
class DecodeGate {
public:
    DecodeGate() {
        auto decoder = std::make_unique<BlockingDecoder>();
        decoder->opened = open_.get_future();
        const std::future<void> reached = decoder->reached.get_future();
        auto task = std::make_shared<DecodeTask>(static_cast<int64_t>(ID::GenerateID()));
        task->decoder = std::move(decoder);
        task->callback = [](auto&) {};
        ImageDecoderManager::GetInstance()->AddDecodeTask(task);
        reached.wait();
    }
    ~DecodeGate() { open_.set_value(); }

private:
    struct BlockingDecoder : SkiaImageDecoder {
        void Decode(const DecodeInfo&) override {
            reached.set_value();
            opened.wait();
        }
        std::promise<void> reached;
        std::future<void> opened;
    };

    std::promise<void> open_;
};

/// Waits until all queued images are decoded. Components show them only after the next tasks of the
/// UI thread.
inline void FinishDecoding() {
    const DecodeGate gate;
}

}  // namespace KIVO::QOR::Testing
