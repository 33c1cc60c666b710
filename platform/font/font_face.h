#pragma once

#include <hb.h>

#include <memory>
#include <mutex>
#include <vector>

#include "include/core/SkData.h"
#include "include/core/SkTypeface.h"
#include "platform/minikin/FontVariation.h"

namespace KIVO::QOR {

/// A face of a font file in memory, with fixed settings of its variation axes. Never changes, so
/// any thread may use it.
class FontFace {
public:
    /// Opens a face of the font file in `data`. As in fontconfig, the lower 16 bits of `index` are
    /// the index of the face in a collection file, and the upper 16 bits the number of a named
    /// instance of a variable font, or 0. Axes that the font lacks are ignored. Returns null if
    /// `data` is not a font or has no such face.
    static std::shared_ptr<const FontFace> Open(sk_sp<SkData> data, int index,
                                                const std::vector<minikin::FontVariation>& axes);

    const sk_sp<SkData>& GetData() const { return data_; }
    /// Returns the index of the face in its file, without the number of the named instance, whose
    /// settings are in GetAxes.
    int GetIndex() const { return index_; }
    /// Returns all axes of the font with their settings; empty if the font is not variable.
    const std::vector<minikin::FontVariation>& GetAxes() const { return axes_; }
    /// Returns the horizontal advance of a glyph, in ems.
    float GetAdvance(uint32_t glyph) const;
    /// Returns null if Skia cannot draw the font.
    const sk_sp<SkTypeface>& GetSkTypeface() const;

private:
    FontFace(sk_sp<SkData> data, int index) : data_(std::move(data)), index_(index) {}

    sk_sp<SkData> data_;  // declared before hbFont_, which reads it and has to be destroyed first
    int index_;
    std::vector<minikin::FontVariation> axes_;
    std::unique_ptr<hb_font_t, decltype(&hb_font_destroy)> hbFont_{nullptr, hb_font_destroy};
    mutable std::once_flag typefaceOnce_;
    mutable sk_sp<SkTypeface> typeface_;
};

}  // namespace KIVO::QOR
