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

/// A picture to decode, and the callback that takes the result.
struct DecodeTask {
    /// `key` is the id of the object that needs the picture, and is used to replace or cancel the
    /// task. It must differ from the keys of all other users of the manager.
    explicit DecodeTask(int64_t key) : key(key) {}

    const int64_t key;
    DecodeInfo info;
    /// Called on the decoding thread after the picture was decoded. May take the decoder. Must not
    /// call the manager, whose mutex is locked during the call.
    std::function<void(std::unique_ptr<ImageDecoder>&)> callback;
    std::unique_ptr<ImageDecoder> decoder;
};

/// Decodes queued tasks one at a time, in their order, on a thread of its own.
class ImageDecoderManager {
public:
    /// Returns the instance that the whole process shares. It is never destroyed, because the UI
    /// thread may use it while the process ends.
    static ImageDecoderManager* GetInstance();

    ImageDecoderManager() = default;
    /// Waits for the task that is being decoded, and drops the queued ones.
    ~ImageDecoderManager();

    /// Queues the task and sets `task` to null. Drops a queued task with the same key. If a task
    /// with that key is already being decoded, its callback is still called. Ignores a task without
    /// a decoder.
    void AddDecodeTask(std::shared_ptr<DecodeTask>& task);
    /// Cancels the tasks with this key. When this returns, none of their callbacks is running, and
    /// none will be called.
    void RemoveTaskByKey(int64_t key);

private:
    using TaskPtr = std::shared_ptr<DecodeTask>;

    void DecodeLoop();
    void Decode(TaskPtr task);

    /// Removes the task with this key from the queue and returns it, or null if there is none. Call
    /// this with the mutex locked, and release the task after unlocking it: the destructor of an
    /// object that the callback holds may call the manager.
    TaskPtr RemoveTaskFromTaskList(int64_t key);

    std::list<TaskPtr> tasks_;           // the queue, without the task being decoded
    std::optional<int64_t> currentKey_;  // key of the task taken last, unless cancelled
    std::mutex mutex_;
    std::thread thread_;
    std::condition_variable changed_;  // notified of a new task and of the end
    bool running_ = false;
};

}  // namespace KIVO::QOR
