#pragma once

#include <cstddef>
#include <memory>
#include <string_view>
#include <vector>

#include "base/id.h"
#include "qorcoreui/task/render_task_image_layer.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class BitmapData;
class ImageDecoder;
class UIImageLayer;

/// What is decoded of a picture: a part, in the encoded picture's own pixels, at a size.
struct ImageDetail {
    RectT<int> part;
    SizeT<int> size;

    /// What a placement needs where the window enlarges its area by `zoom`: the whole picture if
    /// that is scaled or nothing clips it, else what lies in the area.
    static ImageDetail For(const SizeT<int>& picture,
                           const RenderTaskImageLayer::Placement& placement, float zoom = 1,
                           bool clips = true);
    /// Whether this shows all that the other does, as sharp, and in not much more memory.
    bool Suits(const ImageDetail& wanted) const;
};

/// An encoded picture, and those decoded from it. Each layer shows one that suits its place, and
/// layers alike share theirs; a picture lasts as long as a layer or the ImageCache keeps it.
/// For the UI thread.
class ImageResource : public std::enable_shared_from_this<ImageResource> {
public:
    struct Picture {
        std::shared_ptr<BitmapData> data;
        ImageDetail detail;
    };
    using PicturePtr = std::shared_ptr<const Picture>;

    /// Copies the bytes.
    explicit ImageResource(std::string_view encoded);
    /// Cancels the decode.
    ~ImageResource();

    /// The size of the encoded picture; 0 x 0 when the bytes are none.
    const SizeT<int>& GetSize() const { return size_; }
    /// How many bytes it was made of.
    size_t GetEncodedSize() const { return encodedSize_; }
    /// Whether anything is decoded.
    bool IsReady() const { return GetLastPicture() != nullptr; }

    /// Null when none suits.
    PicturePtr FindPicture(const ImageDetail& wanted) const;
    /// The one decoded last of those that are left.
    PicturePtr GetLastPicture() const;
    /// Queues a decode, off the UI thread. False while another is under way, and for bytes that
    /// have failed.
    bool Decode(const ImageDetail& detail);

    /// The layer hears of each picture until it is removed.
    void AddLayer(UIImageLayer& layer) { layers_.push_back(&layer); }
    /// With its last layer a resource of which nothing is decoded yet is given up.
    void RemoveLayer(UIImageLayer& layer);

private:
    void TakeResult(std::unique_ptr<ImageDecoder> decoder, const ImageDetail& detail);
    void CancelDecode();

    ID id_;                                  // the key of its decodes
    std::unique_ptr<ImageDecoder> decoder_;  // with the bytes; away during a decode
    const size_t encodedSize_;
    SizeT<int> size_;
    std::vector<std::weak_ptr<const Picture>> pictures_;  // oldest first
    std::vector<UIImageLayer*> layers_;
};

}  // namespace KIVO::QOR
