#pragma once

#include <hb.h>

#include <memory>
#include <mutex>
#include <vector>

#include "include/core/SkData.h"
#include "include/core/SkTypeface.h"
#include "platform/minikin/FontVariation.h"

namespace KIVO::QOR {

/// A face of a font file in memory, at one setting of its axes. Never changes, so any thread may
/// use it.
class FontFace {
public:
    /// `index` as fontconfig has it: the face in its lower half, in the upper one a named instance
    /// of a variable font, or 0. Axes that the font lacks are ignored. Null when the bytes are no
    /// font or have no such face.
    static std::shared_ptr<const FontFace> Open(sk_sp<SkData> data, int index,
                                                const std::vector<minikin::FontVariation>& axes);

    const sk_sp<SkData>& GetData() const { return data_; }
    /// Without the named instance: its settings are among the axes.
    int GetIndex() const { return index_; }
    /// Every axis of the font with its setting; empty for a font that cannot vary.
    const std::vector<minikin::FontVariation>& GetAxes() const { return axes_; }
    /// The horizontal advance of a glyph, in ems.
    float GetAdvance(uint32_t glyph) const;
    /// Null for a font that Skia cannot draw.
    const sk_sp<SkTypeface>& GetSkTypeface() const;

private:
    FontFace(sk_sp<SkData> data, int index) : data_(std::move(data)), index_(index) {}

    sk_sp<SkData> data_;  // outlives the HarfBuzz font, which reads it
    int index_;
    std::vector<minikin::FontVariation> axes_;
    std::unique_ptr<hb_font_t, decltype(&hb_font_destroy)> hbFont_{nullptr, hb_font_destroy};
    mutable std::once_flag typefaceOnce_;
    mutable sk_sp<SkTypeface> typeface_;
};

}  // namespace KIVO::QOR
