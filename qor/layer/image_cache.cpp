#include "qor/layer/image_cache.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "base/logger.h"
#include "qor/layer/ui_image_layer.h"
#include "qorcoreui/image/image_decoder_manager.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

namespace {

/// Below 0: layers and elements queue their decodes under their ids, which count up from there.
int64_t ToDecodeKey(int resId) {
    return -1 - static_cast<int64_t>(static_cast<uint32_t>(resId));
}

}  // namespace

DecodeInfo ImageCache::Placement::ToDecodeInfo(const SizeT<int>& rawSize) const {
    return {
        .scaleMode = scaleMode,
        .gravity = clipGravity,
        .clipType = clipDirection,
        .sourceSize = rawSize,
        .targetSize = {std::min(size.width, rawSize.width), std::min(size.height, rawSize.height)}};
}

ImageCache* ImageCache::GetInstance() {
    static ImageCache* const instance = new ImageCache();
    return instance;
}

// Resources. --------------------------------------------------------------------------------------

std::shared_ptr<BitmapData> ImageCache::AddImageCache(int resId, const std::stringstream* stream,
                                                      Image* image) {
    if (stream == nullptr || image == nullptr) {
        return nullptr;
    }
    std::shared_ptr<BitmapData> data;
    {
        std::lock_guard observerLock(observerMutex_);
        std::lock_guard cacheLock(cacheMutex_);
        const auto [found, isNew] = cache_.try_emplace(resId);
        Entry& entry = found->second;
        if (isNew) {
            entry.data = BitmapData::Create(nullptr);
            entry.decoder = ImageDecoder::Create();
            entry.decoder->SetBuffer(stream->view().data(), stream->view().size());
            entry.rawSize = entry.decoder->GetSize();
            observers_.try_emplace(resId);
        }
        data = entry.data;
    }
    Dump("AddImageCache");
    // The image keeps the callback, which therefore ends with it.
    image->SetDisposableCallbackForLayout(
        [this, resId, image] { StartDecodeIfNeed(resId, image->GetPlacement()); });
    return data;
}

std::shared_ptr<BitmapData> ImageCache::FindImage(int resId) const {
    std::lock_guard lock(cacheMutex_);
    const auto found = cache_.find(resId);
    return found != cache_.end() ? found->second.data : nullptr;
}

bool ImageCache::FindImageRawSize(int resId, int& width, int& height) const {
    std::lock_guard lock(cacheMutex_);
    const auto found = cache_.find(resId);
    if (found == cache_.end()) {
        return false;
    }
    width = found->second.rawSize.width;
    height = found->second.rawSize.height;
    return true;
}

bool ImageCache::IsExisted(int resId) const {
    std::lock_guard lock(cacheMutex_);
    return cache_.contains(resId);
}

// Decoding. ---------------------------------------------------------------------------------------

void ImageCache::StartDecodeIfNeed(int resId, const Placement& placement) {
    std::unique_lock lock(cacheMutex_);
    const auto found = cache_.find(resId);
    if (found == cache_.end() || found->second.decoder == nullptr || !placement.HasArea()) {
        return;
    }
    Entry& entry = found->second;
    auto task = std::make_shared<DecodeTask>(ToDecodeKey(resId));
    task->info = placement.ToDecodeInfo(entry.rawSize);
    task->callback = [this, resId](auto& decoder) { OnDecodeFinish(resId, decoder); };
    task->decoder = std::move(entry.decoder);
    task->decoder->SetTaskId(task->id);
    entry.taskId = task->id;
    lock.unlock();
    ImageDecoderManager::GetInstance()->AddDecodeTask(task);
}

void ImageCache::OnDecodeFinish(int resId, std::unique_ptr<ImageDecoder>& decoder) {
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        auto result = std::make_shared<std::unique_ptr<ImageDecoder>>(std::move(decoder));
        director->PostUIThread([this, resId, result] { UpdateCache(resId, *result); });
    }
}

void ImageCache::UpdateCache(int resId, const std::unique_ptr<ImageDecoder>& decoder) {
    Observers waiting;
    {
        std::lock_guard observerLock(observerMutex_);
        std::lock_guard cacheLock(cacheMutex_);
        const auto found = cache_.find(resId);
        // While the result was on its way, the resource may have been forgotten, and added anew.
        if (found == cache_.end() || found->second.taskId != decoder->GetTaskId()) {
            return;
        }
        found->second.data->SetImageFromDecoder(decoder);
        decoded_.push_back(resId);
        waiting = std::move(observers_[resId]);
        observers_.erase(resId);
    }
    for (const SharedDataPointer<UIImageLayer>& layer : waiting) {
        if (layer) {
            layer->SetRenderDirty();
            layer->Invalidate();
        }
    }
    Dump("UpdateCache");
    ShrinkToFitSize();
}

// Observers. --------------------------------------------------------------------------------------

void ImageCache::AddObserverIfNeed(int resId, UIImageLayer* layer) {
    std::lock_guard lock(observerMutex_);
    const auto found = observers_.find(resId);
    if (layer == nullptr || found == observers_.end()) {
        return;
    }
    Observers& waiting = found->second;
    if (std::find(waiting.begin(), waiting.end(), layer) == waiting.end()) {
        waiting.emplace_back(layer);
    }
}

void ImageCache::RemoveObserverIfNeed(int resId, UIImageLayer* layer) {
    std::lock_guard observerLock(observerMutex_);
    const auto found = observers_.find(resId);
    if (layer == nullptr || found == observers_.end()) {
        return;
    }
    // A layer that shows an evicted picture of the resource has no say in its next decode.
    if (std::erase(found->second, layer) == 0 || !found->second.empty()) {
        return;
    }
    observers_.erase(found);
    ImageDecoderManager::GetInstance()->RemoveTaskByKey(ToDecodeKey(resId));
    std::lock_guard cacheLock(cacheMutex_);
    cache_.erase(resId);
}

// Eviction. ---------------------------------------------------------------------------------------

void ImageCache::SetCapacity(size_t capacity) {
    {
        std::lock_guard lock(cacheMutex_);
        capacity_ = std::max(capacity, MIN_CAPACITY);
    }
    ShrinkToFitSize();
}

size_t ImageCache::GetCapacity() const {
    std::lock_guard lock(cacheMutex_);
    return capacity_;
}

size_t ImageCache::Clear() {
    const size_t count = RemoveOldest(0);
    Dump("Clear");
    return count;
}

void ImageCache::ShrinkToFitSize() {
    if (RemoveOldest(GetCapacity()) > 0) {
        Dump("ShrinkToFitSize");
    }
}

size_t ImageCache::RemoveOldest(size_t kept) {
    std::lock_guard lock(cacheMutex_);
    size_t removed = 0;
    for (; decoded_.size() > kept; ++removed) {
        cache_.erase(decoded_.front());
        decoded_.pop_front();
    }
    return removed;
}

void ImageCache::Dump(const char* tag) const {
    std::lock_guard observerLock(observerMutex_);
    std::lock_guard cacheLock(cacheMutex_);
    LogDebug("ImageCache[%s] cache(%d), observer(%d), decodedResId(%d)", tag,
             static_cast<int>(cache_.size()), static_cast<int>(observers_.size()),
             static_cast<int>(decoded_.size()));
}

}  // namespace KIVO::QOR
