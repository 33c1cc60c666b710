// Fonts, the families that they form, and the collections of families from which a text takes its
// fonts.
#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <limits>
#include <mutex>
#include <numeric>

#include "platform/minikin/FontCollection.h"
#include "platform/minikin/Locale.h"

namespace minikin {
namespace {

using HbSet = std::unique_ptr<hb_set_t, decltype(&hb_set_destroy)>;

HbSet makeHbSet() {
    return HbSet(hb_set_create(), hb_set_destroy);
}

// Returns a font that the caller has to destroy. The blob refers to the bytes of the typeface
// without copying them, so the typeface must outlive the font.
hb_font_t* openHbFont(const MinikinFont& typeface) {
    const auto* data = static_cast<const char*>(typeface.GetFontData());
    // Without data the blob is empty. HarfBuzz then still returns a font, but one without glyphs,
    // so callers need no null check.
    const auto size = data ? static_cast<unsigned>(typeface.GetFontDataSize()) : 0;
    hb_blob_t* blob = hb_blob_create(data, size, HB_MEMORY_MODE_READONLY, /*user_data=*/nullptr,
                                     /*destroy=*/nullptr);
    // Only the lower 16 bits are the index of a face in its file.
    hb_face_t* face = hb_face_create(blob, static_cast<unsigned>(typeface.GetFontIndex()) & 0xFFFF);
    hb_font_t* font = hb_font_create(face);
    std::vector<hb_variation_t> variations;
    for (const FontVariation& axis : typeface.GetAxes()) {
        variations.push_back({axis.axisTag, axis.value});
    }
    if (!variations.empty()) {
        hb_font_set_variations(font, variations.data(), static_cast<unsigned>(variations.size()));
    }
    // Has to come after the variations are set, because HarfBuzz ignores changes to an immutable
    // font.
    hb_font_make_immutable(font);
    // The font holds its own reference to the face, and the face one to the blob. Only the local
    // references end here.
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    return font;
}

bool hasAnyAxis(const Font& font, const std::vector<FontVariation>& variations) {
    const std::unordered_set<AxisTag> axes = font.getSupportedAxes();
    return std::any_of(variations.begin(), variations.end(),
                       [&](const FontVariation& axis) { return axes.contains(axis.axisTag); });
}

/// Returns how much two styles differ: the steps of 100 between their weights, and two more if one
/// is italic and the other is not.
int distance(FontStyle wanted, FontStyle offered) {
    // The divisions drop the remainder, so 450 counts as 400. If 400 upright is wanted, 400 italic
    // has the distance 2 and 700 upright has 3, so the italic font is nearer.
    const int weightSteps = std::abs(wanted.weight() / 100 - offered.weight() / 100);
    return weightSteps + (wanted.slant() == offered.slant() ? 0 : 2);
}

/// Returns what has to be faked when a font of the style `offered` is used.
FontFakery fakeryFor(FontStyle wanted, FontStyle offered) {
    // Both conditions are needed. 700 is faked from 400, but not from 600, which is bold enough,
    // and 500 is not faked from 300, since 500 is not bold.
    const bool bold = wanted.weight() >= 600 && wanted.weight() - offered.weight() >= 200;
    // The reverse is not faked: an italic font stays italic when an upright one was wanted.
    const bool italic =
        wanted.slant() == FontStyle::Slant::ITALIC && offered.slant() == FontStyle::Slant::UPRIGHT;
    return {bold, italic};
}

}  // namespace

// MinikinRect and MinikinFont ------------------------------------------------------------------

void MinikinRect::join(const MinikinRect& other) {
    // The edges of an empty rectangle must not count, or one at the origin would stretch the
    // result to there.
    if (other.isEmpty()) {
        return;
    }
    if (isEmpty()) {
        *this = other;
        return;
    }
    mLeft = std::min(mLeft, other.mLeft);
    mTop = std::min(mTop, other.mTop);
    mRight = std::max(mRight, other.mRight);
    mBottom = std::max(mBottom, other.mBottom);
}

// Null means that the typeface cannot be varied. createFamilyWithVariation() then keeps the font
// as it is.
std::shared_ptr<MinikinFont> MinikinFont::createFontWithVariation(
    const std::vector<FontVariation>&) const {
    return nullptr;
}

// Font -----------------------------------------------------------------------------------------

struct Font::LazyHbFont {
    LazyHbFont() = default;
    // The font is still null if hbFont() was never called, which hb_font_destroy() accepts.
    ~LazyHbFont() { hb_font_destroy(font); }
    LazyHbFont(const LazyHbFont&) = delete;
    LazyHbFont& operator=(const LazyHbFont&) = delete;

