#pragma once

#include <cstddef>
#include <functional>
#include <iosfwd>
#include <list>
#include <map>
#include <memory>
#include <mutex>

#include "qor/layer/image_resource.h"

namespace KIVO::QOR {

/// The resources that were decoded last or still show, each for all images that show it. A look-up
/// does not make a resource younger.
class ImageCache {
public:
    static constexpr size_t MIN_CAPACITY = 3;

    /// What an image layer is given to show a resource.
    struct CacheHandle {
        std::shared_ptr<ImageResource> data;
        int resId = 0;
    };

    using Placement = RenderTaskImageLayer::Placement;

    /// What the cache needs of the image component that brings a resource.
    class Image {
    public:
        virtual ~Image() = default;
        /// The callback runs once, at the end of the next layout, unless another replaces it.
        virtual void SetDisposableCallbackForLayout(std::function<void()> callback) = 0;
        virtual Placement GetPlacement() const = 0;
    };

    /// The one of the process. Never destroyed.
    static ImageCache* GetInstance();

    // Resources. ----------------------------------------------------------------------------------

    /// Copies the encoded bytes, unless the resource is known already, and returns the resource,
    /// which is decoded for the image's place after its next layout. Null without a stream or an
    /// image. More bytes replace those of which nothing is decoded yet: they were cut short.
    std::shared_ptr<ImageResource> AddImageCache(int resId, const std::stringstream* stream,
                                                 Image* image);
    /// Null for an unknown resource.
    std::shared_ptr<ImageResource> FindImage(int resId) const;
    /// The size of the encoded picture. False, with both as they were, for an unknown resource.
    bool FindImageRawSize(int resId, int& width, int& height) const;
    bool IsExisted(int resId) const;

    // For resources. ------------------------------------------------------------------------------

    /// Keeps the picture decoded last of a resource, if that is in the cache.
    void Keep(const ImageResource& resource, const ImageResource::PicturePtr& picture);
    /// Removes the resource if nothing of it is decoded, so that AddImageCache can add it again.
    void ForgetUndecoded(const ImageResource& resource);

    // Eviction. Layers keep the resources that they show. -----------------------------------------

    /// How many decoded resources are kept, at least MIN_CAPACITY.
    void SetCapacity(size_t capacity);
    size_t GetCapacity() const;
    /// Forgets all decoded resources, and returns how many they were.
    size_t Clear();
    /// Logs how many resources are known, pending and decoded.
    void Dump(const char* tag) const;

private:
    struct Entry {
        std::shared_ptr<ImageResource> resource;
        ImageResource::PicturePtr picture;  // null until one is decoded
    };
    using Entries = std::map<int, Entry>;

    ImageCache() = default;

    Entries::iterator Find(const ImageResource& resource);
    void ShrinkToFitSize();
    /// Evicts until `kept` decoded resources are left, and returns how many went.
    size_t RemoveOldest(size_t kept);

    mutable std::mutex mutex_;  // for all below
    size_t capacity_ = MIN_CAPACITY;
    Entries cache_;
    std::list<int> decoded_;  // oldest first
};

}  // namespace KIVO::QOR
