#pragma once

#include <hb.h>

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "platform/minikin/Itemizer.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/WordCache.h"

namespace minikin {

/// Whether the character is an instruction, such as a line feed, and none that is seen. Each is a
/// word of its own.
constexpr bool isControl(uint32_t c) {
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029;
}

/// A font at the size of a paint, as HarfBuzz takes it, with the advances that are drawn.
class ScaledFont {
public:
    /// `paint` outlives it.
    ScaledFont(const FakedFont& font, const MinikinPaint& paint);
    ~ScaledFont();
    ScaledFont(const ScaledFont&) = delete;
    ScaledFont& operator=(const ScaledFont&) = delete;

    const FakedFont& font() const { return font_; }
    hb_font_t* hbFont() const { return hbFont_; }

private:
    static constexpr size_t CACHED_ADVANCES = 256;

    struct Advance {
        uint32_t glyph;
        hb_position_t advance;
    };

    static hb_font_funcs_t* fontFunctions();
    static void getAdvances(hb_font_t* font, void* self, unsigned count,
                            const hb_codepoint_t* glyphs, unsigned glyphStride,
                            hb_position_t* advances, unsigned advanceStride, void*);

    const MinikinPaint& paint_;
    FakedFont font_;
    hb_font_t* hbFont_;
    std::array<Advance, CACHED_ADVANCES> advances_;  // by the last bits of the glyph
};

/// Turns words into glyphs. Made for one paint, which outlives it and whose collection has at least
/// one family; it lives no longer than a call to the layout.
class Shaper {
public:
    explicit Shaper(const MinikinPaint& paint);

    void shape(const WordPart& part, Word* word);

private:
    /// What HarfBuzz shapes in one go.
    struct Run {
        Range range;
        uint32_t font;  // index into the word's runs
        hb_script_t script;
    };

    void findRuns(const WordPart& part, const Word& word);
    void splitByScript(const U16StringPiece& text, const Range& range, uint32_t font);
    void shapeRun(const WordPart& part, const Run& run, Word* word);
    void fillBuffer(const WordPart& part, const Run& run, const Font& font);
    void addGlyphs(const WordPart& part, const Run& run, Word* word);
    ScaledFont& scaledFont(const FakedFont& font);
    hb_language_t languageFor(hb_script_t script) const;

    const MinikinPaint& paint_;
    const LocaleList& locales_;
    Itemizer itemizer_;
    std::vector<hb_feature_t> features_;
    std::vector<std::unique_ptr<ScaledFont>> fonts_;
    std::vector<Run> runs_;
    hb_buffer_t* buffer_;
};

/// Words from the cache, and new ones into it. Made for one paint, as a Shaper.
///
/// It holds the cache's mutex, except while it shapes: whoever has one does nothing slow with it.
class WordSource {
public:
    explicit WordSource(const MinikinPaint& paint);

    /// The word stays as it is until the next call.
    const Word& get(const WordPart& part);

private:
    void shape(const WordPart& part, Word* word);
    const Word& add(const WordPart& part, const WordKey& key);

    const MinikinPaint& paint_;
    const Word* space_ = nullptr;  // every other word is one
    bool spaceRtl_ = false;
    std::optional<Shaper> shaper_;  // most texts need none
    Word longWord_;
    std::unique_ptr<WordCache::Entry> freeEntry_;
    WordCache& cache_;
    std::unique_lock<std::mutex> lock_;
    const uint64_t style_;
};

}  // namespace minikin
