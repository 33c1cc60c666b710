#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/minikin/HyphenEdit.h"
#include "platform/minikin/Itemizer.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/Range.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// The glyphs of one word, from left to right, with their positions in the word.
///
/// The fonts belong to the font collection that the word was shaped with. A cached word may outlive
/// that collection, so use its fonts only while you hold the collection.
struct Word {
    struct Glyph {
        uint16_t id;
        uint16_t fontRun;  // index into fontRuns
        uint32_t cluster;  // index into advances
        float x;
        float y;
        float advance;
    };

    /// Returns the units of a font run, counted like `advances`. A run ends where the next begins.
    Range getRangeOfFontRun(size_t index) const {
        const size_t next = index + 1;
        return {fontRuns[index].start, next < fontRuns.size()
                                           ? fontRuns[next].start
                                           : static_cast<uint32_t>(advances.size())};
    }

    float advance = 0;
    std::vector<float> advances;    ///< One for each UTF-16 unit, in the order of the text.
    std::vector<FontRun> fontRuns;  ///< In the order of the text.
    std::vector<Glyph> glyphs;
};

/// The part of a word that is to be shaped: usually the whole word. If it is less, the rest of the
/// word still affects how the letters at the ends of the part are joined.
struct WordPart {
    U16StringPiece text;  ///< Of the whole word.
    Range range;          ///< Of the part. Counts from the start of the word.
    bool rtl = false;
    StartHyphenEdit startEdit = StartHyphenEdit::NO_EDIT;
    EndHyphenEdit endEdit = EndHyphenEdit::NO_EDIT;
};

/// The values of a paint that affect the glyphs of a word.
struct WordStyle {
    explicit WordStyle(const MinikinPaint& paint);

    bool operator==(const WordStyle&) const = default;

    struct Hash {
        size_t operator()(const WordStyle& style) const;
    };

    // Floats are stored as their bits, so that a NaN equals itself.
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

/// The key of a word in the cache. It contains all of a word with up to eight UTF-16 units. Longer
/// words with equal keys may still differ.
struct WordKey {
    /// `styleId` comes from WordCache::styleOf().
    WordKey(uint64_t styleId, const WordPart& wanted);

    bool operator==(const WordKey&) const = default;

    uint64_t style;
    uint64_t head;  // the first four units
    uint64_t tail;  // the last four units
    uint64_t part;  // the range of a WordPart, its hyphen edits and its direction
    uint32_t length;
    uint32_t hash;
};

/// The glyphs of the most recently used words, for all threads. Hold the mutex while you call any
/// function except getInstance() and mutex(), and while you read a word.
class WordCache {
public:
    static constexpr size_t MAX_WORDS = 5000;
    /// Longer words are not cached: they hardly ever come twice.
    static constexpr size_t MAX_WORD_LENGTH = 127;

    struct Entry {
        Word word;
        std::u16string text;
    };

    static WordCache& getInstance();

    std::mutex& mutex() { return mutex_; }

    /// Returns the number of the paint's style, for a WordKey. Different styles never have the same
    /// number. Equal ones do, until there are too many styles and all get new numbers.
    uint64_t styleOf(const MinikinPaint& paint);

    /// Returns null if the word is not in the cache. The pointer is valid until a word is added.
    const Word* find(const WordKey& key, const U16StringPiece& text);

    /// Adds `*entry` and returns its word. Replaces `*entry` with the entry that leaves the cache
    /// for it, or with null if the cache was not full.
    const Word& insert(const WordKey& key, std::unique_ptr<Entry>* entry);

private:
    static constexpr size_t MAX_STYLES = 1000;

    // A place for one word. All places form a ring, ordered by their last use. The words of a
    // bucket form a chain. The links are indexes into places_. The place at 0 has no word: it
    // stands between the newest and the oldest place of the ring, and at the end of each chain.
    struct Place {
        WordKey key{0, {}};
        uint16_t newer = 0;   // in the ring
        uint16_t older = 0;   // in the ring
        uint16_t next = 0;    // in the chain
        uint32_t usedAt = 0;  // value of added_ when the place last became the newest
        std::unique_ptr<Entry> entry;
    };

    WordCache();
    uint16_t& bucketOf(const WordKey& key) { return buckets_[key.hash % buckets_.size()]; }
    /// Makes the place the newest one of the ring.
    void moveToFront(uint16_t index);
    /// Returns the index of the oldest place: the newer neighbour of the place at 0 in the ring.
    uint16_t oldestIndex() const { return places_[0].newer; }
    /// Removes the oldest place from its chain, and returns its index.
    uint16_t takeOldest();
    /// Loads memory that the next new word needs into the processor's cache: `free`, into which it
    /// is written, and the oldest place, which it takes. Neither has been used for a long time, and
    /// waiting for them would be a good part of the word's cost.
    void prefetch(const Entry* free);

    std::mutex mutex_;
    std::array<uint16_t, 32768> buckets_{};  // starts of the chains; many buckets keep these short
    std::vector<Place> places_;
    uint32_t added_ = 0;  // number of words ever added
    using Styles = std::unordered_map<WordStyle, uint64_t, WordStyle::Hash>;
    Styles styles_;
    const Styles::value_type* recent_ = nullptr;  // last result of styleOf(), mostly needed again
    uint64_t lastStyle_ = 0;                      // last number given to a style
};

}  // namespace minikin
