#pragma once

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// Computes where content is drawn in an area, and how large. The top left corner of the area is at
/// (0, 0).
class ScaleModeCalculater {
public:
    /// The FIT modes keep the aspect ratio, and make the content as large as fits into the area.
    /// CENTER keeps its size. NONE stands for drawing without this class.
    enum ScaleMode : int {
        NONE = -1,
        FIT_CENTER = 0,
        FIT_START = 1,  // at the top left, or at the top right for a right-to-left layout
        FIT_END = 2,    // at the bottom right, or at the bottom left for a right-to-left layout
        FULL = 3,       // stretched
        CENTER = 4,
        CENTER_INSIDE = 5,  // like CENTER for content smaller than the area, else like FIT_CENTER
        CENTER_CROP = 6,    // keeps the aspect ratio and covers the whole area
    };

    /// `source` is the unscaled content, and `destination` the area.
    ScaleModeCalculater(const Rect& source, const Rect& destination, int mode, bool layoutRtl);

    /// Returns where the content is drawn, at its new size.
    const Rect& GetContentRect() const { return content_; }
    /// Returns the part of the area that the content may cover.
    const Rect& GetClipRect() const { return clip_; }

    /// Rounds the position of a rectangle down to whole units. An unscaled picture that lay half a
    /// pixel off would be blurred.
    static Rect AtWholeUnit(Rect rect);

    /// Takes effect with the next Calculate.
    void SetLayoutRtlFlag(bool rtl) { layoutRtl_ = rtl; }
    /// Computes both rectangles, as the constructor does. An unknown mode logs an error, and leaves
    /// the content unscaled.
    void Calculate();

    // The steps of Calculate. DstInit sets the content rectangle to the unscaled content and the
    // clip rectangle to the whole area. Then the function of the mode changes them.

    void DstInit();
    void ScaleToFitCenter();
    void ScaleToStart();
    void ScaleToEnd();
    void ScaleToFull();
    void ScaleToCenter();
    void ScaleToCenterinside();
    void ScaleToCenterCrop();

private:
    /// Gives the content the largest size, in whole pixels, that keeps its aspect ratio and fits
    /// into the area.
    void ScaleToFit();

    Rect source_;
    Rect destination_;
    int mode_;
    bool layoutRtl_;
    Rect content_;
    Rect clip_;
};

}  // namespace KIVO::QOR
