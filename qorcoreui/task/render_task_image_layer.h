#pragma once

#include <memory>

#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/geometry/qor_point.h"

namespace KIVO::QOR {

class PlatformBitmap;

/// Shows an image, either scaled into its area or in its own size and cut off.
class RenderTaskImageLayer : public RenderTask {
public:
    /// Bits of the directions in which the gravity counts.
    enum ClipDirection : int { CLIP_HORIZONTAL = 0x1, CLIP_VERTICAL = 0x2 };
    /// Which part of an image in its own size shows. Any other value stands for the middle.
    enum ClipGravity : int {
        GRAVITY_LEFT = 0x100,
        GRAVITY_RIGHT = 0x200,
        GRAVITY_TOP = 0x400,
        GRAVITY_BOTTOM = 0x800,
        GRAVITY_CENTER = 0x1000,
    };

    static std::unique_ptr<RenderTaskImageLayer> Create();

    /// Stays with the caller. Null shows nothing.
    void SetImage(const PlatformBitmap* image);
    const PlatformBitmap* GetImage() const { return image_; }
    void SetClipDirection(int directions);
    void SetClipGravity(int gravity);
    /// One of ScaleModeCalculater's; without one the image keeps its size.
    void SetScaleMode(int mode);
    void SetLayoutRtlFlag(bool rtl);
    /// Rounds the corners of what shows.
    void SetBorder(const Border& border);

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    void DrawInOwnSize(CanvasHolder& holder);
    void DrawScaled(CanvasHolder& holder);

    int clipDirection_ = CLIP_HORIZONTAL | CLIP_VERTICAL;
    int clipGravity_ = GRAVITY_CENTER;
    int scaleMode_ = -1;
    bool layoutRtl_ = false;
    const PlatformBitmap* image_ = nullptr;
    Border border_;
};

}  // namespace KIVO::QOR
