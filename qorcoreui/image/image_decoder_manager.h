#pragma once

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>

#include "qorcoreui_adapter/image/image_decoder.h"

namespace KIVO::QOR {

/// A picture to decode, and what to do with it then.
struct DecodeTask {
    /// The key names what the picture is for. All users of the manager share one range of keys.
    explicit DecodeTask(int64_t key) : key(key) {}

    const int64_t key;
    DecodeInfo info;
    /// Runs on the decoding thread and may take the decoder. It must not call the manager.
    std::function<void(std::unique_ptr<ImageDecoder>&)> callback;
    std::unique_ptr<ImageDecoder> decoder;
};

/// Decodes queued tasks one at a time, in their order, on a thread of its own.
class ImageDecoderManager {
public:
    /// The one of the process. Never destroyed: the UI thread may use it while the process ends.
    static ImageDecoderManager* GetInstance();

    ImageDecoderManager() = default;
    /// Waits for the task that is being decoded and drops the others.
    ~ImageDecoderManager();

    /// Takes the task over and drops a queued one with the same key. One that is already being
    /// decoded still calls back. Ignores a task without a decoder.
    void AddDecodeTask(std::shared_ptr<DecodeTask>& task);
    /// Once this returns, no earlier task with this key calls back or is just doing so.
    void RemoveTaskByKey(int64_t key);

private:
    using TaskPtr = std::shared_ptr<DecodeTask>;

    void DecodeLoop();
    void Decode(TaskPtr task);

    // With the mutex held. What a task holds may call the manager as it ends, so the removed task
    // is the caller's, to end when the mutex is free.
    TaskPtr RemoveTaskFromTaskList(int64_t key);

    std::list<TaskPtr> tasks_;           // those that wait
    std::optional<int64_t> currentKey_;  // of the task taken last, unless that was cancelled
    std::mutex mutex_;
    std::thread thread_;
    std::condition_variable changed_;
    bool running_ = false;
};

}  // namespace KIVO::QOR