    // Lies in the shared object and not in Font, so that all copies of a font open the file only
    // once.
    std::once_flag opened;
    hb_font_t* font = nullptr;
};

Font::Builder::Builder(std::shared_ptr<MinikinFont> typeface) : typeface_(std::move(typeface)) {}

Font::Builder& Font::Builder::setStyle(FontStyle style) {
    style_ = style;
    hasStyle_ = true;
    return *this;
}

// Opens the file only if no style was set. Otherwise that waits for the first call of hbFont().
Font Font::Builder::build() const {
    Font font(typeface_);
    font.style_ = style_;
    if (!hasStyle_) {
        const float weight = hb_style_get_value(font.hbFont(), HB_STYLE_TAG_WEIGHT);
        const bool italic = hb_style_get_value(font.hbFont(), HB_STYLE_TAG_ITALIC) != 0;
        // Clamped before the cast, because converting a float outside the range of uint16_t is
        // undefined.
        font.style_ = FontStyle(static_cast<uint16_t>(std::clamp(weight, 1.0f, 1000.0f)),
                                italic ? FontStyle::Slant::ITALIC : FontStyle::Slant::UPRIGHT);
    }
    return font;
}

Font::Font(std::shared_ptr<MinikinFont> typeface)
    : typeface_(std::move(typeface)), hbFont_(std::make_shared<LazyHbFont>()) {}

// Threads that call this during the first opening wait until it is done. The result still belongs
// to the Font, so callers must not destroy it.
hb_font_t* Font::hbFont() const {
    std::call_once(hbFont_->opened, [this] { hbFont_->font = openHbFont(*typeface_); });
    return hbFont_->font;
}

bool Font::hasGlyph(uint32_t codePoint) const {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(hbFont(), codePoint, &glyph);
}

std::unordered_set<AxisTag> Font::getSupportedAxes() const {
    hb_face_t* face = hb_font_get_face(hbFont());
    std::vector<hb_ot_var_axis_info_t> axes(hb_ot_var_get_axis_count(face));
    // Passes the capacity of `axes` in, and receives the number of entries written.
    auto count = static_cast<unsigned>(axes.size());
    hb_ot_var_get_axis_infos(face, /*start_offset=*/0, &count, axes.data());
    std::unordered_set<AxisTag> tags;
    for (const hb_ot_var_axis_info_t& axis : axes) {
        tags.insert(axis.tag);
    }
    return tags;
}

// FontFamily -----------------------------------------------------------------------------------

FontFamily::FontFamily(uint32_t localeListId, FamilyVariant variant, std::vector<Font>&& fonts,
                       bool isCustomFallback)
    : fonts_(std::move(fonts)),
      regular_(getClosestMatch(FontStyle()).font),
      localeListId_(localeListId),
      variant_(variant),
      isCustomFallback_(isCustomFallback) {
    // regular_ points into fonts_ from here on, so fonts_ must not be changed any more. Its
    // initializer can search fonts_ because the class declares fonts_ first.
    const LocaleList& locales = getLocaleList(localeListId);
    isColorEmoji_ = std::any_of(locales.begin(), locales.end(), [](const Locale& locale) {
        return locale.emojiStyle == EmojiStyle::EMOJI;
    });
    const HbSet codePoints = makeHbSet();
    // The font file is searched only if the typeface cannot tell its coverage itself. An empty
    // family has no regular font, and its coverage stays empty.
    if (regular_ && !regular_->typeface()->CollectKnownCoverage(codePoints.get())) {
        hb_face_collect_unicodes(hb_font_get_face(regular_->hbFont()), codePoints.get());
    }
    coverage_ = CodePointSet(codePoints.get());
}

FakedFont FontFamily::getClosestMatch(FontStyle style) const {
    return getClosestMatch(style, [](const Font&) { return true; });
}

FakedFont FontFamily::getClosestMatch(FontStyle style,
                                      const std::function<bool(const Font&)>& accepts) const {
    const Font* closest = nullptr;
    int closestDistance = std::numeric_limits<int>::max();
    for (const Font& font : fonts_) {
        const int fontDistance = distance(style, font.style());
        // The strict comparison keeps the earlier of two equally near fonts. `accepts` is asked
        // only about fonts that are nearer than the best one so far.
        if (fontDistance < closestDistance && accepts(font)) {
            closest = &font;
            closestDistance = fontDistance;
        }
    }
    if (!closest) {
        return {};
    }
    return {closest, fakeryFor(style, closest->style())};
}

const Font* FontFamily::getFont(size_t index) const {
    return index < fonts_.size() ? &fonts_[index] : nullptr;
}

bool FontFamily::hasGlyph(uint32_t codePoint, uint32_t variationSelector) const {
    if (variationSelector == 0) {
        return coverage_.get(codePoint);
    }
    // Fills mutable members in a const method, so it has to happen once and before any thread
    // reads them.
    std::call_once(selectorsRead_, [this] { readSelectors(); });
    for (const auto& [selector, codePoints] : coverageBySelector_) {
        if (selector == variationSelector) {
            return codePoints.get(codePoint);
        }
    }
    // The pair is not supported, even if the font has the character without a selector.
    return false;
}

// Call this only through selectorsRead_: a second run would append all selectors again.
void FontFamily::readSelectors() const {
    if (!regular_) {
        return;
    }
    hb_face_t* face = hb_font_get_face(regular_->hbFont());
    const HbSet selectors = makeHbSet();
    hb_face_collect_variation_selectors(face, selectors.get());
    // This value makes hb_set_next() begin with the first element.
    hb_codepoint_t selector = HB_SET_VALUE_INVALID;
    while (hb_set_next(selectors.get(), &selector)) {
        const HbSet codePoints = makeHbSet();
        hb_face_collect_variation_unicodes(face, selector, codePoints.get());
        coverageBySelector_.emplace_back(selector, CodePointSet(codePoints.get()));
    }
}

std::shared_ptr<FontFamily> FontFamily::createFamilyWithVariation(
    const std::vector<FontVariation>& variations) const {
    std::vector<Font> fonts;
    bool changed = false;
    for (const Font& font : fonts_) {
        std::shared_ptr<MinikinFont> varied;
        if (hasAnyAxis(font, variations)) {
            varied = font.typeface()->createFontWithVariation(variations);
        }
        // Null if the font has none of the axes, or if its typeface could not be varied. Both
        // kinds are shared with this family.
        if (!varied) {
            fonts.push_back(font);
            continue;
        }
        // Keeps the old style even if the variations change the weight. A font of style 400 that
        // is varied to "wght" 700 still counts as 400 in getClosestMatch().
        fonts.push_back(Font::Builder(std::move(varied)).setStyle(font.style()).build());
        changed = true;
    }
    if (!changed) {
        return nullptr;
    }
    return std::make_shared<FontFamily>(localeListId_, variant_, std::move(fonts),
                                        isCustomFallback_);
}

// FontCollection -------------------------------------------------------------------------------

FontCollection::FontCollection(const std::vector<std::shared_ptr<FontFamily>>& families) {
    static std::atomic<uint32_t> lastId = 0;
    // The increment is atomic, so collections created by several threads at once get different
    // numbers. The first one gets 1.
    id_ = ++lastId;
    // pageFamilies_ stores families as indexes of 16 bits, so further families are left out.
    for (const std::shared_ptr<FontFamily>& family : families) {
        // Since empty families are dropped, the first family has a font whenever there is a family
        // at all. baseFontFaked() relies on that.
        if (family && family->getNumFonts() > 0 &&
            families_.size() < std::numeric_limits<uint16_t>::max()) {
            families_.push_back(family);
        }
    }
    indexPages();
}

// If family 0 covers pages 0 and 2, and family 1 covers page 0, the counts are {0, 2, 0, 1} and
// the starts {0, 2, 2, 3}. The lists are then {0, 1, 0}: page 0 has both families, page 1 none,
// and page 2 only family 0.
void FontCollection::indexPages() {
    // A page is a range of characters, as in CodePointSet. Each page gets a list of the families
    // that cover some of its characters.
    //
    // 1. Count the families of each page. The count goes to the entry of the next page, so that
    // adding them up gives the starts.
    for (const std::shared_ptr<FontFamily>& family : families_) {
        const CodePointSet& coverage = family->getCoverage();
        // One entry more than there are pages, for the end of the last list. The maximum keeps a
        // family with fewer pages from cutting off the counts of earlier ones.
        pageStarts_.resize(std::max<size_t>(pageStarts_.size(), coverage.pageCount() + 1));
        for (uint32_t page = 0; page < coverage.pageCount(); ++page) {
            pageStarts_[page + 1] += coverage.hasPage(page);
        }
    }
    // 2. Turn the counts into the start of each page's list.
    std::partial_sum(pageStarts_.begin(), pageStarts_.end(), pageStarts_.begin());
    // 3. Write the lists.
    pageFamilies_.resize(pageStarts_.empty() ? 0 : pageStarts_.back());
    // A copy, because the positions advance while writing, and pageStarts_ must keep the starts.
    std::vector<uint32_t> nextEntries = pageStarts_;
    // Going through the families in their order keeps each page's list in order of preference.
    for (size_t i = 0; i < families_.size(); ++i) {
        const CodePointSet& coverage = families_[i]->getCoverage();
        for (uint32_t page = 0; page < coverage.pageCount(); ++page) {
            if (coverage.hasPage(page)) {
                pageFamilies_[nextEntries[page]++] = static_cast<uint16_t>(i);
            }
        }
    }
}

std::span<const uint16_t> FontCollection::familiesOfPage(uint32_t page) const {
    // Also covers a collection without families, where pageStarts_ is empty. Subtracting 1 from
    // its size instead would wrap around.
    if (page + 1 >= pageStarts_.size()) {
        return {};
    }
    return std::span(pageFamilies_)
        .subspan(pageStarts_[page], pageStarts_[page + 1] - pageStarts_[page]);
}

FakedFont FontCollection::baseFontFaked(FontStyle style) const {
    return families_.empty() ? FakedFont{} : families_.front()->getClosestMatch(style);
}

std::shared_ptr<FontCollection> FontCollection::createCollectionWithVariation(
    const std::vector<FontVariation>& variations) const {
    // Copies only the pointers. Replacing one below leaves this collection as it is.
    std::vector<std::shared_ptr<FontFamily>> families = families_;
    bool changed = false;
    for (std::shared_ptr<FontFamily>& family : families) {
        if (std::shared_ptr<FontFamily> varied = family->createFamilyWithVariation(variations)) {
            family = std::move(varied);
            changed = true;
        }
    }
    // The new collection builds its own page lists and gets its own id.
    return changed ? std::make_shared<FontCollection>(families) : nullptr;
}

}  // namespace minikin
