#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "platform/minikin/FontFakery.h"
#include "platform/minikin/FontVariation.h"

struct hb_set_t;

namespace minikin {

struct MinikinPaint;

/// A rectangle around glyphs, in pixels from the origin of the text; y points down.
struct MinikinRect {
    float mLeft = 0;
    float mTop = 0;
    float mRight = 0;
    float mBottom = 0;

    bool isEmpty() const { return !(mLeft < mRight && mTop < mBottom); }

    /// Grows to hold `other` as well. Empty rectangles add nothing.
    void join(const MinikinRect& other);

    bool operator==(const MinikinRect&) const = default;
};

/// How far a font reaches above (negative) and below the baseline, in pixels.
struct MinikinExtent {
    float ascent = 0;
    float descent = 0;

    bool operator==(const MinikinExtent&) const = default;
};

/// A font face, as text layout needs it. The code that draws glyphs derives a class from it, so
/// that text is measured with the same settings that it is drawn with.
///
/// Several threads call a font at the same time. Text layout caches the results, so the same
/// arguments must always give the same result. The word spacing of the paint must not change it:
/// text layout adds that to the cached words.
class MinikinFont {
public:
    /// No two faces that exist at the same time may have the same `uniqueId`.
    explicit MinikinFont(int32_t uniqueId) : uniqueId_(uniqueId) {}
    virtual ~MinikinFont() = default;
    MinikinFont(const MinikinFont&) = delete;
    MinikinFont& operator=(const MinikinFont&) = delete;

    int32_t GetUniqueId() const { return uniqueId_; }

    virtual float GetHorizontalAdvance(uint32_t glyph, const MinikinPaint& paint,
                                       const FontFakery& fakery) const = 0;

    virtual void GetBounds(MinikinRect* bounds, uint32_t glyph, const MinikinPaint& paint,
                           const FontFakery& fakery) const = 0;
    virtual void GetFontExtent(MinikinExtent* extent, const MinikinPaint& paint,
                               const FontFakery& fakery) const = 0;

    /// Returns the bytes of the font file, which stay valid as long as this object. Null if the
    /// file can't be read: the font then has no characters.
    virtual const void* GetFontData() const { return nullptr; }
    /// Returns the length of the font data in bytes.
    virtual size_t GetFontDataSize() const { return 0; }
    /// Index of the face, if the file is a collection of several.
    virtual int GetFontIndex() const { return 0; }

    /// Adds the characters that the font has glyphs for to an empty set, and returns true. Returns
    /// false if the file must be read for that. A font that returns true is opened only when its
    /// first glyph or variation sequence is needed: there may be hundreds of fallback fonts.
    virtual bool CollectKnownCoverage(hb_set_t* /*codePoints*/) const { return false; }

    /// Returns whether characters that are emoji by default are drawn by a colour font, even if
    /// this font comes first and has them too. Fonts of the application return false.
    virtual bool LeavesEmojiToColorFonts() const { return false; }

    /// The axis values of a variable font; empty for others.
    virtual const std::vector<FontVariation>& GetAxes() const = 0;

    /// Returns a copy of this face that uses `variations`; its other axes keep their values. Null
    /// if the copy can't be made.
    virtual std::shared_ptr<MinikinFont> createFontWithVariation(
        const std::vector<FontVariation>& variations) const;

private:
    const int32_t uniqueId_;
};

}  // namespace minikin
