#pragma once

#include <cstdint>

#include "include/core/SkMaskFilter.h"

namespace KIVO::QOR {

/// Changes the coverage of what is drawn before it is coloured.
class QORMaskFilter {
public:
    using HandleType = QORMaskFilter;

    /// What a blur draws: all of it; the shape whole and the blur around it; only the blur outside;
    /// only the blur inside.
    enum class Blur : int { NORMAL = 0, SOLID = 1, OUTER = 2, INNER = 3 };

    /// An unknown style counts as NORMAL.
    static SkBlurStyle GetType(Blur style);

    virtual ~QORMaskFilter() = default;

    /// Drops the Skia filter. Paints that took it keep it.
    virtual void Reset() = 0;
};

/// The one implementation of QORMaskFilter.
class QORMaskFilterSkia : public QORMaskFilter {
public:
    explicit QORMaskFilterSkia(sk_sp<SkMaskFilter> filter) : filter_(std::move(filter)) {}

    void Reset() override { filter_ = nullptr; }
    /// Null when the parameters gave none.
    const sk_sp<SkMaskFilter>& GetSkMaskFilter() const { return filter_; }

private:
    sk_sp<SkMaskFilter> filter_;
};

/// The caller owns the filters.
namespace Render {

QORMaskFilterSkia* CreateSkiaBlurMaskFilter(float radius, QORMaskFilter::Blur style);
/// Lights the shape as if it were raised. `direction` has three values: where the light falls to in
/// x and y, and how high it stands. `ambient` runs from 0 to 1, `specular` from 0 (a wide gleam) to
/// 16. A blur radius of 0 or less gives no filter.
QORMaskFilterSkia* CreateSkiaEmbossMaskFilter(const float* direction, float ambient, float specular,
                                              float blurRadius);
/// The table has a new coverage for each of the 256.
QORMaskFilterSkia* CreateSkiaTableMaskFilter(const uint8_t* table);

}  // namespace Render

}  // namespace KIVO::QOR
