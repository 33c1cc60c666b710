#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "platform/minikin/HyphenEdit.h"
#include "platform/minikin/Itemizer.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/Range.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// The glyphs of one word, from left to right, the first at 0. Its fonts belong to the collection
/// it was shaped with, which may be gone: only whoever holds the collection may touch them.
struct Word {
    struct Glyph {
        uint16_t id;
        uint16_t run;  // index into runs
        float x;
        float y;
        float advance;
    };

    std::vector<FontRun> runs;  ///< In the order of the text.
    std::vector<Glyph> glyphs;
    std::vector<float> advances;  ///< One for each unit, in the order of the text.
    float advance = 0;
};

/// A word, or the part of it that is wanted.
struct WordPart {
    U16StringPiece word;
    Range part;
    bool rtl = false;
    StartHyphenEdit startEdit = StartHyphenEdit::NO_EDIT;
    EndHyphenEdit endEdit = EndHyphenEdit::NO_EDIT;

    bool operator==(const WordPart& other) const;
};

/// All of a paint that makes a difference to the glyphs of a word.
struct WordStyle {
    explicit WordStyle(const MinikinPaint& paint);

    bool operator==(const WordStyle&) const = default;

    // The bits of numbers, so that one that is not a number equals itself.
    uint32_t size;
    uint32_t scaleX;
    uint32_t skewX;
    uint32_t letterSpacing;
    uint32_t fontFlags;
    uint32_t localeListId;
    uint32_t collectionId;
    FontStyle fontStyle;
    FamilyVariant familyVariant;
    std::string fontFeatureSettings;
};

/// The words that were used last, by all threads. Everything but getInstance() is called with the
/// mutex held.
class WordCache {
public:
    static constexpr size_t MAX_WORDS = 5000;
    /// Longer words hardly ever come twice.
    static constexpr size_t MAX_WORD_LENGTH = 127;

    struct Entry {
        std::shared_ptr<const WordStyle> style;
        std::u16string text;
        WordPart part;  // its word is `text`
        Word word;
    };

    static WordCache& getInstance();

    std::mutex& mutex() { return mutex_; }

    /// Null when the word is not there. It stays until MAX_WORDS others were added.
    const Word* find(const WordStyle& style, const WordPart& part, uint32_t hash);

    /// Adds `entry` and puts the one that had to go for it in its place, or null.
    const Word& insert(std::unique_ptr<Entry>* entry, uint32_t hash);

private:
    // A word's place in the ring of all, by use, and in the chain of its bucket. The links are
    // indexes into places_; the one at 0 closes the ring and ends the chains.
    struct Place {
        uint32_t hash = 0;
        uint16_t newer = 0;
        uint16_t older = 0;
        uint16_t next = 0;
        std::unique_ptr<Entry> entry;
    };

    WordCache();
    uint16_t& bucketOf(uint32_t hash) { return buckets_[hash % buckets_.size()]; }
    void moveToFront(uint16_t index);
    uint16_t takeOldest();

    std::mutex mutex_;
    std::array<uint16_t, 8192> buckets_{};
    std::vector<Place> places_;
};

}  // namespace minikin
