#include "qorcoreui/image/image_decoder_manager.h"

#include <algorithm>
#include <utility>

namespace KIVO::QOR {

ImageDecoderManager* ImageDecoderManager::GetInstance() {
    static ImageDecoderManager* const instance = new ImageDecoderManager();
    return instance;
}

ImageDecoderManager::~ImageDecoderManager() {
    {
        std::lock_guard<std::mutex> lock(mutex_);
        running_ = false;
    }
    changed_.notify_one();
    if (thread_.joinable()) {
        thread_.join();
    }
    // The destructors of objects that the tasks hold may call this object, and find an empty queue.
    const std::list<TaskPtr> dropped = std::exchange(tasks_, {});
}

void ImageDecoderManager::AddDecodeTask(std::shared_ptr<DecodeTask>& task) {
    if (task == nullptr || task->decoder == nullptr) {
        return;
    }
    TaskPtr replaced;  // declared before the lock, to be released after unlocking
    std::lock_guard<std::mutex> lock(mutex_);
    if (!running_) {
        running_ = true;
        thread_ = std::thread(&ImageDecoderManager::DecodeLoop, this);
    }
    replaced = RemoveTaskFromTaskList(task->key);
    tasks_.push_back(std::move(task));
    changed_.notify_one();
}

void ImageDecoderManager::RemoveTaskByKey(int64_t key) {
    TaskPtr removed;  // declared before the lock, to be released after unlocking
    std::lock_guard<std::mutex> lock(mutex_);
    removed = RemoveTaskFromTaskList(key);
    if (currentKey_ == key) {
        currentKey_.reset();
    }
}

void ImageDecoderManager::DecodeLoop() {
    std::unique_lock<std::mutex> lock(mutex_);
    while (running_) {
        if (tasks_.empty()) {
            changed_.wait(lock);
            continue;
        }
        TaskPtr task = std::move(tasks_.front());
        tasks_.pop_front();
        currentKey_ = task->key;
        lock.unlock();
        Decode(std::move(task));  // also releases the task, while the mutex is not locked
        lock.lock();
    }
}

void ImageDecoderManager::Decode(TaskPtr task) {
    if (!task->callback) {
        return;
    }
    task->decoder->Decode(task->info);
    // RemoveTaskByKey waits for this lock, and so for the end of the callback.
    std::lock_guard<std::mutex> lock(mutex_);
    if (currentKey_.has_value()) {  // the task was not cancelled meanwhile
        task->callback(task->decoder);
    }
}

ImageDecoderManager::TaskPtr ImageDecoderManager::RemoveTaskFromTaskList(int64_t key) {
    const auto found = std::find_if(tasks_.begin(), tasks_.end(),
                                    [key](const TaskPtr& task) { return task->key == key; });
    if (found == tasks_.end()) {
        return nullptr;
    }
    TaskPtr task = std::move(*found);
    tasks_.erase(found);
    return task;
}

}  // namespace KIVO::QOR
