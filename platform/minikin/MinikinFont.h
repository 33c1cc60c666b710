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

/// One font face, as text layout sees it. Whoever draws the glyphs derives from it, so that text is
/// measured with the very settings it is drawn with.
///
/// Several threads call at once. Answers are kept for as long as the font is in use: the same
/// arguments, but for the paint's word spacing, always have to give the same ones.
class MinikinFont {
public:
    /// `uniqueId` tells faces apart; no two that live at the same time share one.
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

    /// The bytes of the font file. They stay where they are for as long as this object lives. Null
    /// for a font that cannot be shaped with: its text has no glyphs.
    virtual const void* GetFontData() const { return nullptr; }
    virtual size_t GetFontSize() const { return 0; }
    /// Which face of a collection file.
    virtual int GetFontIndex() const { return 0; }

    /// Adds the characters it has glyphs for to an empty set, when they are known without reading
    /// the file; else false. A fallback font that knows them is opened only when its first glyph,
    /// or variation sequence, is wanted: there may be hundreds.
    virtual bool CollectKnownCoverage(hb_set_t* /*codePoints*/) const { return false; }

    /// Returns whether characters that are emoji by default go to a colour font, even if this font
    /// comes first. A font of the application keeps them.
    virtual bool LeavesEmojiToColorFonts() const { return false; }

    /// The settings of a variable font; empty for others.
    virtual const std::vector<FontVariation>& GetAxes() const = 0;

    /// This face with other settings; axes not named keep theirs. Null when it cannot be made.
    virtual std::shared_ptr<MinikinFont> createFontWithVariation(
        const std::vector<FontVariation>& variations) const;

private:
    const int32_t uniqueId_;
};

}  // namespace minikin
