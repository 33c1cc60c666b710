#pragma once

#include <future>
#include <memory>

#include "base/id.h"
#include "qorcoreui/image/image_decoder_manager.h"

namespace KIVO::QOR::Testing {

/// Holds up the decoding thread: once it is made, all that was queued before is decoded and has
/// called back, and nothing queued after it is begun until it ends.
class DecodeGate {
public:
    DecodeGate() {
        auto decoder = std::make_unique<Waiting>();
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
    struct Waiting : SkiaImageDecoder {
        void Decode(const DecodeInfo&) override {
            reached.set_value();
            opened.wait();
        }
        std::promise<void> reached;
        std::future<void> opened;
    };

    std::promise<void> open_;
};

/// The results are then posted to the UI thread, but not taken yet.
inline void FinishDecoding() {
    const DecodeGate gate;
}

}  // namespace KIVO::QOR::Testing
