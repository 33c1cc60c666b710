#pragma once

namespace KIVO::QOR {

/// How content resists being pulled beyond its border. Percentages are of the view's size.
struct OverscrollParams {
    OverscrollParams() = default;
    /// Percentages have to be from 0 to 100, and the rate above 0. If one of the values is wrong,
    /// logs a warning and keeps the defaults of all three.
    OverscrollParams(int percent, float rate, int remainVisible);

    /// Returns how far the content moves along one axis when the finger moves by `delta`. `size` is
    /// that of the view, and not 0. `overscroll` is the distance by which the content is already
    /// pulled. Beyond `overscrollPercent` the content moves more slowly, by `overscrollRate`. It
    /// stops when only `remainVisiblePercent` is in view, and slows down over the 10 percent before
    /// that.
    int Damp(int size, int overscroll, int delta) const;

    bool operator==(const OverscrollParams&) const = default;

    int overscrollPercent = 40;  // beyond this, overscrollRate applies
    float overscrollRate = 0.6f;
    int remainVisiblePercent = 20;  // how much of the content always stays in view
};

}  // namespace KIVO::QOR
