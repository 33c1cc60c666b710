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

/// Finds picture resources by their id, so that all images of a resource share what is decoded.
///
/// 1. An image component adds the encoded bytes with AddImageCache. Its next layout starts to
///    decode them for the size of the component.
/// 2. The resource hands each decoded picture to Keep.
/// 3. Beyond the capacity, the resources that were decoded first are removed, even if they were
///    looked up since. A resource that a layer shows stays until the layer drops it.
class ImageCache {
public:
    static constexpr size_t MIN_CAPACITY = 3;

    /// The argument of UIImageLayer::SetResourceCache: the resource that the layer shall show.
    struct CacheHandle {
        std::shared_ptr<ImageResource> data;
        int resId = 0;
    };

    using PlacementRules = RenderTaskImageLayer::PlacementRules;

    /// The interface of an image component that adds a resource.
    class Image {
    public:
        virtual ~Image() = default;
        /// Sets a function to call once, at the end of the next layout, in place of the last one.
        virtual void SetDisposableCallbackForLayout(std::function<void()> callback) = 0;
        virtual PlacementRules GetPlacementRules() const = 0;
    };

    /// Returns the instance that the whole process shares. It is never destroyed.
    static ImageCache* GetInstance();

    // Resources. ----------------------------------------------------------------------------------

    /// Returns the resource with this id. If there is none, creates it with a copy of the encoded
    /// bytes. Also replaces a resource that has fewer bytes and is not decoded: it was incomplete.
    /// The next layout of `image` starts to decode the resource, unless it is decoded by then.
    /// Returns null if `stream` or `image` is null. If the bytes are no picture, the resource is
    /// returned but not cached.
    std::shared_ptr<ImageResource> AddImageCache(int resId, const std::stringstream* stream,
                                                 Image* image);
    /// Returns null for an unknown resource.
    std::shared_ptr<ImageResource> FindImage(int resId) const;
    /// Gets the size of the encoded picture. Returns false, and changes neither side, for an
    /// unknown resource.
    bool FindImageRawSize(int resId, int& width, int& height) const;
    bool IsExisted(int resId) const;

    // Calls from ImageResource. -------------------------------------------------------------------

    /// Keeps `picture`, the last one decoded, in place of the previous one of the resource. Does
    /// nothing if the resource is not in the cache.
    void Keep(const ImageResource& resource, const ImageResource::PicturePtr& picture);
    /// Removes the resource if the cache keeps no picture of it. It can then be added again.
    void ForgetUndecoded(const ImageResource& resource);

    // Eviction. -----------------------------------------------------------------------------------

    // Layers own the resources that they show. So these stay visible when the cache drops them.

    /// Sets how many decoded resources are kept. The least is MIN_CAPACITY.
    void SetCapacity(size_t capacity);
    size_t GetCapacity() const;
    /// Removes all decoded resources. Returns how many pictures the cache has dropped.
    size_t Clear();
    /// Logs the number of resources: all, those without a picture in the cache, and those with one.
    void Dump(const char* tag) const;

private:
    struct Entry {
        std::shared_ptr<ImageResource> resource;
        /// The last one decoded. Null until the first decode, and after eviction.
        ImageResource::PicturePtr picture;
    };
    using Entries = std::map<int, Entry>;

    ImageCache() = default;

    /// Returns the end if the resource is not in the cache. Call this with the mutex locked.
    Entries::iterator FindEntry(const ImageResource& resource);
    void ShrinkToFitSize();
    /// Drops pictures until `countToKeep` are left. Returns how many were dropped.
    size_t RemoveOldest(size_t countToKeep);

    mutable std::mutex mutex_;  // guards the members below
    size_t capacity_ = MIN_CAPACITY;
    Entries cache_;
    std::list<int> decoded_;  // the ids of the entries with a picture, the first decoded first
};

}  // namespace KIVO::QOR
