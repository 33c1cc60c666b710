#include "platform/minikin/WordCache.h"

#include <bit>
#include <functional>
#include <string_view>

namespace minikin {
namespace {

size_t combine(size_t hash, size_t value) {
    return (hash ^ value) * 0x9E3779B97F4A7C15 + (hash >> 29);
}

}  // namespace

WordStyle::WordStyle(const MinikinPaint& paint)
    : size(std::bit_cast<uint32_t>(paint.size)),
      scaleX(std::bit_cast<uint32_t>(paint.scaleX)),
      skewX(std::bit_cast<uint32_t>(paint.skewX)),
      letterSpacing(std::bit_cast<uint32_t>(paint.letterSpacing)),
      fontFlags(paint.fontFlags),
      localeListId(paint.localeListId),
      collectionId(paint.font->id()),
      fontStyle(paint.fontStyle),
      familyVariant(paint.familyVariant),
      fontFeatureSettings(paint.fontFeatureSettings) {}

WordCache& WordCache::getInstance() {
    static WordCache& cache = *new WordCache;  // render threads may outlive static objects
    return cache;
}

std::shared_ptr<const Word> WordCache::find(const WordStyle& style, const WordPart& part,
                                            size_t hash) {
    std::lock_guard lock(mutex_);
    const auto found = index_.find(Key{&style, part, hash});
    if (found == index_.end()) {
        return nullptr;
    }
    entries_.splice(entries_.begin(), entries_, found->second);
    return found->second->word;
}

void WordCache::insert(const WordStyle& style, const WordPart& part, size_t hash,
                       std::shared_ptr<const Word> word) {
    std::list<Entry> added;  // made, and what it replaces freed, without the lock
    added.push_back(
        {style, std::u16string(part.word.chars(), part.word.size()), std::move(word), {}});
    Entry& entry = added.back();
    entry.key = {&entry.style, part, hash};
    entry.key.part.word =
        U16StringPiece(entry.text.data(), static_cast<uint32_t>(entry.text.size()));

    std::list<Entry> removed;
    std::lock_guard lock(mutex_);
    if (!index_.emplace(entry.key, added.begin()).second) {
        return;  // another thread was faster
    }
    entries_.splice(entries_.begin(), added);
    if (entries_.size() > MAX_WORDS) {
        index_.erase(entries_.back().key);
        removed.splice(removed.begin(), entries_, std::prev(entries_.end()));
    }
}

size_t WordCache::hashStyle(const WordStyle& style) {
    size_t hash = std::hash<std::string>()(style.fontFeatureSettings);
    for (const size_t value :
         {size_t{style.size}, size_t{style.scaleX}, size_t{style.skewX},
          size_t{style.letterSpacing}, size_t{style.fontFlags}, size_t{style.localeListId},
          size_t{style.collectionId}, size_t{style.fontStyle.weight()},
          static_cast<size_t>(style.fontStyle.slant()), static_cast<size_t>(style.familyVariant)}) {
        hash = combine(hash, value);
    }
    return hash;
}

size_t WordCache::hashPart(size_t styleHash, const WordPart& part) {
    const size_t text =
        std::hash<std::u16string_view>()(std::u16string_view(part.word.chars(), part.word.size()));
    const size_t rest = size_t{part.part.getStart()} << 32 | size_t{part.part.getEnd()} << 8 |
                        static_cast<size_t>(part.endEdit) << 4 |
                        static_cast<size_t>(part.startEdit) << 1 | size_t{part.rtl};
    return combine(combine(styleHash, text), rest);
}

bool WordCache::Key::operator==(const Key& other) const {
    return hash == other.hash && part.part == other.part.part && part.rtl == other.part.rtl &&
           part.startEdit == other.part.startEdit && part.endEdit == other.part.endEdit &&
           std::u16string_view(part.word.chars(), part.word.size()) ==
               std::u16string_view(other.part.word.chars(), other.part.word.size()) &&
           *style == *other.style;
}

}  // namespace minikin
