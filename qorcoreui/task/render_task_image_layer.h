#pragma once

#include <memory>

#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/image/image_decoder.h"

namespace KIVO::QOR {

class PlatformBitmap;

/// Shows an image, either scaled into the task's area or in its own size.
class RenderTaskImageLayer : public RenderTask {
public:
    /// Flags for the axes on which the gravity places the image. On the others, it is centred.
    enum GravityAxis : int { HORIZONTAL_GRAVITY = 0x1, VERTICAL_GRAVITY = 0x2 };

    static std::unique_ptr<RenderTaskImageLayer> Create();

    /// The caller keeps owning the image. Null shows nothing.
    void SetImage(const PlatformBitmap* image);
    const PlatformBitmap* GetImage() const { return image_; }
    /// Call this if the image is only a part of a larger picture. `pictureSize` is the size of the
    /// whole, and `part` is where the image lies in it. The image may have another resolution. The
    /// task then places the whole picture in its area, and draws only the part. An empty `part`,
    /// the default, means that the image is the whole picture.
    void SetPart(const SizeT<int>& pictureSize, const RectT<int>& part);
    /// Despite its name, sets where an image without a scale mode lies in the area, by flags of
    /// ImageGravity. Any other value centres it.
    void SetClipGravity(int gravity);
    /// Despite its name, sets the axes on which that gravity counts, by flags of GravityAxis.
    void SetClipDirection(int directions);
    /// Sets a mode of ScaleModeCalculater. With NONE, the default, the image keeps its size.
    void SetScaleMode(int mode);
    /// Sets whether the layout runs from right to left. FIT_START and FIT_END depend on this.
    void SetLayoutRtlFlag(bool rtl);
    /// Rounds the corners of what shows in the task's area. But without a scale mode, and while
    /// IsClipped is false, the whole image shows, even outside the area. Then the corners of the
    /// image are rounded.
    void SetCornerRadii(const Border& border);
    /// Returns what SetClipFlag has set: whether the image is cut off at the edges of the area.
    bool IsClipped() const { return clip_; }

    /// Where a picture lies, relative to the area.
    struct Place {
        Rect content;  // the whole picture, which may reach out of the area
        Rect clip;     // the part of the area that it may cover
    };
    /// How a picture is put into an area.
    struct PlacementRules {
        SizeT<int> area;
        int scaleMode = ScaleModeCalculater::NONE;
        int clipGravity = ImageGravity::CENTER;
        int clipDirection = HORIZONTAL_GRAVITY | VERTICAL_GRAVITY;
        bool layoutRtl = false;

        bool HasArea() const { return area.width > 0 && area.height > 0; }
        Place GetPlace(const SizeT<int>& picture) const;
    };

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    /// Draws the image into `imageRect`. Clips it to its place if it sticks out, or if the corners
    /// are rounded.
    void DrawImage(CanvasHolder& holder, const Rect& imageRect, const Place& place) const;

    PlacementRules placementRules_;  // without the area, which is the size of the task
    const PlatformBitmap* image_ = nullptr;
    SizeT<int> pictureSize_;
    RectT<int> part_;
    Border border_;
};

}  // namespace KIVO::QOR
