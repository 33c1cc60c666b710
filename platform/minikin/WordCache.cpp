#include "platform/minikin/WordCache.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "base/prefetch.h"

namespace minikin {
namespace {

uint64_t mix(uint64_t hash, uint64_t value) {
    hash = (hash ^ value) * 0x9E3779B97F4A7C15;
    return hash ^ hash >> 32;
}

uint64_t fourUnits(const uint16_t* units) {
    uint64_t four;
    std::memcpy(&four, units, sizeof(four));
    return four;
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

size_t WordStyle::Hash::operator()(const WordStyle& style) const {
    uint64_t hash = std::hash<std::string>()(style.fontFeatureSettings);
    for (const uint32_t value :
         {style.size, style.scaleX, style.skewX, style.letterSpacing, style.fontFlags,
          style.localeListId, style.collectionId, uint32_t{style.fontStyle.weight()},
          static_cast<uint32_t>(style.fontStyle.slant()) << 8 |
              static_cast<uint32_t>(style.familyVariant)}) {
        hash = mix(hash, value);
    }
    return hash;
}

// The end of a range has 8 bits in `part`, which is enough for MAX_WORD_LENGTH.
WordKey::WordKey(uint64_t styleId, const WordPart& wanted)
    : style(styleId),
      head(0),
      tail(0),
      part(uint64_t{wanted.range.getStart()} << 32 | uint64_t{wanted.range.getEnd()} << 24 |
           static_cast<uint64_t>(wanted.endEdit) << 16 |
           static_cast<uint64_t>(wanted.startEdit) << 8 | uint64_t{wanted.rtl}),
      length(wanted.text.size()) {
    const uint16_t* const units = wanted.text.data();
    if (length >= 4) {
        head = fourUnits(units);
        tail = fourUnits(units + length - 4);
    } else if (length > 0) {  // these are all units of a word of up to three
        head = uint64_t{units[0]} << 32 | uint64_t{units[length / 2]} << 16 | units[length - 1];
    }
    // The hash also takes in the units between the first and the last four.
    uint64_t all = mix(mix(mix(style, part), head), tail);
    for (uint32_t i = 4; i + 4 < length; i += 4) {
        all = mix(all, fourUnits(units + i));
    }
    hash = static_cast<uint32_t>(all);
}

WordCache& WordCache::getInstance() {
    static WordCache& cache = *new WordCache;  // render threads may outlive static objects
    return cache;
}

WordCache::WordCache() : places_(MAX_WORDS + 1) {
    // The ring orders all places by their last use. The chains of the hash buckets have only places
    // with words, so they are still empty.
    for (size_t i = 0; i <= MAX_WORDS; ++i) {
        places_[i].newer = static_cast<uint16_t>(i == 0 ? MAX_WORDS : i - 1);
        places_[i].older = static_cast<uint16_t>(i == MAX_WORDS ? 0 : i + 1);
    }
}

uint64_t WordCache::styleOf(const MinikinPaint& paint) {
    WordStyle style(paint);
    if (recent_ && recent_->first == style) {
        return recent_->second;
    }
    auto known = styles_.find(style);
    if (known == styles_.end()) {
        if (styles_.size() == MAX_STYLES) {
            styles_.clear();  // cached words of these styles are no longer found
        }
        known = styles_.emplace(std::move(style), ++lastStyle_).first;
    }
    recent_ = &*known;
    return known->second;
}

const Word* WordCache::find(const WordKey& key, const U16StringPiece& text) {
    for (uint16_t i = bucketOf(key); i != 0; i = places_[i].next) {
        Place& place = places_[i];
        // The key has all units of a word of up to eight. Only longer ones need a comparison.
        if (place.key != key ||
            (key.length > 8 &&
             !std::equal(text.data(), text.data() + text.size(), place.entry->text.data()))) {
            continue;
        }
        // A word stays cached if it moves to the front in time. Soon after its last move, that is
        // not needed yet.
        if (added_ - place.usedAt > MAX_WORDS / 2) {
            moveToFront(i);
        }
        return &place.entry->word;
    }
    return nullptr;
}

const Word& WordCache::insert(const WordKey& key, std::unique_ptr<Entry>* entry) {
    const uint16_t index = takeOldest();
    Place& place = places_[index];
    std::swap(place.entry, *entry);  // the caller reuses the old entry for the next new word
    place.key = key;
    place.next = bucketOf(key);
    bucketOf(key) = index;
    ++added_;
    moveToFront(index);
    prefetch(entry->get());
    return place.entry->word;
}

void WordCache::prefetch(const Entry* free) {
    if (!free) {
        return;  // the cache is not yet full
    }
    const Word& word = free->word;
    const Place& oldest = places_[oldestIndex()];
    for (const void* memory : std::initializer_list<const void*>{
             free->text.data(), word.advances.data(), word.fontRuns.data(), word.glyphs.data(),
             &oldest.entry->word, &oldest.entry->text, &bucketOf(oldest.key)}) {
        KIVO::QOR::Prefetch(memory);
    }
}

void WordCache::moveToFront(uint16_t index) {
    Place& place = places_[index];
    place.usedAt = added_;
    if (place.newer == 0) {
        return;  // is the newest already
    }
    // Take the place out of the ring.
    places_[place.newer].older = place.older;
    places_[place.older].newer = place.newer;
    // Insert it between the place at 0 and the one that was the newest: places_[0].older.
    place.newer = 0;
    place.older = places_[0].older;
    places_[place.older].newer = index;
    places_[0].older = index;
}

uint16_t WordCache::takeOldest() {
    const uint16_t index = oldestIndex();
    // Find the link to the place. A place that has never had a word is in no chain.
    uint16_t* link = &bucketOf(places_[index].key);
    while (*link != 0 && *link != index) {
        link = &places_[*link].next;
    }
    if (*link == index) {
        *link = places_[index].next;
    }
    return index;
}

}  // namespace minikin
