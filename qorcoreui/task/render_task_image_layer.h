#pragma once

#include <memory>

#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/image/image_decoder.h"

namespace KIVO::QOR {

class PlatformBitmap;

/// Shows an image, either scaled into its area or in its own size and cut off.
class RenderTaskImageLayer : public RenderTask {
public:
    /// Bits of the directions in which the gravity counts.
    enum ClipDirection : int { CLIP_HORIZONTAL = 0x1, CLIP_VERTICAL = 0x2 };

    static std::unique_ptr<RenderTaskImageLayer> Create();

    /// Stays with the caller. Null shows nothing.
    void SetImage(const PlatformBitmap* image);
    const PlatformBitmap* GetImage() const { return image_; }
    /// The image then is this part of a picture of that size, in any resolution, and the picture is
    /// what is placed. Without an area the image is all there is.
    void SetPart(const SizeT<int>& picture, const RectT<int>& part);
    void SetClipDirection(int directions);
    /// ImageGravity, for an image in its own size. Any other value stands for the middle.
    void SetClipGravity(int gravity);
    /// One of ScaleModeCalculater's; without one the image keeps its size.
    void SetScaleMode(int mode);
    void SetLayoutRtlFlag(bool rtl);
    /// Rounds the corners of what shows: within the task's size, where the clip flag is set.
    void SetBorder(const Border& border);
    bool IsClipped() const { return clip_; }

    /// Where a picture lies.
    struct Place {
        Rect content;  // the whole picture, also what of it lies outside the area
        Rect clip;     // the part of the area that it may cover
    };
    /// How a picture is put into an area.
    struct Placement {
        SizeT<int> area;
        int scaleMode = -1;
        int clipGravity = ImageGravity::CENTER;
        int clipDirection = CLIP_HORIZONTAL | CLIP_VERTICAL;
        bool layoutRtl = false;

        bool HasArea() const { return area.width > 0 && area.height > 0; }
        Place GetPlace(const SizeT<int>& picture) const;
    };

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    Placement placement_;  // its area is the task's
    const PlatformBitmap* image_ = nullptr;
    SizeT<int> pictureSize_;
    RectT<int> part_;
    Border border_;
};

}  // namespace KIVO::QOR
