#include "platform/minikin/BreakOpportunities.h"

#include <unicode/ubrk.h>

#include <algorithm>
#include <string_view>

#include "platform/minikin/Hyphenator.h"
#include "platform/minikin/Locale.h"

namespace minikin {
namespace {

/// Keeps ICU's line iterators of a thread, one for each locale list: creating one takes longer than
/// breaking a short text.
class LineIterators {
public:
    ~LineIterators() {
        for (const Entry& entry : entries_) {
            ubrk_close(entry.iterator);
        }
    }

    /// Returns null if ICU cannot create the iterator.
    UBreakIterator* getOrCreate(uint32_t localeListId) {
        for (const Entry& entry : entries_) {
            if (entry.localeListId == localeListId) {
                return entry.iterator;
            }
        }
        // ICU takes only one locale: the most wanted.
        const LocaleList& locales = getLocaleList(localeListId);
        const char* const locale = locales.empty() ? "" : locales.front().name.c_str();
        UErrorCode error = U_ZERO_ERROR;
        UBreakIterator* iterator =
            ubrk_open(UBRK_LINE, locale, /*text=*/nullptr, /*textLength=*/0, &error);
        if (U_FAILURE(error)) {
            return nullptr;
        }
        if (entries_.size() == MAX_ITERATORS) {
            ubrk_close(entries_.front().iterator);
            entries_.erase(entries_.begin());
        }
        entries_.push_back({localeListId, iterator});
        return iterator;
    }

private:
    static constexpr size_t MAX_ITERATORS = 8;

    struct Entry {
        uint32_t localeListId;
        UBreakIterator* iterator;
    };

