#pragma once

#include <cstdint>

#include "include/core/SkMaskFilter.h"

namespace KIVO::QOR {

/// Changes the coverage of a drawing, which says how much of each pixel it colours.
class QORMaskFilter {
public:
    using HandleType = QORMaskFilter;  // the host's handles point to this base class

    /// Which part of a blurred shape is drawn.
    enum class Blur : int {
        NORMAL = 0,  // the blur inside and outside of the shape
        SOLID = 1,   // the sharp shape, and the blur outside
        OUTER = 2,   // only the blur outside
        INNER = 3    // only the blur inside
    };

    /// Converts to Skia's style. An unknown style counts as NORMAL.
    static SkBlurStyle GetType(Blur style);

    virtual ~QORMaskFilter() = default;

    /// Releases the Skia filter. Paints that already use it keep it.
    virtual void Reset() = 0;
};

/// The only implementation of QORMaskFilter.
class QORMaskFilterSkia : public QORMaskFilter {
public:
    explicit QORMaskFilterSkia(sk_sp<SkMaskFilter> filter) : filter_(std::move(filter)) {}

    void Reset() override { filter_ = nullptr; }
    /// Returns null after Reset, or if Skia made no filter from the parameters.
    const sk_sp<SkMaskFilter>& GetSkMaskFilter() const { return filter_; }

private:
    sk_sp<SkMaskFilter> filter_;
};

/// The caller owns the filters that these functions return.
namespace Render {

QORMaskFilterSkia* CreateSkiaBlurMaskFilter(float radius, QORMaskFilter::Blur style);
/// Lights the shape as if it were raised. `direction` has three values: the direction in x and y in
/// which the light falls, and its height. `ambient` ranges from 0 to 1, `specular` from 0 (wide
/// highlights) to 16 (narrow ones). With a blur radius of 0 or less, there is no Skia filter.
QORMaskFilterSkia* CreateSkiaEmbossMaskFilter(const float* direction, float ambient, float specular,
                                              float blurRadius);
/// `table` has 256 values: the new coverage for each coverage from 0 to 255.
QORMaskFilterSkia* CreateSkiaTableMaskFilter(const uint8_t* table);

}  // namespace Render

}  // namespace KIVO::QOR
