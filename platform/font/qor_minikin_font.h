#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "include/core/SkFont.h"
#include "platform/font/custom_font_info.h"
#include "platform/minikin/MinikinFont.h"

namespace KIVO::QOR {

/// A font face as text layout sees it, measured with what Skia draws.
class QORMinikinFont : public minikin::MinikinFont {
public:
    /// The face is opened when its first glyph is wanted.
    explicit QORMinikinFont(std::shared_ptr<const CustomFontInfo> info);

    /// Lets `skFont` draw with `font`, made bold or slanted where the fakery says so. Its other
    /// settings stay. Null, and a font that Skia cannot draw, leave Skia's default typeface.
    static void PopulateSkFont(SkFont& skFont, const minikin::MinikinFont* font,
                               minikin::FontFakery fakery);

    const std::shared_ptr<const CustomFontInfo>& GetInfo() const { return info_; }

    /// Whether it has axes to set.
    virtual bool CanVary() const { return !GetAxes().empty(); }

    float GetHorizontalAdvance(uint32_t glyph, const minikin::MinikinPaint& paint,
                               const minikin::FontFakery& fakery) const override;
    void GetBounds(minikin::MinikinRect* bounds, uint32_t glyph, const minikin::MinikinPaint& paint,
                   const minikin::FontFakery& fakery) const override;
    void GetFontExtent(minikin::MinikinExtent* extent, const minikin::MinikinPaint& paint,
                       const minikin::FontFakery& fakery) const override;
    const void* GetFontData() const override;
    size_t GetFontSize() const override;
    int GetFontIndex() const override;
    const std::vector<minikin::FontVariation>& GetAxes() const override;
    std::shared_ptr<minikin::MinikinFont> createFontWithVariation(
        const std::vector<minikin::FontVariation>& variations) const override;

private:
    QORMinikinFont(std::shared_ptr<const CustomFontInfo> info,
                   std::shared_ptr<const FontFace> face);

    /// Null when the font cannot be read.
    const FontFace* GetFace() const;

    std::shared_ptr<const CustomFontInfo> info_;
    mutable std::once_flag faceOnce_;
    mutable std::shared_ptr<const FontFace> face_;
};

}  // namespace KIVO::QOR