    std::vector<Entry> entries_;
};

bool isAddressCharacter(uint16_t c) {
    return c > 0x20 && c < 0x7F && c != '"' && c != '<' && c != '>';
}

bool isAddress(std::u16string_view token) {
    const size_t scheme = token.find(u"://");
    const size_t at = token.find(u'@');
    return (scheme != token.npos && scheme > 0) ||
           (at != token.npos && at > 0 && at + 1 < token.size());
}

/// Returns whether a line may end before `offset` of an address. Lines may end after "//", ":", "="
/// and "&", and before a single slash and most other punctuation.
bool mayBreakAddress(std::u16string_view address, size_t offset) {
    const char16_t before = address[offset - 1];
    const char16_t after = address[offset];
    if (before == '-') {
        return false;  // it would look like a hyphen that is not part of the address
    }
    const bool afterSlashes = offset >= 2 && before == '/' && address[offset - 2] == '/';
    const bool beforeSingleSlash =
        after == '/' && before != '/' && address.substr(offset, 2) != u"//";
    return afterSlashes || beforeSingleSlash ||
           std::u16string_view(u":=&").find(before) != address.npos ||
           std::u16string_view(u"~.,-_?#%=&").find(after) != address.npos;
}

/// Whether a line may end before a UTF-16 unit of the text.
enum class Place : uint8_t { NONE, ORDINARY, IN_ADDRESS };

/// Marks the places that ICU finds in the runs of a locale list. Those after hyphens are left to
/// hyphenation.
void markPlacesOfLocale(const U16StringPiece& text, const std::vector<MeasuredText::Run>& runs,
                        uint32_t localeListId, std::vector<Place>& places) {
    thread_local LineIterators iterators;
    UBreakIterator* iterator = iterators.getOrCreate(localeListId);
    if (!iterator) {
        return;
    }
    UErrorCode error = U_ZERO_ERROR;
    ubrk_setText(iterator, text.chars(), static_cast<int32_t>(text.size()), &error);
    auto run = runs.begin();
    for (int32_t next; (next = ubrk_next(iterator)) != UBRK_DONE;) {
        // A place belongs to the run that contains the letter before it. There may be no such run.
        const auto offset = static_cast<uint32_t>(next);
        run = std::find_if(run, runs.end(), [offset](const MeasuredText::Run& other) {
            return other.range.getEnd() >= offset;
        });
        if (run == runs.end()) {
            return;
        }
        if (run->paint && run->localeListId == localeListId && run->range.getStart() < offset &&
            !isHyphen(text[offset - 1])) {
            places[offset] = Place::ORDINARY;
        }
    }
}

/// Marks the places between words. For each locale list, ICU reads the whole text.
void markPlacesBetweenWords(const U16StringPiece& text, const std::vector<MeasuredText::Run>& runs,
                            std::vector<Place>& places) {
    std::vector<uint32_t> locales;
    for (const MeasuredText::Run& run : runs) {
        if (run.paint &&
            std::find(locales.begin(), locales.end(), run.localeListId) == locales.end()) {
            locales.push_back(run.localeListId);
            markPlacesOfLocale(text, runs, run.localeListId, places);
        }
    }
}

/// Replaces the places that ICU has found inside addresses.
void markPlacesInAddresses(const U16StringPiece& text, std::vector<Place>& places) {
    for (const Range& range : findAddresses(text)) {
        const std::u16string_view address(text.chars() + range.getStart(), range.getLength());
        for (size_t i = 1; i < address.size(); ++i) {
            places[range.getStart() + i] =
                mayBreakAddress(address, i) ? Place::IN_ADDRESS : Place::NONE;
        }
    }
}

/// Allows breaks before and after each run without a paint, but not inside. Such a run stands for
/// something other than text, such as an image.
void markPlacesAroundObjects(const U16StringPiece& text, const std::vector<MeasuredText::Run>& runs,
                             std::vector<Place>& places) {
    for (const MeasuredText::Run& run : runs) {
        const Range range = run.range.intersection(Range(0, text.size()));
        if (!run.paint && !range.isEmpty()) {
            std::fill_n(&places[range.getStart()], range.getLength(), Place::NONE);
            places[range.getStart()] = Place::ORDINARY;
            places[range.getEnd()] = Place::ORDINARY;
        }
    }
}

}  // namespace

bool isLineEndSpace(uint16_t c) {
    // The line feed, and all spaces except the no-break ones U+00A0, U+2007 and U+202F.
    return c == 0x0020 || c == 0x000A || c == 0x1680 ||
           (c >= 0x2000 && c <= 0x200A && c != 0x2007) || c == 0x205F || c == 0x3000;
}

std::vector<Range> findAddresses(const U16StringPiece& piece) {
    const std::u16string_view text(piece.chars(), piece.size());
    std::vector<Range> addresses;
    if (text.find_first_of(u":@") == text.npos) {
        return addresses;
    }
    for (auto next = text.begin(); next != text.end();) {
        const auto first = std::find_if(next, text.end(), isAddressCharacter);
        next = std::find_if_not(first, text.end(), isAddressCharacter);
        const size_t start = first - text.begin();
        std::u16string_view token = text.substr(start, next - first);
        // Punctuation at the end belongs to the sentence around the address.
        token = token.substr(0, token.find_last_not_of(u".,;:!?)]}'") + 1);
        if (isAddress(token)) {
            addresses.emplace_back(start, start + token.size());
        }
    }
    return addresses;
}

std::vector<BreakOpportunity> findBreakOpportunities(const U16StringPiece& text,
                                                     const std::vector<MeasuredText::Run>& runs) {
    // Each step may replace what the earlier ones have marked.
    std::vector<Place> places(text.size() + 1, Place::NONE);
    markPlacesBetweenWords(text, runs, places);
    markPlacesInAddresses(text, places);
    markPlacesAroundObjects(text, runs, places);
    places[text.size()] = Place::ORDINARY;

    std::vector<BreakOpportunity> found;
    for (uint32_t offset = 1; offset <= text.size(); ++offset) {
        if (places[offset] != Place::NONE) {
            found.push_back({offset, places[offset] == Place::IN_ADDRESS});
        }
    }
    return found;
}

}  // namespace minikin
