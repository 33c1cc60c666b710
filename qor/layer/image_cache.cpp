#include "qor/layer/image_cache.h"

#include <algorithm>
#include <sstream>
#include <string_view>
#include <utility>

#include "base/logger.h"

namespace KIVO::QOR {

ImageCache* ImageCache::GetInstance() {
    static ImageCache* const instance = new ImageCache();
    return instance;
}

// Resources. --------------------------------------------------------------------------------------

std::shared_ptr<ImageResource> ImageCache::AddImageCache(int resId, const std::stringstream* stream,
                                                         Image* image) {
    if (stream == nullptr || image == nullptr) {
        return nullptr;
    }
    // 1. Find the resource with this id. Make a new one if there is none, or if it is not decoded
    //    and has fewer bytes.
    std::shared_ptr<ImageResource> resource = FindImage(resId);
    const std::string_view encoded = stream->view();
    const bool isIncomplete =
        resource != nullptr && !resource->IsReady() && resource->GetEncodedSize() < encoded.size();
    if (resource == nullptr || isIncomplete) {
        resource = std::make_shared<ImageResource>(encoded);
        if (resource->GetSize() == SizeT<int>()) {
            LogError("ImageCache: resource %d is no picture", resId);
            return resource;
        }
        std::lock_guard lock(mutex_);
        cache_[resId].resource = resource;
    }
    Dump("AddImageCache");

    // 2. After the next layout of the image, decode the resource for the size of the image. The
    //    image owns the callback, so it still exists when the callback runs.
    image->SetDisposableCallbackForLayout([this, resId, image] {
        const std::shared_ptr<ImageResource> resource = FindImage(resId);
        const ImageCache::PlacementRules rules = image->GetPlacementRules();
        if (resource != nullptr && !resource->IsReady() && rules.HasArea()) {
            resource->Decode(ImageDetail::For(resource->GetSize(), rules));
        }
    });
    return resource;
}

std::shared_ptr<ImageResource> ImageCache::FindImage(int resId) const {
    std::lock_guard lock(mutex_);
    const auto found = cache_.find(resId);
    return found != cache_.end() ? found->second.resource : nullptr;
}

bool ImageCache::FindImageRawSize(int resId, int& width, int& height) const {
    const std::shared_ptr<ImageResource> resource = FindImage(resId);
    if (resource == nullptr) {
        return false;
    }
    width = resource->GetSize().width;
    height = resource->GetSize().height;
    return true;
}

bool ImageCache::IsExisted(int resId) const {
    return FindImage(resId) != nullptr;
}

// Calls from ImageResource. -----------------------------------------------------------------------

ImageCache::Entries::iterator ImageCache::FindEntry(const ImageResource& resource) {
    return std::find_if(cache_.begin(), cache_.end(), [&](const Entries::value_type& entry) {
        return entry.second.resource.get() == &resource;
    });
}

void ImageCache::Keep(const ImageResource& resource, const ImageResource::PicturePtr& picture) {
    {
        std::lock_guard lock(mutex_);
        const auto found = FindEntry(resource);
        if (found == cache_.end()) {
            return;
        }
        if (std::exchange(found->second.picture, picture) == nullptr) {
            decoded_.push_back(found->first);  // with an older picture, it is in the list already
        }
    }
    Dump("UpdateCache");
    ShrinkToFitSize();
}

void ImageCache::ForgetUndecoded(const ImageResource& resource) {
    std::lock_guard lock(mutex_);
    const auto found = FindEntry(resource);
    if (found != cache_.end() && found->second.picture == nullptr) {
        cache_.erase(found);
    }
}

// Eviction. ---------------------------------------------------------------------------------------

void ImageCache::SetCapacity(size_t capacity) {
    {
        std::lock_guard lock(mutex_);
        capacity_ = std::max(capacity, MIN_CAPACITY);
    }
    ShrinkToFitSize();
}

size_t ImageCache::GetCapacity() const {
    std::lock_guard lock(mutex_);
    return capacity_;
}

size_t ImageCache::Clear() {
    const size_t count = RemoveOldest(/*countToKeep=*/0);
    {
        // Also forget the resources that a layer still shows. Their ids can then be used again.
        std::lock_guard lock(mutex_);
        std::erase_if(cache_, [](const auto& entry) { return entry.second.resource->IsReady(); });
    }
    Dump("Clear");
    return count;
}

void ImageCache::ShrinkToFitSize() {
    if (RemoveOldest(GetCapacity()) > 0) {
        Dump("ShrinkToFitSize");
    }
}

size_t ImageCache::RemoveOldest(size_t countToKeep) {
    std::lock_guard lock(mutex_);
    size_t removed = 0;
    for (; decoded_.size() > countToKeep; ++removed) {
        const auto found = cache_.find(decoded_.front());
        decoded_.pop_front();
        found->second.picture.reset();
        // While a layer still shows the picture, the resource is ready, and its entry stays.
        // ForgetUndecoded removes the entry when the last such layer has dropped the resource.
        if (!found->second.resource->IsReady()) {
            cache_.erase(found);
        }
    }
    return removed;
}

void ImageCache::Dump(const char* tag) const {
    std::lock_guard lock(mutex_);
    LogDebug("ImageCache[%s] cache(%d), observer(%d), decodedResId(%d)", tag,
             static_cast<int>(cache_.size()), static_cast<int>(cache_.size() - decoded_.size()),
             static_cast<int>(decoded_.size()));
}

}  // namespace KIVO::QOR
