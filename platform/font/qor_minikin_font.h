#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "include/core/SkFont.h"
#include "platform/font/custom_font_info.h"
#include "platform/minikin/MinikinFont.h"

namespace KIVO::QOR {

/// A font face for text layout. Skia draws its glyphs, and they are measured as Skia draws them.
class QORMinikinFont : public minikin::MinikinFont {
public:
    /// Opens the face only when it is first needed.
    explicit QORMinikinFont(std::shared_ptr<const CustomFontInfo> info);

    /// Makes `skFont` draw with `font`, and embolden or slant its glyphs if `fakery` says so. The
    /// size and scale of `skFont` stay. If `font` is null or Skia cannot draw it, sets Skia's
    /// default typeface.
    static void PopulateSkFont(SkFont& skFont, const minikin::MinikinFont* font,
                               minikin::FontFakery fakery);

    const std::shared_ptr<const CustomFontInfo>& GetInfo() const { return info_; }

    /// Returns whether this is a variable font.
    virtual bool CanVary() const { return !GetAxes().empty(); }

    float GetHorizontalAdvance(uint32_t glyph, const minikin::MinikinPaint& paint,
                               const minikin::FontFakery& fakery) const override;
    void GetBounds(minikin::MinikinRect* bounds, uint32_t glyph, const minikin::MinikinPaint& paint,
                   const minikin::FontFakery& fakery) const override;
    void GetFontExtent(minikin::MinikinExtent* extent, const minikin::MinikinPaint& paint,
                       const minikin::FontFakery& fakery) const override;
    const void* GetFontData() const override;
    size_t GetFontDataSize() const override;
    int GetFontIndex() const override;
    const std::vector<minikin::FontVariation>& GetAxes() const override;
    std::shared_ptr<minikin::MinikinFont> createFontWithVariation(
        const std::vector<minikin::FontVariation>& variations) const override;

private:
    QORMinikinFont(std::shared_ptr<const CustomFontInfo> info,
                   std::shared_ptr<const FontFace> face);

    /// Returns the face, which the first call opens. Returns null if the font cannot be read.
    const FontFace* GetFace() const;

    std::shared_ptr<const CustomFontInfo> info_;
    mutable std::once_flag faceOnce_;
    mutable std::shared_ptr<const FontFace> face_;
};

}  // namespace KIVO::QOR
