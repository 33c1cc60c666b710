/*
 * Connects minikin's text layout to font faces that are opened on first use. Questions about
 * glyphs, data and axes go through GetFace, which opens the face once and keeps the result;
 * without a face, advances and sizes are 0. Advances come straight from the face, while bounds and
 * extents come from an SkFont set up by PopulateSkFont, the function that also prepares fonts for
 * drawing.
 */
#include "platform/font/qor_minikin_font.h"

#include <algorithm>
#include <atomic>

#include "include/core/SkFontMetrics.h"
#include "platform/minikin/MinikinPaint.h"

namespace KIVO::QOR {
namespace {

// Skia's y axis points down, so a negative skew leans the top of a glyph to the right, here by a
// quarter of its height.
constexpr float FAKE_ITALIC_SKEW = -0.25f;

// Gives each font object its own number, starting at 1, even if fonts are created on several
// threads.
int32_t NextUniqueId() {
    static std::atomic<int32_t> last{0};
    return ++last;
}

SkFont ToSkFont(const QORMinikinFont& font, const minikin::MinikinPaint& paint,
                minikin::FontFakery fakery) {
    // The skew of the paint has to be set before PopulateSkFont, which adds the fake slant to it.
    SkFont skFont(nullptr, paint.size, paint.scaleX, paint.skewX);
    skFont.setSubpixel(true);
    QORMinikinFont::PopulateSkFont(skFont, &font, fakery);
    return skFont;
}

}  // namespace

QORMinikinFont::QORMinikinFont(std::shared_ptr<const CustomFontInfo> info)
    : MinikinFont(NextUniqueId()), info_(std::move(info)) {}

QORMinikinFont::QORMinikinFont(std::shared_ptr<const CustomFontInfo> info,
                               std::shared_ptr<const FontFace> face)
    : QORMinikinFont(std::move(info)) {
    // Uses up `faceOnce_`, so that GetFace does not open another face.
    std::call_once(faceOnce_, [&] { face_ = std::move(face); });
}

const FontFace* QORMinikinFont::GetFace() const {
    // Threads that arrive during the first call wait for its result. A null result is kept too, so
    // a font that cannot be read is not tried again.
    std::call_once(faceOnce_, [this] { face_ = info_->OpenFace(); });
    return face_.get();
}

void QORMinikinFont::PopulateSkFont(SkFont& skFont, const minikin::MinikinFont* font,
                                    minikin::FontFakery fakery) {
    // The cast gives null for a null font and for one of another class, so both end up with Skia's
    // default typeface.
    const auto* qorFont = dynamic_cast<const QORMinikinFont*>(font);
    const FontFace* face = qorFont ? qorFont->GetFace() : nullptr;
    skFont.setTypeface(face ? face->GetSkTypeface() : nullptr);
    // Stronger hinting would change the advances, but text layout uses those without hinting.
    skFont.setHinting(SkFontHinting::kSlight);
    if (fakery.isFakeBold()) {
        skFont.setEmbolden(true);
    }
    if (fakery.isFakeItalic()) {
        // Added to the present skew, not set: a font already at -0.25 gets -0.5.
        skFont.setSkewX(skFont.getSkewX() + FAKE_ITALIC_SKEW);
    }
}

float QORMinikinFont::GetHorizontalAdvance(uint32_t glyph, const minikin::MinikinPaint& paint,
                                           const minikin::FontFakery&) const {
    // Skia returns the same advances, but much slower, and only to one thread at a time.
    const FontFace* face = GetFace();
    // The face gives advances for size 1: 0.5 becomes 15 at size 20 and scale 1.5. Fake bold does
    // not widen them.
    return face ? face->GetAdvance(glyph) * paint.size * paint.scaleX : 0;
}

void QORMinikinFont::GetBounds(minikin::MinikinRect* bounds, uint32_t glyph,
                               const minikin::MinikinPaint& paint,
                               const minikin::FontFakery& fakery) const {
    const auto id = static_cast<SkGlyphID>(glyph);
    SkRect rect;
    ToSkFont(*this, paint, fakery).getBounds(&id, 1, &rect, nullptr);
    *bounds = {rect.left(), rect.top(), rect.right(), rect.bottom()};
}

void QORMinikinFont::GetFontExtent(minikin::MinikinExtent* extent,
                                   const minikin::MinikinPaint& paint,
                                   const minikin::FontFakery& fakery) const {
    SkFontMetrics metrics;
    ToSkFont(*this, paint, fakery).getMetrics(&metrics);
    *extent = {metrics.fAscent, metrics.fDescent};
}

const void* QORMinikinFont::GetFontData() const {
    const FontFace* face = GetFace();
    return face ? face->GetData()->data() : nullptr;
}

size_t QORMinikinFont::GetFontDataSize() const {
    const FontFace* face = GetFace();
    return face ? face->GetData()->size() : 0;
}

int QORMinikinFont::GetFontIndex() const {
    return info_->GetCollectionIndex();
}

const std::vector<minikin::FontVariation>& QORMinikinFont::GetAxes() const {
    // Static, because the method returns a reference that has to outlive the call.
    static const std::vector<minikin::FontVariation> NONE;
    const FontFace* face = GetFace();
    return face ? face->GetAxes() : NONE;
}

std::shared_ptr<minikin::MinikinFont> QORMinikinFont::createFontWithVariation(
    const std::vector<minikin::FontVariation>& variations) const {
    const FontFace* face = GetFace();
    if (!face) {
        return nullptr;
    }
    // Starts from the present axes, so that those not named in `variations` keep their values:
    // 'wght' 400 and 'wdth' 75, varied by 'wght' 650, give weight 650 and width 75.
    std::vector<minikin::FontVariation> axes = face->GetAxes();
    axes.insert(axes.end(), variations.begin(), variations.end());  // the later ones win
    // Not null, because the same face has been opened before.
    std::shared_ptr<const FontFace> varied =
        FontFace::Open(face->GetData(), face->GetIndex(), axes);
    // A copy, because `info_` is const and may be shared with other fonts.
    auto info = std::make_shared<CustomFontInfo>(*info_);
    info->SetVariationAxes(varied->GetAxes());
    return std::shared_ptr<QORMinikinFont>(new QORMinikinFont(std::move(info), std::move(varied)));
}

}  // namespace KIVO::QOR
