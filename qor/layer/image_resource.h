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

/// Which part of a picture is decoded, and at which resolution.
struct ImageDetail {
    RectT<int> part;  // in pixels of the encoded picture
    SizeT<int> size;  // of the decoded part

    /// Returns what has to be decoded to show a picture in the area of `rules`. `zoom` is how much
    /// that area is enlarged in the window, and `clips` tells whether it clips the picture. If the
    /// picture is clipped and not scaled, only its visible part is decoded.
    static ImageDetail For(const SizeT<int>& picture,
                           const RenderTaskImageLayer::PlacementRules& rules, float zoom = 1,
                           bool clips = true);
    /// Returns whether a picture with this detail can be shown where `wanted` is needed: it has the
    /// whole part, is at least as sharp, and does not take far more memory.
    bool Suits(const ImageDetail& wanted) const;
};

/// An encoded picture, and the pictures that were decoded from it. UI thread only.
///
/// A layer that shows the resource calls FindPicture for the detail that it needs. If no picture
/// suits, the layer calls Decode. When the picture is decoded, the resource hands it to the
/// ImageCache and tells all its layers.
///
/// Layers that need the same detail share a picture. It is destroyed when no layer shows it and the
/// ImageCache does not keep it.
class ImageResource : public std::enable_shared_from_this<ImageResource> {
public:
    struct Picture {
        std::shared_ptr<BitmapData> data;
        ImageDetail detail;
    };
    using PicturePtr = std::shared_ptr<const Picture>;

    /// Copies the encoded bytes.
    explicit ImageResource(std::string_view encoded);
    /// Cancels a decode that is under way.
    ~ImageResource();

    /// Returns the size of the encoded picture, or 0 x 0 if the bytes are no picture.
    const SizeT<int>& GetSize() const { return size_; }
    /// Returns the number of encoded bytes.
    size_t GetEncodedSize() const { return encodedSize_; }
    /// Returns whether there is a decoded picture.
    bool IsReady() const { return GetLastPicture() != nullptr; }

    /// Returns a decoded picture that suits `wanted`, or null.
    PicturePtr FindPicture(const ImageDetail& wanted) const;
    /// Returns the picture that was decoded last, of those that still exist, or null.
    PicturePtr GetLastPicture() const;
    /// Queues a decode on the decoding thread. Does nothing and returns false while another decode
    /// is under way, and after one has failed.
    bool Decode(const ImageDetail& detail);

    /// Calls OnPictureDecoded of the layer after each decode, until the layer is removed.
    void AddLayer(UIImageLayer& layer) { layers_.push_back(&layer); }
    /// If this was the last layer and there is no decoded picture, cancels the decode and removes
    /// the resource from the ImageCache.
    void RemoveLayer(UIImageLayer& layer);

private:
    /// Called on the UI thread after a decode.
    void TakeResult(std::unique_ptr<ImageDecoder> decoder, const ImageDetail& detail);
    void CancelDecode();

    ID id_;                                  // the key of the decode tasks
    std::unique_ptr<ImageDecoder> decoder_;  // null during a decode and after one has failed
    const size_t encodedSize_;
    SizeT<int> size_;
    std::vector<std::weak_ptr<const Picture>> pictures_;  // oldest first
    std::vector<UIImageLayer*> layers_;
};

}  // namespace KIVO::QOR
