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

/// The glyphs of one word, from left to right, the first at 0. Its fonts belong to the collection
/// it was shaped with, which may be gone: only whoever holds the collection may touch them.
struct Word {
    struct Glyph {
        uint16_t id;
        uint16_t run;      // index into runs
        uint32_t cluster;  // index into advances
        float x;
        float y;
        float advance;
    };

    float advance = 0;
    std::vector<float> advances;  ///< One for each unit, in the order of the text.
    std::vector<FontRun> runs;    ///< In the order of the text.
    std::vector<Glyph> glyphs;
};

/// A word, or the part of it that is wanted.
struct WordPart {
    U16StringPiece word;
    Range part;
    bool rtl = false;
    StartHyphenEdit startEdit = StartHyphenEdit::NO_EDIT;
    EndHyphenEdit endEdit = EndHyphenEdit::NO_EDIT;
};

/// All of a paint that makes a difference to the glyphs of a word.
struct WordStyle {
    explicit WordStyle(const MinikinPaint& paint);

    bool operator==(const WordStyle&) const = default;

    struct Hash {
        size_t operator()(const WordStyle& style) const;
    };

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

/// What a word is found by. Words of up to eight units, which most are, differ in it already.
struct WordKey {
    /// `style` comes from WordCache::styleOf().
    WordKey(uint64_t style, const WordPart& part);

    bool operator==(const WordKey&) const = default;

    uint64_t style;
    uint64_t head;  // the first four units
    uint64_t tail;  // the last four
    uint64_t part;  // and edits and direction
    uint32_t length;
    uint32_t hash;
};

/// The words that were used last, by all threads. Everything but getInstance() is called with the
/// mutex held.
class WordCache {
public:
    static constexpr size_t MAX_WORDS = 5000;
    /// Longer words hardly ever come twice.
    static constexpr size_t MAX_WORD_LENGTH = 127;

    struct Entry {
        Word word;
        std::u16string text;
    };

    static WordCache& getInstance();

    std::mutex& mutex() { return mutex_; }

    /// The number that stands for a style. Equal styles have one in common for a long time,
    /// different ones never.
    uint64_t styleOf(const MinikinPaint& paint);

    /// Null when the word is not there. It stays as it is until a word is added.
    const Word* find(const WordKey& key, const U16StringPiece& text);

    /// Adds `entry` and puts the one that had to go for it in its place, or null.
    const Word& insert(const WordKey& key, std::unique_ptr<Entry>* entry);

private:
    static constexpr size_t MAX_STYLES = 1000;

    // A word's place in the ring of all, by use, and in the chain of its bucket. The links are
    // indexes into places_; the one at 0 closes the ring and ends the chains.
    struct Place {
        WordKey key{0, {}};
        uint16_t newer = 0;
        uint16_t older = 0;
        uint16_t next = 0;
        uint32_t usedAt = 0;  // what added_ was then
        std::unique_ptr<Entry> entry;
    };

    WordCache();
    uint16_t& bucketOf(const WordKey& key) { return buckets_[key.hash % buckets_.size()]; }
    void moveToFront(uint16_t index);
    uint16_t takeOldest();
    /// The next new word is written into `free` and takes the oldest place. Neither was touched for
    /// long: waiting for that memory would be a good part of what the word costs.
    void prefetch(const Entry* free);

    std::mutex mutex_;
    std::array<uint16_t, 32768> buckets_{};  // most are empty, so that chains are short
    std::vector<Place> places_;
    uint32_t added_ = 0;
    using Styles = std::unordered_map<WordStyle, uint64_t, WordStyle::Hash>;
    Styles styles_;
    const Styles::value_type* recent_ = nullptr;  // the next text mostly has it too
    uint64_t lastStyle_ = 0;
};

}  // namespace minikin
