#pragma once

namespace KIVO::QOR {

/// How content resists being pulled beyond its border. Percentages are of the view's size.
struct OverscrollParams {
    OverscrollParams() = default;
    /// Takes all three, or logs and keeps the defaults: percentages are 0 to 100, the rate is
    /// above 0.
    OverscrollParams(int percent, float rate, int remainVisible);

    /// What is left of a drag's step on one axis, in a view of `size` whose content is already
    /// pulled by `overscroll`: slowed by the rate beyond the percent, and eased to nothing over the
    /// last tenth before the limit. `size` is not 0.
    int Damp(int size, int overscroll, int delta) const;

    bool operator==(const OverscrollParams&) const = default;

    int overscrollPercent = 40;  // from here on the rate applies
    float overscrollRate = 0.6f;
    int remainVisiblePercent = 20;  // so much of the content stays in view
};

}  // namespace KIVO::QOR
