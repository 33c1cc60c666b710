#include "platform/minikin/WordCache.h"

#include <bit>

namespace minikin {

bool WordPart::operator==(const WordPart& other) const {
    if (part != other.part || rtl != other.rtl || startEdit != other.startEdit ||
        endEdit != other.endEdit || word.size() != other.word.size()) {
        return false;
    }
    for (uint32_t i = 0; i < word.size(); ++i) {  // cheaper than memcmp for so few
        if (word[i] != other.word[i]) {
            return false;
        }
    }
    return true;
}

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

WordCache::WordCache() : places_(MAX_WORDS + 1) {
    // All places are in the ring from the start, and in no bucket.
    for (size_t i = 0; i <= MAX_WORDS; ++i) {
        places_[i].newer = static_cast<uint16_t>(i == 0 ? MAX_WORDS : i - 1);
        places_[i].older = static_cast<uint16_t>(i == MAX_WORDS ? 0 : i + 1);
    }
}

const Word* WordCache::find(const WordStyle& style, const WordPart& part, uint32_t hash) {
    for (uint16_t i = bucketOf(hash); i != 0; i = places_[i].next) {
        if (places_[i].hash != hash) {
            continue;
        }
        const Entry& entry = *places_[i].entry;
        if (entry.part == part && (entry.style.get() == &style || *entry.style == style)) {
            moveToFront(i);
            return &entry.word;
        }
    }
    return nullptr;
}

const Word& WordCache::insert(std::unique_ptr<Entry>* entry, uint32_t hash) {
    const uint16_t index = takeOldest();
    Place& place = places_[index];
    std::swap(place.entry, *entry);
    place.hash = hash;
    place.next = bucketOf(hash);
    bucketOf(hash) = index;
    moveToFront(index);
    return place.entry->word;
}

void WordCache::moveToFront(uint16_t index) {
    Place& own = places_[index];
    if (own.newer == 0) {
        return;
    }
    places_[own.newer].older = own.older;
    places_[own.older].newer = own.newer;
    own.newer = 0;
    own.older = places_[0].older;
    places_[own.older].newer = index;
    places_[0].older = index;
}

uint16_t WordCache::takeOldest() {
    const uint16_t index = places_[0].newer;
    uint16_t* link = &bucketOf(places_[index].hash);
    while (*link != 0 && *link != index) {
        link = &places_[*link].next;
    }
    if (*link == index) {
        *link = places_[index].next;
    }
    return index;
}

}  // namespace minikin
