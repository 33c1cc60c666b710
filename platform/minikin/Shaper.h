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

/// Returns whether the character is a control, such as a line feed. Each control is a word of its
/// own.
constexpr bool isControl(uint32_t c) {
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029;
}

/// A HarfBuzz font in the size of a paint. Its advances come from the MinikinFont, so that text is
/// shaped with the same advances that it is drawn with.
class ScaledFont {
public:
    /// `paint` has to outlive the font.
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
    /// Called when HarfBuzz needs the advances of `count` glyphs. The strides are in bytes.
    static void getAdvances(hb_font_t* font, void* self, unsigned count,
                            const hb_codepoint_t* glyphs, unsigned glyphStride,
                            hb_position_t* advances, unsigned advanceStride, void*);

    const MinikinPaint& paint_;
    FakedFont font_;
    hb_font_t* hbFont_;
    std::array<Advance, CACHED_ADVANCES> advances_;  // cache, indexed by the glyph's last bits
};

/// Turns words into glyphs.
///
/// shape() lets the Itemizer choose the fonts of a word, splits the text of each font by script,
/// and has HarfBuzz shape each of these runs. The glyphs of all runs make up the word.
///
/// A shaper works for one paint, which has to outlive it and whose collection must not be empty. It
/// stays on one thread, whose HarfBuzz buffer it uses.
class Shaper {
public:
    explicit Shaper(const MinikinPaint& paint);

    /// Writes the glyphs of `part` to `word`, in place of its old content.
    void shape(const WordPart& part, Word* word);

private:
    /// Text of one font and one script, which HarfBuzz shapes in one call.
    struct Run {
        Range range;
        uint32_t fontRun;  // index into Word::fontRuns
        hb_script_t script;
    };

    void splitIntoRuns(const WordPart& part, const Word& word);
    /// Adds the runs of a range to runs_. Characters without a script of their own, such as digits,
    /// continue the run before them, or begin the first run.
    void splitByScript(const U16StringPiece& text, const Range& range, uint32_t fontRun);
    void shapeRun(const WordPart& part, const Run& run, Word* word);
    /// Writes the text of a run and its hyphens to buffer_.
    void fillBuffer(const WordPart& part, const Run& run, const Font& font);
    /// Writes the text of a range to buffer_. A control is the only character of its word. If the
    /// font lacks it, which would show a box, it is left out, or replaced by a space if it is a
    /// tab.
    void addText(const U16StringPiece& text, const Range& range, const Font& font);
    /// Moves the shaped glyphs from buffer_ to the end of `word`, and adds the letter spacing.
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

/// Gets the glyphs of words from the word cache. Words that are not there are shaped and added.
///
/// Like a Shaper, a source works for one paint. It locks the cache as long as it exists, except
/// while it shapes, so it should exist only briefly.
class WordSource {
public:
    explicit WordSource(const MinikinPaint& paint);

    /// Returns the glyphs of a word. The reference is valid until the next call.
    const Word& get(const WordPart& part);

private:
    void shape(const WordPart& part, Word* word);
    const Word& add(const WordPart& part, const WordKey& key);

    const MinikinPaint& paint_;
    /// The cached word " ", or null if it has to be looked up. Half of all words are spaces.
    const Word* space_ = nullptr;
    bool spaceRtl_ = false;         // the direction of space_
    std::optional<Shaper> shaper_;  // made for the first word that is not in the cache
    Word longWord_;                 // the last word that was too long for the cache
    std::unique_ptr<WordCache::Entry> freeEntry_;  // reused for the next new word; may be null
    WordCache& cache_;
    std::unique_lock<std::mutex> lock_;
    const uint64_t style_;  // from WordCache::styleOf()
};

}  // namespace minikin
