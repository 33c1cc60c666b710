#pragma once

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// Fits content of a natural size into an area at the origin.
class ScaleModeCalculater {
public:
    /// NONE stands for drawing without scaling; callers do not ask the calculator then.
    enum ScaleMode : int {
        NONE = -1,
        FIT_CENTER = 0,
        FIT_START = 1,  // at the left, or at the right for a right-to-left layout
        FIT_END = 2,
        FULL = 3,  // stretched
        CENTER = 4,
        CENTER_INSIDE = 5,  // like CENTER for content smaller than the area, else like FIT_CENTER
        CENTER_CROP = 6,    // covers the area
    };

    ScaleModeCalculater(const Rect& source, const Rect& destination, int mode, bool layoutRtl);

    /// Where the content is drawn, at its new size.
    const Rect& GetContentRect() const { return content_; }
    /// The part of the area that the content may cover.
    const Rect& GetClipRect() const { return clip_; }

    /// Either of them, moved to a whole unit: half a pixel off, a picture in its own size is
    /// blurred.
    static Rect AtWholeUnit(Rect rect);

    /// Counts from the next Calculate on.
    void SetLayoutRtlFlag(bool rtl) { layoutRtl_ = rtl; }
    /// Computes both rectangles; the constructor does. An unknown mode is logged and scales
    /// nothing.
    void Calculate();

    /// The steps of Calculate: the content as it is in the whole area, then one of the modes.
    void DstInit();
    void ScaleToFitCenter();
    void ScaleToStart();
    void ScaleToEnd();
    void ScaleToFull();
    void ScaleToCenter();
    void ScaleToCenterinside();
    void ScaleToCenterCrop();

private:
    /// The largest size in whole pixels that has the content's aspect and fits the area.
    void ScaleToFit();

    Rect source_;
    Rect destination_;
    int mode_;
    bool layoutRtl_;
    Rect content_;
    Rect clip_;
};

}  // namespace KIVO::QOR
