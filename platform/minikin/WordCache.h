#pragma once

#include <cstdint>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/minikin/HyphenEdit.h"
#include "platform/minikin/MinikinPaint.h"
#include "platform/minikin/Range.h"
#include "platform/minikin/U16StringPiece.h"

namespace minikin {

/// The glyphs of one word, from left to right, the first at 0. Its fonts belong to the collection
/// it was shaped with, which may be gone: only whoever holds the collection may touch them.
struct Word {
    struct Glyph {
        uint32_t id;
        uint32_t font;  // index into fonts
        float x;
        float y;
        float advance;
    };

    /// Which font the units from `start` up to the next run have.
    struct FontStart {
        uint32_t start;
        uint32_t font;
    };

    std::vector<FakedFont> fonts;
    std::vector<Glyph> glyphs;
    std::vector<float> advances;  ///< One for each unit, in the order of the text.
    std::vector<FontStart> fontStarts;
    float advance = 0;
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

/// The words that were shaped last, for all threads.
class WordCache {
public:
    static constexpr size_t MAX_WORDS = 5000;
    /// Longer words hardly ever come twice.
    static constexpr size_t MAX_WORD_LENGTH = 127;

    static WordCache& getInstance();

    /// `hash` is that of the key, see below. Null when the word is not there.
    std::shared_ptr<const Word> find(const WordStyle& style, const WordPart& part, size_t hash);
    void insert(const WordStyle& style, const WordPart& part, size_t hash,
                std::shared_ptr<const Word> word);

    static size_t hashStyle(const WordStyle& style);
    static size_t hashPart(size_t styleHash, const WordPart& part);

private:
    struct Key {
        const WordStyle* style;
        WordPart part;
        size_t hash;

        bool operator==(const Key& other) const;
    };

    struct KeyHash {
        size_t operator()(const Key& key) const { return key.hash; }
    };

    struct Entry {
        WordStyle style;
        std::u16string text;
        std::shared_ptr<const Word> word;
        Key key;  // points into this entry
    };

    std::mutex mutex_;
    std::list<Entry> entries_;  // the one used last in front
    std::unordered_map<Key, std::list<Entry>::iterator, KeyHash> index_;
};

}  // namespace minikin
