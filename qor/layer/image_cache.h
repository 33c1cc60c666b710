#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <iosfwd>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/image/bitmap_data.h"
#include "qorcoreui_adapter/image/image_decoder.h"

namespace KIVO::QOR {

class UIImageLayer;

/// The pictures of resources, each decoded once and shared by all images that show it. Those
/// decoded last are kept; a look-up does not make a picture younger.
///
/// A resource is decoded for the size and crop of the image that starts the decode: the one that
/// brought it, at the end of its next layout, or else the first waiting layer that has a size.
class ImageCache {
public:
    static constexpr size_t MIN_CAPACITY = 3;

    /// What an image layer is given to show a resource.
    struct CacheHandle {
        std::shared_ptr<BitmapData> data;
        int resId = 0;
    };

    /// How a picture is going to be shown.
    struct Placement {
        SizeT<int> size;
        int scaleMode = 0;
        int clipGravity = 0;
        int clipDirection = 0;

        bool HasArea() const { return size.width > 0 && size.height > 0; }
        /// No more pixels are decoded than show.
        DecodeInfo ToDecodeInfo(const SizeT<int>& rawSize) const;
    };

    /// What the cache needs of the image component that brings a resource.
    class Image {
    public:
        virtual ~Image() = default;
        /// The callback runs once, at the end of the next layout, unless another replaces it.
        virtual void SetDisposableCallbackForLayout(std::function<void()> callback) = 0;
        /// The component's size, scale mode, clip alignment and clip direction.
        virtual Placement GetPlacement() const = 0;
    };

    /// The one of the process. Never destroyed.
    static ImageCache* GetInstance();

    // Resources. ----------------------------------------------------------------------------------

    /// Copies the encoded bytes, unless the resource is known already, and answers the data that
    /// holds or will hold its picture. Null without a stream or an image.
    std::shared_ptr<BitmapData> AddImageCache(int resId, const std::stringstream* stream,
                                              Image* image);
    /// Null for an unknown resource. One that is not decoded yet has data without a picture.
    std::shared_ptr<BitmapData> FindImage(int resId) const;
    /// The size of the encoded picture. False, with both as they were, for an unknown resource.
    bool FindImageRawSize(int resId, int& width, int& height) const;
    bool IsExisted(int resId) const;
    /// Queues the decode of a resource that waits for it. A placement without an area starts none.
    void StartDecodeIfNeed(int resId, const Placement& placement);

    // Layers that wait for a picture. -------------------------------------------------------------

    /// The layer is drawn anew when the resource is decoded. Nothing when that is over already.
    void AddObserverIfNeed(int resId, UIImageLayer* layer);
    /// With its last observer a resource is forgotten, and its decode cancelled.
    void RemoveObserverIfNeed(int resId, UIImageLayer* layer);

    // Eviction. Layers keep the pictures that they show. ------------------------------------------

    /// How many decoded resources are kept, at least MIN_CAPACITY.
    void SetCapacity(size_t capacity);
    size_t GetCapacity() const;
    /// Forgets all decoded resources, and answers how many they were.
    size_t Clear();
    /// Logs how many resources are known, awaited and decoded.
    void Dump(const char* tag) const;

private:
    struct Entry {
        std::shared_ptr<BitmapData> data;
        SizeT<int> rawSize;
        std::unique_ptr<ImageDecoder> decoder;  // until the decode starts
        std::optional<int32_t> taskId;          // from then on
    };
    using Observers = std::vector<SharedDataPointer<UIImageLayer>>;

    ImageCache() = default;

    /// On the decoding thread.
    void OnDecodeFinish(int resId, std::unique_ptr<ImageDecoder>& decoder);
    void UpdateCache(int resId, const std::unique_ptr<ImageDecoder>& decoder);
    void ShrinkToFitSize();
    /// Evicts until `kept` decoded resources are left, and answers how many went.
    size_t RemoveOldest(size_t kept);

    mutable std::mutex cacheMutex_;  // for the three below; may be taken inside observerMutex_
    size_t capacity_ = MIN_CAPACITY;
    std::map<int, Entry> cache_;
    std::list<int> decoded_;  // oldest first

    mutable std::mutex observerMutex_;
    std::map<int, Observers> observers_;  // of each resource that is not decoded yet
};

}  // namespace KIVO::QOR
