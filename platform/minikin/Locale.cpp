#include "platform/minikin/Locale.h"

#include <unicode/uloc.h>

#include <algorithm>
#include <deque>
#include <mutex>
#include <string_view>
#include <unordered_map>

#include "platform/minikin/LocaleList.h"

namespace minikin {
namespace {

constexpr size_t MAX_LOCALES = 12;  // scoreLocales() puts a digit of base 5 for each into 32 bits

hb_script_t scriptOf(const char (&tag)[5]) {
    return static_cast<hb_script_t>(HB_TAG(tag[0], tag[1], tag[2], tag[3]));
}

/// Calls an ICU function that writes a string into a buffer. Returns that string, empty on failure.
template <typename Function>
std::string icuString(Function function) {
    char buffer[ULOC_FULLNAME_CAPACITY];
    UErrorCode error = U_ZERO_ERROR;
    const int32_t length = function(buffer, ULOC_FULLNAME_CAPACITY, &error);
    if (U_FAILURE(error) || error == U_STRING_NOT_TERMINATED_WARNING) {
        return {};
    }
    return std::string(buffer, length);
}

EmojiStyle emojiStyleOf(const std::string& name, hb_script_t script) {
    const std::string keyword = icuString([&](char* buffer, int32_t capacity, UErrorCode* error) {
        return uloc_getKeywordValue(name.c_str(), "em", buffer, capacity, error);
    });
    if (keyword == "emoji" || script == scriptOf("Zsye")) {
        return EmojiStyle::EMOJI;
    }
    if (keyword == "text" || script == scriptOf("Zsym")) {
        return EmojiStyle::TEXT;
    }
    return EmojiStyle::NONE;
}

/// Reads a tag into `locale`. Returns false if any part of the tag is invalid.
bool parseLocale(const std::string& tag, Locale* locale) {
    int32_t parsedLength = 0;
    const std::string given = icuString([&](char* buffer, int32_t capacity, UErrorCode* error) {
        return uloc_forLanguageTag(tag.c_str(), buffer, capacity, &parsedLength, error);
    });
    if (tag.empty() || static_cast<size_t>(parsedLength) != tag.size()) {
        return false;
    }
    // Add the script and the region that are usual: "en" becomes "en_Latn_US".
    locale->name = icuString([&](char* buffer, int32_t capacity, UErrorCode* error) {
        return uloc_addLikelySubtags(given.c_str(), buffer, capacity, error);
    });
    const char* name = locale->name.c_str();
    locale->language = icuString([&](char* buffer, int32_t capacity, UErrorCode* error) {
        return uloc_getLanguage(name, buffer, capacity, error);
    });
    locale->region = icuString([&](char* buffer, int32_t capacity, UErrorCode* error) {
        return uloc_getCountry(name, buffer, capacity, error);
    });
    const std::string script = icuString([&](char* buffer, int32_t capacity, UErrorCode* error) {
        return uloc_getScript(name, buffer, capacity, error);
    });
    // Not hb_script_from_string, which takes simplified and traditional Chinese for one script.
    locale->script = static_cast<hb_script_t>(
        hb_tag_from_string(script.data(), static_cast<int>(script.size())));
    locale->emojiStyle = emojiStyleOf(locale->name, locale->script);
    const std::string full = icuString([&](char* buffer, int32_t capacity, UErrorCode* error) {
        return uloc_toLanguageTag(name, buffer, capacity, /*strict=*/false, error);
    });
    locale->hbLanguage = hb_language_from_string(full.data(), static_cast<int>(full.size()));
    return !locale->name.empty();
}

std::string withoutOuterSpaces(std::string text) {
    text.erase(text.find_last_not_of(' ') + 1);
    text.erase(0, text.find_first_not_of(' '));
    return text;
}

/// Reads tags that are separated by commas. Leaves out invalid tags and duplicates.
LocaleList parseLocales(const std::string& tags) {
    LocaleList list;
    size_t start = 0;
    while (start <= tags.size() && list.size() < MAX_LOCALES) {
        const size_t end = std::min(tags.find(',', start), tags.size());
        const std::string tag = withoutOuterSpaces(tags.substr(start, end - start));
        start = end + 1;
        Locale locale;
        if (!parseLocale(tag, &locale)) {
            continue;
        }
        const bool isDuplicate = std::any_of(list.begin(), list.end(), [&](const Locale& other) {
            return other.name == locale.name;
        });
        if (!isDuplicate) {
            list.push_back(std::move(locale));
        }
    }
    return list;
}

/// All lists that were ever registered. Id 0 is the empty one.
struct LocaleTable {
    std::mutex mutex;
    std::deque<LocaleList> lists{1};  // a deque, as callers hold references to its entries
    std::unordered_map<std::string, uint32_t> ids;
};

LocaleTable& localeTable() {
    static LocaleTable& table = *new LocaleTable;  // render threads may outlive static objects
    return table;
}

/// Rates how well `offered` suits `wanted`, from 0 to 4. scoreLocales() makes digits of this.
uint32_t scoreLocale(const Locale& wanted, const Locale& offered) {
    const bool emoji =
        wanted.emojiStyle != EmojiStyle::NONE && wanted.emojiStyle == offered.emojiStyle;
    const bool language = wanted.language == offered.language;
    const bool script = offered.includesScript(wanted.script);
    if (emoji) {
        return language ? 4 : 2;
    }
    if (script) {
        return language ? 3 : 1;
    }
    return 0;
}

}  // namespace

bool Locale::includesScript(hb_script_t other) const {
    // HarfBuzz turns the script variants of a locale, such as simplified Han, into the script that
    // characters have.
    if (script == other || hb_script_from_iso15924_tag(script) == other) {
        return true;
    }
    if (script == scriptOf("Jpan")) {
        return other == HB_SCRIPT_HAN || other == HB_SCRIPT_HIRAGANA || other == HB_SCRIPT_KATAKANA;
    }
    return script == scriptOf("Kore") && (other == HB_SCRIPT_HANGUL || other == HB_SCRIPT_HAN);
}

uint32_t registerLocaleList(const std::string& locales) {
    LocaleTable& table = localeTable();
    std::lock_guard lock(table.mutex);
    const auto known = table.ids.find(locales);
    if (known != table.ids.end()) {
        return known->second;
    }
    LocaleList list = parseLocales(locales);
    uint32_t id = 0;
    if (!list.empty()) {
        id = static_cast<uint32_t>(table.lists.size());
        table.lists.push_back(std::move(list));
    }
    table.ids.emplace(locales, id);
    return id;
}

const LocaleList& getLocaleList(uint32_t id) {
    LocaleTable& table = localeTable();
    std::lock_guard lock(table.mutex);
    return table.lists[id < table.lists.size() ? id : 0];
}

uint32_t scoreLocales(const LocaleList& wanted, const LocaleList& offered) {
    uint32_t score = 0;
    for (const Locale& locale : wanted) {
        uint32_t digit = 0;
        for (const Locale& candidate : offered) {
            digit = std::max(digit, scoreLocale(locale, candidate));
        }
        score = score * 5 + digit;
    }
    return score;
}

}  // namespace minikin
